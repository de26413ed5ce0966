/*
 * Maps lanes to vertical pixel spans and back, for a map with pitch rows or string rows, each
 * above a strip of two extra rows at the bottom. The constructors fill the spans once; the queries
 * only read them.
 */
#include "ui/riff/maps/MapRows.h"

namespace norx
{

MapRows::MapRows (const PianoKeyLayout& keys, const AuxRowLayout& aux, int mapHeight)
    : byPitch (true), heightOfRow ((int) keys.semitoneHeight)
{
    std::ranges::copy (keys.rows, spans.begin());
    placeStrip (aux, mapHeight);
}

MapRows::MapRows (const StringRowLayout& strings, int topOfStrings, const AuxRowLayout& aux, int mapHeight)
    : byPitch (false), heightOfRow (StringRowLayout::rowHeight)
{
    // Only the string lanes are placed here; the pitch lanes keep empty spans, and getShownLanes()
    // leaves them out.
    for (int string = 0; string < numRiffStrings; ++string)
        spans[RiffLane::ofString (string)] = strings.rows[string] + topOfStrings;

    placeStrip (aux, mapHeight);
}

void MapRows::placeStrip (const AuxRowLayout& aux, int mapHeight)
{
    for (size_t row = 0; row < strip.size(); ++row)
    {
        // With a map 600 high and a strip of 60, a strip row from 0 to 30 lands at 540 to 570. A
        // lane 20 high is centred in it at 545 to 565, while laneAt() still accepts the full row.
        strip[row] = aux.rows[row] + (mapHeight - aux.getHeight());
        const int top = strip[row].getStart() + (strip[row].getLength() - heightOfRow) / 2;
        spans[RiffLane::legato + row] = RowSpan::withStartAndLength (top, heightOfRow);
    }
}

juce::Range<int> MapRows::getShownLanes() const
{
    return { byPitch ? 0 : RiffLane::legato, byPitch ? RiffLane::firstString : RiffLane::count };
}

int MapRows::laneAt (int y) const
{
    if (y >= strip[0].getStart())
        return strip[0].contains (y) ? RiffLane::legato : strip[1].contains (y) ? RiffLane::fx : -1;

    if (! byPitch)
    {
        for (int lane = RiffLane::count; --lane >= RiffLane::firstString;)
            if (spans[lane].contains (y))
                return lane;

        return -1;
    }

    // The outermost pitches also take the room that is left above and below the rows.
    int lane = 0;

    // Pitch lanes rise as y falls, so this climbs until a row begins at or above the pointer.
    // Below the lowest row it stops at once, at lane 0.
    while (lane < RiffLane::numPitches - 1 && y < spans[lane].getStart())
        ++lane;

    return y > 0 ? lane : -1;
}

juce::Range<int> MapRows::lanesOf (const QvRiffStrumBlock& block) const
{
    if (! byPitch)
        return block.getStringSpan() + RiffLane::firstString;

    const auto laneOfNote = [] (int note) { return std::clamp (note - lowestRiffNote, 0, RiffLane::numPitches - 1); };
    const int lowest = laneOfNote (block.getLowestNoteNumber());
    // The end is exclusive, hence the 1: notes 3 and 15 above the lowest give lanes 3 up to 16.
    // Notes outside the range are clamped to the nearest lane, so at least one remains.
    return { lowest, std::max (lowest, laneOfNote (block.getHighestNoteNumber())) + 1 };
}

RowSpan MapRows::boundsOf (const QvRiffStrumBlock& block) const
{
    const auto lanes = lanesOf (block);
    // The union does not depend on which of the two lanes lies higher on the screen.
    return laneBounds (lanes.getStart()).getUnionWith (laneBounds (lanes.getEnd() - 1));
}

}
