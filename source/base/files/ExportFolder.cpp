#include "base/files/ExportFolder.h"

#include "base/files/QvAppInfo.h"

namespace norx
{

/** qtractor doesn't take in what is dropped on its tracks, nor does Reaper if it is set so. */
static bool songsReferToFiles()
{
    const auto host = juce::File::getSpecialLocation (juce::File::hostApplicationPath).getFileName();
    return host == "qtractor" || host.startsWithIgnoreCase ("reaper");
}

ExportFolder::ExportFolder()
    : ExportFolder (songsReferToFiles() ? getAppInfo().getProductFolder().getChildFile ("Dragged")
                                        : juce::File::getSpecialLocation (juce::File::tempDirectory))
{
}

ExportFolder::~ExportFolder()
{
    for (const auto& file : passingFiles)
        file.deleteFile();

    for (const auto& folder : folders)
        folder.deleteFile();                             // only if it is empty
}

void ExportFolder::deleteAtEnd (const juce::File& file)
{
    if (! songsReferToFiles())
        passingFiles.addIfNotAlreadyThere (file);
}

juce::File ExportFolder::makeRoomFor (const juce::String& fileName)
{
    const auto folder = parent.getChildFile (getAppInfo().getProductCode() + "-" + juce::Uuid().toString());
    folder.createDirectory();
    folders.add (folder);
    return folder.getChildFile ("./" + fileName);        // alone, "~ann" would be somebody's home
}

}
