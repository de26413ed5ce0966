#pragma once

#include "tab/player/TabWalk.h"
#include "ui/performance/tab/TabPen.h"

namespace norx
{

/** A rest, or notes with their stem and the signs above them, and what links them to the beat before. */
void drawBeat (const TabPen&, const QvTabTrack&, TabPosition);

/** A chord's name stands in its middle. */
inline juce::Rectangle<int> getChordNameBox (int beatX) noexcept { return { beatX - 40, 7, 80, 12 }; }

/** Flags or beams of a note value; 1 for what has none. */
int getNumFlags (int noteValue) noexcept;

/** A flag or a beam. Level 0 is at the stem's end. */
void drawBeamLevel (const TabPen&, int level, int x, int width);

}
