#pragma once

#include "performance/control/GuitarContext.h"
#include "performance/control/GuitarTables.h"
#include "performance/generators/QvCtrlMsgDelay.h"

namespace norx
{

/** What the hands add to the notes: the pick's strokes, strings let go, fingers that leave the neck. Knows for how long
    a note has sounded, and so how loud the noise or the legato after it may be. Audio thread only. */
class HandNoises
{
public:
    explicit HandNoises (GuitarContext&);

    void stampStart (const NoteRecord&); // when its key went down
    float levelSince (const NoteRecord&, const LevelCurve&, double extraSeconds = 0.0) const;

    void playStroke (int velocity); // the next of four
    bool isNextStrokeDown() const { return strokeCounter % 2 == 0; }

    /** A string was let go, or the last of all: heard a moment later, unless a new note cancels it. The record's
        velocity is that of the noise. */
    void scheduleRelease (const NoteRecord&, const NoteRecord& lastStartedNote);
    void scheduleFret (const NoteRecord&);
    void cancel (int string);

    /** Of the noise of a finger that leaves its string. Once the note is softer, the noise sinks with it: a driven
        amplifier would lift it above a note that has faded away. */
    float levelOfFinger (const NoteRecord&) const;

    /** What a note leaves behind. It lies on no string, so the next note there doesn't end it. */
    static QvVoiceCommand makeNoise (const NoteRecord&, int group);

private:
    GuitarContext& context;
    std::array<std::int64_t, 128> startTimes; // by sounding pitch; negative: never
    std::array<QvCtrlMsgDelay, numStrings> releaseDelays;
    QvCtrlMsgDelay fretDelay;
    int strokeCounter = 0;
};

}
