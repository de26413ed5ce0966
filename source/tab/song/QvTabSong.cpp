#include "tab/song/QvTabSong.h"

namespace norx
{

int tabDurationTicks (const QvTabDuration& duration) noexcept
{
    auto ticks = tabTicksPerWhole / duration.value;
    if (duration.dotted)
        ticks += ticks / 2;
    else if (duration.doubleDotted)
        ticks += ticks * 3 / 4;
    return ticks * duration.tupletTimes / duration.tupletEnters;
}

int tabBeatTicks (const QvTabBeat& beat) noexcept
{
    return beat.wholeBarTicks > 0 ? beat.wholeBarTicks : tabDurationTicks (beat.voices[0].duration);
}

double tabBeatLengthInQuarters (const QvTabBeat& beat) noexcept
{
    const auto swing = beat.feel == QvTabBeat::swungLong ? 1.5 : beat.feel == QvTabBeat::swungShort ? 0.5 : 1.0;
    return tabBeatTicks (beat) * swing / tabTicksPerQuarter;
}

void QvTabBeat::addNoteSummary (const QvTabNote& note)
{
    const auto& effect = note.effect;
    anyTied |= note.tied;
    anyPalmMute |= effect.palmMute;
    anyHarmonic |= effect.hasHarmonic;
    anyStaccato |= effect.staccato;
    anyVibrato |= effect.vibrato;
    anyTremoloPicking |= effect.hasTremoloPicking;
    anySlide |= effect.hasSlide;
    anyHammer |= effect.hammer;
    anyBend |= effect.hasBend;
    anyGhost |= effect.ghostNote;
    anyDead |= effect.deadNote;
    anyTrill |= effect.hasTrill;
    anyAccent |= effect.accentuated || effect.heavyAccentuated;

    // clang-format off
    if (effect.hasTremoloPicking)  tremoloPickingDuration = effect.tremoloPicking.duration;
    if (effect.hasHarmonic)        harmonicType = effect.harmonic.type;
    if (effect.hasSlide)           slideType = effect.slideType;
    if (effect.deadNote)           deadVelocity = note.velocity;
    // clang-format on
}

int QvTabMeasureHeader::lengthInTicks() const noexcept
{
    return tabDurationTicks (timeSignature.denominator) * timeSignature.numerator;
}

void QvTabMeasure::endFirstVoice (bool holdsNothing)
{
    if (holdsNothing || beats.empty())
    {
        beats.resize (1);
        beats[0].start = header.start;
        beats[0].voices[0].duration = {};
        beats[0].wholeBarTicks = header.lengthInTicks();
    }
    numPlayedBeats = (int) beats.size();
}

const QvTabBeat* QvTabTrack::beatAfter (int measure, int beat) const noexcept
{
    if (const auto& bar = measures[(size_t) measure]; beat + 1 < bar.numPlayedBeats)
        return &bar.beats[(size_t) beat + 1];
    return measure + 1 < (int) measures.size() ? &measures[(size_t) measure + 1].beats.front() : nullptr;
}

}
