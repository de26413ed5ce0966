#pragma once

#include "riff/edit/RiffEditCommands.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** All the riff's notes as small bars, over the octaves that it uses. The picture is kept, so that scrolling draws no
    note; it is drawn anew after every edit. Message thread. */
class RiffThumbnail final : public juce::Component, private juce::ChangeListener
{
public:
    explicit RiffThumbnail (RiffEditCommands&);
    ~RiffThumbnail() override;

    void paint (juce::Graphics&) override;

private:
    void changeListenerCallback (juce::ChangeBroadcaster*) override { repaint(); }

    RiffEditCommands& commands;
};

}
