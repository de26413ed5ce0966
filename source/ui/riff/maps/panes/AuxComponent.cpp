/*
 * Lays out a strip of rows for a given scale and paints a framed icon in each, keeping the layout
 * because its own height and the painting both depend on it.
 */
#include "ui/riff/maps/panes/AuxComponent.h"

#include "ui/kit/Pictures.h"
#include "ui/riff/common/EditorImageSet.h"

namespace norx
{

void AuxComponent::setScale (float scale)
{
    layout = layoutAuxRows (scale);
    setSize (74, layout.getHeight());
}

void AuxComponent::paint (juce::Graphics& g)
{
    constexpr int iconSize = 20;
    g.setColour (juce::Colour (0xff5a5a5a));

    for (int row = 0; row < (int) layout.rows.size(); ++row)
    {
        const auto span = layout.rows[(size_t) row];
        // Centres the icon, but in a row lower than the icon it starts at the row's top.
        const int top = span.getStart() + std::max (0, span.getLength() - iconSize) / 2;
        const juce::Rectangle<int> icon (getWidth() - 30, top, iconSize, iconSize);

        g.drawRoundedRectangle (icon.toFloat().reduced (0.5f), 1.5f, 1.0f);
        drawImageAtHalfSize (g, icon.getX(), icon.getY(), getEditorImageSet().getAuxLaneIcon (row));
    }
}

}
