#pragma once

#include "base/engine/KeySwitches.h"
#include "riff/model/RiffElement.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

class QvRiffToneNote;

/** A key pressed and released on channel 1; the time stamps are ticks. */
struct MessagePair
{
    juce::MidiMessage on, off;
};

/** All that plays a tone note. The key switches stand at time 0: the renderer places them and thins them out. */
struct QvRiffNoteMessageSet
{
    MessagePair note;
    MessagePair articulation;
    MessagePair string;              // key 0 at velocity 0 for a natural harmonic, which finds its own string
    MessagePair legato;              // key 0 without legato
};

/** A note of one of the three kinds below. Made by a RiffContext.

    While a note is in a riff, begin, pitchLane and string say where it is filed: change these through the riff.
    Its messages are made from the fields when they are asked for, so they are never stale. */
class QvRiffNote : public QvRiffElementBase, public std::enable_shared_from_this<QvRiffNote>
{
public:
    virtual ~QvRiffNote() = default;

    int pitchLane = 0;               // of a legato or FX note: its own lane
    int string = -1;
    int cc118Value = -1; // StrumMark sent before the note; only on the copies that a strum block hands out
    bool endsStrum = false; // StrumMark::end follows the note; likewise
    bool transposedMark = false; // a key change has moved it with its chord; not copied

    int getMidiNote() const { return pitchLane + lowestRiffNote; }
    void setMidiNote (int note, int newString)
    {
        pitchLane = note - lowestRiffNote;
        string = newString;
    }
    void setLength (int ticks) { end = begin + ticks; }
    int laneIndex (bool byPitch) const;

    bool isToneNote() const { return kind == RiffElementKind::toneNote; }
    bool isNaturalHarmonic() const;
    QvRiffToneNote* asToneNote(); // null for the other kinds
    const QvRiffToneNote* asToneNote() const;

    /** A property that the kind doesn't have reads -1, and what is written to it is lost. */
    int* propertyPointer (RiffPropertyId id);
    int propertyValue (RiffPropertyId id) const;

    virtual int getNoteNumber() const = 0; // the key that plays it
    virtual MessagePair getNoteMessages() const;

    /** Unselected, and in no riff. */
    virtual NotePtr clone (RiffContext& context) const = 0;

protected:
    QvRiffNote (RiffElementKind kindToUse, int lane, int velocityToUse, int beginTick, int endTick);
    QvRiffNote (const QvRiffNote& other);
    QvRiffNote& operator= (const QvRiffNote& other);

    virtual int* findProperty (RiffPropertyId id);
};

/** A pitch on a string and fret. A copy leaves behind what ties the note to an editor or a riff. */
class QvRiffToneNote final : public QvRiffNote
{
public:
    QvRiffToneNote (int velocityToUse, int offVelocityToUse, int articulationToUse, int beginTick, int endTick);

    int articulation = RiffArticulation::sustain;
    int fret = 0;
    int legato = RiffLegato::none; // into the next note on the string
    int offVelocity = 0;

    int getNoteNumber() const override { return getMidiNote() & 127; }
    MessagePair getNoteMessages() const override;
    QvRiffNoteMessageSet getMessageSet() const;
    NotePtr clone (RiffContext& context) const override;

private:
    int* findProperty (RiffPropertyId id) override;
};

using ToneNotePtr = std::shared_ptr<QvRiffToneNote>;

/** A mark in the legato lane. */
class QvRiffLegatoNote final : public QvRiffNote
{
public:
    QvRiffLegatoNote (int velocityToUse, int legatoTypeToUse, int beginTick, int endTick);

    int legatoType;

    int getNoteNumber() const override { return KeySwitch::slideInOut; }
    NotePtr clone (RiffContext& context) const override;

private:
    int* findProperty (RiffPropertyId id) override;
};

/** One of the twelve noises, from Scratch to FX Slide 2. */
class QvRiffFXNote final : public QvRiffNote
{
public:
    QvRiffFXNote (int velocityToUse, int fxArticulationToUse, int beginTick, int endTick);

    int fxArticulation;

    int getNoteNumber() const override;
    NotePtr clone (RiffContext& context) const override;

private:
    int* findProperty (RiffPropertyId id) override;
};

NoteList collectNaturalHarmonicNotes (const NoteList& notes);

}
