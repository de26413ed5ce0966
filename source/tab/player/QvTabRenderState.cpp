#include "tab/player/QvTabRenderState.h"

#include "base/NoteNames.h"
#include "base/parameters/ParameterTable.h"
#include "performance/control/GuitarTables.h"
#include "performance/generators/HumanRandom.h"

#include <algorithm>

namespace norx
{

namespace
{
using Message = juce::MidiMessage;

constexpr int ticksPerQuarter = 480, keyLength = 60, bendCentre = 8192;

// A small file can ask for the same bend a hundred thousand times. A long song has a twentieth of this.
constexpr size_t maxEvents = 2'000'000;

double ticksOf (const QvTabBeat& beat) { return tabBeatLengthInQuarters (beat) * ticksPerQuarter; }
bool isLegato (int key) { return key == KeySwitch::legatoSlide || key == KeySwitch::hammerPull; }

int getKeySwitch (const QvTabBeat& beat)
{
    using enum TabSlide;
    // clang-format off
    if (beat.slides (inFromBelow) || beat.slides (inFromAbove))  return KeySwitch::slideInOut;
    if (beat.anyPalmMute)                                        return KeySwitch::palmMute;
    if (beat.slides (shift) || beat.slides (legato))             return KeySwitch::legatoSlide;
    if (beat.anyHammer)                                          return KeySwitch::hammerPull;
    if (! beat.anyHarmonic)                                      return KeySwitch::sustain;
    // clang-format on
    return beat.harmonicType == TabHarmonic::natural ? KeySwitch::naturalHarmonic : KeySwitch::pinchHarmonic;
}
}

std::optional<juce::MidiFile> QvTabRenderState::renderToMidi()
{
    const auto& signature = track.measures.front().header.timeSignature;
    add (Message::tempoMetaEvent (std::min (60'000'000 / song.tempo, 0xffffff)), 0.0);
    add (Message::timeSignatureMetaEvent (signature.numerator, signature.denominator.value), 0.0);
    double length = 0.0;

    for (int measure = 0; measure < (int) track.measures.size(); ++measure)
    {
        const auto beats = track.measures[(size_t) measure].playedBeats();
        for (int index = 0; index < (int) beats.size(); ++index)
        {
            const auto& beat = beats[(size_t) index];
            renderBeat (index, beat, track.beatAfter (measure, index));
            if (events.size() > maxEvents)
                return {};

            const auto start = position;
            length += ticksOf (beat);
            position += ticksOf (beat) + 0.5 * randomDeviation (parameters.parameterInt ("T-Swing"_param))
                      - (previousBeat == nullptr ? 1.0 : 0.0);
            endNotes (beat, start);
            previousBeat = &beat;
        }

        endRingingNotes();
        if (previousBeat->hasStroke())
        {
            addPedal (false, getBeatEdge() - keyLength);
            if (const auto* next = track.beatAfter (measure, (int) beats.size()); next != nullptr && next->hasStroke())
                addPedal (true, getBeatEdge());
        }
    }

    for (auto& note : sounding)      // ties that lead nowhere
        endNote (note, position - 2.0);
    if (! isAudible)
        return {};

    std::ranges::stable_sort (events, {}, &Message::getTimeStamp);
    juce::MidiMessageSequence sequence;
    for (const auto& event : events)
        sequence.addEvent (event);
    sequence.addEvent (Message::endOfTrack(), std::max (length, sequence.getEndTime()));        // behind the last rests

    juce::MidiFile file;
    file.setTicksPerQuarterNote (ticksPerQuarter);
    file.addTrack (sequence);
    return file;
}

void QvTabRenderState::renderBeat (int indexInBar, const QvTabBeat& beat, const QvTabBeat* next)
{
    if (beat.notes().empty())
    {
        endRingingNotes();
        if (previousBeat == nullptr || previousBeat->hasStroke())
            addPedal (false, getBeatEdge());
        return;
    }

    renderPedal (beat);
    if (beat.anyDead)
    {
        const auto key = getDeadNoteKey (beat, indexInBar);
        add (Message::noteOn (1, key, (juce::uint8) humanizeVelocity (parameters, beat.deadVelocity)), position);
        add (Message::noteOff (1, key, (juce::uint8) 80), position + std::max (1.0, ticksOf (beat) - 2.0));
        isAudible = true;
    }
    if (! beat.anyTied)
        renderKeySwitch (beat);
    if (beat.slides (TabSlide::outDownwards) || beat.slides (TabSlide::outUpwards))
        addKey (KeySwitch::slideInOut, position + ticksOf (beat) / 2.0, position + ticksOf (beat) / 2.0 + keyLength);

    const auto heldTicks = getHeldLength (beat, next) * ticksPerQuarter;
    if (beat.hasTremoloBar)
        renderBend (beat.tremoloBar.points, BendShape::even, 2047.0, heldTicks);
    if (beat.vibrato)
        renderVibrato (127, heldTicks);

    std::vector<const QvTabNote*> notes;
    for (const auto& note : beat.notes())
        notes.push_back (&note);
    std::ranges::stable_sort (notes, {}, &QvTabNote::string);
    if (beat.stroke.direction == QvTabStroke::down)
        std::ranges::reverse (notes);

    for (int order = 0; const auto* note : notes)
        renderNoteOn (*note, beat, order++, heldTicks);
}

void QvTabRenderState::renderPedal (const QvTabBeat& beat)
{
    const auto* before = previousBeat;
    if (beat.hasStroke())
    {
        inStrokeSection = true;
        if (before == nullptr || ! before->hasStroke())
            addPedal (true, getBeatEdge());
    }
    else if (before == nullptr
             || (inStrokeSection && ! beat.anyTied
                 && (before->hasStroke() || before->anyTied || before->notes().empty())))
    {
        addPedal (false, getBeatEdge());
    }
}

/** A legato key acts on the note after the one that follows it, and is used up by that. */
void QvTabRenderState::renderKeySwitch (const QvTabBeat& beat)
{
    const auto write = [this] (int key, double time) { addKey (key, time, time + keyLength); };
    const auto key = getKeySwitch (beat);

    if (isLegato (key) && isLegato (lastKeySwitch))
        write (key, getBeatEdge() + ticksOf (beat));
    else if (isLegato (key) && lastKeySwitch != -1 && lastKeySwitch != KeySwitch::sustain)
        write (KeySwitch::sustain, getBeatEdge() - 1.0);

    if (key == lastKeySwitch && ! keySwitchDeferred)
        return;

    keySwitchDeferred = isLegato (lastKeySwitch) || (beat.hasStroke() && isLegato (key));
    if (! keySwitchDeferred)
        write (key, getBeatEdge());
    lastKeySwitch = key;
}

int QvTabRenderState::getPitch (const QvTabNote& note, const QvTabBeat& beat) const
{
    const auto string = (size_t) stringIndexOf (note);
    const auto openNote = openStringNotes[string] + tuning.pegs[string] + tuning.openFrets[string];
    if (beat.anyHarmonic && beat.harmonicType == TabHarmonic::natural)
    {
        // Its keys lie an octave below what they sound, and go down with the lowest string.
        const auto semitones = harmonicSemitoneOffset (note.fret), key = openNote + semitones - 12;
        const auto row = key - tuning.pegs[0];
        return semitones > 0 && lowestHarmonic <= row && row <= highestHarmonic ? key : -1;
    }

    // Above the neck lie the keys of noises and players.
    return note.fret >= 0 && tuning.openFrets[string] + note.fret <= highestFret ? openNote + note.fret : -1;
}

void QvTabRenderState::renderNoteOn (const QvTabNote& note, const QvTabBeat& beat, int order, double heldTicks)
{
    const auto& effect = note.effect;
    const auto pitch = getPitch (note, beat);
    if (note.tied || effect.deadNote || pitch < 0)
        return;

    const auto velocity = beat.popping                                  ? 127
                        : effect.accentuated || effect.heavyAccentuated ? 126
                                                                        : humanizeVelocity (parameters, note.velocity);
    const auto strokeTicks = beat.hasStroke() ? 4.0 * ticksPerQuarter / beat.stroke.value * song.tempo / 120.0 : 0.0;
    const auto spread = strokeTicks * order / (double) beat.notes().size();
    const auto start = position + 2 * order + spread;

    auto& onString = sounding[(size_t) stringIndexOf (note)];
    endNote (onString, position - 2.0);
    onString = { pitch, start, false };
    isAudible = true;

    addKey (KeySwitch::ofString (stringIndexOf (note)), start - 1.0, getBeatEdge() + keyLength + spread);
    add (Message::noteOn (1, pitch, (juce::uint8) velocity), start);

    if (effect.vibrato)
        renderVibrato (93, heldTicks);
    if (effect.hasBend)
        renderBend (effect.bend.points, BendShape::finger, 4096.0 / bendRange, heldTicks);
}

void QvTabRenderState::renderBend (std::span<const QvTabBendPoint> points, BendShape shape, double unitsPerQuarterTone,
                                   double heldTicks)
{
    for (int step = 0; const auto quarterTones = getBendAt (points, step, shape); step += bendResolution)
    {
        const auto offset = (int) std::clamp (*quarterTones * unitsPerQuarterTone, -8192.0, 8191.0);
        add (Message::pitchWheel (1, bendCentre + offset), position + heldTicks * step / tabBendLength);
    }
    add (Message::pitchWheel (1, bendCentre), position + heldTicks - (previousBeat == nullptr ? 1.0 : 0.0));
}

void QvTabRenderState::renderVibrato (int depth, double heldTicks)
{
    add (Message::controllerEvent (1, 1, depth), position);
    add (Message::controllerEvent (1, 1, 0), position + heldTicks - 2.0);
}

//==============================================================================
void QvTabRenderState::endNotes (const QvTabBeat& beat, double beatStart)
{
    for (const auto& note : beat.notes())
    {
        const auto& effect = note.effect;
        auto& onString = sounding[(size_t) stringIndexOf (note)];
        if (note.tieContinues || effect.deadNote)
            continue;

        if (effect.letRing)
            onString.rings = true;
        else if (effect.hammer || effect.slidesIntoNext())
            endNote (onString, position + 20.0);
        else
            endNote (onString, effect.staccato ? std::min (beatStart + 60.0, position - 2.0) : position - 2.0);
    }
}

void QvTabRenderState::endNote (SoundingNote& note, double time)
{
    // A slow stroke may reach its last string when the beat is over.
    if (note.pitch >= 0)
        add (Message::noteOff (1, note.pitch, (juce::uint8) 80), std::max (time, note.start + 1.0));
    note = {};
}

void QvTabRenderState::endRingingNotes()
{
    for (auto& note : sounding)
        if (note.rings)
            endNote (note, position - 2.0);
}

//==============================================================================
void QvTabRenderState::add (Message message, double time)
{
    message.setTimeStamp (std::max (0.0, time));
    events.push_back (std::move (message));
}

void QvTabRenderState::addKey (int key, double time, double end)
{
    add (Message::noteOn (1, key, (juce::uint8) 30), time);
    add (Message::noteOff (1, key, (juce::uint8) 30), std::max (time, end));
}

void QvTabRenderState::addPedal (bool down, double time)
{
    add (Message::controllerEvent (1, 64, down ? 127 : 1), time);
}

}
