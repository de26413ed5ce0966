#pragma once

#include "amp/fx/QvFxModuleV1.h"
#include "base/parameters/QvParameterList.h"

#include <juce_core/juce_core.h>

namespace norx
{

/** The file of the reverb's own response stands beside its parameters, in presets and songs. */
void addUserResponse (juce::XmlElement& parent, const QvReverbV1&);
void applyUserResponse (const juce::XmlElement& parent, QvReverbV1&);

/** The presets of the effects rack: one XML document for each unit, or one for all of them. Message thread. */
class FxPresetFile
{
public:
    /** With the numbers of the preset libraries. */
    enum class Kind { compressor = 1, echo, equaliser, reverb, wholeRack };

    FxPresetFile (QvParameterList& parameterList, QvFxModuleV1& effectsRack)
        : parameters (parameterList), rack (effectsRack)
    {
    }

    /** False, and nothing has changed, when the file isn't a preset of this kind. Values that a unit can't have become
        the nearest ones it can; what says nothing leaves its parameter as it is. */
    bool loadFxPreset (const juce::String& path, Kind kind);

    /** Replaces the file as a whole, but for its rating, or leaves it as it was. */
    bool saveFxPreset (const juce::String& path, Kind kind, const juce::String& author,
                       const juce::String& category) const;

private:
    struct Section;
    static const Section sections[];

    std::unique_ptr<juce::XmlElement> createSection (const Section& section) const;
    void applySection (const juce::XmlElement& element, const Section& section);
    void applyParameter (const juce::XmlElement& element, const Section& section);

    QvParameterList& parameters;
    QvFxModuleV1& rack;
};

}
