/*
 * Tests the chord map by itself, first as plain geometry and then as a control under simulated
 * mouse input. The geometry test turns points into string and fret and back again. The other test
 * lets the map edit a ChordShape that the test owns, and follows the edits through the chord's
 * frets, onChange and onHover.
 */
#include "support/ui/PageDriver.h"
#include "ui/performance/strum/QvChordMap.h"

#include <gtest/gtest.h>

namespace norx
{

using Frets = std::array<int, 6>;
using Cell = QvChordMap::Cell;

TEST (ChordMap, FindsStringAndFretUpToTheirEdges)
{
    // clang-format off
    const std::pair<juce::Point<int>, std::optional<Cell>> cases[]
    {
        { { 19, 7 }, Cell { 5, 0 } }, { { 20, 18 }, Cell { 5, 1 } }, { { 41, 19 }, Cell { 4, 1 } },
        { { 42, 78 }, Cell { 0, 2 } }, { { 481, 40 }, Cell { 3, 23 } }, { { 503, 40 }, Cell { 3, 24 } },
        { { 30, 6 }, {} }, { { 30, 79 }, {} }, { { -1, 40 }, {} }
    };
    // clang-format on

    for (const auto& [point, cell] : cases)
        EXPECT_TRUE (QvChordMap::getCellAt (point) == cell) << point.toString();

    for (int string = 0; string < 6; ++string)
        for (int fret = 0; fret <= 24; ++fret)
            EXPECT_TRUE ((QvChordMap::getCellAt (QvChordMap::getMarkerBounds ({ string, fret }).getCentre())
                          == Cell { string, fret }));
}

TEST (ChordMap, FingersAChordAndKeepsTheStringsThatMustSound)
{
    ChordShape chord;
    chord.frets = { -1, 0, 2, 2, -1, -1 };
    QvChordMap map (chord, [] { return Frets { 38, 45, 50, 55, 59, 64 }; });
    PageDriver driver (map);
    const auto at = [] (Cell cell) { return QvChordMap::getMarkerBounds (cell).getCentre(); };

    int changes = 0;
    map.onChange = [&] { ++changes; };
    map.minimumSoundingStrings = 2;

    driver.click (at ({ 4, 1 }));
    EXPECT_EQ (chord.getName(), "Am");

    // Clicking a dot mutes its string. Four strings sound at first; the third click would leave
    // one, below the minimum of 2, so it is refused and onChange has run 1 + 2 = 3 times.
    for (const auto cell : { Cell { 4, 1 }, Cell { 3, 2 }, Cell { 2, 2 } })
        driver.click (at (cell));
    EXPECT_EQ (chord.frets, (Frets { -1, 0, 2, -1, -1, -1 }));
    EXPECT_EQ (changes, 3);

    map.setEnabled (false);
    driver.click (at ({ 0, 5 }));
    EXPECT_EQ (chord.frets[0], -1);
    map.setEnabled (true);

    driver.moveTo (at ({ 0, 2 }));
    // String index 0 is shown as string 6, and its note is 38 + 2 = 40.
    EXPECT_EQ (map.getTooltip(), "String 6, Fret 2, E1");

    int hoveredNote = 0;
    map.onHover = [&] (int, int, int note) { hoveredNote = note; };
    driver.moveTo (at ({ 5, 3 }));
    EXPECT_EQ (hoveredNote, 67);
    // Once onHover is set, the note goes to the callback (64 + 3 = 67) and the tooltip keeps its
    // former text.
    EXPECT_EQ (map.getTooltip(), "String 6, Fret 2, E1");
}

}
