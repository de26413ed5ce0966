#include "performance/generators/QvMidiMessageSequence.h"

#include <algorithm>

namespace norx
{

static bool isEarlier (const TrackEvent& a, const TrackEvent& b) { return a.tick() < b.tick(); }

static auto firstFrom (const QvMidiTrack& track, double tick)
{
    return std::lower_bound (track.events.begin(), track.events.end(), tick,
                             [] (const TrackEvent& event, double t) { return event.tick() < t; });
}

void QvMidiTrack::sort() { std::stable_sort (events.begin(), events.end(), isEarlier); }

//==== producers
void QvMidiMessageSequence::setPendingList (List list, QvMidiEventList events)
{
    const std::lock_guard lock (producers);
    lists[list] = std::make_shared<QvMidiTrack> (std::move (events));
    publish();
}

void QvMidiMessageSequence::setPendingTrack (QvMidiTrack events, int id)
{
    const std::lock_guard lock (producers);
    const auto place =
        std::find_if (tracks.begin(), tracks.end(), [id] (const auto& track) { return track.first == id; });
    if (events.events.empty())
    {
        if (place == tracks.end())
            return;
        tracks.erase (place);
    }
    else if (auto shared = std::make_shared<QvMidiTrack> (std::move (events)); place == tracks.end())
    {
        tracks.emplace_back (id, std::move (shared));
    }
    else
    {
        place->second = std::move (shared);
    }
    publish();
}

void QvMidiMessageSequence::setExportOnlyTrack (QvMidiTrack events)
{
    const std::lock_guard lock (producers);
    exportOnly = std::make_shared<QvMidiTrack> (std::move (events));
}

void QvMidiMessageSequence::setTempoEvent (const juce::MidiMessage& event)
{
    const std::lock_guard lock (producers);
    tempoEvent = event;
}

void QvMidiMessageSequence::setTimeSignatureEvent (const juce::MidiMessage& event)
{
    const std::lock_guard lock (producers);
    timeSignatureEvent = event;
}

void QvMidiMessageSequence::publish()
{
    auto content = std::make_unique<Content>();
    content->lanes.reserve (tracks.size() + lists.size());
    for (const auto& track : tracks)
        content->lanes.push_back ({ track.second });
    for (const auto& events : lists)
        if (events != nullptr && ! events->events.empty())
            content->lanes.push_back ({ events });
    live.publish (std::move (content));
}

//==== export
std::vector<TrackEvent> QvMidiMessageSequence::collectAllEvents() const
{
    std::vector<TrackEvent> all;
    const auto add = [&all] (const Events& events) {
        if (events != nullptr)
            all.insert (all.end(), events->events.begin(), events->events.end());
    };

    {
        const std::lock_guard lock (producers);
        for (const auto& track : tracks)
            add (track.second);
        add (exportOnly);
        for (const auto& events : lists)
            add (events);
    }
    std::stable_sort (all.begin(), all.end(), isEarlier);
    return all;
}

//==== audio thread
void QvMidiMessageSequence::seekToTick (double tick)
{
    if (auto* content = live.get())
        for (auto& lane : content->lanes)
        {
            const auto& events = lane.events->events;
            const auto first = (size_t) (firstFrom (*lane.events, tick) - events.begin());
            lane.cursor = std::min (first, events.size() - 1);
        }
}

bool QvMidiMessageSequence::hasNoteOffAhead (int note, double tick) const
{
    if (const auto* content = live.get())
        for (const auto& lane : content->lanes)
            for (auto event = firstFrom (*lane.events, tick); event != lane.events->events.end(); ++event)
                if (event->noteOnTick < tick && event->message.getRawData()[1] == note)
                    return true;
    return false;
}

}
