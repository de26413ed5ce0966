/*
 * Ties the buttons of the global preset bar to its PresetWindows and keeps the name up to date.
 * Clicks go out to windows; action messages from the library and change messages from the
 * parameter list come back, and both lead to showPresetName, which reads the state afresh.
 */
#include "ui/presets/GlobalPresetComponent.h"

#include "base/parameters/ParameterTable.h"
#include "ui/presets/PresetNameButtons.h"

namespace norx
{

// The gap of 28 holds the play button: previous ends at 26, play takes 28 to 54, and the name
// starts at 26 + 2 + 28 = 56.
GlobalPresetComponent::GlobalPresetComponent (const PresetContext& contextToUse, AssignmentWindowOpener* assignments)
    : PresetComponentBase (Look::dark, std::make_unique<PresetMenuButton> (contextToUse.riffer), 28),
      context (contextToUse),
      playButton ({ &context.parameters, assignments },
                  { BinaryData::RiffButtonPlay_png, { 28, 0, 26, 26 }, "RiffPlay", "R-Play Toggle"_param }),
      windows (*this, context, PresetKind::Global)
{
    addAndMakeVisible (playButton);

    previousButton.onClick = [this] { windows.step (-1); };
    nextButton.onClick = [this] { windows.step (1); };
    saveButton.onClick = [this] { windows.showSaveDialog(); };
    nameButton->onClick = [this] { windows.showBrowser(); };
    windows.onSaved = [this] { context.riffPage.refreshRiffTitle(); };

    windows.getLibrary().addActionListener (this);
    context.parameters.addChangeListener (this);
    showPresetName();
}

GlobalPresetComponent::~GlobalPresetComponent()
{
    // Both broadcasters outlive the bar and would otherwise keep a pointer to a destroyed
    // listener.
    context.parameters.removeChangeListener (this);
    windows.getLibrary().removeActionListener (this);
}

void GlobalPresetComponent::showPresetName()
{
    nameButton->setButtonText (windows.getLibrary().getCurrent().name + (context.parameters.isModified() ? "*" : ""));
}

}
