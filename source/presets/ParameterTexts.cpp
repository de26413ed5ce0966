#include "presets/ParameterTexts.h"

#include "base/CabinetNames.h"
#include "base/parameters/ParameterTable.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <span>

namespace norx
{

namespace
{
    constexpr const char* amplifiers[]
    {
        "57 Tweed", "65 Twang", "65 Delight", "Jazz 120", "Lead 800", "Metal Treble", "Mesa Double"
    };
    constexpr const char* soundModes[]  { "Stereo", "DI" };
    constexpr const char* pedals[]      { "delux", "champ", "ts808", "bossHm2" };

    using Names = std::span<const char* const>;
    struct NamedParameter { int index; Names names; };

    constexpr int soundMode = "Sound Mode"_param;
    constexpr NamedParameter namedParameters[]
    {
        { "AMP-Type-Index"_param, amplifiers },
        { "AMP-Cabinet Mic1 Index"_param, microphoneNames }, { "AMP-Cabinet Mic2 Index"_param, microphoneNames },
        { "AMP-Cabinet Type Index"_param, cabinetNames },
        { soundMode, soundModes },
        { "AMP-57D-PreODType"_param, pedals }, { "AMP-65T-PreODType"_param, pedals },
        { "AMP-65Delux-PreODType"_param, pedals }, { "AMP-Rock800-PreODType"_param, pedals },
        { "AMP-Triple-PreODType"_param, pedals }
    };

    Names getNames (int index)
    {
        for (const auto& row : namedParameters)
            if (row.index == index)
                return row.names;
        return {};
    }

    int find (Names names, const juce::String& text)
    {
        const auto it = std::find_if (names.begin(), names.end(), [&] (auto* name) { return text == name; });
        return it == names.end() ? 0 : (int) (it - names.begin());
    }
}

juce::String formatParameterValue (int index, float value)
{
    if (const auto names = getNames (index); ! names.empty())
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
    const auto names = getNames (index);

    if (index == soundMode && ! text.containsAnyOf ("ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz"))
    {
        const auto number = text.getIntValue();     // older documents have the number
        return number >= 1 && number < (int) names.size() ? (float) number : 0.0f;
    }
    if (! names.empty())
        return (float) find (names, text);

    const auto number = text.getFloatValue();
    return std::isfinite (number) ? number : 0.0f;
}

}
