#pragma once

#include "base/Handover.h"
#include "base/files/ExportFolder.h"
#include "performance/generators/QvFileExporter.h"
#include "performance/generators/QvSEQPattern.h"
#include "tab/player/TabPerformer.h"
#include "tab/readers/TabFile.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <mutex>
#include <optional>

namespace norx
{

/** The song that is loaded and where the player stands in it. Keeps the song alive; the indices are valid for it. */
struct TabPlace
{
    explicit operator bool() const noexcept { return song != nullptr; }

    const QvTabTrack& getTrack() const { return song->tracks[(size_t) trackIndex]; }
    const QvTabMeasure& getMeasure() const { return getTrack().measures[(size_t) position.measure]; }
    const QvTabBeat& getBeat() const { return getMeasure().beats[(size_t) position.beat]; }

    std::shared_ptr<const QvTabSong> song;
    int trackIndex = 0;
    TabPosition position;                        // the beat that sounds, or with which the next start begins
};

/** Holds the song of a tab file and plays one of its tracks.

    As a clock it is started with the length of the song's quarter note for its period. Songs and tracks are chosen on
    other threads and taken up by the audio thread; a player that runs goes on with the new one. */
class QvTabPlayer : public QvClock, public QvFileExporter
{
public:
    explicit QvTabPlayer (const TabPlayerContext& c) : context (c), performer (context) {}

    static bool isTrackPlayable (const QvTabTrack&) noexcept;

    //==== any thread but the audio thread
    /** Chooses the first playable track. False: not a tab, or none for this guitar; then nothing has changed. */
    bool loadTabFile (const juce::File&);
    bool reloadKeepingPosition (const juce::File&);

    /** Its file is away: nothing plays, and any track may be chosen for the time when it is back. Not while it runs. */
    void forgetSong();

    TabPlace getPlace() const;

    //==== message thread
    /** The track as MIDI for this instrument, repeats not unfolded. None when there is nothing to play.
        Its events expect that strum mode is off. */
    std::optional<juce::MidiFile> createMidiFile();

    /** The same as a temporary file, which lasts as long as the player. Strum mode is switched off for it. */
    juce::String exportToFile (int kind) override;

    /** Replaces the pattern's steps by the rhythm of the bar at which the player stands. */
    void measureToStrumSteps (QvSEQPattern&) const;

    //==== any thread
    bool hasSong() const noexcept { return songTempo > 0; }
    double getSongTempo() const noexcept
    {
        const int tempo = songTempo;
        return tempo > 0 ? tempo : 120;
    }
    bool isPlaying() const noexcept { return playing; }

    /** Returns the track in force: one that isn't playable is refused. Others set "T-Track Index". */
    int selectTrack (int index) noexcept;

    //==== audio thread
    /** At the start of a block. */
    void takeUpChanges();

    /** False when there is no such beat. A player that runs goes on there at once. */
    bool seek (int measure, int beat);

    /** To the beat that comes next when the track has been played for so many of its quarter notes. False when it is
        over by then. */
    bool seekToPosition (double quarterNotes);

    //==== along with the host's song, whose places count in the track's quarter notes from its beginning
    /** The song rolls on from here: the next beat is played at its time, by a player that runs or is started with this
        block. False when the track is over there. */
    bool joinSong (double quarterNotes);

    /** At the start of every block that follows: a change of tempo within a block moves the song against the player.
        False when the player isn't with the song, or no longer. */
    bool stayWithSong (double quarterNotes);

    /** Since the last call: another song was taken up. */
    bool hasAnotherSong() { return std::exchange (isAnotherSong, false); }

    /** It has come to its end, and wasn't stopped before. */
    bool isOver() const noexcept { return over; }
    void seekToMarker (int direction);
    void seekByMeasures (int count);
    void seekToEnd();

    void start (double period, double multiplier, const double* step, double start, bool fireAtStart,
                bool deleteWhenDone) override;
    void retime (double newPeriod) override;     // keeps its place within the beat
    void stop() override;
    bool onTick() override;

private:
    struct NewSong
    {
        std::shared_ptr<const QvTabSong> song;
        int measure = 0;
        bool keepsRepeatCounts = false;
    };

    bool load (const juce::File&, const TabPlace& toKeep);
    bool playBeat (double time);                 // false: the song is over
    void playFromNow (double timeToNextBeat = 0.0);
    double getClockPosition (double time) const noexcept;
    void showPosition (TabPosition);

    const TabPlayerContext context;

    const juce::SharedResourcePointer<OpenTabs> openTabs;
    mutable std::mutex songLock;                 // never taken on the audio thread
    std::shared_ptr<const QvTabSong> song;
    ExportFolder exportFolder;

    // Between the threads.
    Handover<NewSong> liveSong;
    std::array<std::atomic<bool>, QvTabSong::maxTracks> playableTracks {};
    std::atomic<int> trackIndex { 0 }, songTempo { 0 };
    std::atomic<bool> trackPending { false }, playing { false };
    std::atomic<TabPosition> shownPosition { TabPosition() };

    // The audio thread's.
    const QvTabTrack* track = nullptr;
    int liveTempo = 120;
    TabWalk walk;                                // at the beat to come
    TabWalk cursor;                              // at the beat played last, or the same when seekPending
    bool seekPending = true, over = false, isAnotherSong = false;
    double startDelay = 0.0; // until the first beat of the start that is to come
    std::optional<double> songTime; // where in the host's song the player's time began
    double beatCount = 0.0, beatDue = 0.0;       // quarter notes since the start: as written, and with the swing
    TabPerformer performer;
};

}
