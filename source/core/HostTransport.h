#pragma once

#include <juce_audio_processors/juce_audio_processors.h>

namespace norx
{

struct Instrument;

/** Follows the host: its tempo, its play state, and for riff and tab its position. Audio thread. */
class HostTransport
{
public:
    explicit HostTransport (Instrument& i) : instrument (i) {}

    /** Start of a block. Adds what the riff plays in it to the buffer. */
    void follow (juce::AudioPlayHead* playHead, int numSamples, double hostRate, juce::MidiBuffer& generated);

private:
    void takeTempo (const juce::AudioPlayHead::PositionInfo&);
    void hostStopped();
    void followWithTab (double quarterNotes);
    void followWithRiff (const juce::AudioPlayHead::PositionInfo&, double quarterNotes, bool startedNow, int numSamples,
                         double hostRate, juce::MidiBuffer& generated);

    Instrument& instrument;
    bool hostWasPlaying = false;
    double lastPpqPosition = 0.0;
    juce::int64 expectedSample = -1;         // where the host is next unless it jumps
};

}
