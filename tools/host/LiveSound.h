#pragma once

#include <juce_audio_utils/juce_audio_utils.h>

namespace norx
{

/** The computer's sound output and MIDI inputs, connected to the instrument while this object lives. */
class LiveSound
{
public:
    /** With the devices of an earlier getChoice(), as far as they are still there. */
    explicit LiveSound (const juce::XmlElement* choice = nullptr);
    ~LiveSound();

    /** "" when there is a sound output, otherwise why there is none. */
    const juce::String& getError() const noexcept { return error; }

    void play (juce::AudioProcessor& plugin);

    /** The devices that the user has chosen; null if none. */
    std::unique_ptr<juce::XmlElement> getChoice() const { return devices.createStateXml(); }

    /** A small panel with the choice of the sound output and the MIDI inputs. */
    std::unique_ptr<juce::Component> createPanel();

private:
    juce::AudioDeviceManager devices;
    juce::AudioProcessorPlayer player;
    juce::String error;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (LiveSound)
};

}
