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

    //==== left to the controls
    void drawButtonBackground (juce::Graphics&, juce::Button&, const juce::Colour&, bool, bool) override {}
    void fillTextEditorBackground (juce::Graphics&, int, int, juce::TextEditor&) override {}
    void drawTextEditorOutline (juce::Graphics&, int, int, juce::TextEditor&) override {}
    void drawComboBox (juce::Graphics&, int, int, bool, int, int, int, int, juce::ComboBox&) override {}
    void drawLinearSlider (juce::Graphics&, int, int, int, int, float, float, float, juce::Slider::SliderStyle,
                           juce::Slider&) override
    {
    }
    void drawDocumentWindowTitleBar (juce::DocumentWindow&, juce::Graphics&, int, int, int, int, const juce::Image*,
                                     bool) override
    {
    }

    //==== menus
    juce::Font getPopupMenuFont() override;
    void drawPopupMenuBackground (juce::Graphics&, int width, int height) override;
    void drawPopupMenuItem (juce::Graphics&, const juce::Rectangle<int>& area, bool isSeparator, bool isActive,
                            bool isHighlighted, bool isTicked, bool hasSubMenu, const juce::String& text,
                            const juce::String& shortcut, const juce::Drawable* icon, const juce::Colour*) override;
    void drawPopupMenuSectionHeader (juce::Graphics&, const juce::Rectangle<int>&, const juce::String&) override;
    void getIdealPopupMenuItemSize (const juce::String&, bool isSeparator, int, int& width, int& height) override;

    //==== combo boxes and labels
    juce::Font getComboBoxFont (juce::ComboBox&) override;
    void positionComboBoxText (juce::ComboBox&, juce::Label&) override;
    juce::PopupMenu::Options getOptionsForComboBoxPopupMenu (juce::ComboBox&, juce::Label&) override;
    juce::Font getLabelFont (juce::Label&) override;
    void drawLabel (juce::Graphics&, juce::Label&) override;

    //==== tooltips: their window must not be opaque, since the balloon doesn't fill it
    juce::Rectangle<int> getTooltipBounds (const juce::String&, juce::Point<int>, juce::Rectangle<int>) override;
    void drawTooltip (juce::Graphics&, const juce::String& text, int width, int height) override;

    //==== the rest
    int getDefaultScrollbarWidth() override { return 15; }
    void drawScrollbar (juce::Graphics&, juce::ScrollBar&, int x, int y, int width, int height, bool isVertical,
                        int thumbStart, int thumbSize, bool isMouseOver, bool isMouseDown) override;
    juce::Font getTextButtonFont (juce::TextButton&, int height) override;
    juce::Slider::SliderLayout getSliderLayout (juce::Slider&) override;
    juce::AlertWindow* createAlertWindow (const juce::String& title, const juce::String& message,
                                          const juce::String& first, const juce::String& second,
                                          const juce::String& third, juce::MessageBoxIconType, int numButtons,
                                          juce::Component* associated) override;

protected:
    static void drawLabelText (juce::Graphics&, const juce::Label&, const juce::Font&);

private:
    juce::Image tickImage;
    int tooltipQuadrant = 0;        // bit 0: right half, bit 1: lower half
};

QvLookAndFeelV1& getLookAndFeelV1();

/** The look that a component draws with if it is of this family, else that of the pages. */
QvLookAndFeelV1& findLookAndFeelV1 (const juce::Component&);

}
