#pragma once

#include <optional>

namespace norx
{

enum class VoiceCommandType {
    StartNote = 0,
    ReleaseNote = 1,
    StopNote = 3,       // end at once with a fast fade
    ReleaseAll = 4,
    MuteAll = 5,        // fast fade of every voice
    NoAction = 30
};

/** What leads from a sounding note to the next one on its string without a new stroke. */
enum class Legato { slide, hammerOrPull };

enum class StringVoices { all, released };

/** What sounds and where it is fingered. The control module keeps one for each sounding note: a note is
    ended by a command built from its record. */
struct NoteRecord
{
    int articulationId = -1;       // sample group; ids below 6 play from the common library
    int note = -1;                 // the recording's note, matched again on release and stop
    int sourceNote = -1;           // the incoming key
    int velocity = -1;
    int pitchOffset = 0;           // semitones from the recording to what sounds
    int string = -1;               // 0 (low E) .. 5, of the recording
    int fret = -1;
    int playedString = -1;         // where the hand is; differs for harmonics and down-tuned strings
    int playedFret = -1;
    bool echoNoteOn = false;       // either flag sends the command to MIDI out
    bool echoNoteOff = false;
    bool followPitchBend = false;
    bool liveParameterUpdates = false;    // the voice follows the modulation wheel
    bool mutedNote = false;
    bool noReleaseNoise = false;
    bool stopsOthersOnString = false;
    float attackOffset = 0.0f;     // seconds added to the voice's attack
    bool fadeAllowed = true;       // only such voices take a fast fade
    std::optional<float> attackTime {};   // milliseconds; without one the parameter's value
    bool slidesFromAfar = false;   // such a recording starts at its earlier cue
    float transitionLevel = 1.0f;  // of a legato transition, release noise, slide out or scratch

    /** What sounds. */
    int getPitch() const noexcept { return note + pitchOffset; }

    /** Plays the same pitch from another recording: the one so many semitones below it. */
    void setPitchOffset (int semitones) noexcept
    {
        note = getPitch() - semitones;
        pitchOffset = semitones;
    }
};

/** What the control module, a player or the editor asks of the voices. */
struct QvVoiceCommand : NoteRecord
{
    VoiceCommandType type = VoiceCommandType::NoAction;
    bool prepared = false;         // complete as it is: the control module doesn't touch it

    QvVoiceCommand() = default;
    QvVoiceCommand (VoiceCommandType t, const NoteRecord& r, bool isPrepared = false) noexcept
        : NoteRecord (r), type (t), prepared (isPrepared)
    {
    }
};

}
