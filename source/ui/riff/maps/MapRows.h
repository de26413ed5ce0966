#pragma once

#include "riff/model/QvRiffStrumBlock.h"
#include "ui/riff/maps/panes/RowLayouts.h"

namespace norx
{

/** Where a note map shows the riff's lanes, in pixels from its top. The piano roll shows the pitch lanes and the string
    view the string lanes; both have the strip of the legato and FX lanes at their foot. */
class MapRows
{
public:
    MapRows (const PianoKeyLayout&, const AuxRowLayout&, int mapHeight);
    MapRows (const StringRowLayout&, int topOfStrings, const AuxRowLayout&, int mapHeight);

    bool isPianoRoll() const { return byPitch; }
    int rowHeight() const { return heightOfRow; }

    /** As lane numbers, without the end. */
    juce::Range<int> getShownLanes() const;
    RowSpan laneBounds (int lane) const { return spans[(size_t) lane]; }

    /** -1 between the rows. */
    int laneAt (int y) const;
    int laneOf (const QvRiffNote& note) const { return note.laneIndex (byPitch); }

    juce::Range<int> lanesOf (const QvRiffStrumBlock&) const;
    RowSpan boundsOf (const QvRiffStrumBlock&) const;

    /** The lines above the legato row and above the FX row. */
    std::array<int, 2> getSeparators() const { return { strip[0].getStart(), strip[1].getStart() }; }

private:
    void placeStrip (const AuxRowLayout&, int mapHeight);

    bool byPitch;
    int heightOfRow;
    std::array<RowSpan, RiffLane::count> spans;
    std::array<RowSpan, 2> strip;
};

}
