#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The transparent window around a WhiteComponent, resized at its right and bottom edges. Closing it, also with
    Escape, only hides it: its owner deletes it. */
class QvWindowWhite : public juce::DocumentWindow
{
public:
    explicit QvWindowWhite (const juce::String& title);

    /** The user may resize it between this and the display's size, which is smaller at times. */
    void setLeastSize (int width, int height);

    void closeButtonPressed() override;
    bool keyPressed (const juce::KeyPress&) override;
    juce::BorderSize<int> getBorderThickness() override;
    juce::BorderSize<int> getContentComponentBorder() override;
};

}
