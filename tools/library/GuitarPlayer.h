#pragma once
#include "StringPluck.h"

namespace norx
{

/** A finished recording and its landmarks, in frames. */
struct Recording
{
    std::vector<float> audio;
    int attackFrames = 0;            // end of the pick's attack
    int cueStart = 0, relPos = 0;    // where a legato step, and where a longer slide, enters
    int arrival = 0;                 // of a legato step at its note: a hammer-on or pull-off enters here
};

/** Plays single notes on the modelled guitar. Thread-safe: a recording depends only on what is asked for and on the
    seed. */
class GuitarPlayer
{
public:
    enum class Hand { pick, fingers };

    GuitarPlayer (const Pickup& pickup, Hand hand, juce::int64 seed);

    /** Layer 0 is the hardest stroke, 2 the softest, and there are all between them. Takes count from 0 to 7.
        For a natural harmonic the note is its root note, an octave below its sound. A hammer-on is recorded as the
        step of a slide up to its note, a pull-off as that of a slide down. */
    Recording play (Articulation articulation, int string, int note, double layer, int take) const;

    /** How long that recording will be. */
    double getSeconds (Articulation articulation, const StringNote& note) const;

    /** Seconds before a picked recording speaks, a little less on low strings and more on high ones. The engine usually
        begins 35 ms in, and hears the pick come down. */
    static constexpr double pickTime = 0.042;
    /** Seconds after which the new pitch begins in a legato step. */
    static constexpr double legatoTime = 0.040;

private:
    /** What a stroke sets in motion. */
    struct PickedNote
    {
        StringNote note; // the speaking length
        StringModes modes;
        PitchCurve slide;
    };

    juce::Random chanceFor (Articulation articulation, int pitch, double layer, int take) const;
    Stroke strokeFor (Articulation articulation, const StringNote& note, double layer, juce::Random& random) const;
    StringModes ringing (const StringNote& note, double seconds, juce::Random& random) const;
    PickedNote prepare (Articulation articulation, const StringNote& note, const Stroke& stroke,
                        juce::Random& random) const;
    void pick (PickupSignal& signal, const PickedNote& picked, const Stroke& stroke, juce::Random& random) const;

    std::vector<float> strike (Articulation articulation, const StringNote& note, double layer, int take,
                               double seconds) const;
    double placeGain (const StringNote& note) const;

    Recording playPicked (Articulation articulation, const StringNote& note, double layer, int take) const;
    Recording playLegato (bool upwards, const StringNote& note, juce::Random& random) const;
    Recording playSlideOut (const StringNote& note, juce::Random& random) const;
    Recording playRelease (const StringNote& note, juce::Random& random) const;

    const Pickup pickup;
    const Hand hand;
    const juce::int64 seed;
};

}
