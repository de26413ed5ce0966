#pragma once

#include "riff/model/RiffElement.h"

#include <juce_core/juce_core.h>

#include <array>

/** Where the rows of the note maps and of their left panes lie at a vertical scale, in pixels from the top. */
namespace norx
{

using RowSpan = juce::Range<int>;

/** Both tables go by pitch lane: the lowest pitch comes first and lies at the bottom. */
struct PianoKeyLayout
{
    std::array<RowSpan, RiffLane::numPitches> rows, keys;
    float semitoneHeight = 0.0f;

    int getHeight() const { return keys.front().getEnd(); }
};

PianoKeyLayout layoutPianoKeys (float scale);
bool isWhiteKey (int note);

/** By string: the lowest lies at the bottom. The rows keep their height at any scale. */
struct StringRowLayout
{
    static constexpr int rowHeight = 12;

    std::array<RowSpan, numRiffStrings> rows;
    int height = 0;

    int getCentre (int string) const { return rows[(size_t) string].getStart() + rowHeight / 2; }
};

StringRowLayout layoutStringRows (float scale);

/** The strip under either map: the legato row, then the FX row. */
struct AuxRowLayout
{
    std::array<RowSpan, 2> rows;

    int getHeight() const { return rows.back().getEnd() + 5; }
};

AuxRowLayout layoutAuxRows (float scale);

}
