#pragma once

#include <memory>

#include <juce_core/juce_core.h>

namespace norx
{

/** The state document of a tube stage: the voltages and currents that it settles to with nothing at its input, so that
    a new stage starts without a thump. There is one for 44100, 48000, 88200 and 96000 Hz; every other rate takes the
    last, whose capacitors hold the same. Reads memory and allocates: never on the audio thread. */
std::unique_ptr<juce::XmlElement> loadCircuitState (const char* document, float sampleRate);

}
