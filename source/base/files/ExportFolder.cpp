#include "base/files/ExportFolder.h"

#include "base/files/QvAppInfo.h"

namespace norx
{

ExportFolder::~ExportFolder()
{
    for (const auto& file : passingFiles)
        file.deleteFile();

    for (const auto& folder : folders)
        folder.deleteFile();                             // only if it is empty
}

juce::File ExportFolder::makeRoomFor (const juce::String& fileName)
{
    const auto folder = parent.getChildFile (getAppInfo().getProductCode() + "-" + juce::Uuid().toString());
    folder.createDirectory();
    folders.add (folder);
    return folder.getChildFile ("./" + fileName);        // alone, "~ann" would be somebody's home
}

}
