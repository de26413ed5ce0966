/*
 * Draws the neck from a snapshot that show replaces, and invalidates the areas in which the new
 * snapshot differs from the old one. The harmonic inlays are painted beneath the child components
 * that are the strings; the hand, the capo and the note markers are painted over them. The
 * position tables are measured on the whole guitar, so the neck's corner is subtracted before
 * anything is placed.
 */
#include "ui/guitar/MoxFretBoard.h"

#include "ui/kit/looks/Typefaces.h"

namespace norx
{
namespace
{
using namespace BinaryData;
using InstrumentBounds::fretEnd, InstrumentBounds::neck, InstrumentBounds::stringLines;

// Lowest string first, the same order as InstrumentBounds::strings, with which the constructor
// pairs them by index.
constexpr Picture stringPictures[] {
    NORXStr6_png, NORXStr5_png, NORXStr4_png, NORXStr3_png, NORXStr2_png, NORXStr1_png
};

// clang-format off
constexpr QvFretBoardV4::Geometry cells { InstrumentBounds::fretStart, fretEnd,
                                          { stringLines[0], stringLines[1], stringLines[2], stringLines[3],
                                            stringLines[4], stringLines[5], stringLines[6] } };
// clang-format on

/** The tables count from the corner of the whole guitar. */
constexpr Bounds onNeck (Bounds bounds) { return bounds.moved (-neck.x, -neck.y); }
// The wire's x on the neck: fret 1 gives 291 - 205 = 86.
constexpr int wireOf (int fret) { return fretEnd[fret] - neck.x; }
constexpr int upperEdge = stringLines[0][0] - neck.y;

// The table of centres starts with the highest string, hence 5 - string. The open lowest string
// gives x 237 - 11 = 226 and y 230 - 5 = 225 on the guitar, which is 21, 95 on the neck.
Bounds getMarkerBounds (const NeckView::Note& note)
{
    return onNeck ({ fretEnd[note.fret] - 11, InstrumentBounds::markerCentre[5 - note.string][note.fret] - 5, 10, 10 });
}
}

MoxFretBoard::MoxFretBoard (std::function<void (const QvVoiceCommand&)> postCommand)
    : QvFretBoardV4 ({ noPicture, neck }, cells, std::move (postCommand)), capoImage (getCachedImage (CapoGuitar_png)),
      harmonicsImage (getCachedImage (NORXNH01_png))
{
    for (size_t i = 0; i < strings.size(); ++i)
        strings[i] = &parts.add<QvString> ({ stringPictures[i], onNeck (InstrumentBounds::strings[i]) });
}

void MoxFretBoard::show (NeckView newView)
{
    // The old view is kept for the comparisons below, while painting already uses the new one.
    const auto old = std::exchange (view, std::move (newView));

    for (int string = 0; string < numStrings; ++string)
        strings[(size_t) string]->setVibrating (view.isSounding (string));

    // The first call clears markers that have gone, the second draws those that are new. A note
    // present in both costs no repaint.
    repaintMarkers (old, view);
    repaintMarkers (view, old);

    if (view.hand.capo != old.hand.capo)
        setFirstFretColumn (view.hand.capo);

    // The inlays reach across much of the neck, so they take a full repaint. The hand is drawn in
    // the 20 pixels from y 2, and the strip down to y 25 covers them.
    if (view.showsHarmonics != old.showsHarmonics)
        repaint();
    else if (view.hand != old.hand)
        repaint (getLocalBounds().withBottom (upperEdge - 20));
}

void MoxFretBoard::repaintMarkers (const NeckView& of, const NeckView& missingIn)
{
    for (const auto& note : of.notes)
        if (std::ranges::none_of (missingIn.notes, [&note] (const auto& other) { return note.looksLike (other); }))
            repaint (getMarkerBounds (note));
}

void MoxFretBoard::paint (juce::Graphics& g)
{
    constexpr auto inlays = onNeck (InstrumentBounds::harmonicInlays);

    if (view.showsHarmonics)
        drawImageAtHalfSize (g, inlays.x, inlays.y, harmonicsImage);
}

void MoxFretBoard::paintOverChildren (juce::Graphics& g)
{
    drawHand (g);
    // Images are drawn with the context's current opacity, so it is set to full whatever drawHand
    // has left behind.
    g.setOpacity (1.0f);

    if (view.hand.capo > 0)
        drawImageAtHalfSize (g, wireOf (view.hand.capo) - 10, upperEdge - 13, capoImage);

    // When a single marker is repainted, the others fall outside the clip region and are skipped.
    for (const auto& note : view.notes)
        if (const auto place = getMarkerBounds (note); g.clipRegionIntersects (place))
            drawImageAtHalfSize (g, place.x, place.y, getCachedImage (note.marker));
}

void MoxFretBoard::drawHand (juce::Graphics& g) const
{
    constexpr int top = upperEdge - 43;

    if (! g.clipRegionIntersects ({ 0, top, getWidth(), 20 }))
        return;

    const auto first = wireOf (view.hand.firstFret), last = wireOf (view.hand.lastFret);
    // Taking off 32 before halving moves the badge 16 pixels left of the middle. Wires at 32 and
    // 218 have their middle at 125, and the badge starts at 109.
    const juce::Point badge ((first + last - 32) / 2, top);

    for (const auto wire : { first, last })
        drawSmallMarker (g, juce::Point (wire - 10, top + 6).toFloat());

    drawLargeMarker (g, badge.toFloat());
    g.setColour (juce::Colours::white);
    g.setFont (headerFontSpecEnglish.createFont().withHeight (12.0f));
    // The number counts from the capo: first fret 5 with the capo at 2 reads 3.
    g.drawText (juce::String (view.hand.firstFret - view.hand.capo), badge.x, top + 5, 20, 12,
                juce::Justification::centred, false);
}

}
