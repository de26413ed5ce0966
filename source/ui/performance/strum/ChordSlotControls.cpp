#include "ui/performance/strum/ChordSlotControls.h"

#include "base/Language.h"
#include "ui/kit/Painting.h"

namespace norx
{

static void drawSlotGround (juce::Graphics& g, const juce::Component& button, bool highlighted, bool outlined)
{
    const auto area = button.getLocalBounds().toFloat();

    if (highlighted)
        drawHoverOverlay (g, button.getLocalBounds());

    g.setColour (juce::Colour (0x0fffffff));
    g.fillRoundedRectangle (area, Palette::cornerSize);

    if (outlined)
    {
        g.setColour (Palette::amber);
        g.drawRoundedRectangle (area.reduced (0.5f), Palette::cornerSize, 1.0f);
    }
}

//==============================================================================
DetectBgComponent::DetectBgComponent (const ControlSpec& spec)
    : ground (getCachedImage (BinaryData::DetectBG01_png)),
      captions (getCachedImage (isChinese() ? BinaryData::StrummerTitle03CN_png : BinaryData::StrummerTitle03EN_png))
{
    applySpec (*this, spec);
}

void DetectBgComponent::paint (juce::Graphics& g)
{
    drawImageAtHalfSize (g, 0, 0, ground);
    drawImageAtHalfSize (g, 10, 13, captions);
}

//==============================================================================
ChordPopupIndexButton::ChordPopupIndexButton (ControlContext context, const ControlSpec& spec,
                                              const juce::StringArray& names)
    : QvPopUpIndexButton (context, spec, names)
{
}

void ChordPopupIndexButton::paintButton (juce::Graphics& g, bool highlighted, bool)
{
    drawSlotGround (g, *this, highlighted, isMenuShowing());

    // The longest names, such as "madd9add11", are narrowed: cut off, several would read the same.
    g.setFont (font);
    g.setColour (textColour);
    g.drawFittedText (itemNames[getIndex()], getLocalBounds().reduced (1, 0), justification, 1, 0.5f);
}

//==============================================================================
ChordSelectButton::ChordSelectButton (ControlContext context, const ControlSpec& spec, QvRadioGroup& slots, int slot)
    : QvRadioButton (context, spec, &slots, slot)
{
    setButtonText (juce::String (slot + 1));
    setTextPosition (0, 0);
}

void ChordSelectButton::paintButton (juce::Graphics& g, bool highlighted, bool)
{
    drawSlotGround (g, *this, highlighted, getToggleState());
    drawText (g, getButtonText());
}

}
