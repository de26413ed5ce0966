#pragma once

#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

inline constexpr int numCurvePresets = 6;
inline constexpr int autoModPreset = 0;         // writes the modulation lane, whichever is current

/** The stretches that get a curve each: notes, given by begin, that touch or overlap share one. */
std::vector<TickRange> tickRangesOfNotes (const NoteList&);

/** A transaction of its own. */
void writeCurvePreset (RiffEditorContext&, int preset, int lane, const NoteList&);

}
