#pragma once

#include "base/engine/FixedList.h"
#include "tab/player/QvTabModule.h"
#include "tab/player/TabWalk.h"

namespace norx
{

/** Plays the beats that it is given: chooses articulations, starts notes, strokes and effects, and ends what is over.
    Times are the song's quarter notes. Audio thread. */
class TabPerformer
{
public:
    explicit TabPerformer (const TabPlayerContext& c) : context (c), hands (c) {}

    /** Sets the instrument up for a track, and returns it to the user. `end` silences too. */
    void begin (const QvTabTrack&);
    void end();

    /** Nothing sounds any more, and nothing of the song is remembered: it may be gone already. */
    void silence();

    void playBeat (const QvTabTrack&, TabPosition, double time, double quartersPerSecond);

    /** Lets the effects act that are due by then. */
    void tickModules (double time);
    double getNextModuleTime() const noexcept;       // infinite without any

private:
    struct RingingNote
    {
        int fret;
        bool tieContinues;
    };

    struct GuitarString
    {
        int legatoKey = 0;                           // how its last note leads into the next; 0: not at all
        bool slides = false;                         // in whatever way
        FixedList<RingingNote, 8> ringing;
    };

    void playRest();
    void updateRingingNotes();
    void endNote (int string, int fret, bool stop = false);
    void releaseRingingNotes();
    void startBeatEffects (const QvTabBeat* next);
    bool startNoteEffects (const QvTabNote&);        // false: the note itself comes later
    void playBeatNotes (int indexInBar);
    void playStrokeBeat (double quartersPerSecond);
    void releaseEndedNotes();
    void addModule (QvTabModule);
    int getSlideFret (const QvTabNote&) const;

    GuitarString& stringOf (const QvTabNote& note) { return strings[(size_t) stringIndexOf (note)]; }
    void borrow (int parameter, float value) { context.parameters.borrow (parameter, value, Borrower::tab); }

    const TabPlayerContext& context;
    TabHands hands;

    const QvTabBeat* beat = nullptr;
    const QvTabBeat* previousBeat = nullptr;         // none after a start or a jump
    const QvTabBeat* writtenNext = nullptr;          // the beat that ties lead into; a repeat leads elsewhere
    double beatTime = 0.0;
    int pressedLegatoKey = 0;                        // in this beat
    std::array<GuitarString, numStrings> strings;
    FixedList<QvTabModule, 64> modules;
};

}
