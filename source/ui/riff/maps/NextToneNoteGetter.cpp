#include "ui/riff/maps/NextToneNoteGetter.h"

namespace norx
{

NextToneNoteGetter::NextToneNoteGetter (const QvRiff& riff, int stringToWalk)
    : string (stringToWalk), notes (riff.getStringLane (string).getNotes()), blocks (riff.getStrumBlocks())
{
}

const QvRiffNote* NextToneNoteGetter::next()
{
    const auto* ofLane = findLaneNote();
    const auto* ofBlock = findBlockNote();

    if (ofLane != nullptr && (ofBlock == nullptr || ofLane->begin <= ofBlock->begin))
    {
        notes = notes.subspan (1);
        return ofLane;
    }

    if (ofBlock != nullptr)
        blocks = blocks.subspan (1);

    return ofBlock;
}

const QvRiffNote* NextToneNoteGetter::findLaneNote()
{
    for (; ! notes.empty(); notes = notes.subspan (1))
        if (! notes.front()->isNaturalHarmonic())
            return notes.front().get();

    return nullptr;
}

const QvRiffNote* NextToneNoteGetter::findBlockNote()
{
    for (; ! blocks.empty(); blocks = blocks.subspan (1))
        if (blocks.front()->getArticulation() != RiffArticulation::naturalHarmonic)
            if (const auto note = blocks.front()->getStringNote (string))
                return note.get();

    return nullptr;
}

}
