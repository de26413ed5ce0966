#pragma once

#include "ui/riff/views/RiffScrollBar.h"
#include "ui/riff/views/RiffThumbnail.h"

namespace norx
{

/** The horizontal bar of all that lies along the time line, with a picture of the riff that follows its edits. */
class RiffThumbnailScrollBar final : public RiffScrollBar
{
public:
    explicit RiffThumbnailScrollBar (RiffEditCommands&);

    /** For what changes past the edit commands, such as the host's tempo or an automated tuner. */
    void requestFullRender() { thumbnail.repaint(); }

    /** Also after a zoom, which changes the share of the panes' margins. */
    void resized() override;
    void paintOverChildren (juce::Graphics&) override;

private:
    RiffThumbnail thumbnail;
};

}
