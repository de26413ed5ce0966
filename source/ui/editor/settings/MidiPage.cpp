#include "ui/editor/settings/MidiPage.h"

#include "base/engine/Neck.h"
#include "base/files/ConfigStore.h"

namespace norx
{

namespace
{

using namespace BinaryData;

constexpr SettingsPage::Frame midiFrames[] = { { 16, 161 }, { 196, 131 }, { 346, 34 } };

// clang-format off
constexpr SettingsPage::Caption midiCaptions[] =
{
    { "MIDIOut",              { 57, 22, 100, 30 } },
    { "MIDIExportMode",       { 32, 52, 100, 30 } },
    { "MIDIChannelMode",      { 142, 52, 150, 30 } },
    { "MIDIKeySWMode",        { 293, 52, 150, 30 } },
    { "MIDIGuitarModeSwitch", { 56, 82, 100, 30 } },
    { "VelLayThres",          { 32, 202, 200, 30 } },
    { "VelSens",              { 32, 262, 100, 30 } },
    { "AutoOffVel",           { 56, 292, 250, 30 } },
    { "AccentuateMode",       { 32, 350, 120, 30 } },
    { "AccentuateModePop",    { 198, 350, 150, 30 } },
    { "AccentuateModePH",     { 313, 350, 150, 30 } }
};
// clang-format on

enum ExportMode { byChannel, byKeySwitch };

constexpr ControlSpec exportRows[] = { { WhiteControlRatio_png, { 124, 59, 15, 15 }, "MIDIChannelModeC" },
                                       { WhiteControlRatio_png, { 275, 59, 15, 15 }, "MIDIKeySWModeC" } };

// clang-format off
constexpr ControlSpec accentRows[] =
{
    { WhiteControlRatio_png, { 180, 357, 15, 15 }, "AccentuateModePopC", "M-Acc Mode"_param },
    { WhiteControlRatio_png, { 295, 357, 15, 15 }, "AccentuateModePHC",  "M-Acc Mode"_param }
};
// clang-format on

constexpr ControlSpec layersRow { noPicture, { 56, 233, 412, 26 }, "VelLayThresC" },
    sensitivityRow { noPicture, { 117, 264, 290, 26 }, "VelSensC", "Vel Sensitivity"_param, 1.0, "VelSens" };

}

MidiPage::MidiPage (juce::Component& window, const SettingsContext& windowContext)
    : SettingsPage (window, windowContext, midiFrames, midiCaptions)
{
    addSwitch ({ 32, 29, 15, 15 }, "__MidiOut", settings.midiOut, "midiOut");
    addExportModes();
    addSwitch ({ 32, 89, 15, 15 }, "MIDIGuitarModeSwitchC", settings.midiGuitarMode, "midiGuitarMode");
    addStringChannels();

    addVelocityLayers();
    addBarWithNumber (sensitivityRow, 413);
    addCheckBox ({ 32, 299, 15, 15 }, "AutoOffVelC", "Auto Off Velocity"_param);

    for (int mode = 0; const auto& row : accentRows)
        controls.add<QvRadioButton> (row, nullptr, mode++).onClick = [this] {
            context.updates.postEditorUpdate (EditorUpdate::RiffRulerRefresh);
        };
}

void MidiPage::addSwitch (Bounds place, const char* tooltip, bool& setting, const char* key)
{
    addCheckBox (place, tooltip, setting, [this, &setting, key] (bool on) {
        setting = on;
        storeFlag (key, on);
        context.applyMidiSettings();
    });
}

void MidiPage::addExportModes()
{
    for (const auto mode : { byChannel, byKeySwitch })
        exportButtons.add<QvRadioButton> (exportRows[mode], &exportModes, mode).onClick = [this, mode] {
            settings.perStringChannels = mode == byChannel;
            setPreference ("midiExportMode", mode == byChannel ? "channel" : "strman");
            context.applyMidiSettings();
        };

    exportModes.setSelectedValue (settings.perStringChannels ? byChannel : byKeySwitch);
}

void MidiPage::addStringChannels()
{
    juce::StringArray channelNames;

    for (int channel = 1; channel <= 16; ++channel)
        channelNames.add (juce::String (channel));

    for (int i = 0; i < numStrings; ++i)
    {
        const juce::String stringNumber (numStrings - i);
        auto& channel = settings.midiGuitarChannels[(size_t) i];

        auto& list =
            addList ({ 57 + 70 * i, 114, 60, 26 }, channelNames, channel, [this, &channel, stringNumber] (int chosen) {
                channel = chosen;
                setPreference ("midiGuitarChannel" + stringNumber, juce::String (chosen + 1));
                context.applyMidiSettings();
            });

        list.setTitle (TRANS ("String") + " " + stringNumber);
        channelLists.push_back (&list);
    }

    addTextButton ({ 56, 147, 90, 20 }, "MIDIInvert", nullptr, [this] {
        const auto before = settings.midiGuitarChannels;

        for (auto channel = before.rbegin(); auto* list : channelLists)
            list->setSelectedItemIndex (*channel++, juce::sendNotificationSync);
    });
}

void MidiPage::addVelocityLayers()
{
    layerHandles = &controls.add<QvMultipleSlidersV1> (layersRow, std::vector<int>());
    layerHandles->onChange = [this] {
        const auto& values = layerHandles->getValues();
        std::copy (values.begin(), values.end(), context.engine.getVelocityLayerThresholds().begin());
        context.parameters.markContentModified();       // a sound brings its own
        context.parameters.songChanged();
    };

    showVelocityLayers();
}

void MidiPage::showVelocityLayers()
{
    const auto& thresholds = context.engine.getVelocityLayerThresholds();
    layerHandles->setValues (std::vector<int> (thresholds.begin(), thresholds.end()));
}

}
