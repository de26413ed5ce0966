#pragma once

#include "presets/PresetLibraries.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/windows/QvTooltipWindow.h"
#include "ui/kit/windows/WhiteComponent.h"
#include "ui/kit/windows/WindowFamily.h"
#include "ui/presets/PresetDescriptions.h"

namespace norx
{

/** Asks for a preset's folder, name, author and the fields of its kind, and saves it. It is made for one save and
    hides itself afterwards, or when the user gives up; when the save fails it stays as it is. Meanwhile it blocks its
    family: what is saved must stay what it was.

    Return saves and Escape gives up, whichever field has the keys. What is typed beside all fields is the new name. */
class PresetSaveDialog : public WhiteComponent
{
public:
    using WhenClosed = std::function<void (bool isSaved)>;
    PresetSaveDialog (PresetLibraries&, PresetKind, const UserSettings&, WhenClosed);
    ~PresetSaveDialog() override;

    void paint (juce::Graphics&) override;
    void visibilityChanged() override;
    void focusGained (FocusChangeType) override;
    void focusOfChildComponentChanged (FocusChangeType) override;
    bool keyPressed (const juce::KeyPress&) override;
    void userTriedToCloseWindow() override;

private:
    juce::Component* createControl (const SaveDialogDescription::Field&) const;
    PresetRecord readFields() const;
    juce::File getTarget (const juce::String& presetName) const;

    void setFolder (const juce::File&);
    void browse();
    void checkAndSave();
    void save (const PresetRecord&);
    void close (bool isSaved);

    QvPresetManager& library;
    const WhenClosed onClosed;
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
    std::optional<FamilyBlock> block;               // while it is shown
};

}
