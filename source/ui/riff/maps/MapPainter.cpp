/*
 * Draws the notes and strum blocks of one map in a single pass, as far as they touch the clip
 * region. The constructor fixes the rows, the tick range and whether the selection glows; paint()
 * then lays the layers over each other in an order that depends on the view. Each element is
 * turned into whole pixels by areaOf() and, if wide enough, gets a glow, body, outline and label
 * in that order. Colours follow from its state: muted, playing, selected or hovered.
 */
#include "ui/riff/maps/MapPainter.h"

#include "base/ArticulationTables.h"
#include "ui/riff/common/EditorImageSet.h"

namespace norx
{

namespace
{

constexpr Palette::Argb mutedFill { 0xff787878 }, hoverTint { 0x33ffffff }, cutOffTint { 0x40ffffff },
    overlapTint { 0x4cffffff }, plainOutline { 0x80000000 };

/** Anything narrower is a plain stroke of its colour: a whole song may be in view. */
constexpr int narrowestWithDetail = 3;

/** The side from which a legato arrives, or to which it leaves. */
enum class Slur { none, below, above };

// The legato flag is read from the earlier note, while the side is that of the other note as seen
// from self. With lanes 20 and then 24, the earlier note leaves above and the later one is reached
// from below. Equal lanes count as above.
Slur slurBetween (const QvRiffToneNote* earlier, const QvRiffToneNote* later, const QvRiffToneNote* self)
{
    if (earlier == nullptr || later == nullptr || earlier->legato == RiffLegato::none)
        return Slur::none;

    return (self == earlier ? later : earlier)->pitchLane < self->pitchLane ? Slur::below : Slur::above;
}

// Rounds the corner that faces away from the neighbour: a legato arriving from below curves the
// top left, one leaving above curves the bottom right.
juce::Path makeLegatoShape (juce::Rectangle<float> area, float radius, Slur in, Slur out)
{
    juce::Path shape;
    shape.addRoundedRectangle (area.getX(), area.getY(), area.getWidth(), area.getHeight(), radius, radius,
                               in == Slur::below, out == Slur::below, in == Slur::above, out == Slur::above);
    return shape;
}

void paintStrumArrow (juce::Graphics& g, juce::Rectangle<int> area, bool pointsDown)
{
    if (area.getWidth() < 12)
        return;

    constexpr int headLength = 10;
    // An area 40 wide and 80 high at x 100 gives a shaft at x 119, 2 wide and 60 high. The head
    // then takes 10 of those 60 off one end, and its triangle reaches 5 to either side of x 120.
    auto shaft = area.reduced (0, area.getHeight() / 8).withX (area.getX() + (area.getWidth() - 2) / 2).withWidth (2);
    const auto head = (pointsDown ? shaft.removeFromBottom (headLength) : shaft.removeFromTop (headLength)).toFloat();
    const auto x = head.getCentreX(), base = pointsDown ? head.getY() : head.getBottom();

    juce::Path triangle;
    triangle.addTriangle (x - 5.0f, base, x + 5.0f, base, x, pointsDown ? head.getBottom() : head.getY());
    g.fillRect (shaft);
    g.fillPath (triangle);
}

}

// The order of the members matters: isSelectionSparse() uses map and context, so selectionGlows
// comes last. It is worked out once, as counting the selection again for each element would be
// slow.
MapPainter::MapPainter (juce::Graphics& graphics, const RiffMapBase& mapToPaint, NoteLabels& labelsToUse)
    : g (graphics), map (mapToPaint), labels (labelsToUse), context (map.getContext()), colours (context.getColours()),
      rows (map.getRows()), clip (g.getClipBounds()), ticks (map.getTicksToPaint (g, reach)),
      selectionGlows (isSelectionSparse())
{
}

void MapPainter::paint()
{
    // In the string view selected notes lie above the strum blocks; in the piano roll the blocks
    // lie above all notes.
    paintNotes (false);

    if (! rows.isPianoRoll())
        paintStrumBlocks();

    if (! context.selection.notes.isEmpty())
        paintNotes (true);

    if (rows.isPianoRoll())
        paintStrumBlocks();

    // Covers the pitch lanes and the two lanes of the strip. String lanes are left out, as
    // paintNotes() marks overlaps there on selected notes only.
    if (context.zoom.get() > 0.2f)
        for (int lane = rows.getShownLanes().getStart(); lane < RiffLane::firstString; ++lane)
            if (shows (rows.laneBounds (lane)))
                paintOverlaps (lane, ticks);
}

void MapPainter::paintNotes (bool selected)
{
    for (int lane = rows.getShownLanes().getStart(); lane < rows.getShownLanes().getEnd(); ++lane)
    {
        const auto row = rows.laneBounds (lane);
        juce::Rectangle<int> previous;

        if (! shows (row))
            continue;

        context.riff.getLane (lane).forEachNoteFrom (
            [&] (const NotePtr& note) {
                if (note->selected != selected)
                    return;

                const auto area = areaOf (note->getSpan(), row);

                if (area.getWidth() < narrowestWithDetail)
                {
                    // Zoomed far out, many notes fall on the same pixels. One that has the same
                    // area as the narrow note before it in this lane is skipped, so the first
                    // one's colour stays.
                    if (std::exchange (previous, area) != area)
                    {
                        g.setColour (selected ? juce::Colours::white : getFill (*note));
                        g.fillRect (area);
                    }

                    return;
                }

                paintNote (*note, area);

                // Painted after the note, and only within its span, so the tint lies on top of it.
                if (selected && lane >= RiffLane::firstString)
                    paintOverlaps (lane, note->getSpan());
            },
            { ticks.first - 1, ticks.last }, true);
    }
}

void MapPainter::paintNote (const QvRiffNote& note, juce::Rectangle<int> area)
{
    paintNoteBody (note, area);

    if (area.getWidth() < NoteLabels::narrowestNote)
        return;

    g.setColour (getInk (note));

    if (const auto* tone = note.asToneNote())
    {
        const auto mode = (NoteLabelMode) context.settings.riffNoteDisplay;
        // The range check keeps a value that is negative or past the table from being used as an
        // index; such a note falls through to the legato icon.
        labels.paint (g, noteText (*tone, mode, context.riffer.getTimeSignature()), area);
    }
    else if (const int noise = note.propertyValue (RiffPropertyId::fxArticulation);
             juce::isPositiveAndBelow (noise, std::size (fxNoiseNames)))
    {
        labels.paint (g, fxNoiseNames[noise].shortName, area);
    }
    else if (area.getWidth() >= 8)
    {
        const auto icon = getEditorImageSet().getLegatoTypeIcon (note.propertyValue (RiffPropertyId::legatoType));
        // The icon is drawn at half its size. One 24 high in an area of 20 takes 12 and starts 4
        // down; one that is too tall starts at the top edge.
        const int top = area.getY() + std::max (0, area.getHeight() - icon.getHeight() / 2) / 2;

        // On the white of a playing mark the icon takes the labels' black.
        g.drawImage (icon, area.getX() + 1, top, icon.getWidth() / 2, icon.getHeight() / 2, 0, 0, icon.getWidth(),
                     icon.getHeight(), plays (note));
    }
}

void MapPainter::paintNoteBody (const QvRiffNote& note, juce::Rectangle<int> area)
{
    // The glow covers the area of the note as well, so it has to come before the body.
    if (colours.notesGlow)
        paintGlow (note, area);

    auto body = area;
    auto in = Slur::none, out = Slur::none;

    // Narrower notes have no room for curved corners and are drawn as plain rectangles over their
    // full length.
    if (const auto* tone = note.asToneNote(); tone != nullptr && area.getWidth() >= 16)
    {
        const auto* next = context.riff.nextOnString (*tone);
        in = slurBetween (context.riff.previousOnString (*tone), tone, tone);
        out = slurBetween (tone, next, tone);

        if (next != nullptr)
        {
            // The body stops where the next note on the string begins. For a note from 0 to 960
            // with the next at 720, the part from 720 to 960 shows just the faint tint.
            body = areaOf ({ note.begin, next->begin }, area.getVerticalRange());
            g.setColour (cutOffTint);
            // The 8 pixels match the inset of 1 and the radius of 7 below; without them the tint
            // would show through the curved corner on the left.
            g.fillRect (area.withTrimmedLeft (in != Slur::none ? 8 : 0));
        }
    }

    const bool isPlain = in == Slur::none && out == Slur::none;

    const auto fill = [&] (juce::Colour colour) {
        g.setColour (colour);
        isPlain ? g.fillRect (body) : g.fillPath (makeLegatoShape (body.toFloat().reduced (1.0f), 7.0f, in, out));
    };

    fill (getFill (note));

    if (context.noteTools.getHover().note.get() == &note)
        fill (hoverTint);

    g.setColour (note.selected ? juce::Colours::white : juce::Colour (plainOutline));

    // White on a light ground needs more of it than a glowing note on a dark one.
    const int outside = note.selected && ! colours.notesGlow ? 1 : 0;

    // A width of 2 on a rectangle expanded by 1 puts one pixel outside the body and one inside.
    if (isPlain)
        g.drawRect (body.expanded (outside), 1 + outside);
    else
        g.strokePath (makeLegatoShape (body.toFloat().reduced (0.5f), 8.0f, in, out),
                      juce::PathStrokeType (1.0f + 2.0f * (float) outside));
}

void MapPainter::paintStrumBlocks()
{
    for (const auto& block : context.riff.getStrumBlocks())
    {
        // Stopping here relies on the blocks being sorted by their begin. Ends have no such order,
        // so a block that ends too early is only skipped.
        if (block->begin >= ticks.last)
            break;

        if (block->end < ticks.first)
            continue;

        const auto area = areaOf (block->getSpan(), rows.boundsOf (*block));

        if (area.getWidth() < narrowestWithDetail)
        {
            g.setColour (block->selected ? juce::Colours::white : getFill (*block));
            g.fillRect (area);
        }
        else if (shows (area.getVerticalRange()))
        {
            block->isStroke() ? paintStroke (*block, area) : paintStrum (*block, area.expanded (0, 2));
        }
    }
}

void MapPainter::paintStroke (const QvRiffStrumBlock& block, juce::Rectangle<int> area)
{
    if (colours.notesGlow)
        paintGlow (block, area);

    g.setColour (getFill (block));
    g.fillRect (area);

    // A selected stroke keeps its white outline under the pointer; an unselected one gets the tint
    // in place of the outline.
    const bool isTinted = ! block.selected && context.noteTools.getHover().strumBlock.get() == &block;
    g.setColour (block.selected ? juce::Colours::white : juce::Colour (isTinted ? hoverTint : plainOutline));
    isTinted ? g.fillRect (area) : g.drawRect (area);

    if (area.getWidth() >= NoteLabels::narrowestNote)
    {
        g.setColour (getInk (block));
        g.setFont (labels.font);
        g.drawText (block.getStrumType() == StrumType::strokeNoise ? "X1" : "X2", area, juce::Justification::centred);
    }
}

void MapPainter::paintStrum (const QvRiffStrumBlock& block, juce::Rectangle<int> area)
{
    // Unlike notes and strokes, a selected strum does not depend on notesGlow here; paintGlow()
    // still checks how much is selected.
    if (block.selected)
        paintGlow (block, area);

    for (const auto& note : block.getNotes())
    {
        // Notes that canHold() refuses are left out of the piano roll, while the string view draws
        // all of them.
        if (rows.isPianoRoll() && ! QvRiff::canHold (note.get()))
            continue;

        const auto noteArea = areaOf (note->getSpan(), rows.laneBounds (rows.laneOf (*note)));
        paintNote (*note, noteArea);

        // Only the first note carries the dot, 6 wide and ending 5 short of the note's right edge.
        if (block.getReleaseType() == 1 && note == block.getNotes().front())
        {
            g.setColour (getInk (block));
            g.fillEllipse (noteArea.withSizeKeepingCentre (6, 6).withX (noteArea.getRight() - 11).toFloat());
        }
    }

    const bool hovered = context.noteTools.getHover().strumBlock.get() == &block;

    if (block.selected || hovered)
    {
        g.setColour (block.selected ? juce::Colours::white : juce::Colour (Palette::accent));
        g.drawRect (area, block.selected ? 1 : 2);
    }

    const auto opacity = block.selected || hovered ? 1.0f : context.settings.riffInDark ? 0.6f : 0.5f;
    g.setColour (plays (block) ? juce::Colour (Palette::accent) : colours.ink.withAlpha (opacity));

    // The highest string is at the top, so a downstroke travels upwards.
    paintStrumArrow (g, area, block.getStrumType() == StrumType::up);
}

void MapPainter::paintOverlaps (int lane, TickRange within)
{
    const auto& overlaps = context.riff.getOverlapRanges (lane);
    g.setColour (overlapTint);

    // The search needs ranges sorted by their last tick. With ranges 0 to 100 and 200 to 300, a
    // span of 100 to 250 skips the first, which ends where the span begins, and paints 200 to 250
    // of the second.
    for (auto overlap = std::ranges::upper_bound (overlaps, within.first, {}, &TickRange::last);
         overlap != overlaps.end() && overlap->first < within.last; ++overlap)
        g.fillRect (areaOf ({ std::max (overlap->first, within.first), std::min (overlap->last, within.last) },
                            rows.laneBounds (lane)));
}

void MapPainter::paintGlow (const QvRiffElementBase& element, juce::Rectangle<int> area)
{
    // Six pixels of growth and a blur of 12 make about 18, which stays within reach, the margin
    // that shows() allows for.
    if ((element.selected && selectionGlows) || plays (element))
        juce::DropShadow (juce::Colours::white.withAlpha (0.25f), 12, {}).drawForRectangle (g, area.expanded (6));
}

/** On whole pixels: crisp, and several times quicker to fill. */
juce::Rectangle<int> MapPainter::areaOf (TickRange span, RowSpan row) const
{
    // Each edge is cut to a whole pixel by itself, so a span that begins where another ends meets
    // it without a gap. From 10.7 to 10.9 both become 10, and the width is raised to 1 to stay
    // visible.
    const int left = (int) map.tickToX (span.first);
    return { left, row.getStart(), std::max (1, (int) map.tickToX (span.last) - left), row.getLength() };
}

juce::Colour MapPainter::getFill (const QvRiffElementBase& element) const
{
    // The order is the precedence: a muted element stays grey even while it plays, though getInk()
    // then still gives it black text.
    if (element.muted)
        return mutedFill;

    if (plays (element))
        return juce::Colours::white;

    if (rows.isPianoRoll() && context.settings.riffNoteInStringColour && element.kind == RiffElementKind::toneNote)
        return riffStringColours[static_cast<const QvRiffNote&> (element).string];

    return getVelocityColour (element.velocity);
}

juce::Colour MapPainter::getInk (const QvRiffElementBase& element) const
{
    return plays (element) ? juce::Colours::black : juce::Colours::white;
}

bool MapPainter::plays (const QvRiffElementBase& element) const
{
    // Both ends count, so at the tick where one note ends and the next begins both are shown as
    // playing.
    return context.playing && element.begin <= context.playPosition && context.playPosition <= element.end;
}

// The margin lets a row just outside the clip region still draw the glow that reaches into it.
bool MapPainter::shows (RowSpan span) const { return span.expanded (reach).intersects (clip.getVerticalRange()); }

/** Hundreds of glows in view would only add up to a haze, and a costly one. */
bool MapPainter::isSelectionSparse() const
{
    // Counts what is in view and not what is in the clip region, so a partial repaint reaches the
    // same answer as a full one. Notes and blocks are added up: 100 still glow, 101 do not.
    const auto view = map.getVisibleArea();
    const TickRange inView { (int) map.xToTick (view.getX()), (int) map.xToTick (view.getRight()) };
    const auto isInView = [&] (const auto& element) { return element->overlaps (inView); };

    return std::ranges::count_if (context.selection.notes, isInView)
             + std::ranges::count_if (context.selection.strumBlocks, isInView)
        <= 100;
}

}
