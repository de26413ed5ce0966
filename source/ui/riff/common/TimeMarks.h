#pragma once

#include "riff/model/RiffGrid.h"

namespace norx
{

/** The ticks at which the ruler and the panes below it draw lines, thinned out where they would crowd. */
struct TimeMarks
{
    std::vector<int> bars;              // the riff's end is one of them, though no bar begins there
    std::vector<int> beats;             // without those that begin a bar
    std::vector<int> steps;
    bool showBeatLabels = false;
};

/** Those in a stretch, both ends included. Where a line lies doesn't depend on the stretch, so that a pane can repaint
    any strip of itself. */
TimeMarks findTimeMarks (const RiffGrid&, int numBars, float pixelsPerTick, TickRange stretch);

}
