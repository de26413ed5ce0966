#pragma once

#include "riff/model/TickRange.h"

#include <juce_core/juce_core.h>

#include <cmath>

/** How the readers take values from a file that may come from anywhere: each ends in the nearest sound one. */
namespace norx::riffxml
{

/** Each is worked out anew as a chord on the neck. 256 bars of wild strumming hold a fifth of it. */
inline constexpr size_t mostStrums = 1 << 15;

inline double number (const juce::XmlElement& xml, juce::StringRef name, double low, double high, double absent = 0.0)
{
    const double value = xml.getDoubleAttribute (name, absent);
    return std::isnan (value) ? absent : std::clamp (value, low, high);
}

inline int integer (const juce::XmlElement& xml, juce::StringRef name, int low, int high, int absent = 0)
{
    return (int) number (xml, name, low, high, absent);
}

inline int tick (const juce::XmlElement& xml, juce::StringRef name, int absent = 0)
{
    return integer (xml, name, 0, lastRiffTick, absent);
}

inline TickRange span (const juce::XmlElement& xml) { return makeTickRange (tick (xml, "Begin"), tick (xml, "End")); }

inline int velocity (const juce::XmlElement& xml, int absent = 0) { return integer (xml, "Velocity", 0, 127, absent); }

enum class Case { exact, any };

/** The row of a table that an attribute names. */
template <typename Table, typename Column = std::identity>
int row (const juce::XmlElement& xml, juce::StringRef name, const Table& table, int notFound, Column column = {},
         Case letters = Case::exact)
{
    const auto& text = xml.getStringAttribute (name);
    for (int index = 0; index < (int) std::size (table); ++index)
        if (const char* entry = std::invoke (column, table[index]);
            letters == Case::any ? text.equalsIgnoreCase (entry) : text == entry)
            return index;
    return notFound;
}

}
