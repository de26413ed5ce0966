#pragma once

#include "tab/song/QvTabSong.h"

namespace norx
{

/** How wide the tablature draws a beat of this length. */
int tabDurationWidth (int ticks) noexcept;

/** Finds a bar's tuplet brackets, its beams and the pairs of notes that swing. */
void groupBeats (QvTabMeasure&);

/** The last step of reading a track: groups the beats of every bar, and gives bars and beats their place. */
void layOutTrack (QvTabTrack&);

}
