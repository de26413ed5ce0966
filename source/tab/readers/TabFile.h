#pragma once

#include "base/SharedValues.h"
#include "tab/readers/TabLimits.h"

#include <memory>

/** The way from a file to a song. Any thread but the audio thread. */
namespace norx
{

/** The content tells the format. Null when it is no tab, or damaged. */
std::unique_ptr<QvTabSong> readTabSong (TabBytes file);

/** A song without a title gets the file's name. */
std::unique_ptr<QvTabSong> readTabFile (const juce::File&);

/** The songs that are open in this process: instances with the same one share it, through juce::SharedResourcePointer. */
class OpenTabs
{
public:
    /** As readTabFile() does. */
    std::shared_ptr<const QvTabSong> read (const juce::File&);

private:
    /** A song is known by its file's content and name, so that a changed file is another song. */
    SharedValues<std::pair<juce::MemoryBlock, juce::String>, QvTabSong> songs;
};

}
