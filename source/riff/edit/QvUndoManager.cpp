#include "riff/edit/QvUndoManager.h"

namespace norx
{

void QvUndoManager::beginNewTransaction (const juce::String& name)
{
    currentName = name;
    transactionIsOpen = false;
    displaced.clear();
}

bool QvUndoManager::perform (std::unique_ptr<QvUndoableAction> action)
{
    if (travelling)
        return false;

    action->perform();

    if (! std::exchange (transactionIsOpen, true))
    {
        displaceRedoable();
        transactions.push_back ({ currentName, {}, version });
        ++position;
    }

    if (action->savedState != QvUndoableAction::SavedState::kept)
        version = ++latestVersion;
    if (action->savedState == QvUndoableAction::SavedState::fresh)
        newVersions.insert (version);

    transactions.back().versionAfter = version;
    add (std::move (action));
    while (isTooLarge())
        dropOldest();

    sendChangeMessage();
    return true;
}

void QvUndoManager::stepBack()
{
    const auto& transaction = transactions[--position];
    for (auto action = transaction.actions.rbegin(); action != transaction.actions.rend(); ++action)
        (*action)->undo();
    version = transaction.versionBefore;
}

bool QvUndoManager::rewindTransaction()
{
    if (travelling || ! transactionIsOpen)
        return false;

    const juce::ScopedValueSetter guard (travelling, true);
    stepBack();
    for (const auto& action : transactions.back().actions)
        discount (*action);
    transactions.pop_back();
    transactionIsOpen = false;

    for (auto& transaction : std::exchange (displaced, {}))
    {
        for (const auto& action : transaction.actions)
            count (*action);
        transactions.push_back (std::move (transaction));
    }

    sendChangeMessage();
    return true;
}

bool QvUndoManager::undo()
{
    if (travelling || ! canUndo())
        return false;

    const juce::ScopedValueSetter guard (travelling, true);
    stepBack();
    closeAndNotify();
    return true;
}

bool QvUndoManager::redo()
{
    if (travelling || ! canRedo())
        return false;

    const juce::ScopedValueSetter guard (travelling, true);
    const auto& transaction = transactions[position++];
    for (const auto& action : transaction.actions)
        action->perform();
    version = transaction.versionAfter;

    closeAndNotify();
    return true;
}

void QvUndoManager::clearUndoHistory()
{
    transactions.clear();
    position = numActions = 0;
    numBytes = 0;
    closeAndNotify();
}

void QvUndoManager::markSaved (bool isSaved)
{
    savedVersion = isSaved ? std::optional (version) : std::nullopt;
    newVersions.clear();
    beginNewTransaction (currentName);
}

void QvUndoManager::add (std::unique_ptr<QvUndoableAction> action)
{
    // A drag over notes and strum blocks changes them in turn.
    auto& actions = transactions.back().actions;
    const auto earlier = std::find_if (actions.rbegin(), actions.rend(),
                                       [&] (const auto& other) { return ! action->isIndependentOf (*other); });

    if (earlier != actions.rend() && action->absorb (**earlier))
    {
        discount (**earlier);
        actions.erase (std::prev (earlier.base()));
    }

    count (*action);
    actions.push_back (std::move (action));
}

void QvUndoManager::count (const QvUndoableAction& action)
{
    ++numActions;
    numBytes += action.size;
}

void QvUndoManager::discount (const QvUndoableAction& action)
{
    --numActions;
    numBytes -= action.size;
}

bool QvUndoManager::isTooLarge() const
{
    return (numActions > maxActions && getNumTransactions() > minTransactions)
        || (numBytes > maxBytes && getNumTransactions() > 1);
}

void QvUndoManager::displaceRedoable()
{
    const auto first = transactions.begin() + position;
    displaced.assign (std::move_iterator (first), std::move_iterator (transactions.end()));
    transactions.erase (first, transactions.end());

    for (const auto& transaction : displaced)
        for (const auto& action : transaction.actions)
            discount (*action);
}

void QvUndoManager::dropOldest()
{
    for (const auto& action : transactions.front().actions)
        discount (*action);

    transactions.pop_front();
    --position;
}

void QvUndoManager::closeAndNotify()
{
    beginNewTransaction ({});
    sendChangeMessage();
}

}
