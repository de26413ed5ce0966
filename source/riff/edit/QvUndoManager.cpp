#include "riff/edit/QvUndoManager.h"

namespace norx
{

void QvUndoManager::beginNewTransaction (const juce::String& name)
{
    currentName = name;
    transactionIsOpen = false;
    displaced.clear();
    displacedSave.reset();
}

bool QvUndoManager::perform (std::unique_ptr<QvUndoableAction> action)
{
    if (travelling)
        return false;

    action->perform();

    // After a save a further step of the same name would change the riff but not the position.
    if (! std::exchange (transactionIsOpen, true) || isAtSavedPosition())
    {
        displaceRedoable();
        transactions.emplace_back().name = currentName;
        ++position;
    }

    add (std::move (action));
    while (isTooLarge())
        dropOldest();

    sendChangeMessage();
    return true;
}

void QvUndoManager::stepBack()
{
    const auto& actions = transactions[--position].actions;
    for (auto action = actions.rbegin(); action != actions.rend(); ++action)
        (*action)->undo();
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

    if (displacedSave || savedPosition > position)
        savedPosition = displacedSave ? std::optional (position + *displacedSave) : std::nullopt;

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
    for (const auto& action : transactions[position++].actions)
        action->perform();

    closeAndNotify();
    return true;
}

void QvUndoManager::clearUndoHistory()
{
    savedPosition = isAtSavedPosition() ? std::optional (0) : std::nullopt;
    transactions.clear();
    position = numActions = 0;
    numBytes = 0;
    closeAndNotify();
}

void QvUndoManager::markSaved (bool isSaved)
{
    savedPosition = isSaved ? std::optional (position) : std::nullopt;
    displacedSave.reset();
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
    if (savedPosition > position)
        displacedSave = *std::exchange (savedPosition, std::nullopt) - position;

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
    savedPosition = savedPosition > 0 ? std::optional (*savedPosition - 1) : std::nullopt;
}

void QvUndoManager::closeAndNotify()
{
    beginNewTransaction ({});
    sendChangeMessage();
}

}
