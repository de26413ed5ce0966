#pragma once

#include "tab/player/TabTechniques.h"
#include "tab/player/TabTuning.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

/** Writes a playable track as MIDI for this instrument: with the keys that choose articulations and strings, noises,
    the pedal for strokes, and both wheels. The pitches are the tab's; an instrument that is tuned as TabTuning says has
    all of them on their strings. One object makes one file. */
class QvTabRenderState
{
public:
    /** The bend range is that of the instrument that will play the file. */
    QvTabRenderState (const QvTabSong& s, const QvTabTrack& t, const ParameterAccess& p, int bendRangeToUse)
        : song (s), track (t), parameters (p), bendRange (bendRangeToUse)
    {
    }

    /** None when the track has neither notes nor noises, or more events than any song. */
    std::optional<juce::MidiFile> renderToMidi();

private:
    struct SoundingNote
    {
        int pitch = -1;
        double start = 0.0;
        bool rings = false;
    };

    void renderBeat (int indexInBar, const QvTabBeat&, const QvTabBeat* next);
    void renderPedal (const QvTabBeat&);
    void renderKeySwitch (const QvTabBeat&);
    void renderNoteOn (const QvTabNote&, const QvTabBeat&, int order, double heldTicks);
    void renderBend (std::span<const QvTabBendPoint>, BendShape, double unitsPerQuarterTone, double heldTicks);
    void renderVibrato (int depth, double heldTicks);
    void endNotes (const QvTabBeat&, double beatStart);
    void endNote (SoundingNote&, double time);
    void endRingingNotes();
    int getPitch (const QvTabNote&, const QvTabBeat&) const;     // -1: the guitar has no such note

    void add (juce::MidiMessage, double time);
    void addKey (int key, double time, double end);
    void addPedal (bool down, double time);
    double getBeatEdge() const noexcept { return position - 1.0; }

    const QvTabSong& song;
    const QvTabTrack& track;
    const ParameterAccess& parameters;
    const int bendRange;
    const TabTuning tuning { track };

    std::vector<juce::MidiMessage> events;
    double position = 1.0;                       // the first beat leaves a tick for the keys before it
    const QvTabBeat* previousBeat = nullptr;
    int lastKeySwitch = -1;
    bool keySwitchDeferred = false, inStrokeSection = false, isAudible = false;
    std::array<SoundingNote, numStrings> sounding;
};

}
