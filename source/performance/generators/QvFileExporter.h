#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** Something that can be dragged out of the window as a file. Message thread. */
class QvFileExporter
{
public:
    virtual ~QvFileExporter() = default;

    /** The path of the file that was just written; empty when there is none. */
    virtual juce::String exportToFile (int kind) = 0;
};

}
