/*
 * Draws a line for each string and takes its rows and height from the left pane, which it holds by
 * reference and which must therefore outlive it.
 */
#include "ui/riff/maps/StringMap.h"

namespace norx
{

StringMap::StringMap (RiffEditorContext& contextToUse, StringViewLeftPane& pane)
    : RiffMapBase (contextToUse), leftPane (pane)
{
    setTitle (juce::translate ("__stringMap"));
    setHelpText (juce::translate ("__stringMapHelp"));
}

StringMap::~StringMap() = default;

MapRows StringMap::getRows() const { return leftPane.getRows(); }

void StringMap::paintRows (juce::Graphics& g) const
{
    const auto rows = getRows();
    paintGridLines (g, context.getColours());

    for (int string = 0; string < numRiffStrings; ++string)
    {
        // The middle of the lane: one that starts at 40, with rows 20 high, has its line at 50.
        const int y = rows.laneBounds (RiffLane::ofString (string)).getStart() + rows.rowHeight() / 2;
        paintBand (g, { y, y + 1 }, context.getColours().stringLine);
    }
}

}
