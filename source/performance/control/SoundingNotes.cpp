#include "performance/control/SoundingNotes.h"

#include <juce_core/juce_core.h>

#include <algorithm>
#include <cmath>

namespace norx
{

SoundingNotes::SoundingNotes (GuitarContext& c, GuitarHand& h) : noises (c), context (c), hand (h) {}

/** The play mode is that of the keys. A chord that is strummed sounds as on a guitar in each of them. */
int SoundingNotes::playModeOf (const NoteRecord& note) const
{
    if (note.mutedNote || context.isOn (Param::strumToggle))
        return PlayMode::guitar;
    return context.value (Param::playMode);
}

//==============================================================================
void SoundingNotes::startStringNote (NoteRecord& record)
{
    takeBendOwnership (record);
    endRepeated();
    repeaterNotes.clear();
    hand.applyStringTuning (record);

    const auto playMode = playModeOf (record);
    const bool strumming = context.isOn (Param::strumToggle);
    if (playMode == PlayMode::solo && lastReleasedNote.articulationId >= 0)
        releaseRecord (NoteRecord (lastReleasedNote), true);

    if (context.isOn (Param::cyclePlus))
        hand.applyCyclePlus (record);

    noises.cancel (record.playedString);
    if (playMode != PlayMode::keyboard)
        endPrevious (record);
    endOnString (harmonicNotes, record);
    silenceString (record, StringVoices::all);

    record.echoNoteOn = true;
    lastStartedNote = record;
    if (soundingNotes.full())
        releaseRecord (NoteRecord (soundingNotes[0]), false);
    soundingNotes.push (record);
    show (record, true);

    const auto id = record.articulationId;
    const bool isStruck = Group::isIn (id, Group::sustain) || Group::isIn (id, Group::palmMute)
                       || Group::isIn (id, Group::pop) || Group::isIn (id, Group::slideIn);
    const auto sinceLast = (double) (context.now() - lastStart) / context.engine.engineSampleRate();
    if (isStruck && soundingNotes.size() == 2 && sinceLast < 0.009 && ! strumming && playMode != PlayMode::keyboard
        && ! hand.isLatched() && context.isOn (Param::strokeNoise) && ! context.engine.isFingerPicked())
        noises.playStroke (record.velocity);

    lastStart = context.now();
}

void SoundingNotes::startStackedNote (NoteRecord& record)
{
    startStringNote (record);
    stringStacks[(size_t) record.string].push (record);
}

void SoundingNotes::startHarmonicNote (NoteRecord& record)
{
    takeBendOwnership (record);
    endRepeated();
    repeaterNotes.clear();

    const auto isSame = [&record] (const NoteRecord& other) {
        return other.playedString == record.playedString && other.playedFret == record.playedFret
            && other.pitchOffset == record.pitchOffset;
    };
    if (const auto* same = harmonicNotes.find (isSame))
        releaseRecord (harmonicNotes.take (same), true);
    endOnString (soundingNotes, record);
    silenceString (record, StringVoices::released);

    lastStartedNote = record;
    lastStart = context.now();
    harmonicNotes.push (record);
    if (record.echoNoteOn)
        show (record, true);
}

/** A string sounds once: what rings on it ends where the next note begins. A keyboard's notes have no string. */
void SoundingNotes::silenceString (const NoteRecord& next, StringVoices which)
{
    if (playModeOf (next) != PlayMode::keyboard)
        context.engine.quickStopString (next.playedString, which);
}

/** A fretted note ends the harmonic that is held on its string, and the other way round. */
void SoundingNotes::endOnString (FixedList<NoteRecord, 128>& others, const NoteRecord& next)
{
    if (playModeOf (next) == PlayMode::keyboard)
        return;

    while (const auto* other = others.find ([&next] (auto& n) { return n.playedString == next.playedString; }))
        releaseRecord (others.take (other), true);
}

void SoundingNotes::takeBendOwnership (NoteRecord& record)
{
    record.followPitchBend = record.liveParameterUpdates = ! isSpecialArticulationId (record.articulationId);
    if (context.isOn (Param::polyBender))
        return;

    // Only the lowest fretted string bends, as one hand can.
    if (record.fret <= hand.capo())
    {
        record.followPitchBend = false;
        return;
    }

    const bool isBent = std::abs (context.parameters.parameterValue (Param::pitchBend)) > 0.01f;
    for (auto& other : soundingNotes)
    {
        if (! other.followPitchBend)
            continue;

        if (isBent || (record.followPitchBend && other.playedString < record.string))
        {
            record.followPitchBend = false;
        }
        else
        {
            context.engine.stopFollowingPitchBend (other.note, other.articulationId);
            other.followPitchBend = false;
        }
    }
}

void SoundingNotes::endPrevious (NoteRecord& record)
{
    const auto anyString = playModeOf (record) == PlayMode::solo;
    auto* found = soundingNotes.find ([&] (auto& n) { return anyString || n.playedString == record.playedString; });
    if (found == nullptr)
        return;

    const auto previous = soundingNotes.take (found);
    chooseAutoLegato (record, previous);

    const auto id = record.articulationId;
    const bool hammersOrPulls = Group::isHammerOrPull (id), slides = Group::isLegatoSlide (id);
    if (hammersOrPulls || slides)
        prepareLegatoTransition (record, previous, slides);

    const bool stop = context.isOn (Param::holdPedal) || context.isOn (Param::strumToggle) || previous.mutedNote
                   || hammersOrPulls || slides;
    const auto type = stop ? VoiceCommandType::StopNote : VoiceCommandType::ReleaseNote;
    show (previous, false);
    dispatch (type, previous);
}

void SoundingNotes::chooseAutoLegato (NoteRecord& record, const NoteRecord& previous)
{
    const auto id = record.articulationId;
    const auto autoLegato = context.value (Param::autoLegato);
    const auto playMode = playModeOf (record);

    if (autoLegato == AutoLegato::off || Group::isHammerOrPull (id) || Group::isLegatoSlide (id) || record.mutedNote
        || record.playedFret == previous.playedFret || playMode == PlayMode::keyboard || playMode == PlayMode::solo
        || hand.mode() == ArticulationMode::SlideGuitar)
        return;

    const bool upwards = previous.playedFret < record.playedFret;
    if (autoLegato == AutoLegato::hammerOnPullOff)
    {
        record.articulationId = (upwards ? Group::hammerOn : Group::pullOff) - record.string;
    }
    else if ((upwards ? previous.playedFret : record.playedFret) > hand.capo())
    {
        record.articulationId = (upwards ? Group::slideUp : Group::slideDown) - record.string;
        record.velocity = previous.velocity;

        // The hand slides along, unless it has left the earlier note long ago.
        const auto finger = previous.playedFret - hand.positionAtStart;
        if (! hand.staysPut && finger >= 0 && finger <= hand.reach())
            hand.setHandPosition (record.playedFret - finger);
    }

    hand.chooseRecordingAnew (record);
}

void SoundingNotes::prepareLegatoTransition (NoteRecord& record, const NoteRecord& previous, bool slides)
{
    const bool fingerPicked = context.engine.isFingerPicked();
    if (slides)
    {
        if (! fingerPicked)
            return;

        context.engine.fadeInto (Legato::slide, previous.note);
        record.slidesFromAfar = std::abs (record.playedFret - previous.playedFret) > 1;
        record.attackTime = 50.0f;
        record.transitionLevel = noises.levelSince (previous, legatoSlideLevel);
        return;
    }

    context.engine.fadeInto (Legato::hammerOrPull, previous.note);
    record.attackTime = 10.0f;
    if (fingerPicked)
        record.transitionLevel = noises.levelSince (previous, hammerPullLevel);
}

//==============================================================================
void SoundingNotes::releaseRecord (const NoteRecord& record, bool stop)
{
    const auto type = stop ? VoiceCommandType::StopNote : VoiceCommandType::ReleaseNote;
    const auto copy = record;
    lastReleasedNote = copy;
    show (copy, false);
    dispatch (type, copy);
}

void SoundingNotes::releaseAllRecords (bool stop)
{
    endRepeated();
    for (auto* list : { &soundingNotes, &harmonicNotes })
    {
        const auto notes = *list;
        list->clear();
        for (const auto& record : notes)
            releaseRecord (record, stop);
    }
    for (auto& stack : stringStacks)
        stack.clear();
    for (auto& string : context.state.fretboardCells)
        for (auto& cell : string)
            cell.sounding = false;

    hand.group.notes.clear();
    hand.group.resetRange();
    hand.endLatchIfIdle();
}

void SoundingNotes::handleLiveNoteOff (const QvMidiEvent& event)
{
    const auto key = event.data1 + hand.capo();
    const auto isOnChannel = [&] (int string) {
        return ! context.isChannelAString (event) || context.state.midiGuitarChannels[(size_t) string] == event.channel;
    };

    if (const auto* harmonic = harmonicNotes.find ([key] (auto& n) { return n.getPitch() == key; }))
    {
        releaseRecord (harmonicNotes.take (harmonic), false);
        context.notify (EditorUpdate::SoundingNotesChanged);
        return;
    }

    for (size_t i = 0; i < soundingNotes.size();)
    {
        const auto record = soundingNotes[i];
        if (! isOnChannel (record.playedString) || (record.getPitch() != key && record.sourceNote != key))
        {
            ++i;
            continue;
        }

        const bool wasAlone = soundingNotes.size() == 1;
        soundingNotes.remove (i);
        releaseRecord (record, false);
        if (wasAlone && Group::isIn (record.articulationId, Group::slideOut))
        {
            auto noise = HandNoises::makeNoise (record, Group::fretNoise);
            noise.transitionLevel = noises.levelOfFinger (record);
            noise.velocity = releaseVelocity (record, event.data2);
            if (noise.transitionLevel > 0.0f)
                context.engine.executeVoiceCommand (noise);
        }
    }

    std::optional<NoteRecord> last;
    for (int string = 0; string < numStrings; ++string)
        if (isOnChannel (string))
            if (const auto released = releaseFromStack ((size_t) string, key, event.data2))
                last = released;

    if (std::all_of (stringStacks.begin(), stringStacks.end(), [] (auto& stack) { return stack.empty(); }))
    {
        hand.endLatchIfIdle();
        if (last)
            noises.scheduleFret (*last);
    }

    hand.group.notes.removeIf (
        [&] (auto& record) { return record.sourceNote == key && isOnChannel (record.playedString); });
    hand.group.recomputeRange();
    context.notify (EditorUpdate::SoundingNotesChanged);
}

int SoundingNotes::releaseVelocity (const NoteRecord& record, int keyVelocity) const
{
    return context.isOn (Param::autoOffVelocity) ? record.velocity : std::min (record.velocity, keyVelocity);
}

/** Returns the note that ended, with the velocity of its end; none when another one on the string goes on. */
std::optional<NoteRecord> SoundingNotes::releaseFromStack (std::size_t string, int key, int velocity)
{
    auto& stack = stringStacks[string];
    if (stack.empty())
        return {};

    const auto isOfKey = [key] (const NoteRecord& held) { return held.getPitch() == key || held.sourceNote == key; };
    auto record = stack.back();
    stack.removeIf (isOfKey);
    if (! isOfKey (record))
        return {};

    if (stack.empty() || hand.group.open || ! hand.isLatched())
    {
        record.velocity = releaseVelocity (record, velocity);
        if (stack.empty())
            noises.scheduleRelease (record, lastStartedNote);
        return record;
    }

    // The finger lifts: the note held below it on the string sounds again.
    auto silent = record;
    silent.echoNoteOn = silent.echoNoteOff = false;
    releaseRecord (silent, true);

    auto& below = stack.back();
    const auto id = record.articulationId;
    if (const auto frets = below.playedFret - record.playedFret; frets != 0)
    {
        if (Group::isLegatoSlide (id))
            below.articulationId = (frets > 0 ? Group::slideUp : Group::slideDown) - below.string;
        else if (Group::isHammerOrPull (id))
            below.articulationId = (frets > 0 ? Group::hammerOn : Group::pullOff) - below.string;
    }
    hand.chooseRecordingAnew (below);
    below.slidesFromAfar = false;

    if (hand.followHand && ! below.mutedNote)
    {
        if (hand.mode() == ArticulationMode::HammerPullKey)
            hand.moveToReach (below.playedFret);
        else
            hand.setHandPosition (hand.position() + below.playedFret - record.playedFret);
    }

    below.echoNoteOn = true;
    lastStartedNote = below;
    hand.group.notes.push (below);
    soundingNotes.push (below);
    show (below, true);
    dispatch (VoiceCommandType::StartNote, below);
    return {};
}

void SoundingNotes::releaseGeneratorNote (const QvVoiceCommand& command)
{
    const bool stop = command.type == VoiceCommandType::StopNote;
    const auto fret = command.fret + hand.capo();

    const auto isMeant = [&] (auto& n) { return n.playedString == command.string && n.playedFret == fret; };
    if (const auto* harmonic = harmonicNotes.find (isMeant))
        return releaseRecord (harmonicNotes.take (harmonic), stop);

    auto* found = soundingNotes.find (isMeant);
    if (found == nullptr)
        return;

    auto record = soundingNotes.take (found);
    if (command.velocity >= 0)
        record.velocity = releaseVelocity (record, command.velocity);

    releaseRecord (record, stop);

    if (soundingNotes.empty())
        hand.endLatchIfIdle();
    if (! record.mutedNote)
    {
        noises.scheduleRelease (record, lastStartedNote);
        if (soundingNotes.empty())
            noises.scheduleFret (record);
    }
}

//==============================================================================
void SoundingNotes::slideOut (int velocity)
{
    const auto notes = soundingNotes;
    const bool fingerPicked = context.engine.isFingerPicked();
    const auto last = lastStartedNote;
    const auto level = noises.levelSince (last, slideOutLevel);

    soundingNotes.clear();
    for (const auto& record : notes)
        releaseRecord (record, true);

    for (auto record : notes)
    {
        if (! hasRoomToSlide (record))
            continue;

        // Slides out were recorded from every second fret: the others are pitched from their neighbour.
        const auto string = record.playedString;
        constexpr int blackKeys = 0b0101'0100'1010;
        const auto degree = juce::negativeAwareModulo (record.getPitch() - hand.tuner (string) - 43, 12);
        const auto shift = string == 3 && record.playedFret == 3 ? -1 : (blackKeys >> degree) & 1;

        record.string = string;
        record.fret = record.playedFret - shift;
        record.setPitchOffset (hand.tuner (string) + shift);
        record.velocity = velocity;
        record.articulationId = Group::slideOut - string;
        record.echoNoteOn = true;
        if (fingerPicked)
        {
            record.attackTime = 50.0f;
            context.engine.fadeInto (Legato::slide, last.note);
            record.transitionLevel = level;
        }

        soundingNotes.push (record);
        show (record, true);
        dispatch (VoiceCommandType::StartNote, record);
    }

    for (auto& stack : stringStacks)
        stack.clear();
    context.notify (EditorUpdate::SoundingNotesChanged);
}

//==============================================================================
void SoundingNotes::repeat (int velocity)
{
    if (repeaterNotes.empty())
    {
        for (const auto& record : soundingNotes)
            repeaterNotes.push (record);
        for (const auto& record : harmonicNotes)
            repeaterNotes.push (record);
        if (repeaterNotes.empty() && lastStartedNote.note >= 0)
            repeaterNotes.push (lastStartedNote);
    }

    endRepeated();
    repeating = true;
    for (auto record : repeaterNotes)
    {
        record.velocity = velocity;
        silenceString (record, StringVoices::released);
        if (record.echoNoteOn)
            show (record, true);
        dispatch (VoiceCommandType::StartNote, record);
    }
    context.notify (EditorUpdate::SoundingNotesChanged);
}

void SoundingNotes::endRepeated()
{
    if (std::exchange (repeating, false))
        for (const auto& record : repeaterNotes)
            releaseRecord (record, false);
}

//==============================================================================
void SoundingNotes::show (const NoteRecord& record, bool sounding)
{
    if (record.playedString < 0 || record.playedString >= numStrings || record.playedFret < 0
        || record.playedFret > highestFret)
        return;

    auto& cell = context.state.fretboardCells[(size_t) record.playedString][(size_t) record.playedFret];
    if (sounding)
    {
        cell.articulationId = record.articulationId;
        cell.pitchOffset = record.pitchOffset;
        cell.note = record.note;
        cell.timeMs = juce::Time::currentTimeMillis();
    }
    cell.sounding = sounding;
}

void SoundingNotes::dispatch (VoiceCommandType type, const NoteRecord& record)
{
    QvVoiceCommand command (type, record, true);
    context.engine.executeVoiceCommand (command);
}

NoteRecord* SoundingNotes::onString (int playedString)
{
    return soundingNotes.find ([playedString] (auto& n) { return n.playedString == playedString; });
}

bool SoundingNotes::canSlideOut()
{
    return soundingNotes.find ([this] (auto& n) { return hasRoomToSlide (n); }) != nullptr;
}

bool SoundingNotes::hasRoomToSlide (const NoteRecord& record) const { return record.playedFret > hand.capo() + 2; }

}
