#include "ui/riff/views/Clipboard.h"

#include "ui/riff/views/SelectionCommands.h"

namespace norx
{

namespace
{

juce::String nameFor (const char* verb, const RiffClip& clip, const char* chordWord)
{
    return nameTransaction (verb, { { ! clip.notes.empty(), "Notes" },
                                    { ! clip.strumBlocks.empty(), "Strum" },
                                    { ! clip.points.empty(), "CC" },
                                    { ! clip.chordBlocks.empty(), chordWord } });
}

/** Of the notes the last one's end counts, so that a bass note that rings on doesn't push a duplicate away. */
TickRange getSpan (const RiffClip& clip)
{
    auto span = TickRange::empty();

    if (! clip.notes.empty())
        span.unite ({ clip.notes.front()->begin, clip.notes.back()->end });

    for (const auto& points : clip.points)
        span.unite ({ points.front()->tick, points.back()->tick });

    for (const auto& block : clip.chordBlocks)
        span.unite (block->getSpan());

    for (const auto& block : clip.strumBlocks)
        span.unite (block->getSpan());

    return span;
}

void dropFrom (RiffClip& clip, int tick)
{
    const auto beginsTooLate = [tick] (const auto& element) { return element->begin >= tick; };
    std::erase_if (clip.notes, beginsTooLate);
    std::erase_if (clip.chordBlocks, beginsTooLate);
    std::erase_if (clip.strumBlocks, beginsTooLate);

    for (auto& points : clip.points)
        std::erase_if (points, [tick] (const auto& point) { return point->tick >= tick; });

    std::erase_if (clip.points, [] (const auto& points) { return points.empty(); });
}

/** With the velocity lane, which has no points, each stays in its own. */
bool insert (RiffEditorContext& context, const char* verb, RiffClip clip, int offset, int laneForPoints)
{
    dropFrom (clip, maxRiffMeasures * context.riffer.getTicksPerBar() - offset);

    if (clip.isEmpty())
        return false;

    auto& commands = context.commands;
    auto& selection = context.selection;
    int end = 0;

    selection.clear();                          // first: selected chord blocks wouldn't make way
    commands.beginTransaction (nameFor (verb, clip, "Chord"), true);

    if (! clip.notes.empty())
        end = commands.pasteNotes (clip.notes, clip.notes.front()->begin + offset);

    for (const auto& points : clip.points)
    {
        const int lane = laneForPoints != ControllerLane::velocity ? laneForPoints : points.front()->laneIndex;
        end = std::max (end, commands.pasteCCPoints (points, points.front()->tick + offset, lane));
        selection.pointsOfLane (lane).addAll (points);
    }

    for (const auto& block : clip.chordBlocks)
        end = std::max (end, commands.pasteChordBlock (block, block->begin + offset));

    for (const auto& block : clip.strumBlocks)
        end = std::max (end, commands.pasteStrumBlock (block, block->begin + offset));

    growRiffToHold (context, end);
    selection.notes.addAll (clip.notes);
    selection.chordBlocks.addAll (clip.chordBlocks);
    selection.strumBlocks.addAll (clip.strumBlocks);
    return true;
}

}

bool cutSelection (RiffEditorContext& context)
{
    auto& commands = context.commands;
    auto& selection = context.selection;

    if (selection.isEmpty())
        return false;

    selection.copyToClipboard();
    commands.beginTransaction (nameFor ("Cut", selection.clipboard, "Chords"), true);
    commands.deleteStrumBlocks (selection.strumBlocks.take());
    commands.deleteChordBlocks (selection.chordBlocks.take());
    commands.deleteNotes (selection.notes.take());

    for (const int lane : selection.getLanesWithPoints())
        commands.deleteCCPoints (lane, selection.pointsOfLane (lane).take());

    return true;
}

bool pasteAtPlayPosition (RiffEditorContext& context)
{
    const auto& clip = context.selection.clipboard;
    const bool isOneLane =
        clip.points.size() == 1 && clip.notes.empty() && clip.strumBlocks.empty() && clip.chordBlocks.empty();
    const int lane = isOneLane ? context.getCurrentLane() : ControllerLane::velocity;

    if (clip.isEmpty() || ! insert (context, "Paste", clip, context.playPosition - getSpan (clip).first, lane))
        return false;

    context.selection.copyToClipboard();
    return true;
}

bool duplicateSelection (RiffEditorContext& context)
{
    auto clip = context.selection.cloneAll();
    const int length = getSpan (clip).getLength();
    return length > 0 && insert (context, "Duplicate", std::move (clip), length, ControllerLane::velocity);
}

}
