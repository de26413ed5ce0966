#pragma once

#include <juce_audio_processors/juce_audio_processors.h>

namespace norx
{

class Norx3AudioProcessor;

/** The plug-in's window. */
class Norx3AudioProcessorEditor : public juce::AudioProcessorEditor
{
public:
    explicit Norx3AudioProcessorEditor (Norx3AudioProcessor& owner);

    /** What a processor is handed to make its window. */
    static juce::AudioProcessorEditor* create (Norx3AudioProcessor& owner)     { return new Norx3AudioProcessorEditor (owner); }

    void paint (juce::Graphics& g) override;

private:
    Norx3AudioProcessor& instrument;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (Norx3AudioProcessorEditor)
};

}
