#include "performance/chords/ChordShape.h"

#include <algorithm>
#include <cstdlib>

/** Strokes that strike only a part of a chord's strings.

    Codes from 1 on name how many strings are struck and where: 1 2 five, 3 4 5 four, 6 7 8 three, 9 10 11 two; of each
    family the first leaves out high strings, the second low ones, the third some on both sides. */
namespace norx
{

static constexpr int firstCodeOfFamily (int struck) noexcept
{
    return struck == 5 ? 1 : struck == 4 ? 3 : struck == 3 ? 6 : struck == 2 ? 9 : 0;
}

StringRange ChordShape::strumRangeForCode (int code, bool preferLow) const
{
    const auto strings = soundingStrings();
    const int sounding = (int) strings.size();
    if (code < 1 || code > 11 || sounding < 3)
        return {};

    const int struck = code < 3 ? 5 : code < 6 ? 4 : code < 9 ? 3 : 2;
    const int place = code - firstCodeOfFamily (struck);
    const int silent = std::max (sounding - struck, place == 2 ? 1 : 0);      // the middle is never the whole chord
    if (silent <= 0)
        return {};

    const int below = place == 0 ? 0 : place == 1 ? silent : preferLow ? std::min (1, silent - 1) : silent - 1;
    const int above = silent - below;
    return { below > 0 ? strings[below - 1] : -1, above > 0 ? strings[sounding - above] : numStrings };
}

int ChordShape::strumCodeForRange (int first, int end) const
{
    int below = 0, above = 0, sounding = 0;
    for (const int string : soundingStrings())
    {
        ++sounding;
        below += string <= first ? 1 : 0;
        above += string >= end ? 1 : 0;
    }

    const int family = firstCodeOfFamily (sounding - below - above);
    if (below + above == 0 || family == 0)
        return 0;
    return family + (below == 0 ? 0 : above == 0 ? 1 : 2);
}

ChordComparison compareChordShapes (const ChordShape& a, const ChordShape& b)
{
    ChordComparison result;
    const auto stringsA = a.soundingStrings(), stringsB = b.soundingStrings();
    if (stringsA.size() == stringsB.size())
    {
        result.contained = result.identical = a.sameFrets (b);
        result.chord = a;
        return result;
    }

    result.firstIsOuter = stringsA.size() > stringsB.size();
    const auto& outer = result.firstIsOuter ? stringsA : stringsB;
    const auto& inner = result.firstIsOuter ? stringsB : stringsA;
    if (inner.empty())
        return result;

    result.first = std::max (outer[0], inner[0]) - 1;
    result.end = std::min (outer.back(), inner.back()) + 1;
    const int cut = std::abs (outer[0] - inner[0]) + std::abs (outer.back() - inner.back());
    if (result.first >= result.end || (int) outer.size() - cut != (int) inner.size())
        return result;

    result.chord = result.firstIsOuter ? a : b;
    result.contained = true;
    for (int string = result.first + 1; string < result.end; ++string)
        if (a.frets[string] != b.frets[string])
            result.contained = false;
    return result;
}

}
