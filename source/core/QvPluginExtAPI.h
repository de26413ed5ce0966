#pragma once

#include <juce_audio_processors/juce_audio_processors.h>

namespace norx
{

struct Instrument;

/** What editor and exports may ask of the processor beyond what every plug-in offers. Message thread. */
class QvPluginExtAPI : public juce::AudioProcessor
{
public:
    using juce::AudioProcessor::AudioProcessor;

    virtual Instrument& getInstrument() noexcept = 0;

    /** Another folder with sample libraries. A refusal says why, in the user's language. */
    virtual juce::Result setInstrumentDirectory (const juce::File& folder) = 0;

    /** Keeps the audio thread out while it counts above zero. */
    virtual void setSuspended (bool on) = 0;

    /** Renders events into a buffer, faster than real time; the host hears silence meanwhile. */
    virtual void renderOffline (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi) = 0;

    /** The piece after that one, while the processor is suspended: notes, reverb and echo ring on. */
    virtual void continueOffline (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi) = 0;
    virtual double getRenderRate() const noexcept = 0;
};

}
