#pragma once

#include "support/RecordingEngine.h"
#include "support/ScoreWriter.h"
#include "support/TestParameters.h"
#include "tab/player/QvTabPlayer.h"

#include <gtest/gtest.h>

namespace norx
{

/** A tab player whose commands are written down. A quarter note of the host lasts 96 samples. */
struct TabRig
{
    static constexpr int quarter = 96;

    struct Start
    {
        long time;
        int string, fret;
        bool operator== (const Start&) const = default;
    };

    TabRig() { tempo.setSampleRate (2.0 * quarter); }

    bool load (const ScoreWriter& score) { return player.loadTabFile (score.write (file)); }
    void start (double period = 1.0) { engine.addClock (player, period, 1.0, &tempo.beatsPerSample, 0.0, true, false); }

    void playToEnd (double period = 1.0)
    {
        start (period);
        for (int bars = 0; player.isPlaying() && bars < 2000; ++bars)
            engine.render (4 * quarter);
        EXPECT_FALSE (player.isPlaying());
    }

    /** Times are rounded to thirty-second triplets. */
    std::vector<Start> heard (VoiceCommandType type = VoiceCommandType::StartNote) const
    {
        std::vector<Start> starts;
        for (const auto& [time, command] : engine.heard)
            if (command.type == type && command.string >= 0)
                starts.push_back ({ (time + 2) / 4 * 4, command.string, command.fret });
        return starts;
    }

    RecordingEngine engine;
    TestParameters parameters;
    TestUpdates updates;
    QvStrummer strummer { engine };
    TempoState tempo;
    juce::TemporaryFile file { ".gp" };
    QvTabPlayer player { { engine, parameters, updates, strummer, tempo } };
};

inline void PrintTo (const TabRig::Start& s, std::ostream* out) { *out << s.time << ":" << s.string << "/" << s.fret; }

/** The numbers of the bars, from 1, in the order in which they are played. */
inline std::vector<int> getBarOrder (const QvTabTrack& track)
{
    std::vector<int> bars;
    TabWalk walk;
    do
    {
        if (walk.next.beat == 0)
            bars.push_back (walk.next.measure + 1);
        walk.advanceBeat (track);
    }
    while (! walk.isAtBeginning() && bars.size() < 10000);
    return bars;
}

}
