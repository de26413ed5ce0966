#pragma once

#include "tab/readers/ScoreBeats.h"
#include "tab/readers/TabLimits.h"

#include <unordered_map>

namespace norx
{

/** Reads the XML score of a ".gpx" or ".gp" file. It keeps bars, voices, beats, notes and rhythms in flat lists that
    refer to each other by id; here they become the song's tree. One object reads one document. */
class ScoreReader
{
public:
    ScoreReader (QvTabSong& songToFill, ScoreDialect d) : song (songToFill), dialect (d) {}

    /** Throws TabReadFailure. */
    void read (TabBytes document);

private:
    template <typename Record>
    using ById = std::unordered_map<int, Record>;

    void readInfo (ScoreElement root);
    void readTrack (ScoreElement);
    void readMasterBar (ScoreElement);
    void fillMeasure (QvTabMeasure&, const QvTabTrack&, int barId);
    QvTabBeat linkBeat (const ScoreBeat&, const QvTabTrack&);

    QvTabSong& song;
    const ScoreDialect dialect;
    TabBudget budget;

    std::vector<size_t> numStaves;           // of each track: a master bar names one bar for every staff
    ById<int> firstVoiceOfBar;
    ById<std::vector<int>> beatsOfVoice;
    ById<ScoreBeat> beats;
    ById<QvTabNote> notes;
    ById<QvTabDuration> rhythms;
};

}
