#pragma once

#include <juce_audio_processors/juce_audio_processors.h>

namespace norx
{

struct Instrument;

/** Follows the host: its tempo, its play state, and for riff and tab its position. Audio thread.

    A player that follows the song sounds at the song's place, however that was reached: as if it had been played from
    the song's beginning. One that is started by hand behind its own end begins with its first bar, on a beat. */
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
    /** What the song does in a block; places in ticks. */
    struct Block
    {
        const juce::AudioPlayHead::PositionInfo& position;
        double quarterNotesPerSample, fromTick, toTick;
        bool startedNow = false, jumped = false;
    };

    void takeTempo (const juce::AudioPlayHead::PositionInfo&);
    bool noteWhereItGoesOn (const Block&, int numSamples);
    double getNextBeat (const Block&) const;
    void followWithTab (const Block&, bool beginsToFollow);
    void followWithRiff (const Block&, bool isBack, juce::MidiBuffer& generated);

    Instrument& instrument;
    bool hostWasPlaying = false;

    // Where the host is next unless it jumps. One of the two has to be right: loops are told only in beats.
    juce::int64 expectedSample = -1;
    juce::Range<double> expectedTicks;
    bool loopBeginsAgain = false;

    // Where in the song the players' first bars lie.
    double riffBegin = 0.0, tabBegin = 0.0;

    bool tabFollowed = false, tabPlayed = false; // in the block before
    bool tabIsSilenced = false;                  // turned off while the song rolls: until that starts anew
};

}
