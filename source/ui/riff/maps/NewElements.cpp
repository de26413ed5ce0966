#include "ui/riff/maps/NewElements.h"

namespace norx
{

int fretForNewNote (const QvRiff& riff, int string, int tick)
{
    if (const auto block = riff.getChordBlockAt (tick))
    {
        const auto& chord = block->chord;
        const int damped = chord.position != ChordShape::customPosition ? chord.dampingFret (string) : -1;

        for (const int fret : { chord.frets[(size_t) string], damped })
            if (fret >= 0 && fret <= riff.getContext().getMaxFret (string))
                return fret;
    }

    auto latest = riff.getStringLane (string).findPreviousNote (tick, true);

    if (const auto strum = riff.previousStrumBlockBefore (tick))
        if (const auto struck = strum->getStringNote (string); struck && (! latest || struck->begin > latest->begin))
            latest = struck;

    return latest != nullptr ? latest->asToneNote()->fret : 0;
}

/** What began on the riff's last bar line could be neither seen nor heard. */
static int keepInside (const QvRiff& riff, int tick) { return std::min (tick, riff.getLengthInTicks() - 1); }

NotePtr drawNote (QvRiffer& riffer, int lane, int tick)
{
    const auto& riff = riffer.getRiff();
    auto& commands = riffer.getEditCommands();
    const int string = lane - RiffLane::firstString;
    tick = keepInside (riff, tick);

    commands.beginTransaction ("Add Note", true);
    const auto note = string >= 0 ? commands.addNoteOnString (string, fretForNewNote (riff, string, tick), tick)
                                  : commands.addNoteAt (lane, tick);

    if (note != nullptr && note->isToneNote())
        if (const auto before = riff.getStringLane (note->string).findPreviousNote (note->begin))
            if (before->asToneNote()->legato != RiffLegato::none && before->end <= note->begin + 1)
                commands.setNoteEnd (before, note->begin + 20);

    return note;
}

StrumBlockPtr drawStrumBlock (QvRiffer& riffer, int tick)
{
    const auto& riff = riffer.getRiff();
    tick = keepInside (riff, tick);

    const int begin = riffer.snapToGrid ? riffer.getGrid().floorToGrid (tick) : tick;
    const TickRange cell { begin, begin + riffer.getGridTicks() };

    if (riff.findStrumBlockIf ([&] (auto& other) { return other.overlaps (cell); }) != nullptr)
        return nullptr;

    constexpr int strumTime = 15;
    const auto block = riff.makeStrumBlock (StrumType::down, strumTime, riffer.defaultStrumVelocity, 0,
                                            RiffArticulation::sustain, RiffLegato::none, begin);
    riffer.getEditCommands().beginTransaction ("Add Strum Block", true);
    riffer.getEditCommands().addStrumBlock (block);
    return block;
}

}
