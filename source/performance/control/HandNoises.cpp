#include "performance/control/HandNoises.h"

#include "base/engine/KeySwitches.h"

#include <algorithm>
#include <cmath>

namespace norx
{

static int soundingKeyOf (const NoteRecord& record) { return record.getPitch() & 0x7f; }

HandNoises::HandNoises (GuitarContext& c) : context (c)
{
    startTimes.fill (-1);
    for (auto& delay : releaseDelays)
        delay.engine = &context.engine;
    fretDelay.engine = &context.engine;
}

void HandNoises::stampStart (const NoteRecord& record) { startTimes[(size_t) soundingKeyOf (record)] = context.now(); }

float HandNoises::levelSince (const NoteRecord& record, const LevelCurve& curve, double extraSeconds) const
{
    const auto started = startTimes[(size_t) soundingKeyOf (record)];
    const auto elapsed = started < 0 ? 0.0 : (double) (context.now() - started) / context.engine.engineSampleRate();
    const auto t = (float) (elapsed > 0.0 ? elapsed + extraSeconds : 0.0);

    auto stretch = std::find_if (curve.rbegin(), curve.rend(), [t] (auto& s) { return t >= s.from; });
    return std::pow (10.0f, (stretch->decibels + (t - stretch->from) * stretch->slope) / 20.0f);
}

float HandNoises::levelOfFinger (const NoteRecord& record) const
{
    constexpr auto asLoudAsTheFinger = 0.0125f;
    const auto left = std::min (1.0f, context.engine.levelOfString (record.playedString) / asLoudAsTheFinger);
    return std::pow (left, 1.5f);       // an amplifier lifts a soft noise more than a soft note
}

QvVoiceCommand HandNoises::makeNoise (const NoteRecord& record, int group)
{
    QvVoiceCommand noise (VoiceCommandType::StartNote, record, true);
    noise.articulationId = group;
    noise.playedString = -1;
    noise.echoNoteOn = noise.echoNoteOff = false;
    noise.transitionLevel = 1.0f;
    return noise;
}

void HandNoises::scheduleRelease (const NoteRecord& record, const NoteRecord& lastStartedNote)
{
    const auto id = record.articulationId;
    if (context.isOn (Param::holdPedal) || record.velocity <= 0 || record.playedFret <= context.value (Param::capo)
        || record.noReleaseNoise || id <= Group::slideGuitar || Group::isIn (id, Group::pinchHarmonic)
        || Group::isIn (id, Group::palmMute) || Group::isIn (id, Group::slideOut))
        return;

    auto noise = makeNoise (record, Group::releaseNoise - record.playedString);
    noise.transitionLevel = levelOfFinger (record);
    if (noise.transitionLevel <= 0.0f)
        return;

    auto delay = 10.0;
    if (context.engine.isFingerPicked())
    {
        if (! context.engine.isStillPlaying (lastStartedNote.note, lastStartedNote.articulationId))
            return;
        delay = std::max (1.0, (double) context.parameters.parameterValue (Param::releaseTime) - 50.0);
        noise.attackTime = 10.0f;
        noise.transitionLevel *= levelSince (record, slideOutLevel, delay / 1000.0);
    }

    auto& clock = releaseDelays[(size_t) record.playedString];
    clock.command = noise;
    context.startClock (clock, delay, false);
}

void HandNoises::scheduleFret (const NoteRecord& record)
{
    const auto id = record.articulationId;
    if (context.isOn (Param::holdPedal) || ! context.isOn (Param::fretSound) || record.velocity <= 0 || record.mutedNote
        || Group::isIn (id, Group::palmMute) || id <= Group::slideGuitar)
        return;

    fretDelay.command = makeNoise (record, Group::fretNoise);
    fretDelay.command.transitionLevel = levelOfFinger (record);
    if (fretDelay.command.transitionLevel <= 0.0f)
        return;

    context.startClock (fretDelay, 50.0, false);
}

void HandNoises::playStroke (int velocity)
{
    const auto key = KeySwitch::ofStrokeNoise (strokeCounter);
    strokeCounter = (strokeCounter + 1) % 4;
    context.engine.handleMidiEvent (QvMidiEvent::noteOn (key, velocity));
}

void HandNoises::cancel (int string)
{
    context.engine.removeClock (releaseDelays[(size_t) string]);
    context.engine.removeClock (fretDelay);
}

}
