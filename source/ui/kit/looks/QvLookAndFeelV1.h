#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The look of the pages. Buttons, boxes and sliders draw themselves from pictures, so the framework's drawing of them
    is off; menus, labels, scroll bars and tooltips are drawn here. */
class QvLookAndFeelV1 : public juce::LookAndFeel_V3
{
public:
    QvLookAndFeelV1();

    /** What text sliders and value labels write with. */
    virtual juce::Font getValueFont();
    virtual juce::Colour getValueTextColour();

    juce::Font getPopupMenuItemFont (const juce::String& text);
    static juce::TextLayout layoutTooltipText (const juce::String& text, juce::Colour);

    /** Its spike points to where the mouse was when the last tooltip was placed. */
    juce::Path createTooltipBalloon (float width, float height) const;

private:
    juce::Image tickImage;
    int tooltipQuadrant = 0;        // bit 0: right half, bit 1: lower half
};

QvLookAndFeelV1& getLookAndFeelV1();

/** The look that a component draws with if it is of this family, else that of the pages. */
QvLookAndFeelV1& findLookAndFeelV1 (const juce::Component&);

}
