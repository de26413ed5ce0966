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
};

QvLookAndFeel& getLabelLookAndFeel();

}
