#include "ui/editor/EditorParts.h"

#include "core/Norx3AudioProcessor.h"
#include "ui/editor/amp/QvAmpPanel.h"
#include "ui/editor/main/MoxMainPanel.h"
#include "ui/editor/samples/QvSampleEditorWindowV1.h"
#include "ui/editor/settings/QvSettingsPanelV1.h"
#include "ui/effects/FXPanelWrapped.h"
#include "ui/performance/strum/TwStrumPanelV2.h"
#include "ui/performance/tab/QvTabPanelV1.h"
#include "ui/presets/GlobalPresetComponent.h"
#include "ui/presets/PresetComponent.h"
#include "ui/riff/page/QvRiffPanel.h"

namespace norx
{

EditorParts::EditorParts (Norx3AudioProcessor& owner, EditorShell& window)
    : processor (owner), instrument (owner.getInstrument()), shell (window)
{
}

EditorParts::Part EditorParts::createPage (EditorState::Page page) const
{
    auto& i = instrument;

    switch (page)
    {
        case EditorState::Page::main:
            return std::make_unique<MoxMainPanel> (
                MainPageContext { i.parameters, getControlContext(), i.controller, i.keyboard, i.engine });

        case EditorState::Page::riff:
            return std::make_unique<QvRiffPanel> (
                RiffPageContext { i.parameters, i.controller, i.riffer, i.riffer.getEditCommands(),
                                  processor.getDocumentValues(), getGuitarContext(), getPresetContext(), shell });

        case EditorState::Page::strum:
            return std::make_unique<TwStrumPanelV2> (
                StrummerContext { i.parameters, getControlContext(), i.controller, i.strumming, i.strumming.sequencer,
                                  i.strumming.sequencer, i.editorState, getPresetContext(), i.riffer, shell });

        case EditorState::Page::tab:
            return std::make_unique<QvTabPanelV1> (TabContext { i.parameters, getControlContext(), i.controller,
                                                                i.tabPlayer, processor.getDocumentValues(), i.strumming,
                                                                shell, shell });

        case EditorState::Page::amp: return createAmpPage();

        case EditorState::Page::fx:
            return std::make_unique<FXPanelWrapped> (EffectsContext {
                i.parameters, getControlContext(), FxDisplays (i.effectsRack), i.editorState, getPresetContext() });
    }

    return std::make_unique<juce::Component>();
}

EditorParts::Part EditorParts::createAmpPage() const
{
    auto& amp = instrument.ampSection;
    const AmpPageContext context { instrument.parameters,
                                   getControlContext(),
                                   { amp, amp.mic1, amp.mic2, amp.room, amp.direct },
                                   instrument.editorState };

    auto presetBar = std::make_unique<PresetComponent> (getPresetContext(), PresetKind::AmpPreset);
    return std::make_unique<QvAmpPanel> (context, std::move (presetBar));
}

EditorParts::Part EditorParts::createPresetBar() const
{
    return std::make_unique<GlobalPresetComponent> (getPresetContext(), &shell);
}

EditorParts::Part EditorParts::createSettingsWindow() const
{
    auto& i = instrument;

    return std::make_unique<QvSettingsPanelV1> (SettingsContext {
        i.parameters, getControlContext(), i.controller, i.engine, [&i] { i.applyMidiSettings(); },
        [&owner = processor] (const juce::File& folder) { return owner.setInstrumentDirectory (folder); } });
}

EditorParts::Part EditorParts::createSampleMapWindow() const
{
    return std::make_unique<QvSampleEditorWindowV1> (getPresetContext(), instrument.engine);
}

//==============================================================================
ControlContext EditorParts::getControlContext() const { return { &instrument.parameters, &shell }; }

GuitarViewContext EditorParts::getGuitarContext() const
{
    auto& i = instrument;
    return { i.parameters, getControlContext(), i.controller, i.libraries, i.riffer.getEditCommands() };
}

PresetContext EditorParts::getPresetContext() const
{
    auto& i = instrument;
    return { i.parameters, processor.getPresetLibraries(), i.libraries, i.editorState, i.riffer, shell };
}

}
