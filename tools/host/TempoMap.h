#pragma once

#include <juce_audio_basics/juce_audio_basics.h>

#include <vector>

namespace norx
{

/** Tempo and time signature of a MIDI file, and where in the song a moment lies. */
class TempoMap
{
public:
    /** The events' times are in seconds. Without any tempo event it is 120 bpm in 4/4. */
    explicit TempoMap (const juce::MidiMessageSequence& song);

    struct Position
    {
        double quarterNotes, barStart, bpm;
        int numerator, denominator;
    };
    Position getPosition (double seconds) const;

private:
    struct Change
    {
        double seconds;
        Position position;
    };
    std::vector<Change> changes;
};

}
