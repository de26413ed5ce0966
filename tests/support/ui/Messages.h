#pragma once

#include <juce_events/juce_events.h>

namespace norx
{

/** Runs messages and timers until the condition holds. False if it never did. */
[[nodiscard]] inline bool waitUntil (const std::function<bool()>& condition, double seconds = 20.0)
{
    const auto end = juce::Time::getMillisecondCounterHiRes() + 1000.0 * seconds;

    while (! condition())
    {
        if (juce::Time::getMillisecondCounterHiRes() > end)
            return false;

        juce::MessageManager::getInstance()->runDispatchLoopUntil (0);
    }

    return true;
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
