#pragma once

#include "sampler/QvSamplerEngine.h"

#include <juce_core/juce_core.h>

#include <functional>

namespace norx
{

/** Chooses the sample library and loads it in the background, with the common library and their tuning files.

    Until the new library is there new notes are silent; what sounds fades out. Any thread but the audio thread,
    except where a line says otherwise. */
class LibraryLoader : private juce::Thread
{
public:
    LibraryLoader (QvSamplerEngine&, int streamBufferFrames);
    ~LibraryLoader() override;

    /** Until then a library is only chosen, and counts as loading: a host that looks at the plug-in, or is about to
        restore a song, needn't wait for it. */
    void begin();

    /** Selects the library and the tuning file that belongs to it. A load that is still running is given up. */
    void select (const juce::String& libraryName);

    /** Loads everything again, from a changed sample folder. */
    void reload();

    juce::String getLibraryName() const;
    int getLibraryIndex() const; // among the product's libraries; -1: it is none of them

    /** The tuning that plays. */
    void setTuningFile (const juce::File&);
    juce::File getTuningFile() const;

    /** The one that the song names. While it is away, the standard tuning plays. */
    void setTuningPath (const juce::String&); // before select()
    juce::String getTuningPath() const;

    /** "Success", or why there is no sound; "" before the first load ended. */
    juce::String getStatusText() const;

    bool isLoading() const noexcept { return loading; }
    void waitUntilLoaded(); // begins, if nobody has

    /** Called when a load begins and when it has ended, on the loading thread or the one that selects. */
    std::function<void()> onLoadingChanged;

private:
    void run() override;
    void startLoading();
    void endLoading();
    void load (const juce::String& libraryName);
    void loadTunings() const;

    QvSamplerEngine& engine;
    const int bufferFrames;

    juce::CriticalSection selecting; // one selection at a time; the loading thread doesn't take it
    bool hasBegun = false; // guarded by it
    mutable juce::CriticalSection lock; // guards the texts and the kept libraries
    juce::String name { "unnamed" }, status, tuningPath;
    juce::File tuningFile;
    std::shared_ptr<const SampleSet> main, common;

    std::atomic<bool> loading { false };
    juce::WaitableEvent loaded { true };
};

}
