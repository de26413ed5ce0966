#pragma once

#include "ui/riff/views/RiffViewerLayout.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Lies over the whole viewer and draws the borders of its panes and the play cursor. Clicks pass through. */
class RiffViewerFrame final : public juce::Component
{
public:
    explicit RiffViewerFrame (const RiffViewerLayout&);

    /** Of its line. None shows while it lies outside the ruler. Repaints only the old and the new place. */
    void setPlayCursorX (int x);

    void paint (juce::Graphics&) override;

private:
    juce::Rectangle<int> getCursorArea() const;
    void repaintCursor();
    void paintBorders (juce::Graphics&) const;

    const RiffViewerLayout& layout;
    juce::Path marker;
    int cursorX = -1;
};

}
