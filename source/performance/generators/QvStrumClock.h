#pragma once

#include "performance/generators/PreviewClock.h"

#include <vector>

namespace norx
{

/** One stroke of a riff as the editor lets it sound: what the riff's strum block plays, without its riff. */
struct StrumPreview
{
    struct Note
    {
        int tick, velocity, string, note;
    };

    std::vector<Note> notes;             // in the order of play; ticks count from the stroke's beginning
    int length = 0;                      // ticks
    int keyNote = 0, keyVelocity = 0;    // key switch of the articulation
    bool hasOwnRelease = false;          // the strings ring out as the settings say, not as the strummer's
    bool muteAtEnd = false;
};

class QvStrumClock : public PreviewClock<StrumPreview>
{
public:
    QvStrumClock (EngineAccess& e, ParameterAccess& p) : PreviewClock (e, p, Borrower::strumPreview) {}

    bool onTick() override;
    void stop() override;
};

}
