#pragma once
#include "Audio.h"

#include <functional>
#include <span>
#include <vector>

namespace norx
{

/** One way in which a string vibrates: a sine that dies away. */
struct StringMode
{
    int number = 1;              // half waves on the string
    double frequency = 0;        // Hz
    double amplitude = 0;        // displacement
    double decay = 0;            // 1/s
    double phase = 0;            // of the cosine at the start
};

/** Pitch and speaking length while a note glides: semitones from the note, until the time at which it has arrived. */
struct PitchCurve
{
    std::function<double (double seconds)> semitones;
    double end = 0;
    bool movesFinger = true;     // false: the tension changes, not the length
};

/** What the pickup hears of a string, while it is put together: vibrations and noises add up, then
    finish() gives the signal at the guitar's output. Times are seconds, lengths of string mm. */
class PickupSignal
{
public:
    PickupSignal (const Pickup& pickup, double duration);

    void addString (std::span<const StringMode> modes, double length, double startTime, const PitchCurve& curve = {});

    /** Moves the string slowly from rest to the modes' shape, as the pick does before it lets go. */
    void addPull (std::span<const StringMode> modes, double length, double releaseTime, double pullTime);

    void addNoise (const NoiseBurst& burst, double startTime, juce::Random& random);

    /** Adds any movement of the string, given as its speed. */
    void addSpeed (std::span<const float> movement, double startTime);

    std::vector<float> finish();

private:
    const Pickup pickup;
    std::vector<float> displacement, speed;
};

}
