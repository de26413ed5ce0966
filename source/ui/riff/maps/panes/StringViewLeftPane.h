#pragma once

#include "ui/riff/common/RiffEditorContext.h"
#include "ui/riff/maps/MapRows.h"
#include "ui/riff/maps/panes/AuxComponent.h"
#include "ui/riff/maps/panes/StringDotsComponent.h"

namespace norx
{

/** The names of the open strings beside the string view, which takes its rows from here. A click on a string's dot
    selects its notes. The viewer gives it its bounds. */
class StringViewLeftPane final : public juce::Component
{
public:
    explicit StringViewLeftPane (RiffEditorContext&);
    ~StringViewLeftPane() override;

    /** 1 suits a height of 222. */
    void setVerticalScale (float);

    MapRows getRows() const;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    AuxComponent rowStrip;
    StringDotsComponent stringDots;
};

}
