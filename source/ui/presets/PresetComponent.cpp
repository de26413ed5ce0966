/*
 * Connects the shared bar layout to the windows and the library of one preset kind. A click goes
 * to windows; when the library sends an action message, whatever it says, the current name is read
 * from the library again.
 */
#include "ui/presets/PresetComponent.h"

#include "ui/presets/PresetNameButtons.h"

namespace norx
{

PresetComponent::PresetComponent (const PresetContext& context, PresetKind kind)
    : PresetComponentBase (Look::dark, std::make_unique<PresetLoadButton>()), windows (*this, context, kind)
{
    // Replaces the base's PresetLoad. Any kind other than the four effects gets AmpLoad.
    setLoadTooltip (kind == PresetKind::FxCompressor ? "CompLoad"
                    : kind == PresetKind::FxEcho     ? "EchoLoad"
                    : kind == PresetKind::FxEq       ? "EQLoad"
                    : kind == PresetKind::FxReverb   ? "RevLoad"
                                                     : "AmpLoad");

    previousButton.onClick = [this] { windows.step (-1); };
    nextButton.onClick = [this] { windows.step (1); };
    saveButton.onClick = [this] { windows.showSaveDialog(); };
    nameButton->onClick = [this] { windows.showBrowser(); };

    windows.getLibrary().addActionListener (this);
    // Messages tell only of later changes, so the first name is set here.
    showPresetName();
}

PresetComponent::~PresetComponent() { windows.getLibrary().removeActionListener (this); }

void PresetComponent::showPresetName() { nameButton->setButtonText (windows.getLibrary().getCurrent().name); }

void PresetComponent::paint (juce::Graphics& g)
{
    // A component paints before its children, so this ground ends up behind the name button.
    if (windows.getLibrary().getKind() == PresetKind::AmpPreset)        // its page is lighter
        PresetLoadButton::drawGround (g, nameButton->getBounds());
}

}
