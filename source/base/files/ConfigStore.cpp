#include "base/files/ConfigStore.h"

#include "base/Platform.h"
#include "base/files/QvAppInfo.h"
#include "base/files/ReplaceFile.h"
#include "base/files/UntrustedXml.h"

#include <juce_data_structures/juce_data_structures.h>

#include <mutex>

namespace norx
{

namespace
{
/** The file's contents, or null when there is none or it is damaged. */
std::unique_ptr<juce::PropertiesFile> openConfigFile (const juce::File& file)
{
    juce::PropertiesFile::Options options;
    options.storageFormat = juce::PropertiesFile::storeAsXML;
    options.millisecondsBeforeSaving = -1;
    options.doNotSave = true;                   // we save ourselves, while we hold the lock

    // A file that is nested without end would overflow the framework's reader.
    if (readUntrustedXml (file) == nullptr)
        return {};

    auto properties = std::make_unique<juce::PropertiesFile> (file, options);
    return properties->isValidFile() ? std::move (properties) : nullptr;
}
}

juce::File getConfigFile (const juce::String& section, const juce::String& product)
{
    // An extension of a product keeps its settings in the product's own folder.
    const auto folder = product.contains ("_ext") ? product.upToFirstOccurrenceOf ("_", false, false) : product;

    return getAppInfo().getMakerFolder().getChildFile (folder).getChildFile ("Configs").getChildFile (
        product + "_" + section + ".xml");
}

juce::String getConfigValue (const juce::String& section, const juce::String& product, const juce::String& key)
{
    if (const auto properties = openConfigFile (getConfigFile (section, product)))
        return properties->getValue (key, "KeyNotFound");

    return "FileNotFound";
}

bool setConfigValue (const juce::String& section, const juce::String& product, const juce::String& key,
                     const juce::String& value)
{
    // Read again, change and replace under one lock: two instances, or two hosts, may store settings at once.
    // The folder's lock gives up on a slow disk, but our own threads can be waited for.
    static std::mutex writing;
    const std::scoped_lock oneAtATime (writing);
    const auto file = getConfigFile (section, product);
    const platform::FolderLock lock (file.getParentDirectory());
    const auto properties = openConfigFile (file);

    if (properties == nullptr)
        return false;

    properties->setValue (key, value);
    return ! properties->needsToBeSaved() || replaceFile (file, *properties->createXml ("PROPERTIES"));
}

juce::String getPreference (const juce::String& key)
{
    return getConfigValue ("info", getAppInfo().getProductCode(), key);
}

juce::StringPairArray getPreferences()
{
    const auto properties = openConfigFile (getConfigFile ("info", getAppInfo().getProductCode()));
    return properties != nullptr ? properties->getAllProperties() : juce::StringPairArray();
}

bool setPreference (const juce::String& key, const juce::String& value)
{
    return setConfigValue ("info", getAppInfo().getProductCode(), key, value);
}

juce::File getLibraryFolder()
{
    const auto& info = getAppInfo();
    const auto stored =
        platform::fileFromStoredPath (getConfigValue ("inst", info.getProductCode(), info.getInstrumentFolderKey()));

#if JUCE_WINDOWS // another computer's settings, or those of a setup that never recorded, name a place where nothing lies
    const auto own = info.getOwnInstrumentFolder();
    const auto name = own.getRelativePathFrom (juce::File::getSpecialLocation (juce::File::windowsLocalAppData));

    if (stored.getFullPathName().endsWithIgnoreCase ("\\" + name)
        && stored.getNumberOfChildFiles (juce::File::findFiles, "*_DBConfig.cf") == 0)
        return own;
#endif

    return stored;
}

int getSampleCacheFrames()
{
    constexpr int defaultFrames = 4096, minFrames = 2400, maxFrames = 1 << 16;
    const auto stored = getPreference ("BufSize").getIntValue();
    return stored <= 0 ? defaultFrames : juce::jlimit (minFrames, maxFrames, stored);
}

}
