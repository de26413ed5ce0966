#include "ui/editor/settings/DisplayPage.h"

#include "base/Language.h"
#include "base/files/ConfigStore.h"

namespace norx
{

namespace
{

constexpr SettingsPage::Frame displayFrames[] = { { 16, 226 } };

// clang-format off
constexpr SettingsPage::Caption displayCaptions[] =
{
    { "DlgOnTop",      { 57, 22, 300, 30 } },
    { "DisableAni",    { 57, 52, 200, 30 } },
    { "DisableGL",     { 57, 82, 200, 30 } },
    { "DisableTt",     { 57, 112, 200, 30 } },
    { "Language",      { 32, 142, 200, 30 } },
    { "KBSkin",        { 32, 172, 200, 30 } },
    { "UIScaling",     { 32, 202, 200, 30 } },
    { "UIScalingNext", { 332, 202, 200, 30 } }
};
// clang-format on

juce::StringArray translateAll (std::span<const char* const> keys)
{
    juce::StringArray texts;

    for (const auto* key : keys)
        texts.add (juce::translate (key));

    return texts;
}

}

DisplayPage::DisplayPage (juce::Component& window, const SettingsContext& windowContext)
    : SettingsPage (window, windowContext, displayFrames, displayCaptions)
{
    addSwitches();
    addLists();
}

void DisplayPage::addSwitches()
{
    addCheckBox ({ 32, 29, 15, 15 }, nullptr, settings.alwaysOnTop, [this] (bool on) {
        settings.alwaysOnTop = on;
        storeFlag ("DlgAlwaysOnTop", on);
        context.updates.postEditorUpdate (EditorUpdate::AlwaysOnTopChanged);
    });

    addCheckBox ({ 32, 59, 15, 15 }, "DisableAniC", settings.animationDisabled, [this] (bool disabled) {
        settings.animationDisabled = disabled;
        storeFlag ("AnimationEnabled", ! disabled);
    });

    const auto openGL = getPreference ("GLEnabled");

    addCheckBox ({ 32, 89, 15, 15 }, "DisableGLC", openGL.equalsIgnoreCase ("false"),
                 [] (bool disabled) { storeFlag ("GLEnabled", ! disabled); });

    addCheckBox ({ 32, 119, 15, 15 }, "DisableTtC", settings.tooltipsDisabled, [this] (bool disabled) {
        settings.tooltipsDisabled = disabled;
        storeFlag ("TooltipEnabled", ! disabled);
    });
}

void DisplayPage::addLists()
{
    const auto add = [this] (int y, const char* title, const juce::StringArray& items, int selected, auto onChange) {
        auto& list = addList ({ 120, y, 200, 26 }, items, selected, onChange);
        list.setJustificationType (juce::Justification::centredLeft);
        list.setTitle (juce::translate (title));
    };

    juce::StringArray languageNames;
    for (const auto& language : languages)
        languageNames.add (juce::translate (language.name));

    add (144, "Lan", languageNames, getLanguage(), [this] (int language) {
        setLanguage (language);
        context.updates.postEditorUpdate (EditorUpdate::LanguageChanged);
    });

    const auto skinIsKnown = juce::isPositiveAndBelow (settings.keyboardSkin, std::size (keyboardSkinNames));

    add (174, "KBSkin", translateAll (keyboardSkinNames), skinIsKnown ? settings.keyboardSkin : 0, [this] (int skin) {
        settings.keyboardSkin = skin;
        setPreference ("KBSkin", keyboardSkinNames[skin]);      // untranslated: every language has to recognise it
        context.updates.postEditorUpdate (EditorUpdate::KeyboardSkinChanged);
    });

    juce::StringArray percents;

    for (const auto percent : scalingPercents)
        percents.add (juce::String (percent));

    // It holds for all instances, and may have been chosen in another.
    add (204, "UIScalingOpt", percents, UserSettings::load().scalingIndex, [this] (int index) {
        settings.scalingIndex = index;
        setPreference ("ScalingFactor", juce::String (scalingPercents[index]));
    });
}

}
