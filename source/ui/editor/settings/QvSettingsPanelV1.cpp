#include "ui/editor/settings/QvSettingsPanelV1.h"

#include "ui/editor/settings/AboutPage.h"
#include "ui/editor/settings/DisplayPage.h"
#include "ui/editor/settings/MidiPage.h"
#include "ui/editor/settings/SamplePage.h"
#include "ui/editor/settings/SystemPage.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

namespace
{

using namespace BinaryData;

// clang-format off
constexpr ControlSpec tabRows[] =
{
    { WhiteMenuSystem_png,  { 129, 21, 27, 27 }, "System" },
    { WhiteMenuMIDI_png,    { 176, 21, 27, 27 }, "MIDI" },
    { WhiteMenuSample_png,  { 223, 21, 27, 27 }, "Sample" },
    { WhiteMenuDisplay_png, { 270, 21, 27, 27 }, "Display" },
    { WhiteMenuAbout_png,   { 317, 21, 27, 27 }, "About" }
};
// clang-format on

constexpr Bounds pagePlace { 11, 60, 598, 523 }, closePlace { 578, 22, 26, 26 }, titlePlace { 59, 26, 200, 16 };

}

QvSettingsPanelV1::QvSettingsPanelV1 (const SettingsContext& windowContext)
    : WhiteComponent (nullptr, false), context (windowContext), icon (getCachedImage (WhiteTitleSettings_png)),
      tooltips (*this, context.parameters.settings)
{
    setName ("settings");
    setLookAndFeel (&getLookAndFeelWhite());
    setWantsKeyboardFocus (true);
    setSize (620, 605);

    for (int index = 0; index < (int) std::size (tabRows); ++index)
        controls.add<QvRadioButton> (tabRows[index], &tabs, index).onClick = [this, index] { showPage (index); };

    auto& closeButton = controls.add<FXClickButton> ({ WhiteIconClose_png, closePlace });
    closeButton.setButtonText (TRANS ("__close"));
    closeButton.onClick = [this] { userTriedToCloseWindow(); };

    buildPages();
}

void QvSettingsPanelV1::buildPages()
{
    pages = { std::make_unique<SystemPage> (*this, context), std::make_unique<MidiPage> (*this, context),
              std::make_unique<SamplePage> (*this, context), std::make_unique<DisplayPage> (*this, context),
              std::make_unique<AboutPage> (*this, context) };

    for (const auto& page : pages)
    {
        page->setBounds (pagePlace);
        addChildComponent (*page);
    }

    showPage (tabs.getSelectedValue());
}

void QvSettingsPanelV1::showPage (int index)
{
    tabs.setSelectedValue (index);

    for (const auto& page : pages)
        page->setVisible (page == pages[(size_t) index]);
}

void QvSettingsPanelV1::editorUpdated (EditorUpdate update)
{
    if (update == EditorUpdate::LanguageChanged)
    {
        buildPages();
        controls.translateTooltips();
    }
    else if (update == EditorUpdate::LibraryChanged)    // follows every preset and song
    {
        for (const auto& page : pages)
            if (auto* midi = dynamic_cast<MidiPage*> (page.get()))
                midi->showVelocityLayers();
    }
}

void QvSettingsPanelV1::paint (juce::Graphics& g)
{
    WhiteComponent::paint (g);

    g.setColour (Palette::darkPanel);
    drawImageAtHalfSize (g, 22, 21, icon);
    g.setFont (getTitleFont());
    g.drawText (TRANS ("Settings"), titlePlace, juce::Justification::centredLeft);
}

bool QvSettingsPanelV1::keyPressed (const juce::KeyPress& key)
{
    if (! key.isKeyCode (juce::KeyPress::escapeKey))
        return false;

    userTriedToCloseWindow();
    return true;
}

}
