#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** Where the files lie that are dragged out of the window, each in a new folder. So one that another program is still
    to read stays as it is, and nobody can have left a link at its place. Any thread but the audio thread, one at a
    time. */
class ExportFolder
{
public:
    /** Among the temporary files; in the user's documents where the host's songs refer to what was dropped. */
    ExportFolder();
    explicit ExportFolder (juce::File place) : parent (std::move (place)) {}

    ~ExportFolder();

    /** Takes a legal file name. */
    juce::File makeRoomFor (const juce::String& fileName);

    /** The file goes when this object does, unless the host's songs refer to it. */
    void deleteAtEnd (const juce::File& file);

private:
    const juce::File parent;
    juce::Array<juce::File> folders, passingFiles;

    JUCE_DECLARE_NON_COPYABLE (ExportFolder)
};

}
