/*
 * Finds a stage's state document among the embedded files by name and rate, parses it on first use
 * and keeps it.
 */
#include "amp/models/rectifier/CircuitStates.h"

#include <embedded/circuits.h>

namespace norx
{

const juce::XmlElement& CircuitStates::get (const char* document, float sampleRate)
{
    auto rate = (int) sampleRate;
    if (rate != 44100 && rate != 48000 && rate != 88200)
        rate = 96000;

    const auto name = juce::String (document) + "." + juce::String (rate) + ".xml";
    // Held during parsing as well, so that two threads never parse the same document twice or
    // change the map together.
    const std::scoped_lock guard (lock);
    auto& known = documents[name];
    if (known == nullptr)
        for (const auto& file : embedded::circuits())
            if (name == file.name)
                known = juce::parseXML (juce::String::createStringFromData (file.data, (int) file.size));

    // The name must be that of an embedded document. Entries are never removed, so the reference
    // stays valid.
    jassert (known != nullptr);
    return *known;
}

}
