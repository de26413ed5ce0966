#include "performance/generators/QvStrumClock.h"

#include "base/engine/KeySwitches.h"

namespace norx
{

bool QvStrumClock::onTick()
{
    if (preview() == nullptr)
        return true;

    const int tick = (int) fireCount;
    fireCount += 1.0;
    if (tick == 0)
    {
        const int mark = preview()->hasOwnRelease ? StrumMark::beginWithReleaseNoise : StrumMark::begin;
        engine.handleMidiEvent (QvMidiEvent::controller (StrumMark::controller, mark));
        tapKey (preview()->keyNote, preview()->keyVelocity);
    }

    for (const auto& note : preview()->notes)
        if (note.tick == tick || (tick == 0 && note.tick < 0))
            press (note.string, note.note, note.velocity);

    if (tick < preview()->length)
        return false;
    if (preview()->muteAtEnd)
        muteAll();
    return true;
}

void QvStrumClock::stop()
{
    PreviewClock::stop();
    engine.handleMidiEvent (QvMidiEvent::controller (StrumMark::controller, StrumMark::end));
}

}
