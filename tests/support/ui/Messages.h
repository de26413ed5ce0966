#pragma once

#include <juce_events/juce_events.h>

namespace norx
{

/** Runs messages and timers until the condition holds. False if it never did. */
[[nodiscard]] inline bool waitUntil (const std::function<bool()>& condition, double seconds = 60.0)
{
    const auto begin = juce::Time::getMillisecondCounterHiRes();

    while (! condition())
    {
        const auto waited = juce::Time::getMillisecondCounterHiRes() - begin;

        if (waited > 1000.0 * seconds)
            return false;

        // On a busy machine, what takes long may be the work of a thread that needs this one's processor.
        juce::MessageManager::getInstance()->runDispatchLoopUntil (waited > 20.0 ? 1 : 0);
    }

    return true;
}

/** For what must not come: runs messages until every timer of this interval, or a shorter one, has had its turn. */
inline void letTimersFire (int intervalMs)
{
    const auto fired = std::make_shared<bool>();
    juce::Timer::callAfterDelay (intervalMs, [fired] { *fired = true; });
    std::ignore = waitUntil ([&] { return *fired; });
}

/** Delivers what has been posted, and what that posts in turn. For what a timer brings, use waitUntil. */
inline void pumpMessages()
{
    for (int generation = 0; generation < 8; ++generation)
    {
        const auto arrived = std::make_shared<bool>();
        juce::MessageManager::callAsync ([arrived] { *arrived = true; });
        std::ignore = waitUntil ([&] { return *arrived; });
    }
}

}
