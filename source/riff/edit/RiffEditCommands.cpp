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
    travel (getHistoryPosition() - 1, &QvUndoManager::rewindTransaction);
}

TickRange RiffEditCommands::perform (std::unique_ptr<QvUndoableAction> action)
{
    const auto range = action->range;        // before a merge widens it
    if (! undoManager.perform (std::move (action)))
        return {};

    updateModifiedState();
    return range;
}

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

bool RiffEditCommands::undo()    { return travel (getHistoryPosition() - 1, &QvUndoManager::undo); }
bool RiffEditCommands::redo()    { return travel (getHistoryPosition(), &QvUndoManager::redo); }

bool RiffEditCommands::travel (int transaction, bool (QvUndoManager::*go)())
{
    if (! juce::isPositiveAndBelow (transaction, getNumTransactions()))
        return false;

    const auto ranges = rangesOf (undoManager.getTransaction (transaction));
    if (! (undoManager.*go)())
        return false;

    for (const auto range : ranges)
        notifyRangeChanged (range);

    updateModifiedState();
    return true;
}

void RiffEditCommands::markSaved (bool isSaved)
{
    undoManager.markSaved (isSaved);
    riff.setSavedState (isSaved, true);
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
