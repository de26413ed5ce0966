/*
 * Writes the amp section of the instrument to an "amp" document and reads it back. The section is
 * told by the names of the parameters, so a document may hold others, which are passed over.
 * Loading checks the document first, then puts it in as one joint change under the document lock,
 * and brings the amp routing up to date once at the end.
 */
#include "core/state/AmpPresetFile.h"

#include "base/files/PresetDocument.h"
#include "base/files/UntrustedXml.h"
#include "core/Instrument.h"
#include "presets/ParameterTexts.h"

namespace norx
{

static constexpr auto hiddenMutesTag = "Muted-Channels";

void addHiddenMutes (juce::XmlElement& parent, const AmpRouting& routing)
{
    // No element is written when nothing is hidden, and applyHiddenMutes then leaves the routing
    // as it is.
    if (const auto mutes = routing.getHiddenMutes(); mutes.isNotEmpty())
        parent.createNewChildElement (hiddenMutesTag)->setAttribute ("Value", mutes);
}

void applyHiddenMutes (const juce::XmlElement& parent, AmpRouting& routing)
{
    if (const auto* child = parent.getChildByName (hiddenMutesTag))
        routing.setHiddenMutes (child->getStringAttribute ("Value"));
}

//==============================================================================
static bool belongsToAmpSection (const juce::String& name)
{
    return name.startsWith ("AMP-") || name.startsWith ("Pedal-");
}

std::unique_ptr<juce::XmlElement> AmpPresetFile::createAmpPresetXml() const
{
    const auto& parameters = instrument.parameters;
    auto document = std::make_unique<juce::XmlElement> ("amp");
    document->setAttribute ("Ver", documentVersion);

    const juce::ScopedLock sl (instrument.documentLock);
    for (int index = 0; index < parameters.getNumParameters(); ++index)
        if (belongsToAmpSection (parameters[index].name))
            addParameterElement (*document, parameters[index].name, index, parameters.getValue (index));
    addHiddenMutes (*document, instrument.ampRouting);
    return document;
}

void AmpPresetFile::applyAmpPresetXml (const juce::XmlElement& document)
{
    auto& parameters = instrument.parameters;
    parameters.changeTogether ([&] {
        const juce::ScopedLock sl (instrument.documentLock);
        // Stays set while the parameters go in one by one, and is cleared before the modified
        // state is worked out.
        instrument.applyingState = true;

        for (const auto* element : document.getChildWithTagNameIterator ("Parameter"))
        {
            const auto index = parameters.findParameter (element->getStringAttribute ("Name"));
            // The index is tested first, since an unknown name gives a negative one that must not
            // be looked up.
            if (index >= 0 && belongsToAmpSection (parameters[index].name))
            {
                parameters.routeParameterChange (index, parseParameterValue (*element, index));
                parameters[index].notifyControls();
            }
        }

        // The mutes and both routing updates follow the loop, so they work from the complete set
        // of parameters, whatever their order in the document.
        applyHiddenMutes (document, instrument.ampRouting);
        instrument.ampRouting.applyAmpPreOverdrive();
        instrument.ampRouting.updateCabinetChannelActivity();
        instrument.applyingState = false;
        parameters.updateModifiedState ("AMP-Enabled"_param);
    });
}

bool AmpPresetFile::loadAmpPresetFile (const juce::File& file)
{
    const auto document = readUntrustedXml (file);
    // A document without a single parameter is refused here, before anything in the instrument has
    // changed.
    if (document == nullptr || document->getChildByName ("Parameter") == nullptr)
        return false;

    applyAmpPresetXml (*document);
    return true;
}

bool AmpPresetFile::saveAmpPreset (const juce::File& file, const juce::String& author,
                                   const juce::String& category) const
{
    const auto document = createAmpPresetXml();
    document->setAttribute ("Author", author);
    document->setAttribute ("Category", category);
    // The rating for a file that is new; one that is replaced keeps its own.
    document->setAttribute ("Rating", 0);
    return writePresetDocument (*document, file);
}

}
