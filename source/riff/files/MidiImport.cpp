#include "riff/files/MidiImport.h"

#include "base/SharedTables.h"
#include "riff/files/PerformanceReader.h"

#include <deque>
#include <map>

namespace norx
{

namespace
{

using Track = juce::MidiMessageSequence;

bool isPerformance (const juce::MidiMessage& m) { return m.isNoteOn() || m.isPitchWheel() || m.isController(); }

/** The framework's reader takes a status byte for data when a message is cut short. */
bool isBroken (const Track::MidiEventHolder* event)
{
    const std::span bytes (event->message.getRawData(), (size_t) event->message.getRawDataSize());
    return bytes.empty()
        || (bytes[0] < 0xf0 && std::ranges::any_of (bytes.subspan (1), [] (int byte) { return byte > 127; }));
}

/** The last one that plays something among its first ten events. */
const Track& chooseTrack (const juce::MidiFile& midi)
{
    for (int index = midi.getNumTracks(); --index > 0;)
        if (const auto& track = *midi.getTrack (index);
            std::any_of (track.begin(), track.begin() + std::min (10, track.getNumEvents()),
                         [] (const auto* event) { return isPerformance (event->message); }))
            return track;

    return *midi.getTrack (0);
}

/** The data of the file's earliest meta event of a type. */
std::span<const juce::uint8> findFirstMetaEvent (const juce::MidiFile& midi, int type)
{
    const juce::MidiMessage* first = nullptr;

    for (int index = 0; index < midi.getNumTracks(); ++index)
        for (const auto* event : *midi.getTrack (index))
            if (const auto& m = event->message; m.getRawDataSize() > 2 && m.getMetaEventType() == type)
                if (first == nullptr || m.getTimeStamp() < first->getTimeStamp())
                    first = &m;

    if (first == nullptr)
        return {};
    return { first->getMetaEventData(), (size_t) first->getMetaEventLength() };
}

void readTiming (const juce::MidiFile& midi, QvRiff& riff)
{
    if (const auto data = findFirstMetaEvent (midi, 0x51); data.size() >= 3)
        if (const int microseconds = data[0] << 16 | data[1] << 8 | data[2]; microseconds > 0)
            riff.tempo = std::min ((float) (60.0e6 / microseconds), 300.0f);

    if (const auto data = findFirstMetaEvent (midi, 0x58); data.size() >= 2 && data[1] < 16)
        if (isValidTimeSignature (data[0], 1 << data[1]))
            riff.timeSignature = { data[0], 1 << data[1] };
}

/** For each note-on the index of the event that ends it, or -1: the first note-off of its key that is still free. */
std::vector<int> pairNotes (const Track& track)
{
    const auto message = [&] (int index) -> auto& { return track.getEventPointer (index)->message; };

    std::map<std::pair<int, int>, std::vector<int>> eventsOfKey;
    for (int index = 0; index < track.getNumEvents(); ++index)
        if (const auto& m = message (index); m.isNoteOnOrOff())
            eventsOfKey[{ m.getChannel(), m.getNoteNumber() }].push_back (index);

    std::vector<int> ends ((size_t) track.getNumEvents(), -1);

    for (const auto& [key, events] : eventsOfKey)
    {
        const auto ons = std::ranges::count_if (events, [&] (int index) { return message (index).isNoteOn(); });
        const auto offs = std::ssize (events) - ons;
        std::deque<int> held;
        std::optional<double> timeOfSpareOff;

        for (const int index : events)
        {
            const auto& m = message (index);

            // Where note-offs are missing, striking the key again ends its note: else all later ends would slip by one.
            if (! held.empty() && (m.isNoteOff() || offs < ons))
            {
                ends[held.front()] = index;
                held.pop_front();
            }
            else if (m.isNoteOff())
            {
                timeOfSpareOff = m.getTimeStamp();
            }

            // The framework's reader sorts the end of a note without length before its beginning.
            if (m.isNoteOn() && ! (offs <= ons && std::exchange (timeOfSpareOff, std::nullopt) == m.getTimeStamp()))
                held.push_back (index);
        }
    }
    return ends;
}

/** A key that comes up late fills no further bar, nor does a track that ends a little behind its last note. Whole bars
    of silence belong to a clip, even if its track ends a little before the last bar line, as our own files' do. */
int countBars (const NoteList& notes, int endOfTrack, int ticksPerBar)
{
    constexpr int little = ticksPerQuarterNote / 4;
    int end = (endOfTrack + little) / ticksPerBar * ticksPerBar;
    for (const auto& note : notes)
        end = std::max ({ end, note->begin + 1, note->end - little });
    return (end + ticksPerBar - 1) / ticksPerBar;
}

}

bool importMidi (const juce::MidiFile& midi, const MidiImportSettings& settings, QvRiff& riff)
{
    if (midi.getNumTracks() == 0 || midi.getTimeFormat() <= 0)
        return false;

    const auto& track = chooseTrack (midi);
    if (std::ranges::any_of (track, isBroken))
        return false;

    const auto toTick = [&] (double time) {
        return (int) std::clamp (time * ticksPerQuarterNote / midi.getTimeFormat(), 0.0, (double) lastRiffTick);
    };

    struct Step
    {
        double time;
        const juce::MidiMessage *message, *end; // no message: a key is released
    };

    std::vector<Step> steps;
    const auto ends = pairNotes (track);

    for (int index = 0; index < track.getNumEvents(); ++index)
    {
        if (const auto& m = track.getEventPointer (index)->message; m.isPitchWheel() || m.isController())
        {
            steps.push_back ({ m.getTimeStamp(), &m, nullptr });
        }
        else if (ends[index] >= 0 && PerformanceReader::understandsKey (m.getNoteNumber()))
        {
            const auto& end = track.getEventPointer (ends[index])->message;
            steps.push_back ({ m.getTimeStamp(), &m, &end });
            steps.push_back ({ end.getTimeStamp(), nullptr, nullptr });
        }
    }
    std::ranges::stable_sort (steps, {}, &Step::time);

    const QvRiff::ScopedEdit edit (riff);
    auto& context = riff.getContext();
    PerformanceReader reader (context, settings);

    const auto addPoint = [&] (int lane, int tick, float value) {
        riff.getController (lane)->insertPoint (context.makeControlPoint (lane, tick, value, ControlPoint::step));
    };

    for (const auto& [time, m, end] : steps)
    {
        if (m == nullptr)
            reader.release (toTick (time));
        else if (end != nullptr)
            reader.press ({ m->getNoteNumber(), m->getVelocity(), end->isNoteOff() ? end->getVelocity() : 0,
                            toTick (time), toTick (end->getTimeStamp()) });
        else if (m->isPitchWheel())
            addPoint (ControllerLane::bend, toTick (time), bendValueFromMidi (m->getPitchWheelValue()));
        else if (m->getControllerNumber() != StrumMark::controller) // which the player sends by itself
            addPoint (m->getControllerNumber() + 1, toTick (time), (float) m->getControllerValue());
    }

    riff.addNotes (reader.getNotes());
    riff.fileType = riffFileExtension;
    readTiming (midi, riff);

    const auto signature = settings.followsHostTempo ? context.getTimeSignature() : riff.timeSignature;
    riff.setMeasures (countBars (reader.getNotes(), toTick (track.getEndTime()), signature.getTicksPerBar()));
    return true;
}

}
