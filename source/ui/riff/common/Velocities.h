#pragma once

#include "riff/edit/RiffEditCommands.h"

namespace norx
{

/** The velocities of notes or strum blocks, if all of them were so much louder. */
std::vector<int> shiftVelocities (const auto& elements, int delta)
{
    std::vector<int> velocities;

    for (const auto& element : elements)
        velocities.push_back (std::clamp (element->velocity + delta, 0, 127));

    return velocities;
}

/** After their velocities were changed, in the same transaction. */
inline void followAccents (RiffEditCommands& commands, const NoteList& notes, const StrumBlockList& blocks)
{
    for (const auto& note : notes)
        if (const auto* tone = note->asToneNote())
            if (const int wanted = articulationFor (tone->velocity, tone->articulation); wanted != tone->articulation)
                commands.setNoteArticulation (note, wanted);

    for (const auto& block : blocks)
        if (const int wanted = articulationFor (block->velocity, block->getArticulation());
            wanted != block->getArticulation())
            commands.setStrumBlockProperty (block, RiffPropertyId::strumArticulation, wanted);
}

}
