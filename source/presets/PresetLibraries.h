#pragma once

#include "presets/QvPresetManager.h"

#include <memory>
#include <vector>

namespace norx
{

/** The thirteen libraries of one instance: global presets, the four effects, amp presets, riffs, chord banks, strum
    patterns, and the tunings of each sample library. Every one loads and saves through the contents, so that its
    current file follows. Any thread may ask for a library; most of what it does is for the message thread. */
class PresetLibraries
{
public:
    /** The contents outlive the libraries and aren't called yet. The user name is the author of new presets. */
    PresetLibraries (PresetContents&, const juce::String& userName);

    /** Any kind but SampleTuning. */
    QvPresetManager& get (PresetKind) const;

    /** The tunings of a sample library; those of the first one for a name that none has. */
    QvPresetManager& getTunings (const juce::String& sampleLibrary) const;

    const PresetContents& getContents() const noexcept { return contents; }

    /** The user's setting, or "User". */
    static juce::String getStoredUserName();

private:
    PresetContents& contents;
    std::vector<std::unique_ptr<QvPresetManager>> libraries;

    JUCE_DECLARE_NON_COPYABLE (PresetLibraries)
};

}
