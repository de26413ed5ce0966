#pragma once
#include "GuitarPlayer.h"

namespace norx
{

/** Plays what a guitar sounds like between the notes: dead strings, scrapes, knocks and squeaks. Thread-safe like
    GuitarPlayer. */
class NoisePlayer
{
public:
    explicit NoisePlayer (juce::int64 seed);

    /** The group's id says which noise; the note matters to the fret noise only. */
    Recording play (int groupId, int note, int take) const;

private:
    struct Strum;

    void strum (PickupSignal& signal, const Strum& strum, juce::Random& random) const;
    std::vector<float> playFretNoise (int note, juce::Random& random) const;
    std::vector<float> playPickScrape (juce::Random& random) const;
    std::vector<float> playNeckSlide (bool upAndDown, juce::Random& random) const;
    std::vector<float> playTremoloArm (double attack, juce::Random& random) const;

    const juce::int64 seed;
};

}
