#pragma once

#include "performance/generators/QvSEQPattern.h"
#include "tab/song/QvTabSong.h"

namespace norx
{

/** The rhythm of a bar on the strum grid: at most sixteen sixteenths, whatever its time signature. */
std::vector<StrumStep> toStrumSteps (const QvTabMeasure&);

}
