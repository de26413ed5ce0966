#pragma once

#include "base/engine/EngineAccess.h"

namespace norx
{

/** Slides along the neck fret by fret, faster with every step. Audio thread only.

    The owner prepares it and starts it with a period of 112 milliseconds, firing at the start. */
class QvSlideSmoother : public QvClock
{
public:
    /** From one fret to another on a string. The harder the key was struck (`speedVelocity`), the faster the slide. */
    void prepare (EngineAccess& engineToUse, int from, int to, int noteVelocity, int speedVelocity, int onString,
                  int sourceNoteToUse);

    bool onTick() override;

    int current = -1; // the next fret to sound
    int target = -1; // the last one; -1 when idle
    int string = -1;
    int sourceNote = -1; // the key that is slid to
    bool up = false;
    bool isPlayingFret = false; // the notes that start and end are its own
    int previous() const noexcept { return current + (up ? -1 : 1); } // between two steps, the one that sounds

private:
    void playFret();

    EngineAccess* engine = nullptr;
    int velocity = 1;
    int stepMs = 1; // to the next fret
};

}
