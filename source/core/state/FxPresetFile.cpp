/*
 * Saves and loads the effects rack, as a whole or one unit at a time. A table of sections ties
 * each unit to its XML tag and its run of parameters, and both directions walk that table. A file
 * of one unit has the unit's tag at its root, while that of the whole rack nests the same elements
 * in an "FX" root. Values pass a strict number check and a clamp before they reach a parameter.
 */
#include "core/state/FxPresetFile.h"

#include "base/files/PresetDocument.h"
#include "base/files/UntrustedXml.h"
#include "base/parameters/ParameterTable.h"

#include <algorithm>
#include <charconv>

namespace norx
{

// One unit of the rack. Its parameters must be consecutive, with both ends included: a parameter
// inserted between them joins the presets by itself.
struct FxPresetFile::Section
{
    Kind kind;
    const char* tag;
    int first, last;        // parameters
};

// In the order of a document of the whole rack. The upper edges of the band-passes stay out of presets.
// clang-format off
const FxPresetFile::Section FxPresetFile::sections[]
{
    { Kind::compressor, "Compressor", "FX-Comp-Toggle"_param,   "FX-Comp-CFReleaseTime"_param },
    { Kind::equaliser,  "EQ",         "FX-EQ-Toggle"_param,     "FX-EQ-Enabled8"_param },
    { Kind::echo,       "Delay",      "FX-Delay-Toggle"_param,  "FX-Delay-LowcutFreq6"_param },
    { Kind::reverb,     "Reverb",     "FX-Reverb-Toggle"_param, "FX-Reverb-Send"_param }
};
// clang-format on

static constexpr auto wholeRackTag = "FX", userResponseTag = "third_IR";

/** Decimal digits with sign, point and exponent where they belong, and nothing else. */
static bool isNumber (const juce::String& text)
{
    // std::from_chars takes no leading plus, so a single one is cut off: "+3" is parsed as "3".
    const auto digits = text.substring (text.startsWithChar ('+') ? 1 : 0).toStdString();
    const auto* end = digits.data() + digits.size();
    double value;
    // The character list keeps out "inf" and "nan", which from_chars would take. "+-3" needs its
    // own test because without its plus it would pass as "-3". An empty text does too, as its
    // start is also its end. The last test wants the whole text used up: "1.5.2" stops after "1.5"
    // and fails.
    return text.containsOnly ("0123456789+-.eE") && ! digits.empty() && ! text.startsWith ("+-")
        && std::from_chars (digits.data(), end, value).ptr == end;
}

void addUserResponse (juce::XmlElement& parent, const QvReverbV1& reverb)
{
    // Written whatever the path is, so an empty one is saved too and replaces the rack's on
    // loading.
    parent.createNewChildElement (userResponseTag)->setAttribute ("path", reverb.getUserImpulsePath());
}

void applyUserResponse (const juce::XmlElement& parent, QvReverbV1& reverb)
{
    // Without such an element the reverb keeps its path; with several, the last one stands.
    for (const auto* child : parent.getChildWithTagNameIterator (userResponseTag))
        reverb.setUserImpulsePath (child->getStringAttribute ("path"));
}

//==============================================================================
std::unique_ptr<juce::XmlElement> FxPresetFile::createSection (const Section& section) const
{
    auto element = std::make_unique<juce::XmlElement> (section.tag);
    for (int index = section.first; index <= section.last; ++index)
    {
        auto* parameter = element->createNewChildElement ("Parameter");
        parameter->setAttribute ("Name", parameters[index].name);
        parameter->setAttribute ("Value", (double) parameters.getValue (index));
    }
    if (section.kind == Kind::reverb)
        addUserResponse (*element, rack.reverb);
    return element;
}

bool FxPresetFile::saveFxPreset (const juce::String& path, Kind kind, const juce::String& author,
                                 const juce::String& category) const
{
    std::unique_ptr<juce::XmlElement> document;
    if (kind == Kind::wholeRack)
        document = std::make_unique<juce::XmlElement> (wholeRackTag);
    for (const auto& section : sections)
    {
        // The parent takes ownership of the child, hence the release.
        if (kind == Kind::wholeRack)
            document->addChildElement (createSection (section).release());
        else if (kind == section.kind)
            document = createSection (section);
    }
    // The document is still null if the kind matches no section. A path that isn't absolute is
    // refused before a juce::File is made of it.
    if (document == nullptr || ! juce::File::isAbsolutePath (path))
        return false;

    document->setAttribute ("Author", author);
    document->setAttribute ("Category", category);
    document->setAttribute ("Rating", 0);
    return writePresetDocument (*document, juce::File (path));
}

//==============================================================================
bool FxPresetFile::loadFxPreset (const juce::String& path, Kind kind)
{
    const auto document = juce::File::isAbsolutePath (path) ? readUntrustedXml (juce::File (path)) : nullptr;
    if (document == nullptr)
        return false;

    // A file of the whole rack counts as applied by its root alone, even if it lacks some units.
    // Asked for as a single unit, it is refused, since its root isn't that unit's tag.
    const auto isWholeRack = kind == Kind::wholeRack && document->hasTagName (wholeRackTag);
    auto isApplied = isWholeRack;
    for (const auto& section : sections)
    {
        if (isWholeRack)
        {
            for (const auto* child : document->getChildWithTagNameIterator (section.tag))
                applySection (*child, section);
        }
        else if (kind == section.kind && document->hasTagName (section.tag))
        {
            applySection (*document, section);
            isApplied = true;
        }
    }
    return isApplied;
}

void FxPresetFile::applySection (const juce::XmlElement& element, const Section& section)
{
    for (const auto* child : element.getChildWithTagNameIterator ("Parameter"))
        applyParameter (*child, section);

    if (section.kind == Kind::equaliser)
        rack.equaliser.soloBand (-1);       // a preset is heard as a whole

    if (section.kind == Kind::reverb)
        applyUserResponse (element, rack.reverb);

    // Once for the section, after its last parameter, with the first parameter standing for the
    // unit.
    parameters.updateModifiedState (section.first);
}

void FxPresetFile::applyParameter (const juce::XmlElement& element, const Section& section)
{
    const auto index = parameters.findParameter (element.getStringAttribute ("Name"));
    const auto text = element.getStringAttribute ("Value").trim();
    // A parameter of another unit is skipped, so a compressor preset can't change the delay. An
    // unknown name has a negative index and falls below the first.
    if (index < section.first || index > section.last || ! isNumber (text))
        return;

    parameters.routeParameterChange (index, parameters[index].clamp (text.getFloatValue()));
    parameters[index].notifyControls();
}

}
