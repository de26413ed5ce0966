/*
 * Draws the fret board and turns mouse positions into cells of string and fret, and a pressed cell
 * into a change of the owner's chord. Moves and presses both pass through getCellAt into the
 * hovered cell, which paint highlights and mouseDown edits. Drawing and hit testing share the
 * layout constants below, so a dot appears where it was clicked. The scroll bar counts its range
 * in the map's pixels.
 */
#include "ui/performance/strum/QvChordMap.h"

#include "base/Language.h"
#include "base/NoteNames.h"
#include "ui/kit/Pictures.h"

namespace norx
{

namespace
{

constexpr int highestString = ChordShape::numStrings - 1, lastFret = 24;
constexpr int columnWidth = 20, nutWidth = 2, rowHeight = 12, boardTop = 13;
constexpr int mapHeight = 78, compactWidth = 464;

// The nut moves all frets but the open string to the right: fret 1 starts at 22, fret 3 at 62.
constexpr int getFretX (int fret) { return fret == 0 ? 0 : columnWidth * fret + nutWidth; }
constexpr int getStringY (int string) { return (highestString - string) * rowHeight + boardTop; }

}

QvChordMap::QvChordMap (ChordShape& chordToEdit, OpenStrings tunedPitches, bool fullWidth)
    : chord (chordToEdit), getOpenStrings (std::move (tunedPitches)),
      board (getCachedImage (BinaryData::FingerBoard6str_png))
{
    setOpaque (false);
    setSize (fullWidth ? board.getWidth() / 2 + 1 : compactWidth, mapHeight);
}

void QvChordMap::updateRowMarkers() { repaint(); }

std::optional<QvChordMap::Cell> QvChordMap::getCellAt (juce::Point<int> point)
{
    // Rows are centred on their strings, so y from 7 to 18 means the highest one. A negative y has
    // to be refused before the division, which rounds towards zero and would make it row 0.
    const auto y = point.y - (boardTop - rowHeight / 2);
    if (point.x < 0 || y < 0 || y / rowHeight > highestString)
        return {};

    // The nut belongs to the first fret.
    const auto fret = point.x < columnWidth ? 0 : juce::jlimit (1, lastFret, (point.x - nutWidth) / columnWidth);
    return Cell { highestString - y / rowHeight, fret };
}

juce::Rectangle<int> QvChordMap::getMarkerBounds (Cell cell)
{
    return { getFretX (cell.fret) + 12, getStringY (cell.string) - 3, 7, 7 };
}

void QvChordMap::paint (juce::Graphics& g)
{
    drawImageAtHalfSize (g, 0, boardTop, board);

    g.setColour (juce::Colours::white.withAlpha ((juce::uint8) 230));
    // A muted string holds -1 and gets no dot, nor does a fret beyond the board.
    for (int string = 0; string <= highestString; ++string)
        if (const auto fret = chord.frets[(size_t) string]; fret >= 0 && fret <= lastFret)
            g.fillEllipse (getMarkerBounds ({ string, fret }).toFloat());

    if (hovered.has_value())
    {
        g.setColour (juce::Colours::white.withAlpha ((juce::uint8) 64));
        g.fillRect (getFretX (hovered->fret) + 2, getStringY (hovered->string) - 5, 17, 11);
    }
}

void QvChordMap::setHoveredCell (std::optional<Cell> cell)
{
    if (std::exchange (hovered, cell) != cell)
        repaint();
}

void QvChordMap::mouseMove (const juce::MouseEvent& e)
{
    setHoveredCell (getCellAt (e.getPosition()));
    if (! hovered.has_value())
        return;

    const auto [string, fret] = *hovered;
    // The tuning is asked for again at every move. An open pitch of 40 makes fret 3 note 43.
    const auto note = getOpenStrings()[(size_t) string] + fret;

    if (onHover != nullptr)
        onHover (string, fret, note);
    else
        setTooltip (getStringFretDescription (isChinese(), note, string, fret));
}

void QvChordMap::mouseExit (const juce::MouseEvent&) { setHoveredCell ({}); }

void QvChordMap::mouseDown (const juce::MouseEvent& e)
{
    // The map may have scrolled away under a resting mouse, and a finger doesn't hover at all.
    mouseMove (e);
    if (! isEnabled() || ! hovered.has_value())
        return;

    auto& fret = chord.frets[(size_t) hovered->string];
    // A click on the fret that is already held mutes the string. The minimum forbids just that;
    // moving the string to another fret still works.
    const auto mutes = fret == hovered->fret;
    if (mutes && chord.countSoundingStrings() <= minimumSoundingStrings)
        return;

    fret = mutes ? -1 : hovered->fret;
    // The chord has to be recognised before onChange, whose listener expects the new name.
    chord.recogniseFromFrets();
    repaint();
    juce::NullCheckedInvocation::invoke (onChange);
}

//==============================================================================
ChordMapScrollBar::ChordMapScrollBar() : ScrollBar (false)
{
    setAutoHide (false);
    setSingleStepSize (columnWidth);
}

void ChordMapScrollBar::scrollOver (const QvChordMap& map)
{
    setRangeLimits (0.0, map.getWidth(), juce::dontSendNotification);
    // The bar itself moves the start back if the range would now reach past the map's end.
    setCurrentRange (getCurrentRangeStart(), getWidth(), juce::sendNotificationSync);
}

void ChordMapScrollBar::paint (juce::Graphics& g)
{
    // From map pixels to bar pixels: a bar of 240 over a map of 480 halves them, so its thumb is
    // 120 wide.
    const auto scale = getWidth() / getRangeLimit().getLength();
    const auto margin = (getHeight() - 3) / 2;
    const juce::Rectangle<double> thumb (getCurrentRangeStart() * scale, margin, getCurrentRangeSize() * scale,
                                         getHeight() - 2 * margin);

    g.setColour (juce::Colours::white.withAlpha (isMouseOver() ? 0.2f : 0.12f));
    g.fillRoundedRectangle (thumb.toFloat(), 1.0f);
}

}
