#include "performance/generators/QvChordClock.h"

#include "base/engine/KeySwitches.h"
#include "base/engine/ParameterIndex.h"

#include <algorithm>

namespace norx
{

ChordPreview::ChordPreview (const ChordShape& chord, int ticks, const int* openNotes)
    : ticksPerNote (std::max (1, ticks))
{
    for (const int string : chord.soundingStrings())
        notes.push ({ string, chord.frets[string] + openNotes[string] });
}

bool QvChordClock::onTick()
{
    if (preview() == nullptr)
        return true;

    const int tick = (int) fireCount;
    fireCount += 1.0;
    if (tick == 0)
    {
        borrow (Param::playMode, PlayMode::guitar);
        borrow (Param::autoLegato, AutoLegato::off);
        borrow (Param::holdPedal, 1.0f);
        tapKey (KeySwitch::sustain, 80);
    }

    const auto& notes = preview()->notes;
    const int ticksPerNote = preview()->ticksPerNote, count = (int) notes.size();
    if (const int index = tick / ticksPerNote; tick % ticksPerNote == 0)
    {
        if (index > 0 && index <= count)
            release (notes[index - 1].note);
        if (index < count)
            press (notes[index].string, notes[index].note, 80);
    }

    // The pedal lets the strings ring on for a while.
    if (tick < (count + 8) * ticksPerNote)
        return false;
    muteAll();
    return true;
}

}
