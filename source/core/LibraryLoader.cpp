#include "core/LibraryLoader.h"

#include "base/Platform.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"

namespace norx
{

LibraryLoader::LibraryLoader (QvSamplerEngine& e, int streamBufferFrames)
    : juce::Thread (platform::fitThreadName ("NORX Loading Thread")), engine (e), bufferFrames (streamBufferFrames)
{
    loaded.signal();
}

LibraryLoader::~LibraryLoader() { stopThread (-1); }

//==============================================================================
void LibraryLoader::begin()
{
    const juce::ScopedLock oneAtATime (selecting);
    if (! std::exchange (hasBegun, true) && loading)
        startLoading();
}

void LibraryLoader::select (const juce::String& libraryName)
{
    const auto& info = getAppInfo();
    const juce::ScopedLock oneAtATime (selecting);
    stopThread (-1);
    {
        const juce::ScopedLock sl (lock);
        const auto standard = info.getTuneFolder().getChildFile ("Tune_Default." + libraryName);
        if (! tuningPath.endsWithIgnoreCase ("." + libraryName))
            tuningPath = standard.getFullPathName();
        const auto own = platform::fileFromStoredPath (tuningPath);
        tuningFile = own.existsAsFile() ? own : standard;

        if (name == libraryName && status == "Success")
        {
            engine.getDatabase().loadSampleInfoFile (tuningFile);
            return endLoading();             // the thread may have been stopped just before it said so
        }
        name = libraryName;
    }
    startLoading();
}

void LibraryLoader::reload()
{
    const juce::ScopedLock oneAtATime (selecting);
    hasBegun = true;
    stopThread (-1);
    startLoading();
}

void LibraryLoader::startLoading()
{
    {
        const juce::ScopedLock sl (lock);
        status.clear();
        main = common = nullptr;
    }
    engine.setSampleSets (nullptr, nullptr);
    loaded.reset();
    loading = true;
    if (! hasBegun)
        return;

    startThread (Priority::high);
    juce::NullCheckedInvocation::invoke (onLoadingChanged);
}

void LibraryLoader::run()
{
    load (getLibraryName());
    if (! threadShouldExit())   // else another selection follows, or the instance ends
        endLoading();
}

void LibraryLoader::endLoading()
{
    if (loading.exchange (false) && onLoadingChanged)
        onLoadingChanged();
    loaded.signal();            // last: whoever has waited finds the news sent
}

void LibraryLoader::load (const juce::String& libraryName)
{
    const auto& info = getAppInfo();
    const auto folder = getLibraryFolder();
    juce::String text;

    if (folder == juce::File())
    {
        juce::Logger::writeToLog ("Get Inst Dir Error");
        text = "InstDir Read Error; ";
    }

    const auto loadSet = [&] (const juce::String& setName) {
        const auto file = folder == juce::File() ? juce::File() : folder.getChildFile (setName + "_DBConfig.cf");
        return engine.getDatabase().loadSampleSet (file, bufferFrames, [this] { return threadShouldExit(); });
    };

    QvSampleDatabase::Loaded commonSet { SampleSetLoadResult::Loaded, nullptr };
    if (getPreference ("HasCmInst").getIntValue() != 0)
    {
        commonSet = loadSet (info.getCustomLibraryName());
        text << (int) commonSet.result << "; ";
    }

    const auto mainSet = loadSet (libraryName);
    const auto result = (int) mainSet.result + (int) commonSet.result;
    text << result << "; ";
    if (threadShouldExit())
        return;

    {
        const juce::ScopedLock sl (lock);
        main = mainSet.set;
        common = commonSet.set;
        status = result == 0 ? "Success" : text;
    }
    if (result == 0)
        loadTunings();
    engine.setSampleSets (mainSet.set, commonSet.set, [this] { return threadShouldExit(); });
}

void LibraryLoader::loadTunings() const
{
    const auto& info = getAppInfo();
    constexpr auto visibleFiles = juce::File::findFiles | juce::File::ignoreHiddenFiles;
    for (const auto& file : info.getTuneFolder().findChildFiles (visibleFiles, false, "Tune*"))
        if (file.getFileExtension() == "." + info.getCustomLibraryName())
            engine.getDatabase().loadSampleInfoFile (file);

    engine.getDatabase().loadSampleInfoFile (getTuningFile());
}

//==============================================================================
juce::String LibraryLoader::getLibraryName() const
{
    const juce::ScopedLock sl (lock);
    return name;
}
juce::File LibraryLoader::getTuningFile() const
{
    const juce::ScopedLock sl (lock);
    return tuningFile;
}
void LibraryLoader::setTuningFile (const juce::File& file)
{
    const juce::ScopedLock sl (lock);
    tuningFile = file;
    tuningPath = file.getFullPathName();
}
juce::String LibraryLoader::getTuningPath() const
{
    const juce::ScopedLock sl (lock);
    return tuningPath;
}
void LibraryLoader::setTuningPath (const juce::String& path)
{
    const juce::ScopedLock sl (lock);
    tuningPath = path;
}
juce::String LibraryLoader::getStatusText() const
{
    const juce::ScopedLock sl (lock);
    return status;
}

int LibraryLoader::getLibraryIndex() const
{
    const auto selected = getLibraryName();

    for (int index = 0; index < getAppInfo().getLibraryCount(); ++index)
        if (getAppInfo().getLibraryName (index) == selected)
            return index;

    return -1;
}

void LibraryLoader::waitUntilLoaded()
{
    begin();
    loaded.wait (-1);
}

}
