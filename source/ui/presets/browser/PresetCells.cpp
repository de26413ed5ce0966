/*
 * Draws the table's texts with a margin at both sides, and keeps the stars of a row in step with
 * the rating that was last stored.
 */
#include "ui/presets/browser/PresetCells.h"

#include "ui/kit/looks/Typefaces.h"

namespace norx
{

PresetTextCell::PresetTextCell()
    : ReadonlyLabelAccessible (bodyFontSpecEnglish.createFont(), juce::Colours::black, juce::Justification::centredLeft)
{
}

void PresetTextCell::paint (juce::Graphics& g)
{
    // Clipped before the origin moves, because both calls count from the origin of the moment.
    g.reduceClipRegion (getLocalBounds().reduced (4, 0));
    g.setOrigin (4, 0);
    ReadonlyLabelAccessible::paint (g);
}

void PresetRatingCell::show (const PresetRecord& record)
{
    // A refresh of the table during a drag must not reset the stars under the mouse.
    if (isDragging() && record.file == file)
        return;

    file = record.file;
    setRating ((int) std::min (record.rating, 5.0f));
    // Read back, so that a record's 3.7, shown as 3, doesn't count as a change on a mere click.
    stored = getRating();
}

void PresetRatingCell::mouseUp (const juce::MouseEvent& e)
{
    QvStarsV4::mouseUp (e);

    if (getRating() != stored && store (file, getRating()))
        stored = getRating();

    setRating (stored);
}

}
