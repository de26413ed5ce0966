#include "performance/generators/QvStrummer.h"

#include "base/engine/SampleGroups.h"
#include "performance/generators/HumanRandom.h"

#include <algorithm>

namespace norx
{

void QvStrummer::startStrum (const Stroke& newStroke)
{
    stroke = newStroke;
    const auto direction = stroke.direction;
    strings.clear();

    for (int i = 0; i < ChordShape::numStrings; ++i)
    {
        const int string = direction == up ? ChordShape::numStrings - 1 - i : i;
        if (getChord().frets[string] >= 0)
            strings.push (string);
    }

    const auto count = (int) strings.size();
    const auto struck =
        stroke.softStrikesFewer ? getStruckStrings (direction, stroke.velocity, count) : juce::Range (0, count);
    currentNote = direction == up ? count - struck.getEnd() : struck.getStart();
    endNote = currentNote + struck.getLength();

    // Two recordings of the pick for each direction, four strokes each.
    auto& noiseCount = direction == up ? upNoiseCount : downNoiseCount;
    const int noise = (direction == up ? Group::upstroke1 : Group::downstroke1) + noiseCount / 4;
    noiseCount = (noiseCount + 1) % 8;

    if (strings.empty() || stroke.muted)
        engine.sendToAllVoices (VoiceCommandType::MuteAll);
    if (stroke.withPickNoise)
    {
        QvVoiceCommand command;
        command.type = VoiceCommandType::StartNote;
        command.articulationId = noise;
        command.note = 0;
        command.velocity = stroke.velocity;
        command.prepared = true;
        engine.executeVoiceCommand (command);
    }
    drawGaps();
}

juce::Range<int> QvStrummer::getStruckStrings (int direction, int velocity, int numSounding) noexcept
{
    const auto reach = std::min (numSounding, velocity >= 96 ? 6 : velocity >= 64 ? 4 : 3);

    if (direction == downFromBass)
        return { 0, reach };

    if (direction == up && velocity >= 32)
        return { numSounding - reach, numSounding };

    const auto topFour = std::max (0, numSounding - 4), belowTop = numSounding > 2 ? numSounding - 1 : numSounding;

    if (direction == up || velocity < 64)
        return { topFour, belowTop };

    return velocity >= 96 ? juce::Range (topFour, numSounding) : juce::Range (numSounding == 6 ? 1 : 0, belowTop);
}

/** However uneven the gaps are, the stroke lasts as long as an even one. */
void QvStrummer::drawGaps()
{
    const int count = endNote - currentNote;
    const double evenGap = 1.0 / std::max (1, count);
    double remaining = 1.0 - evenGap;

    for (int note = currentNote; note < endNote - 1; ++note)
    {
        const double drawn = evenGap * (1.0 + randomDeviation (gapRangePercent) / 100.0);
        const double gap = note == endNote - 2 ? remaining : std::min (drawn, remaining);
        gaps[note] = gap;
        remaining -= gap;
    }
}

bool QvStrummer::onTick()
{
    if (currentNote >= endNote)
        return true;

    // Where the fingers are now: the chord may have changed since the stroke began.
    QvVoiceCommand command;
    command.type = VoiceCommandType::StartNote;
    command.string = strings[currentNote];
    command.fret = getChord().frets[command.string];
    // Chance alone doesn't reach 127, at which a string may pop.
    const auto velocity = stroke.velocity + randomDeviation (velocityRange);
    command.velocity = std::clamp (velocity, 1, std::max (stroke.velocity, 126));
    command.mutedNote = command.noReleaseNoise = true;
    if (stroke.muted)
        command.articulationId = Group::palmMute - command.string;
    else if (stroke.useOwnChord && popsOwnChord)
        command.articulationId = Group::pop - command.string;
    if (command.fret >= 0)
        engine.executeVoiceCommand (command);

    fireCount += gaps[currentNote];
    return ++currentNote >= endNote;
}

}
