#pragma once

#include "base/engine/TempoState.h"
#include "support/RecordingEngine.h"
#include "support/TestParameters.h"

#include <string>

namespace norx
{

/** An engine whose guitarist only writes down what the generators let him hear. */
struct EventListener : QvControlModule
{
    EventListener() { engine.module = this; }

    struct Event
    {
        long time;
        int status, data1, data2;
        bool operator== (const Event&) const = default;
    };

    void beginBlock (int) override
    {
        if (onBlock)
            onBlock();
    }
    void endBlock (int) override {}
    void prepareVoiceCommand (QvVoiceCommand&) override {}
    QvMidiEvent deriveSecondEvent (const QvMidiEvent&, const QvVoiceCommand&) override { return { .valid = false }; }

    QvVoiceCommand processMidiEvent (QvMidiEvent& event) override
    {
        events.push_back ({ engine.time, event.status, event.data1, event.data2 });
        return {};
    }

    /** Renders so many samples in blocks of a size. */
    void play (long numSamples, int blockSize = 512)
    {
        for (long rest = numSamples; rest > 0; rest -= blockSize)
            engine.render ((int) std::min<long> (rest, blockSize));
    }

    /** What was heard since the last call: "0+72 960-72", with times in a unit and controllers as "c64=0". */
    std::string heard (double unit = 1.0)
    {
        std::string text;
        for (const auto& [time, status, data1, data2] : std::exchange (events, {}))
        {
            text += (text.empty() ? "" : " ") + std::to_string (std::lround ((double) time / unit));
            const bool isOn = status == 0x90 && data2 > 0;
            text += status == 0xb0 ? "c" + std::to_string (data1) + "=" + std::to_string (data2)
                                   : (isOn ? "+" : "-") + std::to_string (data1);
        }
        return text;
    }

    /** Keys that went down and never up again. */
    int countPressedKeys() const
    {
        std::array<int, 128> down {};
        for (const auto& event : events)
            if (event.status == 0x90 || event.status == 0x80)
                down[event.data1] += event.status == 0x90 && event.data2 > 0 ? 1 : -1;
        return (int) std::count_if (down.begin(), down.end(), [] (int n) { return n > 0; });
    }

    RecordingEngine engine;
    std::vector<Event> events;
    std::function<void()> onBlock;           // at the start of every chunk
};

}
