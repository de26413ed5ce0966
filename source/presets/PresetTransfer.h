#pragma once

#include <juce_core/juce_core.h>

/** Files and folders on their way into a library. What is at the destination gives way only when all that replaces
    it is on the disk; after a false result it is as it was, and so is the source. Nothing here asks. */
namespace norx::transfer
{

/** Also by way of links and mounts: a file that is moved onto itself would be lost. */
bool isSame (const juce::File&, const juce::File&);
bool isSameOrInside (const juce::File& file, const juce::File& folder);

/** A file, or a folder with everything in it. A file never replaces a folder. What links lead to comes too, each folder
    once; those that lead up or nowhere are left out. */
[[nodiscard]] bool copy (const juce::File& source, const juce::File& destination);

[[nodiscard]] bool moveFile (const juce::File& source, const juce::File& destination);

/** Copies the folder's own files, but for those that begin with a dot. A name that is taken gets a number. Goes on
    after a file that fails. */
[[nodiscard]] bool mergeFolderInto (const juce::File& source, const juce::File& destination);

}
