#include "performance/generators/QvStrumClock.h"

namespace norx
{

bool QvStrumClock::onTick()
{
    if (preview() == nullptr)
        return true;

    const int tick = static_cast<int> (fireCount);
    fireCount += 1.0;
    if (tick == 0)
    {
        engine.handleMidiEvent (QvMidiEvent::controller (118, preview()->hasOwnRelease ? 60 : 100));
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
    engine.handleMidiEvent (QvMidiEvent::controller (118, 0));
}

}
