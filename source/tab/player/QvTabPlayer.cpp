#include "tab/player/QvTabPlayer.h"

#include "base/Utilities.h"
#include "base/engine/ParameterIndex.h"
#include "base/files/QvAppInfo.h"
#include "base/files/ReplaceFile.h"
#include "performance/generators/HumanRandom.h"
#include "tab/player/QvTabRenderState.h"
#include "tab/player/TabStrumSteps.h"

namespace norx
{

bool QvTabPlayer::isTrackPlayable (const QvTabTrack& t) noexcept
{
    return ! t.percussion && ! t.twelveString && ! t.twoStaff && ! t.measures.empty()
        && t.strings.size() == (size_t) numStrings;
}

/** The wanted track, or else the first that can be played; -1 when there is none. */
static int chooseTrack (const QvTabSong& song, int wanted) noexcept
{
    const auto& tracks = song.tracks;
    if (juce::isPositiveAndBelow (wanted, tracks.size()) && QvTabPlayer::isTrackPlayable (tracks[(size_t) wanted]))
        return wanted;

    const auto first = std::ranges::find_if (tracks, QvTabPlayer::isTrackPlayable);
    return first != tracks.end() ? (int) (first - tracks.begin()) : -1;
}

//==== songs and tracks
bool QvTabPlayer::loadTabFile (const juce::File& file) { return load (file, {}); }
bool QvTabPlayer::reloadKeepingPosition (const juce::File& file) { return load (file, getPlace()); }

bool QvTabPlayer::load (const juce::File& file, const TabPlace& toKeep)
{
    const auto next = openTabs->read (file);
    const auto index = next != nullptr ? chooseTrack (*next, toKeep.trackIndex) : -1;
    if (index < 0)
        return false;

    const bool keepsPlace = toKeep && toKeep.position.measure < (int) next->measureHeaders.size();
    const auto measure = keepsPlace ? toKeep.position.measure : 0;
    {
        const std::lock_guard lock (songLock);
        song = next;
        for (size_t i = 0; i < playableTracks.size(); ++i)
            playableTracks[i] = i < next->tracks.size() && isTrackPlayable (next->tracks[i]);
        trackIndex = index;
        shownPosition = { measure, 0 };
        liveSong.publish (std::make_unique<NewSong> (NewSong { next, measure, keepsPlace }));
        songTempo = next->tempo;
    }

    context.parameters.setMaximum ("T-Track Index"_param, (float) next->tracks.size() - 1.0f);
    context.parameters.setParameterValue ("T-Track Index"_param, (float) index, true);
    return true;
}

void QvTabPlayer::forgetSong()
{
    {
        const std::lock_guard lock (songLock);
        song = nullptr;
        songTempo = 0;
        for (auto& isPlayable : playableTracks)
            isPlayable = true;
    }
    context.parameters.setMaximum ("T-Track Index"_param, (float) playableTracks.size() - 1.0f);
}

int QvTabPlayer::selectTrack (int index) noexcept
{
    if (juce::isPositiveAndBelow (index, playableTracks.size()) && playableTracks[(size_t) index]
        && trackIndex.exchange (index) != index)
        trackPending = true;
    return trackIndex;
}

TabPlace QvTabPlayer::getPlace() const
{
    const std::lock_guard lock (songLock);
    if (song == nullptr)
        return { {}, trackIndex, {} };

    // The audio thread may still be in the song or track before.
    TabPlace place { song, chooseTrack (*song, trackIndex), shownPosition };
    if (place.position.measure >= (int) song->measureHeaders.size())
        place.position = {};
    if (trackPending || place.position.beat >= place.getMeasure().numPlayedBeats)
        place.position.beat = 0;
    return place;
}

void QvTabPlayer::takeUpChanges()
{
    const bool isNewTrack = trackPending.exchange (false), isNewSong = liveSong.update();
    const auto* live = liveSong.get();
    if (live == nullptr || ! (isNewTrack || isNewSong))
        return;

    track = &live->song->tracks[(size_t) chooseTrack (*live->song, trackIndex)];
    walk = isNewSong && ! live->keepsRepeatCounts ? TabWalk() : cursor;
    walk.next = { isNewSong ? live->measure : walk.next.measure, 0 };
    const auto tempoBefore = std::exchange (liveTempo, live->song->tempo);
    isAnotherSong = isAnotherSong || isNewSong;

    if (active)
    {
        if (! context.parameters.parameterOn ("T-Sync Toggle"_param))
            period *= tempoBefore / (double) liveTempo;
        performer.end();
        performer.begin (*track);
    }
    playFromNow();
}

//==== the position
bool QvTabPlayer::seek (int measure, int beat)
{
    takeUpChanges();
    if (track == nullptr || ! juce::isPositiveAndBelow (measure, track->measures.size())
        || ! juce::isPositiveAndBelow (beat, track->measures[(size_t) measure].numPlayedBeats))
        return false;

    if (active)
        performer.silence();
    walk.jumpTo (*track, { measure, beat });
    playFromNow();
    return true;
}

bool QvTabPlayer::seekToPosition (double quarterNotes)
{
    if (! joinSong (quarterNotes))
        return false;

    playFromNow();
    return true;
}

bool QvTabPlayer::joinSong (double quarterNotes)
{
    takeUpChanges();
    const auto found = track != nullptr
                         ? findBeatFrom (*track, quarterNotes, context.parameters.parameterOn ("T-Loop Toggle"_param))
                         : std::nullopt;
    if (! found.has_value())
        return false;

    if (active)
        performer.silence();
    walk = found->walk;
    playFromNow (found->time - quarterNotes);
    songTime = found->time;
    return true;
}

bool QvTabPlayer::stayWithSong (double quarterNotes)
{
    if (! active || ! songTime.has_value())
        return false;

    // Many hosts round their place in beats: up to a tick, the clock knows it better, but for its own rounding.
    constexpr double tick = 1.0 / 480.0, longestCorrection = 0.25;
    const auto wanted = getClockPosition (quarterNotes - *songTime);
    const auto error = std::abs (wanted - position) / (multiplier * period);
    if (error > tick || std::abs (wanted - position) < *step)
        position = wanted;
    return error < longestCorrection;
}

void QvTabPlayer::seekToMarker (int direction)
{
    takeUpChanges();
    const auto numMeasures = track != nullptr ? (int) track->measures.size() : 0;
    for (auto measure = cursor.next.measure + direction; measure >= 0 && measure < numMeasures; measure += direction)
        if (track->measures[(size_t) measure].header.markerTitle.isNotEmpty() && seek (measure, 0))
            return;
}

void QvTabPlayer::seekByMeasures (int count)
{
    takeUpChanges();
    seek (cursor.next.measure + count, 0);
}

void QvTabPlayer::seekToEnd()
{
    takeUpChanges();
    if (track != nullptr)
        seek ((int) track->measures.size() - 1, 0);
}

void QvTabPlayer::playFromNow (double timeToNextBeat)
{
    cursor = walk;
    seekPending = true;
    over = false;
    songTime = {};
    startDelay = timeToNextBeat;
    start_ = fireCount = beatCount = beatDue = 0.0;
    position = active ? getClockPosition (-timeToNextBeat) : 0.0;
    showPosition (walk.next);
}

/** So that the first tick which reaches a time is that of its sample: sums round. */
double QvTabPlayer::getClockPosition (double time) const noexcept { return time * multiplier * period - 0.001 * *step; }

void QvTabPlayer::showPosition (TabPosition shown)
{
    shownPosition = shown;
    context.updates.postEditorUpdate (EditorUpdate::TabPositionChanged);
}

//==== the clock
void QvTabPlayer::start (double newPeriod, double newMultiplier, const double* newStep, double, bool, bool)
{
    takeUpChanges();
    if (active)
        return retime (newPeriod);
    if (track == nullptr)
        return;

    QvClock::start (newPeriod, newMultiplier, newStep, 0.0, true, false);
    playing = true;
    if (! seekPending)
    {
        walk = cursor;
        playFromNow();
    }
    position = getClockPosition (-startDelay);
    performer.begin (*track);
}

void QvTabPlayer::retime (double newPeriod)
{
    if (active)
        position *= newPeriod / std::exchange (period, newPeriod);
}

void QvTabPlayer::stop()
{
    if (! std::exchange (active, false))
        return;

    performer.end();
    startDelay = 0.0;
    playing = false;        // only now: while no player plays, a change of strum mode stops every clock
}

/** The engine renders up to the next fire without asking: so that is the next beat or the next step of an effect. */
bool QvTabPlayer::onTick()
{
    const auto now = std::max (fireCount, position / (multiplier * period));

    // The beat comes first: it ends a trill whose next step would fall on it.
    if (beatDue <= now && ! playBeat (beatDue))
    {
        stop();
        playFromNow();
        over = true;
        context.parameters.setParameterValue (Param::tabPlay, 0.0f, true);
        return true;
    }

    performer.tickModules (now);
    fireCount = std::min (beatDue, performer.getNextModuleTime());
    return false;
}

bool QvTabPlayer::playBeat (double time)
{
    const auto& parameters = context.parameters;
    const bool isOver = walk.isAtBeginning() && ! parameters.parameterOn ("T-Loop Toggle"_param);
    if (! std::exchange (seekPending, false) && isOver)
        return false;

    cursor = walk;
    const auto here = walk.next;
    performer.playBeat (*track, here, time, *step * context.tempo.sampleRate / (period * multiplier));
    walk.advanceBeat (*track);
    showPosition (here);

    beatCount += tabBeatLengthInQuarters (track->measures[(size_t) here.measure].beats[(size_t) here.beat]);
    beatDue = beatCount + randomDeviation (parameters.parameterInt ("T-Swing"_param)) / (double) tabTicksPerQuarter;
    return true;
}

//==== conversions
std::optional<juce::MidiFile> QvTabPlayer::createMidiFile()
{
    const auto place = getPlace();
    if (! place)
        return {};

    // The file is played when the tab isn't: with the user's own bend range.
    auto& parameters = context.parameters;
    const auto bendRange = (int) parameters.usersValue ("Bend Range"_param);
    return QvTabRenderState (*place.song, place.getTrack(), parameters, bendRange).renderToMidi();
}

juce::String QvTabPlayer::exportToFile (int)
{
    const auto place = getPlace();
    auto midi = createMidiFile();
    if (! place || ! midi.has_value())
        return {};

    // Some programs take the last event for the end, and would drop the rests before it.
    auto events = *midi->getTrack (0);
    events.addEvent (juce::MidiMessage::controllerEvent (1, 64, 1), events.getEndTime() - 2.0);
    midi->clear();
    midi->addTrack (events);

    const auto title = decodeUtf8 (withoutMarker (place.song->title).substring (0, 60).toRawUTF8());
    const auto file = exportFolder.makeRoomFor ((title.isEmpty() ? getAppInfo().getProductCode() : title) + ".mid");
    if (! replaceFile (file, [&] (juce::OutputStream& out) { return midi->writeTo (out); }))
        return {};

    exportFolder.deleteAtEnd (file);
    context.parameters.setParameterValue (Param::strumToggle, 0.0f, true);       // as its events expect it
    return file.getFullPathName();
}

void QvTabPlayer::measureToStrumSteps (QvSEQPattern& pattern) const
{
    if (const auto place = getPlace())
        pattern.steps = toStrumSteps (place.getMeasure());
}

}
