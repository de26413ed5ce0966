#include "tab/player/TabPerformer.h"

#include "base/engine/ParameterIndex.h"

#include <algorithm>

namespace norx
{

using Kind = QvTabModule::Kind;

static double toQuarters (const QvTabDuration& duration)
{
    return tabDurationTicks (duration) / (double) tabTicksPerQuarter;
}

void TabPerformer::begin (const QvTabTrack& track)
{
    hands.tuning = TabTuning (track);
    borrow (Param::playMode, PlayMode::guitar);
    borrow (Param::autoLegato, AutoLegato::off);
    borrow ("Bend Range"_param, context.parameters.fromNormalised ("Bend Range"_param, 1.0f));
    borrow (Param::chordMode, 1.0f);
    for (int string = 0; string < numStrings; ++string)
        borrow (Param::tuner + string, (float) hands.tuning.pegs[(size_t) string]);
}

void TabPerformer::end()
{
    silence();
    context.parameters.giveBack (Borrower::tab);
}

void TabPerformer::silence()
{
    modules.clear();
    strings = {};
    beat = previousBeat = writtenNext = nullptr;

    context.engine.removeClock (context.strummer);
    hands.bend (0.0);
    hands.setVibrato (false);
    hands.sendToAll (VoiceCommandType::MuteAll);
    hands.tapKey (KeySwitch::sustain);
}

//==============================================================================
void TabPerformer::playBeat (const QvTabTrack& track, TabPosition position, double time, double quartersPerSecond)
{
    const auto& measure = track.measures[(size_t) position.measure];
    previousBeat = std::exchange (beat, &measure.beats[(size_t) position.beat]);
    beatTime = time;
    pressedLegatoKey = 0;

    if (position.beat == 0)
        releaseRingingNotes();
    if (previousBeat != nullptr)
        releaseEndedNotes();

    if (! beat->anyTied && previousBeat != nullptr)
    {
        hands.bend (0.0);
        hands.setVibrato (false);
    }
    const bool strokesAreOver =
        previousBeat == nullptr || (! beat->anyTied && (previousBeat->hasStroke() || previousBeat->anyTied));
    if (strokesAreOver && ! beat->hasStroke())
    {
        context.engine.removeClock (context.strummer);       // nobody would end what a slow one still strikes
        borrow (Param::strumToggle, 0.0f);
    }

    if (beat->notes().empty())
    {
        playRest();
    }
    else
    {
        updateRingingNotes();
        startBeatEffects (track.beatAfter (position.measure, position.beat));
        if (beat->hasStroke())
            playStrokeBeat (quartersPerSecond);
        else
            playBeatNotes (position.beat);

        for (const auto& note : beat->notes())
        {
            const auto& effect = note.effect;
            const bool isFretted = ! beat->anyHarmonic;
            stringOf (note).legatoKey = isFretted && effect.hammer           ? KeySwitch::hammerPull
                                      : isFretted && effect.slidesIntoNext() ? KeySwitch::legatoSlide
                                                                             : 0;
            stringOf (note).slides = isFretted && effect.hasSlide;
        }
    }
    writtenNext = track.beatAfter (position.measure, position.beat);
}

void TabPerformer::playRest()
{
    if (previousBeat != nullptr && previousBeat->hasStroke() && ! beat->hasStroke())
        hands.pressKey (KeySwitch::silentStroke, 30);

    releaseRingingNotes();
    strings = {};
}

void TabPerformer::endNote (int string, int fret, bool stop)
{
    context.strummer.ownChord.frets[(size_t) (numStrings - string)] = -1;      // a slow stroke may yet get there
    stop ? hands.stopNote (string, fret) : hands.releaseNote (string, fret);
}

void TabPerformer::releaseRingingNotes()
{
    for (int index = 0; index < numStrings; ++index)
    {
        auto& ringing = strings[(size_t) index].ringing;
        for (const auto& note : ringing)
            if (! note.tieContinues)
                endNote (numStrings - index, note.fret);
        ringing.clear();
    }
}

void TabPerformer::updateRingingNotes()
{
    for (const auto& note : beat->notes())
    {
        if (note.effect.deadNote)
            continue;

        auto& string = stringOf (note);
        if (! string.ringing.empty() && (note.tied || beat->anyHarmonic || (string.legatoKey == 0 && ! string.slides)))
        {
            if (! note.tied || note.fret != string.ringing[0].fret)
                endNote (note.string, string.ringing[0].fret, true);
            string.ringing.clear();
        }
        if (note.effect.letRing)
            string.ringing.push ({ note.fret, note.tieContinues });
    }
}

//==============================================================================
/** Slides without a second note cover four frets, as far as the neck goes. -1: there is no room for one. */
int TabPerformer::getSlideFret (const QvTabNote& note) const
{
    const auto highest = highestFret - hands.openFret (note.string);
    return note.fret > 0 && note.fret < highest ? std::min (note.fret + 4, highest) : -1;
}

void TabPerformer::startBeatEffects (const QvTabBeat* next)
{
    if (! beat->anyTied)
    {
        hands.tapKey (KeySwitch::sustain);
        if (beat->slides (TabSlide::inFromBelow))
        {
            hands.sendToAll (VoiceCommandType::ReleaseAll);
            hands.pressKey (KeySwitch::slideInOut);
        }
        if (beat->anyHarmonic)
            hands.pressKey (KeySwitch::naturalHarmonic);
        if (beat->anyPalmMute)
            hands.tapKey (KeySwitch::palmMute);
    }
    else if (previousBeat != nullptr && previousBeat->anyHarmonic && ! beat->anyHarmonic)
    {
        hands.tapKey (KeySwitch::sustain);          // what joins a harmonic that goes on is fretted
    }

    const auto bendPeriod = getHeldLength (*beat, next) / tabBendLength;
    if (beat->hasTremoloBar)
        addModule ({ .kind = Kind::bend, .period = bendPeriod, .points = beat->tremoloBar.points });
    if (beat->vibrato || beat->anyVibrato)
        hands.setVibrato (true);

    // The hand leaves a quarter note at its half, a half note after its first quarter.
    const auto share = std::clamp (0.75 - toQuarters (beat->voices[0].duration) / 4.0, 0.25, 0.5);
    const auto slideOut = tabBeatLengthInQuarters (*beat) * share;
    if (beat->slides (TabSlide::outDownwards))
        addModule ({ .kind = Kind::slideOutKey, .period = slideOut });

    for (const auto& note : beat->notes())
    {
        if (note.effect.hasBend)
            addModule ({ .kind = Kind::bend, .period = bendPeriod, .note = &note, .points = note.effect.bend.points });

        if (const auto fret = getSlideFret (note); note.effect.slideType == TabSlide::outUpwards && fret >= 0)
        {
            addModule ({ Kind::startNote, slideOut + 0.1, &note, fret, Group::slideUp });
            addModule ({ Kind::endSlide, slideOut + 0.2, &note, fret });
        }
    }
}

void TabPerformer::playBeatNotes (int indexInBar)
{
    if (beat->anyDead)
        hands.pressKey (getDeadNoteKey (*beat, indexInBar), hands.humanize (beat->deadVelocity));

    for (const auto& note : beat->notes())
        if (! note.tied && hands.canPlay (note) && startNoteEffects (note))
            hands.playNote (note, *beat, note.velocity);
}

bool TabPerformer::startNoteEffects (const QvTabNote& note)
{
    const auto& effect = note.effect;
    if (effect.slideType != TabSlide::outDownwards && effect.slideType != TabSlide::outUpwards)
    {
        if (effect.hasTrill && ! beat->anyHarmonic)
            addModule ({ Kind::trill, toQuarters (effect.trill.duration), &note });
        if (effect.hasTremoloPicking)
            addModule ({ Kind::tremoloPicking, toQuarters (effect.tremoloPicking.duration), &note });
        if (effect.staccato)
            addModule ({ Kind::endNote, 0.0625, &note, note.fret });
    }

    if (beat->anyHarmonic)
        return true;         // no finger comes to it from another fret

    // Once for a chord: the key would end the slides of the strings before.
    if (const auto key = stringOf (note).legatoKey; key != 0 && std::exchange (pressedLegatoKey, key) != key)
        hands.pressKey (key, note.velocity);

    const auto playAfter = [&] (double length, int group) {
        // A short beat would be over before the note itself is heard.
        const auto longest = tabBeatLengthInQuarters (*beat) / 2.0;
        addModule ({ Kind::startNote, std::min (length, longest), &note, note.fret, group });
    };
    const auto& grace = effect.grace;
    const auto afterGrace = grace.transition == 1 ? Group::slideUp : Group::hammerOn;

    if (const auto fret = getSlideFret (note); effect.slideType == TabSlide::inFromAbove && fret >= 0)
    {
        hands.startNote (note.string, fret, note.velocity);
        playAfter (0.1, effect.hasGrace ? afterGrace : Group::slideDown);
        return false;
    }

    if (effect.hasGrace)
    {
        if (grace.dead)
            hands.pressKey (KeySwitch::downstrokeNoise1, hands.humanize (grace.dynamic));
        else
            hands.startNote (note.string, grace.fret, grace.dynamic);

        playAfter (grace.duration == 3 ? 0.25 : grace.duration == 2 ? 0.125 : 0.0625, afterGrace);
        return false;
    }
    return true;
}

void TabPerformer::playStrokeBeat (double quartersPerSecond)
{
    const auto& notes = beat->notes();
    if (previousBeat != nullptr && (previousBeat->hasStroke() || previousBeat->anyTied))
    {
        const auto moves = [this] (auto& note) {
            return std::ranges::any_of (previousBeat->notes(), [&] (auto& before) {
                return before.string == note.string && before.fret != note.fret;
            });
        };
        if (std::ranges::any_of (notes, moves)
            && std::ranges::none_of (notes, [] (auto& n) { return n.effect.letRing; }))
            hands.sendToAll (VoiceCommandType::MuteAll);
    }
    borrow (Param::strumToggle, 1.0f);

    auto& strummer = context.strummer;
    auto& chord = strummer.ownChord;
    chord.type = ChordShape::userType;
    chord.frets.fill (-1);

    int velocity = 0;
    for (const auto& note : notes)
    {
        if (! note.effect.deadNote && ! note.tied && note.fret >= 0)
            chord.frets[(size_t) stringIndexOf (note)] = hands.openFret (note.string) + note.fret;
        velocity += hands.humanize (note.velocity);
    }
    velocity /= (int) notes.size();

    auto& parameters = context.parameters;
    if (! parameters.parameterOn ("T-Fixed by Strum"_param))
    {
        const auto proportion = parameters.parameterValue ("T-Strum T Prop"_param) / 100.0;
        const auto seconds =
            beat->stroke.value == 64 ? 0.012 : 4.0 / beat->stroke.value / quartersPerSecond * proportion;
        borrow (Param::strumTime, parameters.fromNormalised (Param::strumTime, (float) std::min (seconds, 1.0)));
    }

    if (chord.countSoundingStrings() == 0)
        return hands.pressKey (StrumKey::mute, velocity);
    if (beat->anyPalmMute)
        hands.sendToAll (VoiceCommandType::MuteAll);

    const bool down = beat->stroke.direction == QvTabStroke::down;
    const auto milliseconds = parameters.parameterValue (Param::strumTime);
    const auto& tempo = context.tempo;
    strummer.popsOwnChord = beat->popping;
    strummer.startStrum ({ .direction = down ? QvStrummer::downFromBass : QvStrummer::up,
                           .velocity = beat->popping ? 127 : velocity,
                           .withPickNoise = milliseconds < 300.0f,
                           .useOwnChord = true });
    context.engine.addClock (strummer, milliseconds, tempo.beatsPerMillisecond, &tempo.beatsPerSample, 0.0, true,
                             false);
    context.updates.postEditorUpdate (down ? EditorUpdate::PickMovesUp : EditorUpdate::PickMovesDown);
}

//==============================================================================
/** Before the new beat begins: its notes may bend only when the others are gone, and its keys end slides. */
void TabPerformer::releaseEndedNotes()
{
    const bool tiesGoOn = beat == writtenNext || beat->anyTied;
    for (const auto& note : previousBeat->notes())
    {
        if (note.tieContinues && tiesGoOn)
            continue;

        // The next note on the string ends this one itself when it comes out of it, or is the same once more.
        const auto& effect = note.effect;
        bool leadsOn = false, isStruckAgain = false;
        for (const auto& next : beat->notes())
            if (next.string == note.string && ! next.tied && hands.canPlay (next) && ! beat->hasStroke())
            {
                leadsOn =
                    (effect.hammer || effect.slidesIntoNext()) && ! previousBeat->anyHarmonic && ! beat->anyHarmonic;
                isStruckAgain = next.fret == note.fret && next.effect.hasHarmonic == effect.hasHarmonic
                             && next.effect.harmonic == effect.harmonic;
            }

        for (auto index = modules.size(); index-- > 0;)
        {
            const auto& module = modules[index];
            if (module.kind == Kind::bend || (module.note != nullptr && module.note->string == note.string))
            {
                if (! leadsOn)
                    module.cutShort (hands, *beat);
                modules.remove (index);
            }
        }

        const auto& ringing = stringOf (note).ringing;
        const bool rings = ! ringing.empty() && ringing[0].fret == note.fret;

        if (! leadsOn && ! isStruckAgain && ! rings && ! effect.deadNote)
            endNote (note.string, note.fret);
    }
}

//==============================================================================
void TabPerformer::addModule (QvTabModule module)
{
    module.beat = beat;
    module.start = beatTime;
    if (! modules.full())
        modules.push (module);
}

void TabPerformer::tickModules (double time)
{
    modules.removeIf ([&] (QvTabModule& module) {
        while (module.getDueTime() <= time)
            if (module.onTick (hands))
                return true;
        return false;
    });
}

double TabPerformer::getNextModuleTime() const noexcept
{
    auto earliest = std::numeric_limits<double>::infinity();
    for (const auto& module : modules)
        earliest = std::min (earliest, module.getDueTime());
    return earliest;
}

}
