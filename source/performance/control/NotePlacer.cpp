#include "performance/control/NotePlacer.h"

#include "base/NoteNames.h"

#include <algorithm>
#include <cstdlib>

namespace norx
{

NotePlacer::NotePlacer (GuitarContext& c, GuitarHand& h, SoundingNotes& n) : context (c), hand (h), notes (n)
{
    groupOpenToggle.target = &hand.group.open;
}

//==============================================================================
void NotePlacer::playLive (QvMidiEvent& event, QvVoiceCommand& command)
{
    if (context.isChannelAString (event))
        for (int string = 0; string < numStrings; ++string)
            if (context.state.midiGuitarChannels[(size_t) string] == event.channel)
            {
                hand.followHand = true;
                hand.forceString (string);
                break;
            }

    const auto note = event.data1 + hand.capo();
    event.data1 = (std::uint8_t) std::min (note, 127);
    command.note = note;
    command.velocity = event.data2;
    notes.noises.stampStart (command);

    if (hand.mode() == ArticulationMode::NaturalHarmonic)
    {
        if (playHarmonic (command))
            command.type = VoiceCommandType::StartNote;
    }
    else if (note <= hand.openNote (5) + highestFret)
    {
        if (hand.isLatched())
            placeLatchedLive (command);
        else
            placeLive (command);
    }
    context.notify (EditorUpdate::SoundingNotesChanged);
}

bool NotePlacer::playHarmonic (QvVoiceCommand& command)
{
    const auto capo = hand.capo();
    const auto base = capo + hand.tuner (0);
    if (command.note < base + lowestHarmonic || command.note > base + highestHarmonic || command.note > highestNote)
        return false;

    // The row without tuning names the string; its tuner then shifts the row.
    const auto nominal = std::clamp (command.note - capo - lowestHarmonic, 0, (int) liveHarmonics.size() - 1);
    const auto string = liveHarmonics[(size_t) nominal].string;
    const auto row = command.note - hand.tuner (string) - capo - lowestHarmonic;
    if (row < 0 || row >= (int) liveHarmonics.size())
        return false;

    const auto& harmonic = liveHarmonics[(size_t) row];
    command.string = command.playedString = harmonic.string;
    command.fret = harmonic.fret;
    command.playedFret = capo + harmonic.fret;
    command.setPitchOffset (hand.tuner (string) + capo + harmonic.correction);
    command.echoNoteOn = harmonic.correction == 0 && harmonic.string == string;
    command.echoNoteOff = true;
    hand.chooseArticulation (command);
    notes.startHarmonicNote (command);
    return true;
}

bool NotePlacer::placeLive (QvVoiceCommand& command)
{
    hand.positionAtStart = hand.position();

    const auto string = hand.forcedString();
    if (string < 0)
        return chooseStringAndFret (command);

    const auto open = hand.openNote (string);
    if (command.note < hand.capo() + open || command.note > open + highestFret)
    {
        hand.freeString();
        return false;
    }

    command.string = string;
    command.fret = command.note - open;
    if (hand.followHand)
    {
        if (command.fret < hand.position())
            hand.setHandPosition (command.fret);
        else if (command.fret >= hand.windowTopFret())
            hand.setHandPosition (hand.position() - hand.windowTopFret() + command.fret + (string == 3 ? 1 : 0));
    }

    hand.chooseArticulation (command);
    notes.startStackedNote (command);
    hand.freeString();
    command.type = VoiceCommandType::StartNote;
    return true;
}

bool NotePlacer::chooseStringAndFret (QvVoiceCommand& command)
{
    const auto place = [&] (int string, int fret) {
        command.string = string;
        command.fret = fret;
        hand.chooseArticulation (command);
        notes.startStackedNote (command);
        command.type = VoiceCommandType::StartNote;
        return true;
    };

    if (context.isOn (Param::openStringFirst))
        for (int string = 0; string < numStrings; ++string)
            if (command.note == hand.openNote (string) + hand.capo() && context.isOn (Param::openString + string))
                return place (string, hand.capo());

    if (command.note < hand.windowLowNote())
        hand.setHandPosition (hand.position() + command.note - hand.windowLowNote());
    if (command.note > hand.windowHighNote())
        hand.setHandPosition (hand.position() + command.note - hand.windowHighNote());

    // The highest string that reaches the note at or above the hand; with the wide reach the upper ones start higher.
    static constexpr int wideReachOffsets[] { 0, 0, 2, 2, 5, 5 };
    for (int string = numStrings; --string >= 0;)
    {
        const auto offset = hand.reachesFourFrets() ? 0 : wideReachOffsets[string];
        if (command.note >= hand.openNote (string) + hand.position() + offset)
            return place (string, command.note - hand.openNote (string));
    }
    return false;
}

//==============================================================================
void NotePlacer::prepareStart (QvVoiceCommand& command)
{
    const auto isPlaced = [&] {
        if (command.string < 0 || command.string >= numStrings || command.fret < 0)
            return false;

        if (auto& slide = stringSlides[(size_t) command.string]; ! slide.active)
            slide.target = -1; // what it has left is over

        command.fret += hand.capo();
        if (hand.mode() == ArticulationMode::NaturalHarmonic && command.articulationId < 0) // a dead stroke has one
            return prepareHarmonic (command);
        return hand.isLatched() ? placeLatchedForPlayer (command) : placeForPlayer (command);
    }();

    if (isPlaced)
        notes.noises.stampStart (command);
    else
        command.type = VoiceCommandType::NoAction;
}

bool NotePlacer::prepareHarmonic (QvVoiceCommand& command)
{
    const auto fret = command.fret - hand.capo();
    if (fret != 3 && fret != 5 && fret != 7 && fret != 9 && fret != 12)
        return false;

    const auto asked = command.string;
    const auto& substitute = harmonicSubstitutes[(size_t) asked][(size_t) ((fret - 3) / 2)];
    command.playedString = asked;
    command.playedFret = command.fret;
    command.pitchOffset = hand.tuner (asked) + hand.capo();
    command.string = substitute.string;
    command.fret = substitute.fret;
    command.note = getNaturalHarmonicNote (substitute.string, substitute.fret) - 12;
    command.echoNoteOn = true;
    hand.chooseArticulation (command);
    notes.startHarmonicNote (command);
    return true;
}

bool NotePlacer::placeForPlayer (QvVoiceCommand& command)
{
    if (command.fret > highestFret)
        return false;

    hand.positionAtStart = hand.position();
    if (! command.mutedNote)
        hand.moveToReach (command.fret);

    command.note = hand.openNote (command.string) + command.fret;
    hand.chooseArticulation (command);

    if (command.mutedNote && Group::isIn (command.articulationId, Group::palmMute))
        for (size_t i = 0; i < notes.soundingNotes.size();)
        {
            const auto record = notes.soundingNotes[i];
            if (Group::isIn (record.articulationId, Group::palmMute))
            {
                ++i;
                continue;
            }
            notes.soundingNotes.remove (i);
            notes.releaseRecord (record, true);
        }

    notes.startStringNote (command);
    return true;
}

void NotePlacer::release (QvVoiceCommand& command)
{
    if (command.string >= 0 && command.string < numStrings)
    {
        // A slide to this fret, or past it, ends where it is, also when a key has stopped it on its way.
        auto& slide = stringSlides[(size_t) command.string];
        const bool isPassing = slide.active && ! slide.isPlayingFret && slide.previous() == command.fret;
        if (slide.target == command.fret || isPassing)
        {
            command.fret = slide.previous();
            slide.target = -1;
            context.engine.removeClock (slide);
        }
        notes.releaseGeneratorNote (command);
    }
    command.type = VoiceCommandType::NoAction;
}

void NotePlacer::stopSlides()
{
    for (auto& slide : stringSlides)
        context.engine.removeClock (slide);
}

void NotePlacer::stopSlidesOf (int sourceNote)
{
    for (auto& slide : stringSlides)
        if (slide.sourceNote == sourceNote)
            context.engine.removeClock (slide);
}

//==============================================================================
void NotePlacer::prepareLatch()
{
    if (! hand.isLatched())
        context.engine.removeClock (groupOpenToggle);
}

void NotePlacer::placeLatchedLive (QvVoiceCommand& command)
{
    auto& group = hand.group;
    const auto string = hand.forcedString();
    bool isNewString = false;
    NoteRecord* onThisString = nullptr;

    const auto forcedFret = string >= 0 ? command.note - hand.openNote (string) : -1;
    if (forcedFret >= hand.capo() && forcedFret <= highestFret)
    {
        command.string = command.playedString = string;
        command.fret = forcedFret;
        onThisString = group.notes.find ([string] (auto& record) { return record.playedString == string; });
        isNewString = ! group.notes.empty() && onThisString == nullptr;
    }

    if (group.open || isNewString)
    {
        command.sourceNote = command.note;
        const bool slides = hand.mode() == ArticulationMode::LegatoSlideKey;
        if (placeLive (command) && (! slides || command.playedFret > hand.capo()))
        {
            if (! groupOpenToggle.active && ! isNewString)
                context.startClock (groupOpenToggle, 45.0, false);
            group.add (command);
        }
        return;
    }

    if (group.notes.empty())
    {
        placeLive (command);
        return;
    }

    if (onThisString != nullptr)
    {
        const auto interval = command.note - onThisString->getPitch();
        moveGroupNote (*onThisString, interval, command, true);
        group.widen (onThisString->getPitch(), onThisString->playedFret);
    }
    else
    {
        const auto interval = command.note > group.maxPitch ? command.note - group.maxPitch
                            : command.note < group.minPitch ? command.note - group.minPitch
                                                            : 0;
        if ((interval > 0 && group.maxFret + interval <= highestFret)
            || (interval < 0 && group.minFret + interval >= hand.capo()))
        {
            for (size_t i = 0; i < group.notes.size(); ++i)
                moveGroupNote (group.notes[i], interval, command, i == 0);
            group.minFret += interval;
            group.maxFret += interval;
            group.minPitch += interval;
            group.maxPitch += interval;
        }
    }
    hand.freeString();
}

void NotePlacer::moveGroupNote (NoteRecord& record, int interval, const QvVoiceCommand& incoming, bool isFirst)
{
    const auto string = record.playedString;
    const auto from = record.playedFret, to = from + interval;
    if (to < 0 || to > highestFret)
        return;

    NoteRecord moved = record;
    moved.string = moved.playedString = string;
    moved.fret = moved.playedFret = to;
    moved.note = hand.openNote (string) + to;
    moved.pitchOffset = 0;
    moved.articulationId = legatoGroupFor (string, from, to, record.articulationId);
    moved.sourceNote = incoming.note;
    moved.slidesFromAfar = false; // the last transition is over
    moved.attackTime = {};
    moved.transitionLevel = 1.0f;

    // A finger that is still sliding goes straight to its new fret.
    const bool isSliding = stringSlides[(size_t) string].active;
    context.engine.removeClock (stringSlides[(size_t) string]);
    const bool isFar = hand.mode() == ArticulationMode::LegatoSlideKey && std::abs (interval) > 2;
    if (isFar && ! isSliding && incoming.velocity <= 125)
    {
        startSlide (string, from, to, record.velocity, incoming.velocity, incoming.note);
        hand.applyStringTuning (moved);
        notes.stringStacks[(size_t) string].push (moved);
        record = moved;
        return;
    }

    moved.velocity = incoming.velocity;
    if (isFirst && hand.followHand && ! record.mutedNote)
        followLegato (from, to);

    notes.startStackedNote (moved);
    record = moved;
    notes.noises.stampStart (moved);
    notes.dispatch (VoiceCommandType::StartNote, moved);
}

bool NotePlacer::placeLatchedForPlayer (QvVoiceCommand& command)
{
    auto& slide = stringSlides[(size_t) command.string];
    const bool isSliding = slide.active;
    if (isSliding && ! slide.isPlayingFret)
    {
        context.engine.removeClock (slide); // it goes straight to its new fret
        slide.target = -1;
    }

    const auto* sounding = notes.onString (command.string);
    if (sounding == nullptr)
        return placeForPlayer (command);
    if (command.fret > highestFret)
        return false;

    const auto previous = *sounding;
    const auto distance = command.fret - previous.playedFret;
    if (distance == 0)
    {
        hand.chooseArticulation (command);
    }
    else
    {
        if (hand.mode() == ArticulationMode::LegatoSlideKey && std::abs (distance) > 2 && ! isSliding)
        {
            startSlide (command.string, previous.playedFret, command.fret, previous.velocity, command.velocity, -1);
            return false;
        }

        command.articulationId =
            legatoGroupFor (command.string, previous.playedFret, command.fret, command.articulationId);
        if (hand.followHand && ! previous.mutedNote)
            followLegato (previous.playedFret, command.fret);
    }

    command.note = hand.openNote (command.string) + command.fret;
    notes.startStringNote (command);
    return true;
}

void NotePlacer::followLegato (int fromFret, int toFret)
{
    if (hand.mode() == ArticulationMode::HammerPullKey)
        hand.moveToReach (toFret);
    else
        hand.setHandPosition (hand.position() - fromFret + toFret);
}

int NotePlacer::legatoGroupFor (int string, int fromFret, int toFret, int unchanged) const
{
    if (fromFret == toFret)
        return unchanged;

    const bool upwards = fromFret < toFret;
    if (hand.mode() == ArticulationMode::HammerPullKey)
        return (upwards ? Group::hammerOn : Group::pullOff) - string;

    // A slide needs a fret to come from and one to end on.
    if (upwards)
        return (toFret < 2 || fromFret <= hand.capo() ? Group::sustain : Group::slideUp) - string;
    return (toFret <= hand.capo() ? Group::sustain : Group::slideDown) - string;
}

void NotePlacer::startSlide (int string, int fromFret, int toFret, int velocity, int speedVelocity, int sourceNote)
{
    auto& slide = stringSlides[(size_t) string];
    const auto first = fromFret + (toFret > fromFret ? 1 : -1);
    slide.prepare (context.engine, first - hand.capo(), toFret - hand.capo(), velocity, speedVelocity, string,
                   sourceNote);
    context.startClock (slide, 112.0, true);
}

}
