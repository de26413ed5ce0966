#pragma once

#include "tab/player/TabWalk.h"

#include <optional>

/** Where things lie on the sheet of a track. Nothing here takes longer for a longer song. */
namespace norx
{

/** The bars that may draw between these two x. */
juce::Range<int> findMeasuresInSight (const QvTabTrack&, juce::Range<int> xRange);

/** The first beat within seven pixels. */
std::optional<TabPosition> findBeatNear (const QvTabTrack&, int x);

/** Where the tie begins that ends on this string of a beat. */
int findTieStartX (const QvTabTrack&, TabPosition, int string);

/** The view's next left edge: it stands still until the cursor comes near a side, then it jumps. Not yet limited to
    the sheet. */
int getViewXFollowing (int cursorX, juce::Range<int> view, int sheetWidth) noexcept;

}
