#include "ui/riff/common/SortedSelectedElements.h"

#include "riff/edit/ElementStates.h"

namespace norx
{

namespace
{

template <typename Element>
auto cloneEach (const SelectedElements<Element>& elements, RiffContext& context)
{
    typename SelectedElements<Element>::List copies;

    for (const auto& element : elements)
        copies.push_back (element->clone (context));

    return copies;
}

}

juce::String nameTransaction (const juce::String& verb, std::initializer_list<TransactionPart> parts)
{
    juce::StringArray words;

    for (const auto& part : parts)
        if (part.present)
            words.add (part.word);

    return words.isEmpty() ? verb : verb + " " + words.joinIntoString (" & ");
}

//==============================================================================
SortedSelectedElements::SortedSelectedElements (RiffEditCommands& commandsToUse, RiffEditorHost& hostToUse)
    : commands (commandsToUse), riff (commands.getRiff()), host (hostToUse)
{
}

size_t SortedSelectedElements::indexOfLane (int lane)
{
    return juce::isPositiveAndBelow (lane, ControllerLane::count) ? (size_t) lane + 1 : 0;
}

std::vector<int> SortedSelectedElements::getLanesWithPoints() const
{
    std::vector<int> lanes;

    for (int lane = 0; lane < ControllerLane::count; ++lane)
        if (! pointsOfLane (lane).isEmpty())
            lanes.push_back (lane);

    return lanes;
}

bool SortedSelectedElements::hasPoints() const
{
    return ! std::ranges::all_of (points, &SelectedControllerPoints::isEmpty);
}

bool SortedSelectedElements::clearControllerPoints()
{
    bool any = false;

    for (auto& lane : points)
        any |= lane.clear();

    return any;
}

void SortedSelectedElements::setElementSelected (bool select, bool clearOthers, QvRiffElementBase& element)
{
    if (select && clearOthers)
        clear();

    // Each list passes over null.
    notes.set (asNote (element), select);
    strumBlocks.set (asStrumBlock (element), select);
}

void SortedSelectedElements::clear()
{
    const bool hadNotes = notes.clear(), hadStrums = strumBlocks.clear(), hadPoints = clearControllerPoints();

    if (hadNotes || hadStrums)
    {
        host.repaintActiveMap();
        host.repaintRuler();
    }

    if (hadNotes || hadStrums || hadPoints)         // the velocity lane shows which of them are selected
        host.repaintControllerLane();

    if (chordBlocks.clear())
        host.repaintChordLane();
}

void SortedSelectedElements::deleteSelected()
{
    // clang-format off
    commands.beginTransaction (nameTransaction ("Delete", { { ! notes.isEmpty(), "Notes" },
                                                            { ! chordBlocks.isEmpty(), "Chords" },
                                                            { ! strumBlocks.isEmpty(), "Strums" },
                                                            { hasPoints(), "CC" } }), true);
    // clang-format on
    commands.deleteNotes (notes.getList());

    for (const int lane : getLanesWithPoints())
        commands.deleteCCPoints (lane, pointsOfLane (lane).getList());

    commands.deleteChordBlocks (chordBlocks.getList());
    commands.deleteStrumBlocks (strumBlocks.getList());
    clear();
}

bool SortedSelectedElements::isEmpty() const
{
    return notes.isEmpty() && strumBlocks.isEmpty() && chordBlocks.isEmpty() && ! hasPoints();
}

TickRange SortedSelectedElements::rangeOfBegins() const
{
    auto begins = TickRange::empty();
    const auto include = [&begins] (const auto& elements) {
        for (const auto& element : elements)
            begins.unite ({ element->begin, element->begin });
    };

    include (notes);
    include (strumBlocks);
    return begins;
}

TickRange SortedSelectedElements::selectionRange() const
{
    auto all = strumBlocks.range().united (chordBlocks.range());

    for (const auto& note : notes)          // to their ends, also where they are muted: a move keeps all in the riff
        all.unite (note->getSpan());

    for (const auto& lane : points)
        all.unite (lane.range());

    return all;
}

StrumBlockPtr SortedSelectedElements::earliestStrumBlock() const
{
    return strumBlocks.isEmpty() ? nullptr : *std::ranges::min_element (strumBlocks, {}, &QvRiffStrumBlock::begin);
}

bool SortedSelectedElements::strumBlockComesFirst() const
{
    return ! strumBlocks.isEmpty() && (notes.isEmpty() || earliestStrumBlock()->begin <= notes.getFirst()->begin);
}

const QvRiffElementBase* SortedSelectedElements::findLeadingElement() const
{
    if (strumBlockComesFirst())
        return earliestStrumBlock().get();

    return notes.getFirst().get();
}

juce::String SortedSelectedElements::velocityChangeName() const
{
    return nameTransaction ("Change", { { ! notes.isEmpty(), "Note" }, { ! strumBlocks.isEmpty(), "Strum" } })
         + " Velocity";
}

void SortedSelectedElements::reselectFromRiff()
{
    const auto keepThoseInRiff = [this] (auto& elements) {
        elements.removeIf ([this] (const auto& element) { return ! isPresent (riff, element); });
        elements.sort();
    };

    keepThoseInRiff (notes);
    keepThoseInRiff (strumBlocks);
    keepThoseInRiff (chordBlocks);
    std::ranges::for_each (points, keepThoseInRiff);
    sendChangeMessage();
}

//==============================================================================
NoteList SortedSelectedElements::cloneNotes() const { return cloneEach (notes, riff.getContext()); }
ChordBlockList SortedSelectedElements::cloneChordBlocks() const { return cloneEach (chordBlocks, riff.getContext()); }

ControlPointList SortedSelectedElements::clonePoints (int lane) const
{
    return cloneEach (pointsOfLane (lane), riff.getContext());
}

StrumBlockList SortedSelectedElements::cloneStrumBlocks() const
{
    auto& context = riff.getContext();
    StrumBlockList copies;

    for (const auto& block : strumBlocks)
    {
        auto copy = context.pools.strumBlocks.make (context, block->getSettings(), block->velocity, block->begin);
        copy->muted = block->muted;
        copy->setEnd (block->end);
        copies.push_back (std::move (copy));
    }

    return copies;
}

RiffClip SortedSelectedElements::cloneAll()
{
    notes.sort();
    chordBlocks.sort();
    RiffClip clip { cloneNotes(), {}, cloneChordBlocks(), cloneStrumBlocks() };

    for (const int lane : getLanesWithPoints())
    {
        pointsOfLane (lane).sort();
        clip.points.push_back (clonePoints (lane));
    }

    return clip;
}

}
