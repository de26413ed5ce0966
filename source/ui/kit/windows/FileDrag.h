#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Offers copies of files to whatever the mouse goes to next: other programs and other windows of ours, but not the one
    that they come from. Call it on the message thread, from the source's mouseDrag. */
void dragFilesOut (juce::Component& source, const juce::StringArray& paths);

}
