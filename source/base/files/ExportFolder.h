#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** Where the files lie that are dragged out of the window: the product's folder among the temporary files, which all
    users of a computer may share. Any thread but the audio thread, one at a time. */
class ExportFolder
{
public:
    explicit ExportFolder (const juce::File& parent = juce::File::getSpecialLocation (juce::File::tempDirectory));
    ~ExportFolder();

    /** Takes a legal file name. The file is no link; where the usual place is somebody else's, it lies in a folder
        that only this object knows. */
    juce::File makeRoomFor (const juce::String& fileName);

    /** The file goes when this object does. */
    void deleteAtEnd (const juce::File& file) { passingFiles.addIfNotAlreadyThere (file); }

private:
    const juce::File usualFolder, privateFolder;
    juce::Array<juce::File> passingFiles;

    JUCE_DECLARE_NON_COPYABLE (ExportFolder)
};

}
