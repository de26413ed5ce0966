#include "riff/edit/RiffEditCommands.h"

namespace norx
{

RiffEditCommands::RiffEditCommands (RiffEditContext& contextToUse, QvRiff& riffToEdit)
    : context (contextToUse), riff (riffToEdit)
{
}

void RiffEditCommands::beginTransaction (const juce::String& name, bool force)
{
    if (force || name != lastTransactionName)
        undoManager.beginNewTransaction (lastTransactionName = name);
}

TickRange RiffEditCommands::perform (std::unique_ptr<QvUndoableAction> action)
{
    const auto range = action->range;        // before a merge widens it
    if (! undoManager.perform (std::move (action)))
        return {};

    updateModifiedState();
    return range;
}

bool RiffEditCommands::undo()                { return canUndo() && travel (true); }
bool RiffEditCommands::redo()                { return canRedo() && travel (false); }

/** Sorted, and joined where they overlap or touch. */
static std::vector<TickRange> rangesOf (const QvUndoManager::Transaction& transaction)
{
    std::vector<TickRange> ranges, joined;
    for (const auto& action : transaction.actions)
        if (! action->range.isEmpty())
            ranges.push_back (action->range);

    std::ranges::sort (ranges, {}, &TickRange::first);

    for (const auto range : ranges)
    {
        if (! joined.empty() && joined.back().last >= range.first)
            joined.back().unite (range);
        else
            joined.push_back (range);
    }
    return joined;
}

bool RiffEditCommands::travel (bool backwards)
{
    const auto ranges = rangesOf (undoManager.getTransaction (getHistoryPosition() - (backwards ? 1 : 0)));
    if (! (backwards ? undoManager.undo() : undoManager.redo()))
        return false;

    lastTransactionName.clear();
    for (const auto range : ranges)
        notifyRangeChanged (range);

    updateModifiedState();
    return true;
}

void RiffEditCommands::clearUndoHistory()
{
    undoManager.clearUndoHistory();
    lastTransactionName.clear();
}

void RiffEditCommands::markSaved()
{
    undoManager.markSaved();
    riff.setSavedState (true, true);
}

void RiffEditCommands::updateModifiedState()
{
    riff.setSavedState (undoManager.isAtSavedPosition(), false);
    if (riff.onChanged)
        riff.onChanged();
}

void RiffEditCommands::setRangeChangedCallback (std::function<void (int, int)> callback)
{
    rangeChangedCallback = std::move (callback);
}

void RiffEditCommands::notifyRangeChanged (TickRange range)
{
    if (rangeChangedCallback)
        rangeChangedCallback (range.first, range.last);
}

}
