#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** Lays out the data folder below the user's Documents: folders, settings with their defaults, translations, presets
    and whatever else content/ holds.

    It can run again at any time. What the user changed stays as it is; files that he left alone are brought up to
    date, settings that a new version knows are added. */
class Installer
{
public:
    /** Fails with a text that names the first file that couldn't be written; the others are still installed. */
    juce::Result run();

    int getNumInstalled() const { return numInstalled; }     // new or brought up to date
    int getNumKept() const { return numKept; }          // changed by the user

private:
    void createFolders();
    void installFile (const juce::String& path, const juce::MemoryBlock& contents);
    void completeSettings (const juce::File& file, const juce::MemoryBlock& defaults);
    void announceCommonLibrary();
    void check (bool succeeded, const juce::File& file);

    juce::StringPairArray installedHashes;      // by path, as the last run left them
    juce::Result result = juce::Result::ok();
    int numInstalled = 0, numKept = 0;
};

}
