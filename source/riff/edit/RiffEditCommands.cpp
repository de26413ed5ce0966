#include "riff/edit/RiffEditCommands.h"

namespace norx
{

RiffEditCommands::RiffEditCommands (RiffEditContext& contextToUse, QvRiff& riffToEdit)
    : context (contextToUse), riff (riffToEdit)
{
}

void RiffEditCommands::beginTransaction (const juce::String& name, bool force)
{
    if (force || name != undoManager.getCurrentName())
        undoManager.beginNewTransaction (name);
}

void RiffEditCommands::restartTransaction (const juce::String& name)
{
    if (name != undoManager.getCurrentName())
        return undoManager.beginNewTransaction (name);

    const juce::ScopedValueSetter guard (restarting, true);
    updateModifiedState (undoManager.rewindTransaction());
}

void RiffEditCommands::perform (std::unique_ptr<QvUndoableAction> action)
{
    updateModifiedState (undoManager.perform (std::move (action)));
}

bool RiffEditCommands::undo() { return updateModifiedState (undoManager.undo()); }
bool RiffEditCommands::redo() { return updateModifiedState (undoManager.redo()); }

void RiffEditCommands::markSaved (bool isSaved)
{
    undoManager.markSaved (isSaved);
    riff.setSavedState (isSaved, true);
}

bool RiffEditCommands::updateModifiedState (bool wasModified)
{
    if (wasModified)
    {
        riff.setSavedState (undoManager.isRiffSaved(), false);
        context.riffWasEdited();
    }
    return wasModified;
}

}
