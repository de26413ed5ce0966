#pragma once

#include "support/InstalledInstrument.h"
#include "support/ui/PageDriver.h"
#include "support/ui/ScriptedUser.h"
#include "ui/editor/Norx3AudioProcessorEditor.h"

namespace norx
{

/** The installed instrument with its whole window open. */
struct OpenEditor : InstalledInstrument
{
    using Page = EditorState::Page;

    explicit OpenEditor (const CodedLibrary& library = CodedLibrary::completeGuitar())
        : InstalledInstrument (library, Norx3AudioProcessorEditor::create)
    {
        waitUntilReady();
    }

    ~OpenEditor() { closeEditor(); }

    void closeEditor()
    {
        processor->editorBeingDeleted (editor.get());
        editor.reset();
    }

    /** The new window needs a driver of its own. */
    void openEditor() { editor = makeEditor(); }

    /** The library is loaded, and both the audio thread and the window know. */
    void waitUntilReady()
    {
        processor->getInstrument().libraries.waitUntilLoaded();
        play();
        EXPECT_TRUE (waitUntil ([this] { return editor->isEnabled(); }));
    }

    /** Renders a tenth of a second and lets the window hear of it. */
    std::vector<float> play (const juce::MidiBuffer& midi = {})
    {
        auto sound = render (4410, midi);
        parameters().deliverPendingChanges();
        processor->getInstrument().controller.deliverUpdates();
        pumpMessages();
        return sound;
    }

    /** As a preset or a MIDI controller does. */
    void set (int parameter, double value)
    {
        parameters().setParameterValue (parameter, (float) value, true);
        play();
    }

    ScriptedUser user;
    std::unique_ptr<Norx3AudioProcessorEditor> editor = makeEditor();
    PageDriver driver { *editor };

private:
    std::unique_ptr<Norx3AudioProcessorEditor> makeEditor()
    {
        return std::unique_ptr<Norx3AudioProcessorEditor> (
            static_cast<Norx3AudioProcessorEditor*> (processor->createEditorIfNeeded()));
    }
};

}
