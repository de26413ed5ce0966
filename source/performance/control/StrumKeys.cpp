#include "performance/control/StrumKeys.h"

#include "performance/generators/HumanRandom.h"
#include "performance/generators/StrokeKeys.h"

#include <algorithm>
#include <utility>

namespace norx
{

namespace
{
constexpr int noNote = 12;           // of the detected bass and treble

struct NoiseKey
{
    int key, group;
    bool mutesFirst;
};
// clang-format off
constexpr NoiseKey noiseKeys[]
{
    { KeySwitch::scratch,          Group::scratch2,     false },
    { KeySwitch::slap,             Group::slap,         false },
    { KeySwitch::silentPress,      Group::silentPress,  true },
    { KeySwitch::silentStroke,     Group::silentStroke, true },
    { KeySwitch::downstrokeNoise1, Group::downstroke1,  false },
    { KeySwitch::upstrokeNoise1,   Group::upstroke1,    false },
    { KeySwitch::downstrokeNoise2, Group::downstroke2,  false },
    { KeySwitch::upstrokeNoise2,   Group::upstroke2,    false },
    { KeySwitch::raking,           Group::raking,       false },
    { KeySwitch::pickScrape,       Group::pickScrape,   false },
    { KeySwitch::slide1,           Group::slide1,       false },
    { KeySwitch::slide2,           Group::slide2,       false }
};
// clang-format on

template <typename Keys>
int indexOf (const Keys& keys, int key)
{
    const auto it = std::find (keys.begin(), keys.end(), key);
    return it == keys.end() ? -1 : (int) (it - keys.begin());
}
}

StrumKeys::StrumKeys (GuitarContext& c, GuitarHand& h, SoundingNotes& n, NotePlacer& p, QvStrummer& s,
                      ChordShape& detected)
    : context (c), hand (h), notes (n), placer (p), strummer (s), detectedChord (detected)
{
}

void StrumKeys::clear()
{
    heldKeys.clear();
    chordHeld = false;
    lastStrokeKey = lastSequenceKey = -1;
}

//==============================================================================
void StrumKeys::noteOn (const QvMidiEvent& event)
{
    const int key = event.data1, velocity = event.data2;

    if (StrumKey::choosesChord (key))
    {
        const auto previous = *strummer.chord;
        if (isDetecting())
            pressChordKey (key);
        else
            context.set (Param::chordIndex, key - StrumKey::firstChord);
        changeChord (previous, *strummer.chord, velocity);
    }
    else if (const auto string = indexOf (StrumKey::strings, key); string >= 0)
    {
        pluckString (string, velocity);
        context.notify (EditorUpdate::StringPlayed);
    }
    else if (playStroke (key, velocity))
    {
        lastStrokeKey = key;
    }
    else if (const auto pattern = indexOf (StrumKey::patterns, key); pattern >= 0)
    {
        if (context.value (Param::patternIndex) != pattern)
            context.set (Param::patternIndex, pattern);
        context.set (Param::sequencerPlay, 1);
        lastSequenceKey = key;
    }
    else if (key == StrumKey::strumTime)
    {
        const auto time = context.parameters.fromNormalised (Param::strumTime, 1.0f - (float) velocity / 127.0f);
        context.parameters.setParameterValue (Param::strumTime, time, true);
    }
    else if (key == StrumKey::chordMode)
    {
        context.set (Param::chordMode, isHard (velocity));
    }
}

void StrumKeys::noteOff (const QvMidiEvent& event)
{
    const int key = event.data1;

    if (StrumKey::choosesChord (key))
    {
        releaseChordKey (key);
    }
    else if (const auto string = indexOf (StrumKey::strings, key); string >= 0)
    {
        releaseString (string, event.data2);
    }
    else if (key == lastStrokeKey)
    {
        lastStrokeKey = -1;
        context.engine.removeClock (strummer);
        context.engine.sendToAllVoices (VoiceCommandType::ReleaseAll);
    }
    else if (key == lastSequenceKey)
    {
        lastSequenceKey = -1;
        context.set (Param::sequencerPlay, 0);
    }
}

//==============================================================================
StrumKeys::Detected StrumKeys::getDetected() const
{
    return { detectedChord, context.value (Param::detectedBass), context.value (Param::detectedTreble) };
}

void StrumKeys::setDetected (const Detected& wanted)
{
    context.set (Param::detectedPosition, wanted.chord.position);
    context.set (Param::detectedRoot, wanted.chord.root);
    context.set (Param::detectedType, wanted.chord.type);
    detectedChord = wanted.chord;         // with the notes that single keys have placed
    context.set (Param::detectedBass, wanted.bass);
    context.set (Param::detectedTreble, wanted.treble);
}

void StrumKeys::pressChordKey (int key)
{
    if (heldKeys.press (key, context.nowInMilliseconds()))
    {
        chordBefore = getDetected();
        chordTime = context.now();
    }

    auto held = heldKeys.older;
    for (const int latest : heldKeys.latest)
        held.push (latest);
    detectChord (held, key);
    chordAsStruck = getDetected();
}

void StrumKeys::releaseChordKey (int key)
{
    const auto release = heldKeys.release (key, context.nowInMilliseconds());
    if (heldKeys.empty())
        chordHeld = false;
    if (release == HeldChordKeys::Release::plain || ! isDetecting())
        return;

    if (release == HeldChordKeys::Release::handLeaves)
    {
        setDetected (chordAsStruck);
    }
    else
    {
        // As if it had come up before the new chord was struck.
        setDetected (chordBefore);
        auto held = heldKeys.older;
        for (const int latest : heldKeys.latest)
        {
            held.push (latest);
            detectChord (held, latest);
        }
    }

    // A stroke that came with the new chord has met the wrong frets.
    if (hand.isLatched() || strokeTime >= chordTime)
        moveFingers (*strummer.chord);
}

void StrumKeys::detectChord (HeldChordKeys::Keys held, int key)
{
    std::ranges::sort (held);
    const auto lowest = held[0];
    if (held.size() == 1 || lowest >= StrumKey::firstTopNote)
    {
        // Single keys refine the chord: its bass, or the note on top.
        if (hand.mode() != ArticulationMode::LegatoSlideKey)
            detectedChord.placeNote (key);
        context.set (Param::detectedBass, noNote);
        context.set (Param::detectedTreble, noNote);
        if (hand.mode() != ArticulationMode::LegatoSlideKey)
            context.set (lowest < StrumKey::firstTopNote ? Param::detectedBass : Param::detectedTreble, key % 12);
        return;
    }

    const auto saved = detectedChord;
    const std::span<const int> keys (held.begin(), held.end());
    const auto rootCandidates = (int) std::ranges::count_if (keys, [] (int k) { return k < StrumKey::firstTopNote; });
    if (recogniseChord (detectedChord, rootCandidates, keys, false).type == ChordShape::userType)
        detectedChord = saved;

    context.set (Param::detectedBass, noNote);
    context.set (Param::detectedTreble, noNote);
    const auto found = detectedChord;     // every change below is routed into the detected chord
    context.set (Param::detectedPosition, found.position);
    context.set (Param::detectedRoot, found.root);
    context.set (Param::detectedType, found.type);
}

void StrumKeys::changeChord (const ChordShape& previous, const ChordShape& current, int velocity)
{
    if (hand.isLatched())
        return moveFingers (current, velocity);

    const bool isUnknown = isDetecting() && current.type == ChordShape::userType;
    if (! isHard (velocity))
    {
        if (! isUnknown)
            for (size_t string = 0; string < numStrings; ++string)
                if (const auto fret = previous.frets[string]; fret >= 0 && fret != current.frets[string])
                    stopChordString ((int) string, fret);
        return;
    }

    if (isDetecting())
    {
        if (chordHeld)
            return;
        chordHeld = ! isUnknown;
    }
    context.engine.sendToAllVoices (VoiceCommandType::MuteAll);
    if (! isUnknown)
    {
        QvVoiceCommand scratch;
        playNoiseKey (QvMidiEvent::noteOn (KeySwitch::scratch, velocity), scratch);
        scratch.transitionLevel = movingHandLevel;
        scratch.prepared = true;
        context.engine.executeVoiceCommand (scratch);
    }
}

/** The hand changes the chord while the strings ring: under a latch, fingers slide or hammer to their new frets.
    Without a velocity, strings sound as they have been struck. */
void StrumKeys::moveFingers (const ChordShape& chord, std::optional<int> velocity)
{
    // Slides lead to the last chord, also where this one wants a fret that they pass.
    placer.stopSlides();
    const auto sounding = notes.soundingNotes;
    for (const auto& record : sounding)
    {
        const auto string = record.playedString;
        const auto fret = chord.frets[(size_t) string];
        if (fret < 0)
        {
            stopChordString (string, record.playedFret - hand.capo());
        }
        else if (fret + hand.capo() != record.playedFret)
        {
            QvVoiceCommand command;
            command.type = VoiceCommandType::StartNote;
            command.string = string;
            command.fret = fret;
            command.velocity = velocity.value_or (record.velocity);
            if (! hand.isLatched())
            {
                command.mutedNote = record.mutedNote;
                command.noReleaseNoise = record.noReleaseNoise;
                if (Group::isIn (record.articulationId, Group::palmMute))
                    command.articulationId = Group::palmMute - string;
            }
            context.engine.executeVoiceCommand (command);
        }
    }
}

void StrumKeys::stopChordString (int string, int fret)
{
    QvVoiceCommand command;
    command.type = VoiceCommandType::StopNote;
    command.string = string;
    command.fret = fret;
    context.engine.executeVoiceCommand (command);                   // the note that is held,
    context.engine.quickStopString (string, StringVoices::all);     // and what its key has let go
}

//==============================================================================
void StrumKeys::pluckString (int string, int velocity)
{
    const auto& chord = *strummer.chord;
    const bool isMuted = chord.type == ChordShape::userType && chord.frets[(size_t) string] < 0;
    const auto fret = isMuted ? -1 : chord.deadNoteFret (string);
    pluckedFrets[(size_t) string] = fret;
    playString (VoiceCommandType::StartNote, string, fret, velocity);
}

/** The chord may have changed since the string was plucked, and the finger may have moved with it. */
void StrumKeys::releaseString (int string, int velocity)
{
    const auto plucked = std::exchange (pluckedFrets[(size_t) string], -1);
    const auto* sounding = notes.onString (string); // none: perhaps a harmonic, which no finger moves
    playString (VoiceCommandType::ReleaseNote, string, sounding ? sounding->playedFret - hand.capo() : plucked,
                velocity);
}

void StrumKeys::playString (VoiceCommandType type, int string, int fret, int velocity)
{
    if (fret < 0)
        return;

    QvVoiceCommand command;
    command.type = type;
    command.string = string;
    command.fret = fret;
    command.velocity = velocity;
    command.echoNoteOn = command.echoNoteOff = true;
    context.engine.executeVoiceCommand (command);
}

bool StrumKeys::playStroke (int key, int velocity)
{
    if (key == StrumKey::mute)
    {
        context.notify (notes.noises.isNextStrokeDown() ? EditorUpdate::PickMovesUp : EditorUpdate::PickMovesDown);
        context.engine.sendToAllVoices (VoiceCommandType::MuteAll);
        notes.noises.playStroke (velocity);
        return true;
    }
    if (key == StrumKey::silentMute)
    {
        context.engine.handleMidiEvent (QvMidiEvent::noteOn (KeySwitch::silentStroke, velocity));
        context.notify (EditorUpdate::PickMovesUp);
        return true;
    }

    const auto stroke = std::ranges::find (strokeKeys, key, &StrokeKey::key);
    if (stroke == strokeKeys.end())
        return false;

    auto time = context.value (Param::strumTime) + randomDeviation (context.value (Param::humanizeStrumTime));
    if (context.value (Param::strumTimeMode) == 1)
        time *= 5;                                      // the time is that of one gap, not of the stroke

    strokeTime = context.now();
    strummer.startStrum ({ .direction = stroke->direction,
                           .velocity = velocity,
                           .muted = stroke->muted,
                           .withPickNoise = time < 300,
                           .softStrikesFewer = true });
    context.notify (stroke->direction == QvStrummer::up ? EditorUpdate::PickMovesDown : EditorUpdate::PickMovesUp);
    context.startClock (strummer, std::max (time, 1), true);
    return true;
}

bool StrumKeys::playNoiseKey (const QvMidiEvent& event, QvVoiceCommand& command)
{
    const auto isPressed = [&event] (const NoiseKey& noise) { return noise.key == event.data1; };
    const auto it = std::find_if (std::begin (noiseKeys), std::end (noiseKeys), isPressed);
    if (it == std::end (noiseKeys))
        return false;

    if (it->mutesFirst)
        context.engine.sendToAllVoices (VoiceCommandType::MuteAll);

    command.type = VoiceCommandType::StartNote;
    command.note = 0;
    command.velocity = event.data2;
    command.fadeAllowed = false;
    command.articulationId = it->group;
    if (it->group == Group::scratch2)
    {
        command.articulationId = scratchToggle ? Group::scratch2 : Group::scratch1;
        scratchToggle = ! scratchToggle;
    }
    return true;
}

}
