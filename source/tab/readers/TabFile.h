#pragma once

#include "tab/readers/TabLimits.h"

#include <memory>

/** The way from a file to a song. Any thread but the audio thread. */
namespace norx
{

/** The content tells the format. Null when it is no tab, or damaged. */
std::unique_ptr<QvTabSong> readTabSong (TabBytes file);

/** A song without a title gets the file's name. */
std::unique_ptr<QvTabSong> readTabFile (const juce::File&);

}
