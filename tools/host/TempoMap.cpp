/*
 * Turns the tempo and time signature events of a song into a list of changes, each with the
 * musical position reached at that time. The constructor finds each new position with getPosition
 * from the changes before it, so the events must come in order of time.
 */
#include "TempoMap.h"

#include <cmath>

namespace norx
{

TempoMap::TempoMap (const juce::MidiMessageSequence& song) : changes { { 0.0, { 0.0, 0.0, 120.0, 4, 4 } } }
{
    for (const auto* event : song)
    {
        const auto& message = event->message;

        if (! message.isTempoMetaEvent() && ! message.isTimeSignatureMetaEvent())
            continue;

        const auto seconds = message.getTimeStamp();
        auto position = getPosition (seconds);

        if (message.isTempoMetaEvent() && message.getTempoSecondsPerQuarterNote() > 0.0)
            position.bpm = 60.0 / message.getTempoSecondsPerQuarterNote();

        if (message.isTimeSignatureMetaEvent())
        {
            message.getTimeSignatureInfo (position.numerator, position.denominator);
            position.barStart = position.quarterNotes;
        }
        changes.push_back ({ seconds, position });
    }
}

TempoMap::Position TempoMap::getPosition (double seconds) const
{
    // Backwards, so that of several changes at one time the last counts. A time before zero uses
    // the first entry.
    auto last = changes.rbegin();

    while (last->seconds > seconds && std::next (last) != changes.rend())
        ++last;

    auto position = last->position;
    position.quarterNotes += (seconds - last->seconds) * position.bpm / 60.0;

    // In quarter notes: 6/8 gives 3.
    const auto barLength = 4.0 * position.numerator / position.denominator;
    position.barStart += barLength * std::floor ((position.quarterNotes - position.barStart) / barLength);
    return position;
}

}
