#include "presets/PresetTransfer.h"

#include "base/files/ReplaceFile.h"

namespace norx::transfer
{

static bool copyFile (const juce::File& source, const juce::File& destination)
{
    return replaceFile (destination, [&source] (juce::OutputStream& output) {
        juce::FileInputStream input (source);
        return input.openedOk() && output.writeFromInputStream (input, -1) == input.getTotalLength();
    });
}

/** All that is below the folder, but for links that lead back up: there would be no end to them. */
static void addEntries (const juce::File& folder, juce::Array<juce::File>& entries)
{
    for (const auto& entry : folder.findChildFiles (juce::File::findFilesAndDirectories, false))
    {
        if (entry.isDirectory() && isSameOrInside (folder, entry))
            continue;

        entries.add (entry);
        addEntries (entry, entries);
    }
}

static bool copyFolder (const juce::File& source, const juce::File& newFolder)
{
    juce::Array<juce::File> entries;
    addEntries (source, entries);
    if (! source.hasReadAccess() || newFolder.createDirectory().failed())
        return false;

    return std::all_of (entries.begin(), entries.end(), [&] (const juce::File& entry) {
        const auto below = entry.getFullPathName().substring (source.getFullPathName().length());
        const juce::File target (newFolder.getFullPathName() + below);
        return entry.isDirectory() ? entry.hasReadAccess() && target.createDirectory().wasOk()
                                   : copyFile (entry, target);
    });
}

/** No system replaces a folder in one step: the old one waits beside the new one until that has its name. */
static bool putInPlace (const juce::File& newFolder, const juce::File& destination)
{
    if (! destination.exists())
        return newFolder.moveFileTo (destination);

    const auto old = destination.getNonexistentSibling();
    if (! destination.moveFileTo (old))
        return false;

    if (! newFolder.moveFileTo (destination))
    {
        old.moveFileTo (destination);
        return false;
    }

    old.deleteRecursively();
    return true;
}

bool isSame (const juce::File& a, const juce::File& b)
{
    const auto identifier = a.getFileIdentifier();
    return a == b
        || (identifier != 0 && identifier == b.getFileIdentifier()
            && a.getLastModificationTime() == b.getLastModificationTime());     // two disks count alike
}

bool isSameOrInside (const juce::File& file, const juce::File& folder)
{
    const auto parent = file.getParentDirectory();
    return isSame (file, folder) || (parent != file && isSameOrInside (parent, folder));
}

bool copy (const juce::File& source, const juce::File& destination)
{
    if (! source.isDirectory())
        return copyFile (source, destination);

    const auto newFolder = destination.getSiblingFile (".import").getNonexistentSibling();
    if (copyFolder (source, newFolder) && putInPlace (newFolder, destination))
        return true;

    newFolder.deleteRecursively();
    return false;
}

bool moveFile (const juce::File& source, const juce::File& destination)
{
    // The framework's move deletes the destination first, and between two disks doesn't notice a full one.
    if (isSame (source, destination) || ! copyFile (source, destination))
        return false;

    destination.setLastModificationTime (source.getLastModificationTime());
    source.deleteFile();        // one that can't be deleted has been copied
    return true;
}

bool mergeFolderInto (const juce::File& source, const juce::File& destination)
{
    auto files = source.findChildFiles (juce::File::findFiles, false);
    files.sort();
    auto copiedAll = true;

    for (const auto& file : files)
    {
        if (file.getFileName().startsWithChar ('.'))
            continue;

        auto target = destination.getChildFile ("./" + file.getFileName());
        for (int number = 1; target.exists(); ++number)
            target = destination.getChildFile ("./" + file.getFileNameWithoutExtension() + juce::String (number)
                                               + file.getFileExtension());

        copiedAll = copyFile (file, target) && copiedAll;
    }
    return copiedAll;
}

}
