#pragma once

#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/page/pane/RightPanelScrollBar.h"

namespace norx
{

/** A column of the right pane that may be taller than its place, with a slim scroll bar. The column outlives it. */
class ScrollingPane final : public juce::Component
{
public:
    explicit ScrollingPane (QvViewPortContentComponent& column);

    /** One step, however far the wheel turned. */
    void scroll (const juce::MouseWheelDetails&);

    /** After the column's height has changed. */
    void updateRange();

    void resized() override;

private:
    RightPanelScrollBar bar;
    QvViewport viewport;
};

}
