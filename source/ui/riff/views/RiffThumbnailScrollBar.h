#pragma once

#include "riff/edit/RiffEditCommands.h"
#include "ui/riff/views/RiffScrollBar.h"
#include "ui/riff/views/RiffThumbnail.h"

namespace norx
{

/** The horizontal bar of all that lies along the time line, with a picture of the riff that follows its edits. */
class RiffThumbnailScrollBar final : public RiffScrollBar
{
public:
    explicit RiffThumbnailScrollBar (RiffEditCommands&);
    ~RiffThumbnailScrollBar() override;

    /** For what no edit command reports: another riff, length or tuning. */
    void requestFullRender()                    { thumbnail.requestFullRender(); }

    /** Also after a zoom, which changes the share of the panes' margins. */
    void resized() override;
    void paintOverChildren (juce::Graphics&) override;

private:
    RiffEditCommands& commands;
    RiffThumbnail thumbnail;
};

}
