#include "base/files/ExportFolder.h"

#include "base/files/QvAppInfo.h"

namespace norx
{

ExportFolder::ExportFolder (const juce::File& parent)
    : usualFolder (parent.getChildFile (getAppInfo().getProductCode())),
      privateFolder (usualFolder.getFullPathName() + "-" + juce::Uuid().toString())
{
}

ExportFolder::~ExportFolder()
{
    for (const auto& file : passingFiles)
        if (file.existsAsFile())
            file.deleteFile();

    privateFolder.deleteFile();                          // only if it is empty
}

juce::File ExportFolder::makeRoomFor (const juce::String& fileName)
{
    const auto child = "./" + fileName;                  // alone, "~ann" would be somebody's home
    const auto file = usualFolder.getChildFile (child);

    // Whoever left a link here would choose which of the user's files is overwritten.
    if (usualFolder.createDirectory() && usualFolder.isDirectory() && ! usualFolder.isSymbolicLink()
        && usualFolder.hasWriteAccess() && (! file.isSymbolicLink() || file.deleteFile()) && file.hasWriteAccess())
        return file;

    privateFolder.createDirectory();
    return privateFolder.getChildFile (child);
}

}
