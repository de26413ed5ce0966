#pragma once

#include "ui/riff/maps/MapGestures.h"

namespace norx
{

/** Drags the top or the bottom of a strum: it strikes more strings or fewer, but at least two. The other selected
    strums gain or lose as many, where their chords allow it. */
class StrumBlockDrag final : public MapGesture
{
public:
    StrumBlockDrag (RiffMapBase&, juce::Point<int> pressed, const StrumBlockPtr& anchor, Edge);
    void dragTo (juce::Point<int>) override;

private:
    /** A strum as the press found it. */
    struct Strum
    {
        explicit Strum (const StrumBlockPtr&);

        StrumBlockPtr block;
        FixedList<int, 6> strings;      // those that its chord sounds
        int first = 0, last = -1;       // the places among these of the outermost struck ones
    };

    int findPlace (int dy) const;
    void moveEdge (const Strum&, int places);

    std::vector<Strum> strums;          // the pressed one first
    const bool movesTop;
    int placesMoved = 0;
};

}
