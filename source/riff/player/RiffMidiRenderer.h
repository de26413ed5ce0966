#pragma once

#include "riff/model/QvRiff.h"

namespace norx
{

/** The key switches of one note, for a run that begins when some of them have gone by. */
struct ResumeKeys
{
    struct Key
    {
        int note = 0;                // 0: none
        int tick = -1;               // when it is pressed; -1: the note relies on an earlier one's
    };

    int noteOnTick = 0;
    std::array<Key, 3> keys;         // articulation, legato, string
};

/** Turns what a riff says into what the guitarist is told: notes with their key switches, noises, controllers.

    Any thread but the audio thread. Holds the riff's lock only while it copies, and renders from the copies. */
class RiffMidiRenderer
{
public:
    explicit RiffMidiRenderer (const QvRiff& riffToRender) : riff (riffToRender) {}

    struct Notes
    {
        QvMidiEventList events;
        QvMidiTrack noteControl;                 // StrumMark, which tells the notes of a strum
        std::vector<ResumeKeys> resumeKeys;      // by note-on
    };

    /** Tone notes and strum blocks; the strums are spread at the tempo that is in force now. */
    Notes renderNotes() const;

    QvMidiEventList renderFxLane() const { return renderLane (RiffLane::fx); }
    QvMidiEventList renderLegatoLane() const { return renderLane (RiffLane::legato); }
    QvMidiTrack renderChordMarkers() const;

    /** A lane with points of its own, which no edit reaches. */
    std::shared_ptr<const MidiController> copyControllerLane (int laneId) const;

    static juce::MidiMessage makeTempoEvent (float quarterNotesPerMinute);
    static juce::MidiMessage makeTimeSignatureEvent (TimeSignature signature);

private:
    QvMidiEventList renderLane (int lane) const;

    const QvRiff& riff;
};

}
