#pragma once

#include "base/Handover.h"
#include "performance/generators/QvMidiTrack.h"

#include <array>
#include <functional>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

namespace norx
{

/** What an event-list player plays: three lists of notes and any number of numbered tracks, each with its own place.

    Producers replace whole lists on any thread but the audio thread; the audio thread takes up the newest state of all
    of them with one exchange at the start of a block. */
class QvMidiMessageSequence
{
public:
    enum List { notes, fxNotes, extraNotes };

    virtual ~QvMidiMessageSequence() = default;
    virtual int getLengthInTicks() const = 0;

    //==== producers
    void setPendingList (List list, QvMidiEventList events);
    void setPendingTrack (QvMidiTrack events, int id);          // an empty track takes the id out
    void setExportOnlyTrack (QvMidiTrack events);               // never played
    void setTempoEvent (const juce::MidiMessage& event);
    void setTimeSignatureEvent (const juce::MidiMessage& event);

    //==== export; any thread but the audio thread
    /** Everything that was set last, played or not, by tick. */
    std::vector<TrackEvent> collectAllEvents() const;

    /** Writes a Standard MIDI File of one track, which ends with the sequence. False when the file can't be written.
        @param includeStringKeys  keep the key switches that choose strings
        @param channelPerString   give the events of a string the channel (1-16) that channelForTag tells for it */
    bool writeMidiFile (const juce::File& file, bool includeStringKeys, bool channelPerString,
                        const std::function<int (int)>& channelForTag) const;

protected:
    //==== audio thread
    bool applyPendingChanges() { return live.update(); }
    bool isEmpty() const { return live.get() == nullptr || live.get()->lanes.empty(); }

    /** Puts every cursor on its first event from the tick on, or on the last event when all lie before. */
    void seekToTick (double tick);

    /** Hands over every event up to the tick and moves the cursors on: tracks first, then the lists. */
    template <typename Deliver>
    void playTick (double tick, Deliver&& deliver)
    {
        if (auto* content = live.get())
            for (auto& lane : content->lanes)
                while (lane.cursor < lane.events->events.size() && lane.events->events[lane.cursor].tick() <= tick)
                    deliver (std::as_const (lane.events->events[lane.cursor++]));
    }

    /** Shows the first event of everything that is silent up to the tick. */
    template <typename Visit>
    void visitFirstEventsAfter (double tick, Visit&& visit) const
    {
        if (const auto* content = live.get())
            for (const auto& lane : content->lanes)
                if (const auto& first = lane.events->events.front(); first.tick() > tick)
                    visit (first);
    }

    /** After seekToTick(): shows the last event before that tick, of everything that has begun by then. */
    template <typename Visit>
    void visitLastEventsBefore (double tick, Visit&& visit) const
    {
        if (const auto* content = live.get())
            for (const auto& lane : content->lanes)
            {
                const auto& events = lane.events->events;
                if (events[lane.cursor].tick() < tick)       // it stands on the last of all
                    visit (events[lane.cursor]);
                else if (lane.cursor > 0)
                    visit (events[lane.cursor - 1]);
            }
    }

    /** Whether a note-off of this note is still to come for a note that began before the tick. */
    bool hasNoteOffAhead (int note, double tick) const;

private:
    using Events = std::shared_ptr<const QvMidiTrack>;

    struct Lane
    {
        Events events;
        std::size_t cursor = 0;
    };

    struct Content
    {
        std::vector<Lane> lanes;
    };

    void publish();

    mutable std::mutex producers; // never taken on the audio thread
    std::vector<std::pair<int, Events>> tracks;
    std::array<Events, 3> lists;
    Events exportOnly;
    juce::MidiMessage tempoEvent, timeSignatureEvent;

    Handover<Content> live;
};

}
