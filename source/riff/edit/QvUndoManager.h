#pragma once

#include "riff/edit/QvUndoableAction.h"

#include <juce_events/juce_events.h>

#include <deque>
#include <memory>
#include <optional>
#include <set>
#include <vector>

namespace norx
{

/** The history of a riff: named transactions of actions. Unlike the framework's, it lets an action take its
    predecessor's place, and an open transaction be taken back. Whatever changes the riff goes through it, so it is also
    the one to tell listeners of every change. Message thread. */
class QvUndoManager : public juce::ChangeBroadcaster
{
public:
    /** The oldest transactions go when there are more actions than this, but never the latest thirty. */
    static constexpr int maxActions = 3000, minTransactions = 30;

    /** They also go, all but the latest, while the actions keep more memory than this. */
    static constexpr std::size_t maxBytes = 100'000'000;

    /** The next action begins a transaction of this name. */
    void beginNewTransaction (const juce::String& name);
    const juce::String& getCurrentName() const { return currentName; }

    /** Performs and records the action; what could have been redone is forgotten. False, and nothing happens, while
        another action is being undone or redone. */
    bool perform (std::unique_ptr<QvUndoableAction> action);

    /** Takes back what the open transaction has done, as if it had never begun. False if none is open. */
    bool rewindTransaction();

    bool undo();
    bool redo();
    void clearUndoHistory();

    bool canUndo() const { return position > 0; }
    bool canRedo() const { return position < getNumTransactions(); }
    int getNumTransactions() const { return (int) transactions.size(); }
    int getHistoryPosition() const { return position; } // as many can be undone
    juce::String getTransactionName (int index) const { return transactions[(size_t) index].name; }

    /** A file holds the riff as it is now, for as long as undo or redo can lead back to it. With false: as it never was.
        What follows is a transaction of its own, or undo would pass over the saved riff. */
    void markSaved (bool isSaved = true);
    bool isRiffSaved() const { return version == savedVersion || isRiffNew(); }

    /** It has just begun, and what it took the place of is another. */
    bool isRiffNew() const { return newVersions.contains (version); }

private:
    struct Transaction
    {
        juce::String name;
        std::vector<std::unique_ptr<QvUndoableAction>> actions;
        int versionBefore = 0, versionAfter = 0;
    };

    void stepBack();
    void add (std::unique_ptr<QvUndoableAction> action);
    bool isTooLarge() const;
    void count (const QvUndoableAction& action);
    void discount (const QvUndoableAction& action);
    void displaceRedoable();
    void dropOldest();
    void closeAndNotify();

    std::deque<Transaction> transactions;
    int position = 0, numActions = 0;
    std::size_t numBytes = 0;

    /** Of the riff: each edit makes another, undo and redo go back to theirs. */
    int version = 0, latestVersion = 0;
    std::optional<int> savedVersion = version;
    std::set<int> newVersions;

    /** What could be redone before the open transaction began. */
    std::vector<Transaction> displaced;

    juce::String currentName;
    bool transactionIsOpen = false, travelling = false;
};

}
