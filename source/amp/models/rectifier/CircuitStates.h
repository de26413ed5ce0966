#pragma once

#include <juce_core/juce_core.h>

#include <map>
#include <memory>
#include <mutex>

namespace norx
{

/** The state documents of the tube stages: the voltages and currents that a stage settles to with nothing at its input,
    so that a new one starts without a thump. There is one for 44100, 48000, 88200 and 96000 Hz; every other rate takes
    the last, whose capacitors hold the same.

    All instances share them, through juce::SharedResourcePointer. Never on the audio thread. */
class CircuitStates
{
public:
    /** Lasts as long as this object. */
    const juce::XmlElement& get (const char* document, float sampleRate);

private:
    std::mutex lock;
    std::map<juce::String, std::unique_ptr<const juce::XmlElement>> documents;
};

}
