#include "LiveSound.h"

namespace norx
{

namespace
{
class DevicePanel : public juce::Component
{
public:
    explicit DevicePanel (juce::AudioDeviceManager& devicesToUse) : devices (devicesToUse)
    {
        setSize (400, 32);
        addAndMakeVisible (button);
        button.onClick = [this] { showSettings(); };
    }

    void resized() override { button.setBounds (getLocalBounds().removeFromLeft (180).reduced (4)); }

private:
    void showSettings()
    {
        if (dialog != nullptr && dialog->isVisible())
            return dialog->toFront (true);

        auto settings =
            std::make_unique<juce::AudioDeviceSelectorComponent> (devices, 0, 0, 2, 2, true, false, true, false);
        settings->setSize (500, 400);
        juce::DialogWindow::LaunchOptions window;
        window.dialogTitle = "Sound and MIDI";
        window.content.setOwned (settings.release());
        window.dialogBackgroundColour = findColour (juce::ResizableWindow::backgroundColourId);
        window.componentToCentreAround = getTopLevelComponent();
        window.useNativeTitleBar = true;
        window.resizable = false;
        dialog.reset (window.create());     // not modal: what was chosen can be heard on the instrument's keys
        dialog->setAlwaysOnTop (true);
        dialog->setVisible (true);
        dialog->toFront (true);
    }

    juce::AudioDeviceManager& devices;
    std::unique_ptr<juce::DialogWindow> dialog;
    juce::TextButton button { "Sound and MIDI..." };
};
}

LiveSound::LiveSound (const juce::XmlElement* choice)
{
    if (choice != nullptr)
        devices.initialise (0, 2, choice, false);

    // The choice may be gone, or have been none at all. The system's own output leads to every sound server but JACK.
    for (const auto* name : { "", "JACK*" })
        if (devices.getCurrentAudioDevice() == nullptr)
            error = devices.initialise (0, 2, nullptr, false, name);

    // The framework's own words for one that is busy are "no channels".
    if (devices.getCurrentAudioDevice() == nullptr)
        error = error.isEmpty() ? "There is no sound output"
                                : "The sound output can't be opened (another program may hold it)";

    for (const auto& input : juce::MidiInput::getAvailableDevices())
        devices.setMidiInputDeviceEnabled (input.identifier, true);
}

LiveSound::~LiveSound()
{
    devices.removeAudioCallback (&player);
    devices.removeMidiInputDeviceCallback ({}, &player);
    player.setProcessor (nullptr);
}

void LiveSound::play (juce::AudioProcessor& plugin)
{
    player.setProcessor (&plugin);
    devices.addAudioCallback (&player);
    devices.addMidiInputDeviceCallback ({}, &player);
    lastLook = juce::Time::getMillisecondCounter();
    startTimer (1000);
}

void LiveSound::Player::audioDeviceIOCallbackWithContext (const float* const* inputs, int numInputs,
                                                          float* const* outputs, int numOutputs, int numFrames,
                                                          const juce::AudioIODeviceCallbackContext& context)
{
    numFramesAsked += numFrames;
    AudioProcessorPlayer::audioDeviceIOCallbackWithContext (inputs, numInputs, outputs, numOutputs, numFrames, context);
}

/** Nobody tells us that the sound server has ended, as it does for an update. The device then asks for nothing any more, or
    for as much as can be computed. It is opened anew until the server is back. */
void LiveSound::timerCallback()
{
    const auto now = juce::Time::getMillisecondCounter();
    const auto seconds = 0.001 * (now - std::exchange (lastLook, now));
    const auto numFrames = player.numFramesAsked.exchange (0);

    if (auto* device = devices.getCurrentAudioDevice())
    {
        // No device's clock is a tenth too fast, and none keeps a second in store. Some take three to begin.
        secondsAhead = juce::jmax (0.0, secondsAhead + numFrames / device->getCurrentSampleRate() - 1.1 * seconds);
        numSilentLooks = numFrames == 0 ? numSilentLooks + 1 : 0;

        if (secondsAhead < 1.0 && numSilentLooks < 5)
        {
            lost = {};
            return;
        }
        lost = devices.getAudioDeviceSetup();
        devices.closeAudioDevice();
    }

    if (lost.outputDeviceName.isNotEmpty())     // or else the user wants none
    {
        numSilentLooks = 0;
        secondsAhead = 0.0;
        devices.setAudioDeviceSetup (lost, false);
    }
}

std::unique_ptr<juce::Component> LiveSound::createPanel() { return std::make_unique<DevicePanel> (devices); }

}
