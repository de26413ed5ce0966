/*
 * Declares a look built on JUCE's LookAndFeel_V3, which components call into while they paint and
 * lay themselves out. Hooks that aren't overridden here keep the behaviour of LookAndFeel_V3. A
 * component refers to its look without owning it, so the object behind getLabelLookAndFeel has to
 * outlive the components that use it.
 */
#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The dark look of QvLabel, of its text editor and of that editor's menu. */
class QvLookAndFeel : public juce::LookAndFeel_V3
{
public:
    QvLookAndFeel();

    static juce::TextLayout layoutPlainTooltipText (const juce::String& text, juce::Colour);
    void drawTooltip (juce::Graphics&, const juce::String& text, int width, int height) override;

    /* With the arrow buttons on, the bar reserves room for one at either end, and the thumb
       travels only between them. */
    bool areScrollbarButtonsVisible() override { return true; }
    int getDefaultScrollbarWidth() override { return 12; }
    void drawScrollbar (juce::Graphics&, juce::ScrollBar&, int x, int y, int width, int height, bool isVertical,
                        int thumbStart, int thumbSize, bool isMouseOver, bool isMouseDown) override;

    juce::Font getTextButtonFont (juce::TextButton&, int height) override;
    void drawButtonBackground (juce::Graphics&, juce::Button&, const juce::Colour&, bool highlighted,
                               bool down) override;
    void drawTextEditorOutline (juce::Graphics&, int width, int height, juce::TextEditor&) override;
    void drawComboBox (juce::Graphics&, int width, int height, bool isDown, int buttonX, int buttonY, int buttonWidth,
                       int buttonHeight, juce::ComboBox&) override;
    /* The slider takes ownership of the returned label. */
    juce::Label* createSliderTextBox (juce::Slider&) override;
    void drawTableHeaderBackground (juce::Graphics&, juce::TableHeaderComponent&) override;

    void drawPopupMenuBackground (juce::Graphics&, int width, int height) override;
    /* Only the height is written, so the width keeps the value that the caller passed in.
       Separators are as tall as other items. */
    void getIdealPopupMenuItemSize (const juce::String&, bool, int, int&, int& height) override { height = 15; }

    void drawDocumentWindowTitleBar (juce::DocumentWindow&, juce::Graphics&, int width, int height, int spaceX,
                                     int spaceWidth, const juce::Image* icon, bool onLeft) override;
    /* The window takes ownership of the returned button. */
    juce::Button* createDocumentWindowButton (int type) override;
    void positionDocumentWindowButtons (juce::DocumentWindow&, int x, int y, int width, int height,
                                        juce::Button* minimise, juce::Button* maximise, juce::Button* close,
                                        bool onLeft) override;
};

QvLookAndFeel& getLabelLookAndFeel();

}
