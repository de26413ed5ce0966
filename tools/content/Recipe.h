#pragma once

#include "performance/chords/ChordShape.h"

#include <algorithm>
#include <functional>

/** What the instrument comes with, as tables that a guitarist can read. A fault in a recipe throws. */
namespace norx::content
{

using Xml = juce::XmlElement;

inline constexpr const char* author = "Vantrel";

//==== the kinds. The folder is content/; the start is Default.norxstate.
void writeEffects (const juce::File& folder, const Xml& start);
void writeStrumming (const juce::File& folder);
void writeRiffs (const juce::File& folder);
void writeSounds (const juce::File& folder, const Xml& start);       // and the amp preset of each

//==== what a whole sound takes from the others, by their names. An effect without a name is switched off.
void setEffects (Xml& sound, const char* compressor, const char* equaliser, const char* echo, const char* reverb);
void setStrumming (Xml& sound, const juce::String& style);
void setRiff (Xml& sound, const juce::String& name);

//==== tools
void require (bool holds, const juce::String& fault);
void write (const Xml& document, const juce::File& file);

/** Hyphens and underscores in a name don't count. */
void setParameter (Xml& sound, const juce::String& name, const juce::var& value);

/** "Gain=4, Tone=7": the names lack the prefix. */
void setParameters (Xml& sound, const juce::String& prefix, const juce::String& settings);

/** "A:m7", or "A:m7:2" for its second place on the neck. */
ChordShape parseChord (const juce::String& text);

template <typename Table, typename Name = std::identity>
int findRow (const Table& table, const juce::String& wanted, Name name = {})
{
    const auto found = std::ranges::find_if (table, [&] (auto& row) { return wanted == std::invoke (name, row); });
    require (found != std::end (table), "unknown: " + wanted);
    return (int) (found - std::begin (table));
}

}
