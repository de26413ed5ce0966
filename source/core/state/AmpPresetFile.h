#pragma once

#include <juce_core/juce_core.h>

#include <memory>

namespace norx
{

class AmpRouting;
struct Instrument;

/** What the player had muted stands beside the parameters while a solo hides it, in presets and songs. */
void addHiddenMutes (juce::XmlElement& parent, const AmpRouting&);
void applyHiddenMutes (const juce::XmlElement& parent, AmpRouting&);

/** Amp presets: amplifiers, pedals and cabinet as an "amp" document, and nothing else of the sound. Message thread. */
class AmpPresetFile
{
public:
    explicit AmpPresetFile (Instrument& i) : instrument (i) {}

    std::unique_ptr<juce::XmlElement> createAmpPresetXml() const;

    /** Takes the amp section's parameters from any document; those that it doesn't name stay as they are. */
    void applyAmpPresetXml (const juce::XmlElement&);

    /** False, and nothing has changed, when the file holds no document. */
    bool loadAmpPresetFile (const juce::File&);

    /** Replaces the file as a whole, but for its rating, or leaves it as it was. */
    [[nodiscard]] bool saveAmpPreset (const juce::File&, const juce::String& author,
                                      const juce::String& category) const;

private:
    Instrument& instrument;
};

}
