#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** The user's settings: one file a section ("info", "inst") in the product's "Configs" folder. The setup program
    creates the files; here they are only read and changed. Any thread but the audio thread. */

/** The stored text, "FileNotFound" (also for a file that can't be read) or "KeyNotFound". */
juce::String getConfigValue (const juce::String& section, const juce::String& product, const juce::String& key);

/** Stores one value at once and leaves what others have written meanwhile. False: there is no such file, or it can't
    be read or written; then it stays as it is. */
bool setConfigValue (const juce::String& section, const juce::String& product, const juce::String& key,
                     const juce::String& value);

/** The same for this product's section "info", where nearly everything stands. */
juce::String getPreference (const juce::String& key);
/** All of them as they are now, for who needs many: the file is read once. Empty when it can't be read. */
juce::StringPairArray getPreferences();
bool setPreference (const juce::String& key, const juce::String& value);

/** Where the recorded guitar lies; an empty File when the settings don't say. */
juce::File getLibraryFolder();

/** Frames of every sample that are kept in memory, from "BufSize": 4096 when none is stored, never less than the
    2400 that the latest start point needs. */
int getSampleCacheFrames();

juce::File getConfigFile (const juce::String& section, const juce::String& product);

}
