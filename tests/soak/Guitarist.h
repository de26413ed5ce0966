#pragma once

#include "Track.h"
#include "support/ui/Monkey.h"

namespace norx
{

/** Sits at the instances' windows. Half of the time a monkey, and otherwise does with the mouse what a monkey would
    seldom get done: loads, plays, converts and exports. Message thread. */
class Guitarist
{
public:
    Guitarist (std::uint32_t seed, Tally&);
    ~Guitarist();

    /** A few steps in the track's open window and in those that it opens. It may be closed afterwards. */
    void takeTurn (Track&);

    /** While no window is open: counts the exports, and forgets all that would look like a leak. */
    void tidyUp();

private:
    class Turn;

    juce::Random dice;
    Tally& tally;
    std::optional<ScriptedUser> user { std::in_place };
    const juce::File exports;
    juce::Array<juce::File> files;              // that it may open
};

}
