#include "ui/riff/page/pane/RightPanelScrollBar.h"

#include "ui/kit/looks/Palette.h"
#include "ui/riff/views/RiffScrollBar.h"

namespace norx
{

void RightPanelScrollBar::paint (juce::Graphics& g)
{
    const auto thumb = getThumbPixelRange (*this);

    g.fillAll (Palette::darkGround);
    g.setColour (getThumbColour (*this));
    g.fillRoundedRectangle (0.0f, thumb.getStart(), (float) getWidth(), thumb.getLength(), Palette::cornerSize);
}

void RightPanelScrollBar::mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails& wheel)
{
    scrollByWheel (*this, wheel);
}

}
