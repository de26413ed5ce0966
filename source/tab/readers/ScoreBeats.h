#pragma once

#include "tab/readers/ScoreElement.h"
#include "tab/song/QvTabSong.h"

/** The smallest records of a score document, each read by itself: nothing here follows a reference. */
namespace norx
{

enum class ScoreDialect { gpx, gp };

QvTabDuration readScoreRhythm (ScoreElement);

/** Its string still counts from 0, the lowest, and its trill names a pitch: both need the track. */
QvTabNote readScoreNote (ScoreElement, ScoreDialect);

struct ScoreBeat
{
    QvTabBeat beat;              // without duration and notes
    int rhythmId = -1;
    std::vector<int> noteIds;
    int velocity = 0;
    bool isGrace = false;
};

ScoreBeat readScoreBeat (ScoreElement, ScoreDialect);

}
