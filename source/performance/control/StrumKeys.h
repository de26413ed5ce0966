#pragma once

#include "performance/chords/ChordShape.h"
#include "performance/control/HeldChordKeys.h"
#include "performance/control/NotePlacer.h"
#include "performance/generators/QvStrummer.h"

namespace norx
{

/** Strum mode's keyboard: chord keys, single strings, strokes and sequences; and the noise keys of both modes.
    Audio thread only. */
class StrumKeys
{
public:
    /** The detected chord is the one that chord keys recognise; the router makes it the strummer's in detect mode. */
    StrumKeys (GuitarContext&, GuitarHand&, SoundingNotes&, NotePlacer&, QvStrummer&, ChordShape& detectedChord);

    void noteOn (const QvMidiEvent&);
    void noteOff (const QvMidiEvent&);

    /** Fills the command for a noise key; false when it is none. */
    bool playNoiseKey (const QvMidiEvent&, QvVoiceCommand&);

    /** Strum mode was switched: no key is held any more. */
    void clear();

private:
    /** As chord keys have found it and single ones have refined it. */
    struct Detected
    {
        ChordShape chord;
        int bass, treble;
    };
    Detected getDetected() const;
    void setDetected (const Detected&);

    void pressChordKey (int key);
    void releaseChordKey (int key);
    void detectChord (HeldChordKeys::Keys held, int key);
    void changeChord (const ChordShape& previous, const ChordShape& current, int velocity);
    void moveFingers (const ChordShape&, std::optional<int> velocity = {});
    void stopChordString (int string, int fret);
    void pluckString (int string, int velocity);
    void releaseString (int string, int velocity);
    void playString (VoiceCommandType, int string, int fret, int velocity);
    bool playStroke (int key, int velocity); // false for any other key
    bool isDetecting() const { return context.value (Param::chordMode) == 1; }

    GuitarContext& context;
    GuitarHand& hand;
    SoundingNotes& notes;
    NotePlacer& placer;
    QvStrummer& strummer;
    ChordShape& detectedChord;

    HeldChordKeys heldKeys;
    Detected chordBefore {}, chordAsStruck {}; // before the latest chord was struck, and with its last key
    std::int64_t chordTime = 0, strokeTime = -1; // when its first key went down, and the last stroke began
    bool chordHeld = false;
    bool scratchToggle = true;
    int lastStrokeKey = -1, lastSequenceKey = -1;
    std::array<int, numStrings> pluckedFrets { -1, -1, -1, -1, -1, -1 }; // by the string keys
};

}
