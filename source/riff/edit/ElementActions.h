#pragma once

#include "riff/edit/ElementStates.h"
#include "riff/edit/RiffEditCommands.h"

#include <unordered_set>

namespace norx
{

/** The two forms that every edit of notes, strum blocks, chord blocks and points takes: elements change, or they come
    and go. For the commands' own use. */

/** Steps of the same kind on the same elements, one straight after the other in a transaction, become one action. */
enum class Merge { never, time, pitch, string, fingering, position, value, handle, firstProperty };

constexpr Merge mergeBy (RiffPropertyId id) { return Merge ((int) Merge::firstProperty + (int) id); }

/** What is common to the changes of all kinds of element. */
struct AnyChangeAction : QvUndoableAction
{
};

template <typename Element>
class ChangeAction final : public AnyChangeAction
{
public:
    ChangeAction (QvRiff& riffToEdit, Changes<Element> changesToMake, Merge kind)
        : riff (riffToEdit), changes (std::move (changesToMake)), merge (kind)
    {
        size = changes.size() * sizeof (Change<Element>);
    }

    bool continues (const ChangeAction& earlier) const
    {
        constexpr auto element = &Change<Element>::element;
        return merge != Merge::never && merge == earlier.merge
            && std::ranges::equal (changes, earlier.changes, {}, element, element);
    }

    bool absorb (QvUndoableAction& other) override
    {
        const auto* earlier = dynamic_cast<ChangeAction*> (&other);
        if (earlier == nullptr || ! continues (*earlier))
            return false;

        for (size_t i = 0; i < changes.size(); ++i)
            changes[i].before = earlier->changes[i].before;
        return true;
    }

    /** Of changes of another kind of element: none writes what the other reads. */
    bool isIndependentOf (const QvUndoableAction& earlier) const override
    {
        return dynamic_cast<const AnyChangeAction*> (&earlier) != nullptr
            && dynamic_cast<const ChangeAction*> (&earlier) == nullptr;
    }

    void apply (bool undoing) override
    {
        if (! changes.empty())
            applyChanges (riff, changes, undoing);
    }

private:
    QvRiff& riff;
    Changes<Element> changes;
    const Merge merge;
};

template <typename Element>
class AddOrDeleteAction final : public QvUndoableAction
{
public:
    AddOrDeleteAction (QvRiff& riffToEdit, std::vector<std::shared_ptr<Element>> list, bool shouldAdd)
        : riff (riffToEdit), elements (std::move (list)), adds (shouldAdd)
    {
        size = elements.size() * (sizeof (std::shared_ptr<Element>) + sizeof (Element));
    }

private:
    void apply (bool undoing) override { setPresent (riff, elements, adds != undoing); }

    QvRiff& riff;
    const std::vector<std::shared_ptr<Element>> elements;
    const bool adds;
};

//==== what the commands are made of
/** Calls edit (element, state) for each element in turn; the riff is still as it was. */
template <typename Element, typename Edit>
Changes<Element> planChanges (const std::vector<std::shared_ptr<Element>>& elements, Edit&& edit)
{
    Changes<Element> changes;
    changes.reserve (elements.size());

    for (const auto& element : elements)
    {
        const auto state = stateOf (*element);
        changes.push_back ({ element, state, state });
        edit (std::as_const (*element), changes.back().after);
    }
    return changes;
}

inline constexpr auto changesNothing = [] (const auto& change) { return change.before == change.after; };

template <typename Element>
void recordChanges (RiffEditCommands& commands, Changes<Element> changes, Merge merge = Merge::never)
{
    if (std::ranges::all_of (changes, changesNothing))
        return;

    // A key that is held keeps those that stand still: by them its next step knows that it goes on with the same.
    if (merge == Merge::never)
    {
        std::erase_if (changes, changesNothing);
        changes.shrink_to_fit();
    }

    commands.perform (std::make_unique<ChangeAction<Element>> (commands.getRiff(), std::move (changes), merge));
}

template <typename Element, typename Edit>
void changeEach (RiffEditCommands& commands, const std::vector<std::shared_ptr<Element>>& elements, Merge merge,
                 Edit&& edit)
{
    recordChanges (commands, planChanges (elements, edit), merge);
}

template <typename Element, typename Edit>
void changeOne (RiffEditCommands& commands, const std::shared_ptr<Element>& element, Merge merge, Edit&& edit)
{
    changeEach (commands, std::vector { element }, merge, [&] (auto&, auto& state) { edit (state); });
}

/** Passes over what is there already, or is gone already: its undo would lose an element or double it. */
template <typename Element>
void addOrDelete (RiffEditCommands& commands, std::vector<std::shared_ptr<Element>> elements, bool add)
{
    std::unordered_set<const Element*> seen;
    std::erase_if (elements, [&] (const auto& element) {
        if constexpr (std::is_same_v<Element, QvRiffNote>)
            if (! QvRiff::canHold (element.get()))
                return true;

        return element == nullptr || isPresent (commands.getRiff(), *element) == add
            || ! seen.insert (element.get()).second;
    });

    if (! elements.empty())
        commands.perform (std::make_unique<AddOrDeleteAction<Element>> (commands.getRiff(), std::move (elements), add));
}

template <typename List>
void addAll (RiffEditCommands& commands, List list)
{
    addOrDelete (commands, std::move (list), true);
}

template <typename List>
void deleteAll (RiffEditCommands& commands, List list)
{
    addOrDelete (commands, std::move (list), false);
}

}
