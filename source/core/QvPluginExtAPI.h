#pragma once

#include <juce_audio_processors/juce_audio_processors.h>

namespace norx
{

/** What the instrument asks of its own processor, beyond what every plug-in offers: to render while the host waits.
    Any thread but the audio thread. */
class QvPluginExtAPI : public juce::AudioProcessor
{
public:
    using juce::AudioProcessor::AudioProcessor;

    /** Keeps the audio thread out while it counts above zero. */
    virtual void setSuspended (bool on) = 0;

    /** Renders events into a buffer, faster than real time; the host hears silence meanwhile. */
    virtual void renderOffline (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi) = 0;

    /** The piece after that one, while the processor is suspended: notes, reverb and echo ring on. */
    virtual void continueOffline (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi) = 0;
    virtual double getRenderRate() const noexcept = 0;
};

}
