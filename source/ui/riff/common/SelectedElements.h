#pragma once

#include "riff/model/ChordBlock.h"
#include "riff/model/ControlPoint.h"
#include "riff/model/QvRiffStrumBlock.h"

#include <span>
#include <tuple>

namespace norx
{

/** The selected elements of one kind. An element's `selected` flag is set exactly while it is listed here, and nobody
    else writes it.

    Notes are listed by begin, lane and end, points by tick, blocks by begin. An edit leaves the order as it is, so that
    a drag may keep something for each by index; it is restored when the next element is added. */
template <typename Element>
class SelectedElements
{
public:
    using Pointer = std::shared_ptr<Element>;
    using List = std::vector<Pointer>;

    SelectedElements() = default;
    ~SelectedElements() { clear(); }

    /** As the edit commands take them. */
    const List& getList() const { return list; }

    auto begin() const { return list.begin(); }
    auto end() const { return list.end(); }
    bool isEmpty() const { return list.empty(); }
    int size() const { return (int) list.size(); }
    Pointer getFirst() const { return list.empty() ? nullptr : list.front(); }
    Pointer getLast() const { return list.empty() ? nullptr : list.back(); }

    /** Each of these walks the whole list: give many elements to addAll() or removeIf(). Null is passed over. */
    void add (Pointer element) { addAll ({ &element, 1 }); }
    void remove (Pointer element)
    {
        removeIf ([&] (auto& e) { return &e == element.get(); });
    }
    void set (Pointer element, bool select) { select ? add (element) : remove (element); }
    void selectOnly (Pointer element)
    {
        clear();
        add (element);
    }

    void addAll (std::span<const Pointer> elements)
    {
        for (const auto& element : elements)
            if (element != nullptr && ! std::exchange (element->selected, true))
                list.push_back (element);

        sort();
    }

    void replaceBy (List elements)
    {
        clear();
        addAll (elements);
    }

    template <typename Test>
    void removeIf (Test&& test)
    {
        std::erase_if (list, [&] (const Pointer& element) {
            element->selected = ! test (std::as_const (*element));
            return ! element->selected;
        });
    }

    /** True if any was selected. */
    bool clear() { return ! take().empty(); }

    /** Deselects all and hands them over. */
    List take()
    {
        for (const auto& element : list)
            element->selected = false;

        return std::exchange (list, {});
    }

    void sort()
    {
        if constexpr (std::is_same_v<Element, QvRiffNote>)
            sortBy ([] (const Pointer& note) { return std::tuple (note->begin, note->pitchLane, note->end); });
        else if constexpr (std::is_same_v<Element, ControlPoint>)
            sortBy ([] (const Pointer& point) { return point->tick; });
        else
            sortBy ([] (const Pointer& block) { return block->begin; });
    }

    /** From the earliest begin to the latest end. A muted note can begin the range, but doesn't lengthen it. */
    TickRange range() const
    {
        if (list.empty())
            return TickRange::empty();

        int first = std::numeric_limits<int>::max(), last = 0;

        for (const auto& element : list)
        {
            const auto span = spanOf (*element);
            first = std::min (first, span.first);
            last = std::max (last, span.last);
        }

        return makeTickRange (first, last);
    }

private:
    static TickRange spanOf (const QvRiffNote& note) { return { note.begin, note.muted ? 0 : note.end }; }
    static TickRange spanOf (const ControlPoint& point) { return { point.tick, point.tick }; }
    static TickRange spanOf (const auto& block) { return block.getSpan(); }

    template <typename Key>
    void sortBy (Key key)
    {
        if (! std::ranges::is_sorted (list, {}, key))
            std::ranges::stable_sort (list, {}, key);
    }

    List list;

    JUCE_DECLARE_NON_COPYABLE (SelectedElements)
};

using SelectedNotes = SelectedElements<QvRiffNote>;
using SelectedStrumBlocks = SelectedElements<QvRiffStrumBlock>;
using SelectedChordBlocks = SelectedElements<ChordBlock>;
using SelectedControllerPoints = SelectedElements<ControlPoint>;

}
