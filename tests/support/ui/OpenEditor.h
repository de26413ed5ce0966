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
    explicit OpenEditor (const CodedLibrary& library = CodedLibrary::completeGuitar())
        : InstalledInstrument (library, Norx3AudioProcessorEditor::create) {}

    ~OpenEditor()      { processor->editorBeingDeleted (editor.get()); }

    ScriptedUser user;
    std::unique_ptr<Norx3AudioProcessorEditor> editor {
        static_cast<Norx3AudioProcessorEditor*> (processor->createEditorIfNeeded()) };
    PageDriver driver { *editor };
};

}
