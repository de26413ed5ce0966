/*
 * Turns a vertical drag of a strum's edge into a new upper or lower string bound. The constructor
 * records which of their chords' strings the selected strums strike; each step of the drag
 * compares the pointer with this record, not with the previous step, and applies the resulting
 * number of places to every strum in a restarted transaction.
 */
#include "ui/riff/maps/StrumBlockDrag.h"

namespace norx
{

// The block's bounds are themselves not struck. With strings 0 to 5 sounding and bounds of 1 and
// 5, first becomes 2 and last becomes 4.
StrumBlockDrag::Strum::Strum (const StrumBlockPtr& strum) : block (strum), strings (block->getChord().soundingStrings())
{
    for (const int string : strings)
    {
        first += string <= block->getLowerString() ? 1 : 0;
        last += string < block->getUpperString() ? 1 : 0;
    }
}

StrumBlockDrag::StrumBlockDrag (RiffMapBase& mapToUse, juce::Point<int> pressed, const StrumBlockPtr& anchor, Edge edge)
    : MapGesture (mapToUse, pressed), strums { Strum (anchor) }, movesTop (edge == Edge::first)
{
    for (const auto& block : context.selection.strumBlocks)
        if (block != anchor && ! block->isStroke())
            strums.emplace_back (block);
}

void StrumBlockDrag::dragTo (juce::Point<int> pointer)
{
    const auto& anchor = strums.front();
    const int place = findPlace (pointer.y - press.y);
    // Keeps two strings struck: with first at 1 and last at 3, dragging the top to place 0 gives
    // max (0, 2) - 3, so it moves by -1.
    const int places =
        movesTop ? std::max (place, anchor.first + 1) - anchor.last : std::min (place, anchor.last - 1) - anchor.first;

    if (std::exchange (placesMoved, places) != places)
    {
        context.commands.restartTransaction ("Modify Strum");

        if (places != 0)
            for (const auto& strum : strums)
                moveEdge (strum, places);

        selectionWasEdited();
    }

    autoScroll (pointer, Axis::vertical);
}

/** Among the pressed strum's sounding strings: the one that its edge has been dragged to. */
int StrumBlockDrag::findPlace (int dy) const
{
    const auto rows = map.getRows();
    const auto& strings = strums.front().strings;
    // If no sounding string is struck, last can be -1 or first can lie past the end.
    const int from = std::clamp (movesTop ? strums.front().last : strums.front().first, 0, (int) strings.size() - 1);

    const auto distance = [&] (int string) {
        // The piano roll has no string rows, so three rows of travel count as one string: with
        // rows 10 high, 60 pixels upwards mean two strings higher.
        if (rows.isPianoRoll())
            return std::abs (strings[(size_t) from] - dy / (3 * rows.rowHeight()) - string);

        const auto topOf = [&] (int s) { return rows.laneBounds (RiffLane::ofString (s)).getStart(); };
        return std::abs (topOf (strings[(size_t) from]) + dy - topOf (string));
    };

    return (int) (std::ranges::min_element (strings, {}, distance) - strings.begin());
}

void StrumBlockDrag::moveEdge (const Strum& strum, int places)
{
    const int count = (int) strum.strings.size();
    const int first = strum.first + (movesTop ? 0 : places), last = strum.last + (movesTop ? places : 0);

    // A strum that cannot follow by the full number of places stays as it was, rather than going
    // part of the way.
    if (first < 0 || first >= last || last >= count)
        return;

    // The bounds are the nearest sounding strings that are left out.
    if (movesTop)
        context.commands.setStrumBlockProperty (strum.block, RiffPropertyId::strumUpperString,
                                                last + 1 < count ? strum.strings[(size_t) last + 1] : numRiffStrings);
    else
        context.commands.setStrumBlockProperty (strum.block, RiffPropertyId::strumLowerString,
                                                first > 0 ? strum.strings[(size_t) first - 1] : -1);
}

}
