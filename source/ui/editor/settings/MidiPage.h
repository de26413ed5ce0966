#pragma once

#include "ui/editor/settings/SettingsPage.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/values/QvMultipleSlidersV1.h"

namespace norx
{

/** MIDI out, the MIDI guitar and the channel of each string; what velocities do. */
class MidiPage : public SettingsPage
{
public:
    MidiPage (juce::Component& window, const SettingsContext&);

    /** They are no parameters, but presets and songs bring their own. */
    void showVelocityLayers();

private:
    void addSwitch (Bounds, const char* tooltip, bool& setting, const char* key);
    void addExportModes();
    void addStringChannels();
    void addVelocityLayers();

    QvRadioGroup exportModes;
    ControlSet exportButtons { *this };         // they go before their group
    std::vector<QvSimpleComboBox*> channelLists;
    QvMultipleSlidersV1* layerHandles = nullptr;
};

}
