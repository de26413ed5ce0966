#include "amp/models/rectifier/CircuitStates.h"

#include <embedded/circuits.h>

namespace norx
{

std::unique_ptr<juce::XmlElement> loadCircuitState (const char* document, float sampleRate)
{
    auto rate = static_cast<int> (sampleRate);
    if (rate != 44100 && rate != 48000 && rate != 88200)
        rate = 96000;

    const auto name = juce::String (document) + "." + juce::String (rate) + ".xml";
    for (const auto& file : embedded::circuits())
        if (name == file.name)
            return juce::parseXML (juce::String::createStringFromData (file.data, static_cast<int> (file.size)));

    jassertfalse;
    return {};
}

}
