#pragma once

#include "performance/control/GuitarHand.h"
#include "performance/control/HandNoises.h"

#include <optional>

namespace norx
{

/** The guitarist's memory of what sounds. Decides what happens to the note that already rings on a string (released,
    choked, hammered, slid), who owns the pitch bender, and which noises follow when notes end. Audio thread only. */
class SoundingNotes
{
public:
    SoundingNotes (GuitarContext&, GuitarHand&);

    /** Start of every placed note. The caller returns or dispatches the StartNote afterwards. */
    void startStringNote (NoteRecord&);

    /** The same for a live note, which stays on its string's stack until its key is released. */
    void startStackedNote (NoteRecord&);
    void startHarmonicNote (NoteRecord&);

    /** Ends a note with a finished command: voices, MIDI out and display. */
    void releaseRecord (const NoteRecord&, bool stop);
    void releaseAllRecords (bool stop);

    void handleLiveNoteOff (const QvMidiEvent&);

    /** A player ends the note at string and fret of the command. */
    void releaseGeneratorNote (const QvVoiceCommand&);

    /** Key 27: every note slides away, if one of them is far enough up the neck. */
    bool canSlideOut();
    void slideOut (int velocity);

    /** Key 98: strikes again what sounds, or what it struck last, until a new note starts. */
    void repeat (int velocity);
    void endRepeated();

    void show (const NoteRecord&, bool sounding);  // on the fret-board display
    void dispatch (VoiceCommandType, const NoteRecord&);

    NoteRecord* onString (int playedString);       // the first sounding note there, or none

    FixedList<NoteRecord, 128> soundingNotes, harmonicNotes;
    std::array<FixedList<NoteRecord, 32>, numStrings> stringStacks;
    HandNoises noises;

private:
    int playModeOf (const NoteRecord&) const;
    void silenceString (const NoteRecord& next, StringVoices which);
    void endOnString (FixedList<NoteRecord, 128>& others, const NoteRecord& next);
    void takeBendOwnership (NoteRecord&);
    void chooseAutoLegato (NoteRecord&, const NoteRecord& previous);
    void prepareLegatoTransition (NoteRecord&, const NoteRecord& previous, bool slides);
    void endPrevious (NoteRecord&);
    bool hasRoomToSlide (const NoteRecord&) const;
    std::optional<NoteRecord> releaseFromStack (std::size_t string, int key, int velocity);
    int releaseVelocity (const NoteRecord&, int keyVelocity) const;

    GuitarContext& context;
    GuitarHand& hand;
    FixedList<NoteRecord, 128> repeaterNotes;
    bool repeating = false;
    NoteRecord lastStartedNote, lastReleasedNote;
    std::int64_t lastStart = -1'000'000'000;
};

}
