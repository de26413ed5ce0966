#pragma once

#include "performance/chords/ChordShape.h"
#include "ui/kit/windows/QvViewport.h"

#include <optional>

namespace norx
{

/** A small fret board on which one chord is fingered: a click frets a string, a click on its dot mutes it.

    It edits its owner's chord in place and sizes itself. It is wider than the room that it is usually given:

        ChordShape chord;
        QvChordMap map { chord, [this] { return riffer.getOpenStringPitches(); } };
        ChordMapScrollBar bar;
        QvViewport viewport { map, &bar, nullptr };      // setOpaque (false); bar.scrollOver (map) once it is placed

    Message thread. */
class QvChordMap : public QvViewPortContentComponent, public juce::SettableTooltipClient
{
public:
    using OpenStrings = std::function<std::array<int, ChordShape::numStrings>()>;

    QvChordMap (ChordShape& chordToEdit, OpenStrings tunedPitches, bool fullWidth = true);

    /** The owner has changed the chord. */
    void updateRowMarkers();

    /** The user has changed a fret; root, type, position and bass have been recognised anew. */
    std::function<void()> onChange;

    /** Hears of the place under the mouse, which the tooltip then leaves untold. String 0 is the lowest. */
    std::function<void (int string, int fret, int note)> onHover;

    /** A click never mutes a string while no more than these sound. */
    int minimumSoundingStrings = 0;

    struct Cell
    {
        int string, fret;

        bool operator== (const Cell&) const = default;
    };

    static std::optional<Cell> getCellAt (juce::Point<int>);
    static juce::Rectangle<int> getMarkerBounds (Cell);

    void paint (juce::Graphics&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;

private:
    void setHoveredCell (std::optional<Cell>);

    ChordShape& chord;
    const OpenStrings getOpenStrings;
    const juce::Image board;
    std::optional<Cell> hovered;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (QvChordMap)
};

/** The thin bar below a chord map. It is always there, and shows only its thumb. */
class ChordMapScrollBar : public juce::ScrollBar
{
public:
    ChordMapScrollBar();

    /** Reaches over the whole map, and shows as much of it as the bar is wide. */
    void scrollOver (const QvChordMap&);

    void paint (juce::Graphics&) override;
};

}
