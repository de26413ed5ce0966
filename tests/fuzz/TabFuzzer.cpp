/*
 * Turns arbitrary bytes into a song and walks through its tracks as a player would. Input that
 * starts with '<' is read as a bare score, the rest as a tab file. Unreadable input is a normal
 * outcome; a broken promise in a song that was read aborts, which the fuzzer reports.
 */
#include "tab/player/TabStrumSteps.h"
#include "tab/player/TabWalk.h"
#include "tab/readers/ScoreReader.h"
#include "tab/readers/TabFile.h"
#include "tab/song/TabLayout.h"

using namespace norx;

/** A changed archive is seldom an archive any more: scores are also tried as they come out of one. */
static std::unique_ptr<QvTabSong> readBareScore (TabBytes bytes)
{
    try
    {
        auto song = std::make_unique<QvTabSong>();
        // The length of the input picks the dialect, so that both are reached without a byte being
        // set aside for the choice.
        ScoreReader (*song, bytes.size() % 2 == 0 ? ScoreDialect::gp : ScoreDialect::gpx).read (bytes);
        for (auto& track : song->tracks)
            layOutTrack (track);
        return song;
    }
    catch (const TabReadFailure&)
    {
        return nullptr;
    }
}

/** What the player relies on. */
static void check (const QvTabSong& song, const QvTabTrack& track)
{
    if (track.measures.size() != song.measureHeaders.size())
        std::abort();

    TabWalk walk;
    // The limit ends the walk however long the song is.
    for (int step = 0; step < 500 && ! track.measures.empty(); ++step, walk.advanceBeat (track))
    {
        // The checked access throws when the walk stands outside the track. Nothing here catches
        // that, so it ends the run like an abort.
        const auto& measure = track.measures.at ((size_t) walk.next.measure);
        for (const auto& note : measure.beats.at ((size_t) walk.next.beat).notes())
            if (note.string < 1 || note.string > (int) track.strings.size())
                std::abort();

        if (walk.next.beat == 0 && track.strings.size() == 6)
            toStrumSteps (measure);
        // The result is dropped; the call just has to come back. The positions grow from 0 to 499
        // * 499 / 7, about 35572, and the flag changes at each step.
        findBeatFrom (track, step * step / 7.0, step % 2 == 0);
    }
}

extern "C" int LLVMFuzzerTestOneInput (const std::uint8_t* data, size_t size)
{
    if (const auto song = size > 0 && data[0] == '<' ? readBareScore ({ data, size }) : readTabSong ({ data, size }))
        for (const auto& track : song->tracks)
            check (*song, track);
    return 0;
}
