#include "Installer.h"

#include "base/Platform.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "base/files/ReplaceFile.h"
#include "base/files/UntrustedXml.h"
#include "embedded/contentFiles.h"

#include <juce_data_structures/juce_data_structures.h>

namespace norx
{

/** Where a folder of ours lies since the Documents folder above it got another name; an empty File when there is nothing
    to follow: any other missing folder may be on a disk that is away. */
static juce::File followRenamed (const juce::String& storedPath)
{
    const auto stored = platform::fileFromStoredPath (storedPath);
    const auto maker = getAppInfo().getMakerFolder();
    const auto separator = juce::File::getSeparatorString();
    const auto now = maker.getChildFile (
        stored.getFullPathName().fromLastOccurrenceOf (separator + maker.getFileName() + separator, false, false));
    return stored != juce::File() && ! stored.isDirectory() && now.isDirectory() ? now : juce::File();
}

/** FNV-1a: enough to see whether a file is still the one we installed. */
static juce::String hashOf (const juce::MemoryBlock& contents)
{
    juce::uint64 hash = 0xcbf29ce484222325;

    for (const auto byte : contents)
        hash = (hash ^ (unsigned char) byte) * 0x100000001b3;

    return juce::String::toHexString ((juce::int64) hash);
}

juce::Result Installer::run()
{
    if (juce::File::getSpecialLocation (juce::File::userDocumentsDirectory) == juce::File()) // on a disk that is away
        return juce::Result::fail ("The Documents folder can't be reached.");

    createFolders();

    // Remembers what was installed, to tell the user's changes from an older version of ours.
    const auto record = getAppInfo().getConfigFolder().getChildFile ("installed.txt");

    for (auto& line : juce::StringArray::fromLines (record.loadFileAsString()))
        if (line.containsChar (' '))
            installedHashes.set (line.fromFirstOccurrenceOf (" ", false, false),
                                 line.upToFirstOccurrenceOf (" ", false, false));

    const auto files = embedded::contentFiles(); // the first one lists the paths of the others
    const auto list = juce::String::fromUTF8 ((const char*) files[0].data, (int) files[0].size);
    const auto paths = juce::StringArray::fromLines (list);

    for (size_t i = 1; i < files.size(); ++i)
    {
        const auto path = paths[(int) i - 1];
        const juce::MemoryBlock contents (files[i].data, files[i].size);

        if (path.startsWith ("NORX/Configs/"))
            completeSettings (getAppInfo().getMakerFolder().getChildFile (path), contents);
        else
            installFile (path, contents);
    }

    announceCommonLibrary();

    juce::String lines;

    for (auto& path : installedHashes.getAllKeys())
        lines << installedHashes[path] << " " << path << "\n";

    check (replaceFile (record, lines.toRawUTF8(), lines.getNumBytesAsUTF8()), record);
    return result;
}

void Installer::createFolders()
{
    const auto& info = getAppInfo();
    const auto maker = info.getMakerFolder();

    // clang-format off
    const juce::File folders[] =
    {
        info.getConfigFolder(), info.getLocalisationFolder(), info.getPresetFolder(), info.getTuneFolder(),
        info.getOwnInstrumentFolder(),
        info.getRiffFolder(), info.getStrumPatternFolder(), info.getChordBankFolder(), info.getTabFolder(),
        maker.getChildFile ("AMP/Guitar"),
        maker.getChildFile ("FX/Compressor"), maker.getChildFile ("FX/Echo"), maker.getChildFile ("FX/EQ"),
        maker.getChildFile ("FX/Reverb")
    };
    // clang-format on

    for (auto& folder : folders)
        check (folder.createDirectory().wasOk(), folder);
}

void Installer::installFile (const juce::String& path, const juce::MemoryBlock& contents)
{
    const auto file = getAppInfo().getMakerFolder().getChildFile (path);
    const auto hash = hashOf (contents);
    juce::MemoryBlock present;

    // A preset that is gone was thrown away, renamed or filed elsewhere. The instrument can't do without its texts.
    if (! file.exists() && installedHashes.containsKey (path)
        && ! file.isAChildOf (getAppInfo().getLocalisationFolder()))
        return;

    if (file.existsAsFile() && file.loadFileAsData (present))
    {
        const auto presentHash = hashOf (present);

        if (presentHash != hash && presentHash != installedHashes[path])
        {
            ++numKept;
            return;
        }

        if (presentHash == hash)
        {
            installedHashes.set (path, hash);
            return;
        }
    }

    const auto written = file.getParentDirectory().createDirectory().wasOk()
                      && replaceFile (file, contents.getData(), contents.getSize());
    check (written, file);

    if (written)
    {
        installedHashes.set (path, hash);
        ++numInstalled;
    }
}

void Installer::completeSettings (const juce::File& file, const juce::MemoryBlock& defaults)
{
    const platform::FolderLock lock (file.getParentDirectory()); // a running instrument may write its settings

    juce::PropertiesFile::Options options;
    options.storageFormat = juce::PropertiesFile::storeAsXML;
    options.millisecondsBeforeSaving = -1;
    options.doNotSave = true;

    if (file.exists() && (readUntrustedXml (file) == nullptr || ! juce::PropertiesFile (file, options).isValidFile()))
        check (file.moveFileTo (file.withFileExtension ("damaged").getNonexistentSibling()), file);

    juce::PropertiesFile settings (file, options);
    const auto document = juce::parseXML (defaults.toString());

    for (auto* element : document->getChildIterator())
    {
        const auto key = element->getStringAttribute ("name");

        if (! settings.containsKey (key))
            settings.setValue (key, key == "InstDir"   ? getAppInfo().getOwnInstrumentFolder().getFullPathName()
                                    : key == "TabPath" ? getAppInfo().getTabFolder().getFullPathName()
                                                       : element->getStringAttribute ("val"));
        else if (const auto renamed = followRenamed (settings.getValue (key)); renamed != juce::File())
            settings.setValue (key, renamed.getFullPathName());
    }

    if (settings.needsToBeSaved())
        check (replaceFile (file, *settings.createXml ("PROPERTIES")), file);
}

void Installer::announceCommonLibrary()
{
    // The library's description is written last: when it is there, so is the rest.
    const auto& info = getAppInfo();

    if (getLibraryFolder().getChildFile (info.getCustomLibraryName() + "_DBConfig.cf").existsAsFile()
        && getPreference ("HasCmInst") != "1")
        check (setPreference ("HasCmInst", "1"), getConfigFile ("info", info.getProductCode()));
}

void Installer::check (bool succeeded, const juce::File& file)
{
    if (! succeeded && result.wasOk())
        result = juce::Result::fail ("Could not write " + file.getFullPathName() + ". Is the disk full?");
}

}
