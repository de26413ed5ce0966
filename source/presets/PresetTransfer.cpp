#include "presets/PresetTransfer.h"

#include "base/Platform.h"
#include "base/files/ReplaceFile.h"
#include "presets/PresetFolderNode.h"

namespace norx::transfer
{

static bool copyFile (const juce::File& source, const juce::File& destination)
{
    return replaceFile (destination, [&source] (juce::OutputStream& output) {
        juce::FileInputStream input (source);
        return input.openedOk() && output.writeFromInputStream (input, -1) == input.getTotalLength();
    });
}

/** Otherwise a link's real path is another. */
static bool leadsNowhere (const juce::File& file)
{
    return file.isSymbolicLink() && platform::getRealPath (file) == file.getFullPathName();
}

static bool copyFolder (const PresetFolderNode& source, const juce::File& newFolder)
{
    if (leadsNowhere (source.folder))       // on Windows such a link may be a folder
        return true;

    if (! source.folder.hasReadAccess() || newFolder.createDirectory().failed())
        return false;

    for (const auto& file : source.folder.findChildFiles (juce::File::findFiles, false))
        if (! leadsNowhere (file) && ! copyFile (file, newFolder.getChildFile ("./" + file.getFileName())))
            return false;

    return std::all_of (source.children.begin(), source.children.end(), [&newFolder] (const auto& child) {
        return copyFolder (child, newFolder.getChildFile ("./" + child.name));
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
    if (copyFolder (PresetFolderNode::scan (source, {}, false), newFolder) && putInPlace (newFolder, destination))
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
        if (file.getFileName().startsWithChar ('.') || leadsNowhere (file))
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
