#pragma once

#include "presets/PresetLibraries.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/windows/QvTooltipWindow.h"
#include "ui/kit/windows/WhiteComponent.h"
#include "ui/presets/PresetDescriptions.h"

namespace norx
{

/** Asks for a preset's folder, name, author and the fields of its kind, and saves it. It is made for one save and
    hides itself afterwards; when the save fails it stays as it is. */
class PresetSaveDialog : public WhiteComponent
{
public:
    PresetSaveDialog (PresetLibraries&, PresetKind, const UserSettings&, std::function<void()> whenSaved);

    void paint (juce::Graphics&) override;
    bool keyPressed (const juce::KeyPress&) override;
    void userTriedToCloseWindow() override      { close(); }
    bool canModalEventBeSentToComponent (const juce::Component*) override;

private:
    juce::Component* createControl (const SaveDialogDescription::Field&) const;
    PresetRecord readFields() const;
    juce::File getTarget (const juce::String& presetName) const;

    void setFolder (const juce::File&);
    void browse();
    void checkAndSave();
    void save (const PresetRecord&);
    void close();

    QvPresetManager& library;
    const std::function<void()> onSaved;
    const SaveDialogDescription description;
    const PresetRecord held;
    const juce::Image icon;
    juce::File folder;

    ReadonlyLabelAccessible pathText;
    FXLabelWhite nameField, authorField;
    FXClickTextButton browseButton, saveButton;
    FXClickButton closeButton;
    juce::OwnedArray<juce::Component> controls;     // one for each field of the description
    QvTooltipWindow tooltips;
};

}
