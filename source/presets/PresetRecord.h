#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** One file of a preset library, with what its header tells. Which fields a file fills depends on its kind. */
struct PresetRecord
{
    juce::String name;                  // the file's, without extension
    juce::File file;
    juce::int64 modifiedTime = 0;       // ms since 1970
    juce::String foreignFolder;         // where it lies by a song from another system

    // every kind
    juce::String author, category;
    float rating = 0;

    juce::String key;                   // riffs, chord banks
    juce::String quantize, timeSignature;   // riffs, strum patterns
    int tempo = 0;
    juce::String type;                  // riffs, global presets
    juce::String instrument, chord;     // riffs
    int measures = 0;
    juce::String distortion, library;   // global presets

    /** Lists the file even when its header can't be read. */
    static PresetRecord fromFile (const juce::File&);

    /** The same for a folder's scan: a file that any instance has read before isn't opened again while its time and
        size stay the same. Any thread but the audio thread. */
    static PresetRecord fromEntry (const juce::DirectoryEntry&);
};

}
