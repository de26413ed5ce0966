#pragma once
#include "GuitarPlayer.h"

#include <functional>

namespace norx
{

/** Records the sample libraries of the modelled guitar into a folder. */
class LibraryMaker
{
public:
    explicit LibraryMaker (const juce::File& folder, juce::int64 seed = 1);

    /** The four guitars and the common set that plays with each of them. */
    static juce::StringArray getLibraryNames();

    /** True when this edition of a library lies in the folder, whole. */
    bool isComplete (const juce::String& libraryName) const;

    /** Records a library on all processors. No half library is left behind when it fails. */
    juce::Result make (const juce::String& libraryName, const std::function<void (double done)>& progress) const;

private:
    juce::String getEdition() const;

    const juce::File folder;
    const juce::int64 seed;
};

}
