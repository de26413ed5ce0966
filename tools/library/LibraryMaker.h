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

    /** Records a library on all processors. An earlier edition stays playable until the new one is whole, and for good
        when that fails. */
    juce::Result make (const juce::String& libraryName, const std::function<void (double done)>& progress) const;

    /** Frees the room that earlier editions of a complete library take. Those that are in use may have to wait for the
        next call. */
    void removeEarlierEditions (const juce::String& libraryName) const;

private:
    juce::String getEdition() const;
    juce::File getContainer (const juce::String& libraryName) const;

    const juce::File folder;
    const juce::int64 seed;
};

}
