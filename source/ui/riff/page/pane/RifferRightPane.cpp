#include "ui/riff/page/pane/RifferRightPane.h"

#include "ui/kit/looks/Palette.h"

namespace norx
{

// clang-format off
static constexpr ControlSpec tabRows[]
{
    { BinaryData::RiffSwitchHistory_png,  { 5, 7, 26, 26 },  "__riffHistBtn" },
    { BinaryData::RiffSwitchMIDI_png,     { 36, 7, 26, 26 }, "__riffMidiBtn" },
    { BinaryData::RiffSwitchSettings_png, { 67, 7, 26, 26 }, "__riffOptBtn" }
};
// clang-format on

static constexpr int tabBarHeight = 40;

RifferRightPane::RifferRightPane (RiffEditorContext& context, DocumentValues& document)
    : settings (context.settings),
      history (context.commands, [this] { juce::NullCheckedInvocation::invoke (onRiffChanged); }),
      midiTools (
          context, [this] { juce::NullCheckedInvocation::invoke (onRiffChanged); },
          [this] (int amount) { juce::NullCheckedInvocation::invoke (onSwingQuantize, amount); }),
      options (context, document)
{
    setOpaque (true);

    for (int index = 0; index < (int) pages.size(); ++index)
    {
        auto& tab = controls.add<QvRadioButton> (tabRows[index], &tabs, index);
        tab.hoverOverlay = true;
        tab.onClick = [this, index] { showPage (index); };
        addChildComponent (pages[(size_t) index]);
    }

    showPage (settings.riffRightPanelIndex);
}

void RifferRightPane::showPage (int index)
{
    settings.riffRightPanelIndex = index;
    tabs.setSelectedValue (index);

    for (int page = 0; page < (int) pages.size(); ++page)
        pages[(size_t) page]->setVisible (page == index);
}

void RifferRightPane::resized()
{
    for (auto* page : pages)
        page->setBounds (getLocalBounds().withTrimmedTop (tabBarHeight + 1));
}

void RifferRightPane::paint (juce::Graphics& g)
{
    g.fillAll (Palette::darkGround);
    g.setColour (juce::Colours::black);
    g.fillRect (0, tabBarHeight, getWidth(), 1);
}

void RifferRightPane::mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails& wheel)
{
    if (history.isVisible())
        history.scroll (wheel);
    else if (midiPanel.isVisible())
        midiPanel.scroll (wheel);
}

}
