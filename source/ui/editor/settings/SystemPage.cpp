#include "ui/editor/settings/SystemPage.h"

#include "base/Platform.h"
#include "base/files/ConfigStore.h"
#include "base/files/MakerRegistry.h"
#include "base/files/QvAppInfo.h"
#include "ui/kit/Questions.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/Labels.h"

namespace norx
{

namespace
{

constexpr SettingsPage::Frame systemFrames[] = { { 16, 131 }, { 166, 71 }, { 256, 221 } };

// clang-format off
constexpr SettingsPage::Caption systemCaptions[] =
{
    { "Path",       { 32, 22, 74, 30 } },
    { "MasterTune", { 32, 52, 100, 30 } },
    { "MaxVoices",  { 32, 82, 100, 30 } },
    { "Voices",     { 42, 112, 50, 30 }, juce::Justification::centredRight },
    { "Memory",     { 133, 112, 50, 30 }, juce::Justification::centredRight },
    { "BendRange",  { 32, 172, 100, 30 } },
    { "PolyBend",   { 56, 202, 100, 30 } },
    { "Modulation", { 33, 270, 100, 15 } },
    { "AutoMod",    { 481, 270, 100, 15 } },
    { "ModTime",    { 33, 442, 100, 30 } },
    { "ModGain",    { 205, 442, 100, 30 } },
    { "ModPitch",   { 376, 442, 100, 30 } }
};
// clang-format on

constexpr ControlSpec tuningRow { noPicture, { 111, 54, 290, 26 }, nullptr, "Master Tune"_param, 1.0, "__masterTune" },
    polyphonyRow { noPicture, { 111, 84, 290, 26 }, nullptr, "Max Voices"_param, 1.0, "__maxVoices" },
    bendRangeRow { noPicture, { 111, 174, 290, 26 }, nullptr, "Bend Range"_param, 1.0, "__bendRng" };

// clang-format off
constexpr struct { ControlSpec row; const char* suffix; } vibratoNumbers[] =
{
    { { noPicture, { 99, 443, 60, 26 },  nullptr, "S-Mod Time"_param,         1.0, "__modTime" },     "ms" },
    { { noPicture, { 271, 443, 60, 26 }, nullptr, "S-Mod Volume Range"_param, 0.1, "__modVolRng" },   "db" },
    { { noPicture, { 436, 443, 72, 26 }, nullptr, "S-Mod Pitch Range"_param,  1.0, "__modPitchRng" }, "cents" }
};
// clang-format on

constexpr int numberX = 410, readOutIntervalMs = 500;

}

SystemPage::SystemPage (juce::Component& window, const SettingsContext& windowContext)
    : SettingsPage (window, windowContext, systemFrames, systemCaptions),
      folderLabel (addReadOut ({ 106, 24, 280, 26 }, "__libPath")),
      voicesLabel (addReadOut ({ 93, 119, 35, 16 }, "__curVoices")),
      memoryLabel (addReadOut ({ 184, 119, 80, 16 }, "__curMem")), vibratoEnvelope (context.controls),
      watcher (*this, [this] (bool showing) { showing ? startTimer (readOutIntervalMs) : stopTimer(); })
{
    folderLabel.setText (getLibraryFolder().getFullPathName(), juce::dontSendNotification);
    addTextButton ({ 390, 27, 90, 20 }, "Browse", "instPathBrowseC", [this] { browse(); });

    addBarWithNumber (tuningRow, numberX);
    const auto polyphony = addBarWithNumber (polyphonyRow, numberX);
    polyphony.number.showValueWhenDisabled();
    polyphonyControls = { &polyphony.bar, &polyphony.number };

    addBarWithNumber (bendRangeRow, numberX);
    addCheckBox ({ 32, 209, 15, 15 }, "PolyBendC", "Poly Bender Tog"_param);

    addCheckBox ({ 458, 270, 15, 15 }, "AutoModC", "S-Auto Mod Toggle"_param);
    vibratoEnvelope.setTopLeftPosition (27, 294);
    addAndMakeVisible (vibratoEnvelope);

    for (const auto& [row, suffix] : vibratoNumbers)
    {
        auto& number = controls.add<QvTextSlider> (row);
        number.setTextValueSuffix (suffix);
        number.setTitle (juce::translate (row.name));
    }
}

juce::Label& SystemPage::addReadOut (Bounds place, const char* titleKey)
{
    auto& label = controls.add<QvSimpleLabel> ({ .bounds = place });
    label.setTitle (juce::translate (titleKey));
    label.setFont (bodyFontSpecEnglish.createFont());
    label.setJustificationType (juce::Justification::centredLeft);
    return label;
}

void SystemPage::browse()
{
    Questions::chooseFolder (*this, { "Select New Path", getLibraryFolder(), "*" },
                             [this] (const juce::File& folder) { changeFolder (folder); });
}

void SystemPage::changeFolder (const juce::File& folder)
{
    if (const auto result = context.setInstrumentDirectory (folder); result.failed())
    {
        Questions::warn (*this, result.getErrorMessage());
        return;
    }

    folderLabel.setText (folder.getFullPathName(), juce::dontSendNotification);
    MakerRegistry::replaceValue ("SamplePath", folder.getParentDirectory().getFullPathName());
}

void SystemPage::timerCallback()
{
    const auto megabytes = QvSampleDatabase::getSampleCacheMegabytes() + context.engine.getMemoryMegabytes();
    const auto numVoices = context.engine.getActiveVoiceCount();

    memoryLabel.setText (juce::String (megabytes, 2) + "MB", juce::dontSendNotification);
    voicesLabel.setText (juce::String (numVoices), juce::dontSendNotification);

    // Another polyphony would end every voice.
    for (auto* control : polyphonyControls)
        control->setEnabled (numVoices == 0);

    polyphonyControls.front()->setAlpha (numVoices == 0 ? 1.0f : Palette::disabledOpacity);
}

}
