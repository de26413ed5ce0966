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

    ~DevicePanel() override { dialog.deleteAndZero(); }   // it uses the devices

    void resized() override { button.setBounds (getLocalBounds().removeFromLeft (180).reduced (4)); }

private:
    void showSettings()
    {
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
        dialog = window.launchAsync();
    }

    juce::AudioDeviceManager& devices;
    juce::Component::SafePointer<juce::DialogWindow> dialog;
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

    if (error.isEmpty() && devices.getCurrentAudioDevice() == nullptr)
        error = "There is no sound output";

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
}

std::unique_ptr<juce::Component> LiveSound::createPanel() { return std::make_unique<DevicePanel> (devices); }

}
