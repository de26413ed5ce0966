#pragma once

#include <array>
#include <atomic>
#include <cstdint>

namespace norx
{

/** The articulation that the key switches choose. */
enum class ArticulationMode {
    PinchHarmonic = 95,
    Sustain = 96,
    NaturalHarmonic = 97,
    PalmMute = 98,
    SustainPalmMuteSplit = 99,   // both keys held: palm mute when played softly
    SlideInOut = 100,
    LegatoSlideKey = 101,
    HammerPullKey = 102,
    SlideGuitar = 103
};

/** What happens to the strings of notes that start now, as StrumMark says. */
enum class MuteMode { off, mute, muteWithReleaseNoise };

/** One string at one fret, as the instrument view shows it. */
struct FretboardCell
{
    std::atomic<bool> sounding { false };
    std::atomic<int> pitchOffset { 0 };
    std::atomic<int> articulationId { -1 };
    std::atomic<int> note { -1 };
    std::atomic<std::int64_t> timeMs { 0 };     // wall clock at the last note-on here
};

/** Where the guitarist's hands are. The control module writes it on the audio thread; an editor reads it after an
    update flag, and a stale value only costs a repaint. */
struct PerformanceState
{
    std::atomic<ArticulationMode> articulationMode { ArticulationMode::Sustain };
    std::atomic<int> capoPosition { 0 };         // fret at which the playing hand sits
    std::atomic<int> forcedString { -1 };        // string that the next note must use
    std::atomic<bool> capoSetMode { false };     // the next key sets the hand position
    std::atomic<MuteMode> ccMuteMode { MuteMode::off };

    // User settings, written on the message thread.
    std::atomic<bool> midiGuitarMode { false };            // every string has an input channel of its own
    std::array<std::atomic<int>, 6> midiGuitarChannels {}; // 0-based, low E string first

    std::array<std::array<FretboardCell, 23>, 6> fretboardCells {};
};

}
