#include "ui/editor/EditorParts.h"

#include "core/Norx3AudioProcessor.h"
#include "ui/editor/main/MoxMainPanel.h"
#include "ui/effects/FXPanelWrapped.h"
#include "ui/performance/strum/TwStrumPanelV2.h"
#include "ui/performance/tab/QvTabPanelV1.h"
#include "ui/presets/GlobalPresetComponent.h"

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
            return std::make_unique<MoxMainPanel> (MainPageContext { i.parameters, getControlContext(), i.controller,
                                                                     i.keyboard, i.engine });

        case EditorState::Page::riff:
            break;

        case EditorState::Page::strum:
            return std::make_unique<TwStrumPanelV2> (StrummerContext { i.parameters, getControlContext(), i.controller,
                                                                       i.strumAccess, i.sequencer, i.sequencer,
                                                                       i.editorState, getPresetContext(), i.riffer,
                                                                       shell });

        case EditorState::Page::tab:
            return std::make_unique<QvTabPanelV1> (TabContext { i.parameters, getControlContext(), i.controller,
                                                                i.tabPlayer, processor.getDocumentValues(),
                                                                i.strumAccess, shell, shell });

        case EditorState::Page::amp:
            break;

        case EditorState::Page::fx:
            return std::make_unique<FXPanelWrapped> (EffectsContext { i.parameters, getControlContext(),
                                                                      FxDisplays (i.effectsRack), i.editorState,
                                                                      getPresetContext() });
    }

    return std::make_unique<juce::Component>();
}

EditorParts::Part EditorParts::createPresetBar() const
{
    return std::make_unique<GlobalPresetComponent> (getPresetContext(), &shell);
}

EditorParts::Part EditorParts::createSettingsWindow() const
{
    return nullptr;
}

EditorParts::Part EditorParts::createSampleMapWindow() const
{
    return nullptr;
}

//==============================================================================
ControlContext EditorParts::getControlContext() const
{
    return { &instrument.parameters, &shell };
}

GuitarViewContext EditorParts::getGuitarContext() const
{
    auto& i = instrument;
    return { i.parameters, getControlContext(), i.controller, i.libraries, i.riffer.getEditCommands() };
}

PresetContext EditorParts::getPresetContext() const
{
    auto& i = instrument;
    return { i.parameters, processor.getPresetLibraries(), i.libraries, i.engine.getDatabase(), i.editorState,
             i.riffer, shell };
}

}
