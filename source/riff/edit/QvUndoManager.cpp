#include "riff/edit/QvUndoManager.h"

namespace norx
{

void QvUndoManager::beginNewTransaction (const juce::String& name)
{
    nextName = name;
    transactionIsOpen = false;
}

bool QvUndoManager::perform (std::unique_ptr<QvUndoableAction> action)
{
    if (travelling)
        return false;

    action->perform();
    dropRedoable();

    if (! std::exchange (transactionIsOpen, true))
    {
        transactions.emplace_back().name = nextName;
        ++position;
    }

    add (std::move (action));
    while (isTooLarge())
        dropOldest();

    sendChangeMessage();
    return true;
}

bool QvUndoManager::undo()
{
    if (travelling || ! canUndo())
        return false;

    const juce::ScopedValueSetter guard (travelling, true);
    const auto& actions = transactions[--position].actions;
    for (auto action = actions.rbegin(); action != actions.rend(); ++action)
        (*action)->undo();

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

void QvUndoManager::markSaved()
{
    savedPosition = position;
    transactionIsOpen = false;           // a further step of the same name would change the riff but not the position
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

    ++numActions;
    numBytes += action->size;
    actions.push_back (std::move (action));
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

void QvUndoManager::dropRedoable()
{
    if (savedPosition > position)
        savedPosition.reset();

    for (; canRedo(); transactions.pop_back())
        for (const auto& action : transactions.back().actions)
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
