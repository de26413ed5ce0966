#pragma once

#include <juce_audio_processors/juce_audio_processors.h>

namespace norx
{

struct Instrument;

/** Follows the host: its tempo, its play state, and for riff and tab its position. Audio thread. */
class HostTransport
{
public:
    using Position = juce::Optional<juce::AudioPlayHead::PositionInfo>;

    explicit HostTransport (Instrument& i) : instrument (i) {}

    /** Start of a block. Adds what the riff plays in it to the buffer. */
    void follow (const Position&, int numSamples, double hostRate, juce::MidiBuffer& generated);

    /** Many hosts let a block run over the end of their loop. Riff and tab would play on there and miss the loop's
        first notes, so such a block is played as two: this many samples, and the rest after returnToLoopStart(). */
    int getSamplesBeforeLoopEnd (const Position&, int numSamples, double hostRate) const;
    void returnToLoopStart (Position&);

    /** The players stop too, and every key is up. Those that follow the host start with it again. */
    void hostStopped();

private:
    void takeTempo (const juce::AudioPlayHead::PositionInfo&);
    void followWithTab (double quarterNotes);
    void followWithRiff (const juce::AudioPlayHead::PositionInfo&, double quarterNotes, bool startedNow, int numSamples,
                         double hostRate, juce::MidiBuffer& generated);

    Instrument& instrument;
    bool hostWasPlaying = false;
    double lastPpqPosition = 0.0;

    // Where the host is next unless it jumps. One of the two has to be right: loops are told only in beats.
    juce::int64 expectedSample = -1;
    juce::Range<double> expectedTicks;
    bool loopBeginsAgain = false;
};

}
