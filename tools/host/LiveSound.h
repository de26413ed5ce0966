#pragma once

#include <juce_audio_utils/juce_audio_utils.h>

namespace norx
{

/** The computer's sound output and MIDI inputs, connected to the instrument while this object lives. Message thread. */
class LiveSound : private juce::Timer
{
public:
    /** With the devices of an earlier getChoice(), as far as they are still there. */
    explicit LiveSound (const juce::XmlElement* choice = nullptr);
    ~LiveSound() override;

    /** "" when there is a sound output, otherwise why there is none. */
    const juce::String& getError() const noexcept { return error; }

    void play (juce::AudioProcessor& plugin);

    /** The devices that the user has chosen; null if none. */
    std::unique_ptr<juce::XmlElement> getChoice() const { return devices.createStateXml(); }

    /** A small panel with the choice of the sound output and the MIDI inputs. */
    std::unique_ptr<juce::Component> createPanel();

private:
    /** Counts what the sound output asks for. */
    class Player : public juce::AudioProcessorPlayer
    {
    public:
        void audioDeviceIOCallbackWithContext (const float* const* inputs, int numInputs, float* const* outputs,
                                               int numOutputs, int numFrames,
                                               const juce::AudioIODeviceCallbackContext& context) override;

        std::atomic<int> numFramesAsked { 0 };
    };

    void timerCallback() override;

    juce::AudioDeviceManager devices;
    juce::AudioDeviceManager::AudioDeviceSetup lost;    // what was open when the sound server went
    juce::uint32 lastLook = 0;                          // in milliseconds
    int numSilentLooks = 0;
    double secondsAhead = 0.0;
    Player player;
    juce::String error;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (LiveSound)
};

}
