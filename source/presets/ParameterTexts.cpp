#include "presets/ParameterTexts.h"

#include "base/parameters/ParameterTable.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace norx
{

juce::String formatParameterValue (int index, float value)
{
    if (const auto& names = parameterTable[index].choices; ! names.empty())
        return names[(size_t) juce::jlimit (0, (int) names.size() - 1, (int) value)];

    // Six significant digits, whatever locale the host has set.
    char text[32];
    const auto end = std::to_chars (text, text + sizeof (text), (double) value, std::chars_format::general, 6).ptr;
    return juce::String (text, (size_t) (end - text));
}

void addParameterElement (juce::XmlElement& parent, const juce::String& name, int index, float value)
{
    auto* element = parent.createNewChildElement ("Parameter");
    element->setAttribute ("Name", name);
    element->setAttribute ("Value", formatParameterValue (index, value));
    element->setAttribute ("Index", index);
}

float parseParameterValue (const juce::XmlElement& element, int index)
{
    const auto text = element.getStringAttribute ("Value");
    const auto& parameter = parameterTable[index];
    const auto& names = parameter.choices;

    if (names.empty())
    {
        const auto number = text.getFloatValue();
        return std::isfinite (number) ? number : 0.0f;
    }
    if (parameter.has (ParameterRow::numberInOldSongs)
        && ! text.containsAnyOf ("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"))
    {
        const auto number = text.getIntValue();
        return number >= 1 && number < (int) names.size() ? (float) number : 0.0f;
    }

    const auto name = std::ranges::find_if (names, [&] (auto* each) { return text == each; });
    return name != names.end() ? (float) (name - names.begin()) : 0.0f;
}

}
