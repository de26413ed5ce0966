#include "ui/riff/maps/PianoRollMap.h"

#include "ui/riff/maps/StringPaths.h"

namespace norx
{

PianoRollMap::PianoRollMap (RiffEditorContext& contextToUse, PianoRollViewLeftPane& pane)
    : RiffMapBase (contextToUse), leftPane (pane)
{
    setTitle (juce::translate ("__pianoRollMap"));
    setHelpText (juce::translate ("__pianoRollMapHelp"));
}

PianoRollMap::~PianoRollMap() = default;

MapRows PianoRollMap::getRows() const { return leftPane.getRows(); }

void PianoRollMap::paintRows (juce::Graphics& g) const
{
    const auto rows = getRows();
    const auto& colours = context.getColours();

    for (int note = lowestRiffNote; note <= highestRiffNote; ++note)
    {
        const auto row = rows.laneBounds (note - lowestRiffNote);

        if (! isWhiteKey (note))
            paintBand (g, row, colours.blackKeyRow);
        else if (isWhiteKey (note - 1))     // below C and F no dark row sets the white ones apart
            paintBand (g, { row.getEnd(), row.getEnd() + 1 }, note % 12 == 0 ? colours.beatLine : colours.stepLine);
    }

    paintGridLines (g, colours);

    if (context.settings.riffConnectNotes)
        for (int string = 0; string < numRiffStrings; ++string)
            paintStringPath (g, *this, string);
}

}
