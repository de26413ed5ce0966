/*
 * Joins the end of each tone note on a string to the beginning of the next. The function at the
 * bottom walks the notes and hands pairs of points to Connectors, which drops those outside the
 * clip region and picks a way of drawing by their shape. Upright ones are held back until the
 * column changes or the object goes out of scope, so the colour must be set before and stay the
 * same throughout.
 */
#include "ui/riff/maps/StringPaths.h"

#include "ui/riff/maps/NextToneNoteGetter.h"

namespace norx
{

namespace
{

/** Takes connectors from left to right. Those that are all but upright are gathered by column and filled as one
    rectangle, since a whole song has thousands of them. */
class Connectors
{
public:
    explicit Connectors (juce::Graphics& graphics) : g (graphics), clip (g.getClipBounds().toFloat().expanded (4.0f)) {}
    // Fills the last column, which is still pending, also when the walk over the notes ends early.
    ~Connectors() { g.fillRect (column); }

    void add (juce::Point<float> from, juce::Point<float> to)
    {
        const juce::Rectangle<float> bounds (from, to);

        // Expanded because a level connector has no height, and an empty rectangle intersects
        // nothing.
        if (! bounds.expanded (1.0f).intersects (clip))
            return;

        // For example, 60 by 0 becomes a bar, 3 by 40 an upright, 20 by 40 a straight line and 60
        // by 40 a curve.
        if (bounds.getHeight() < 1.0f)
            g.fillRect (bounds.withHeight (2.0f).toNearestIntEdges());
        else if (bounds.getWidth() < 4.0f)
            addUpright (bounds.toNearestInt().withX ((int) to.x - 1).withWidth (2));
        else if (bounds.getWidth() <= 25.0f || bounds.getHeight() <= 25.0f)
            g.drawLine ({ from, to }, 2.0f);
        else
            addCurve (from, to, bounds.getCentreX());
    }

private:
    void addUpright (juce::Rectangle<int> line)
    {
        // The exchange leaves an empty rectangle, and a union with that is just the new line.
        if (line.getX() != column.getX())
            g.fillRect (std::exchange (column, {}));

        column = column.getUnion (line);
    }

    void addCurve (juce::Point<float> from, juce::Point<float> to, float middle)
    {
        juce::Path curve;
        curve.startNewSubPath (from);
        curve.cubicTo (from.withX (middle), to.withX (middle), to);
        g.strokePath (curve, juce::PathStrokeType (2.0f));
    }

    juce::Graphics& g;
    const juce::Rectangle<float> clip;
    juce::Rectangle<int> column;
};

}

void paintStringPath (juce::Graphics& g, const RiffMapBase& map, int string)
{
    const auto& context = map.getContext();
    const auto rows = map.getRows();
    const auto right = (float) g.getClipBounds().getRight() + 4.0f;

    const auto middleOf = [&] (int pitch) {
        const auto row = rows.laneBounds (std::clamp (pitch - lowestRiffNote, 0, RiffLane::numPitches - 1));
        return (float) (row.getStart() + row.getEnd()) / 2.0f;
    };

    g.setColour (juce::Colour (riffStringColours[string]).withAlpha (0.4f));     // the notes come first
    Connectors connectors (g);
    NextToneNoteGetter notes (context.riff, string);
    std::optional<juce::Point<float>> from;

    while (const auto* note = notes.next())
    {
        const juce::Point<float> to (map.tickToX (note->begin), middleOf (note->getMidiNote()));

        // Where notes overlap, the line would run backwards: with an end at 120 and the next
        // beginning at 100, it starts at 100 and stands upright.
        if (from)
            connectors.add (from->withX (std::min (from->x, to.x)), to);

        // Checked only after adding, so that the connector that crosses the right edge is still
        // drawn.
        if (to.x > right)
            return;

        from = to.withX (map.tickToX (note->end));
    }
}

}
