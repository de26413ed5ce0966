/*
 * Shows a working copy of the selected pattern's steps and edits it with the mouse. Each edit is
 * made on a further copy by the functions of StepEditing and handed to commit, which stores it in
 * the grid and in the strummer's pattern and then tells the listener. The press, drag and double
 * click handlers call fitToSteps first, as the pattern may have changed elsewhere. A drag
 * remembers its step by its place in the list, so it has to end whenever that list is replaced
 * from outside.
 */
#include "ui/performance/strum/QvStrumSEQMap.h"

#include "base/engine/ParameterIndex.h"
#include "performance/generators/StrumGrid.h"
#include "ui/kit/looks/Palette.h"

namespace norx
{

namespace
{

/** In the order of timeSignatures. */
struct BeatLines
{
    int columnsApart, count;
};
// A first entry of 4 columns and 2 lines puts the beats 72 pixels apart, with lines at x 70 and
// 142.
constexpr BeatLines beatLines[] { { 4, 2 }, { 4, 3 }, { 4, 3 }, { 4, 3 }, { 3, 4 }, { 3, 3 } };

constexpr int fineDragPixels = 5;

// Both ends belong to the step. A negative column, as before the first sequencer step, lights
// nothing.
bool covers (const StrumStep& step, int column) { return column >= 0 && step.begin <= column && column <= step.end; }

/** From blue for the softest to red for the hardest. */
juce::Colour getStepColour (int velocity)
{
    // Velocity 0 gives red 0 and blue 255, 64 gives 128 and 127, and 127 gives 254 and 1.
    const auto red = (juce::uint8) (2 * juce::jlimit (0, 127, velocity));
    return juce::Colour::fromRGBA (red, 0, (juce::uint8) (255 - red), 212);
}

}

QvStrumSEQMap::QvStrumSEQMap (const StrummerContext& contextToUse, juce::Label& readOutLabel)
    : context (contextToUse), readOut (readOutLabel)
{
    // This sets numColumns, without which followSequencer would find no bounds to repaint.
    fitToSteps();
    followSequencer();
}

void QvStrumSEQMap::fitToSteps()
{
    const auto newSlot = context.parameters.parameterInt (Param::patternIndex);
    const auto newSignature = context.parameters.parameterInt ("S-SEQ Time Sig"_param);
    auto newSteps = context.strum.getPattern (newSlot).steps;

    // The drag's index would point at some other step in a new list. The grid's own edits are
    // already in steps and let the drag go on.
    if (newSlot != slot || newSteps != steps)
        drag.reset();
    if (newSteps != steps || newSignature != signature)
        repaint();

    slot = newSlot;
    signature = newSignature;
    steps = std::move (newSteps);
    numColumns = context.sequencer.getStepsPerPattern();
    setSize (numColumns * columnWidth, (int) strumLanes.size() * laneHeight);
}

void QvStrumSEQMap::followSequencer()
{
    const auto before = std::exchange (playedColumn, context.sequencer.getStep());

    // Just the steps whose light changes are painted again: for one from 2 to 4, going from column
    // 2 to 3 repaints nothing, from 4 to 5 its bounds.
    for (const auto& step : steps)
        if (covers (step, before) != covers (step, playedColumn))
            repaint (getStepBounds (step));
}

void QvStrumSEQMap::commit (StrumSteps edited)
{
    // A drag that changes nothing thus neither marks the pattern as edited nor calls the listener.
    if (edited == steps)
        return;

    // The pattern is fetched again so that what it holds besides the steps is kept.
    auto pattern = context.strum.getPattern (slot);
    pattern.steps = steps = std::move (edited);
    pattern.clean = false;
    context.strum.editPattern (slot, pattern);

    repaint();
    juce::NullCheckedInvocation::invoke (onChange);
}

//==============================================================================
juce::Rectangle<int> QvStrumSEQMap::getStepBounds (const StrumStep& step) const
{
    const auto lane = findStrumLane (step.note);
    if (! lane.has_value() || ! juce::isPositiveAndBelow (step.begin, numColumns))
        return {};

    // The check above keeps begin within the grid, which std::clamp needs for its limits to be in
    // order. A step from 2 to 4 starts at x 40 and is 43 wide; one that runs past the grid is cut
    // at the last column.
    const auto furtherColumns = std::clamp (step.end, step.begin, numColumns - 1) - step.begin;
    return { step.begin * columnWidth + 4, *lane * laneHeight + 3, furtherColumns * columnWidth + 7, 7 };
}

void QvStrumSEQMap::drawBeats (juce::Graphics& g) const
{
    if (! juce::isPositiveAndBelow (signature, std::size (beatLines)))
        return;

    const auto beatWidth = beatLines[signature].columnsApart * columnWidth;

    g.setColour (juce::Colours::black.withAlpha (0.2f));
    // Shades every second beat, beginning with the second.
    for (int x = beatWidth; x < getWidth(); x += 2 * beatWidth)
        g.fillRect (x, 0, beatWidth, getHeight());

    g.setColour (Palette::darkPanel);
    for (int line = 1; line <= beatLines[signature].count; ++line)
        g.fillRect (line * beatWidth - 2, 0, 1, getHeight() - 1);
}

void QvStrumSEQMap::paint (juce::Graphics& g)
{
    drawImageAtHalfSize (g, 0, 0, cells);
    drawBeats (g);

    for (const auto& step : steps)
    {
        const auto bounds = getStepBounds (step);
        if (bounds.isEmpty())
            continue;

        g.setColour (juce::Colours::black);
        g.drawRect (bounds.expanded (1));
        g.drawRect (bounds.expanded (1).translated (1, 1));

        g.setColour (covers (step, playedColumn) ? juce::Colours::white.withAlpha ((juce::uint8) 178)
                                                 : getStepColour (step.velocity));
        g.fillRect (bounds);
    }
}

//==============================================================================
std::optional<QvStrumSEQMap::Cell> QvStrumSEQMap::getCellAt (juce::Point<int> point) const
{
    if (! juce::isPositiveAndBelow (point.x, numColumns * columnWidth))
        return {};

    // Above and below the grid the nearest lane is taken, so that a drag for velocity can leave
    // it; to the left and right there is no cell.
    return Cell { juce::jlimit (0, (int) strumLanes.size() - 1, point.y / laneHeight), point.x / columnWidth };
}

void QvStrumSEQMap::showReadOut (Cell cell)
{
    const auto& lane = strumLanes[(size_t) cell.lane];
    juce::String text (lane.strokeType);

    if (const auto step = findStep (steps, lane.note, cell.column))
        text << " | Vel: " << steps[*step].velocity;

    readOut.setText (text, juce::dontSendNotification);
}

void QvStrumSEQMap::mouseMove (const juce::MouseEvent& e)
{
    if (const auto cell = getCellAt (e.getPosition()))
        showReadOut (*cell);
}

void QvStrumSEQMap::mouseDown (const juce::MouseEvent& e)
{
    // A key or the host may have brought another pattern, of which the news is still on its way.
    fitToSteps();

    const auto cell = getCellAt (e.getPosition());
    if (! isEnabled() || ! cell.has_value())
        return;

    const auto note = strumLanes[(size_t) cell->lane].note;
    if (! findStep (steps, note, cell->column).has_value())
    {
        auto edited = steps;
        insertStep (edited, note, cell->column, context.editorState.defaultStepVelocity);
        commit (std::move (edited));
    }

    // Searched for again, since an insertion may have removed steps and appends its own at the
    // end. A press on any column of an existing step takes hold of it as well.
    if (const auto step = findStep (steps, note, cell->column))
        drag = Drag { *step, steps[*step].velocity };

    showReadOut (*cell);
}

void QvStrumSEQMap::mouseDrag (const juce::MouseEvent& e)
{
    fitToSteps();

    const auto cell = getCellAt (e.getPosition());
    if (! isEnabled() || ! drag.has_value() || ! cell.has_value())
        return;

    auto edited = steps;
    setStepEnd (edited, drag->step, cell->column);

    // Counted from where the drag began, not from the last event, so rounding doesn't add up. From
    // 80, 20 pixels up give 100, or 84 with shift.
    const auto rise = -e.getDistanceFromDragStartY() / (e.mods.isShiftDown() ? fineDragPixels : 1);
    edited[drag->step].velocity = juce::jlimit (1, 127, drag->velocityAtStart + rise);

    // Copied before the list is moved away. The read-out follows the dragged step, not the lane
    // that the mouse has strayed into.
    const auto dragged = edited[drag->step];
    commit (std::move (edited));
    showReadOut ({ findStrumLane (dragged.note).value_or (0), dragged.begin });
}

void QvStrumSEQMap::mouseUp (const juce::MouseEvent& e)
{
    drag.reset();
    mouseMove (e);
}

void QvStrumSEQMap::mouseDoubleClick (const juce::MouseEvent& e)
{
    fitToSteps();

    const auto cell = getCellAt (e.getPosition());
    if (! isEnabled() || ! cell.has_value())
        return;

    // Both presses have already gone through mouseDown, so on an empty cell this removes the step
    // that the first one added.
    if (const auto step = findStep (steps, strumLanes[(size_t) cell->lane].note, cell->column))
    {
        auto edited = steps;
        edited.erase (edited.begin() + (std::ptrdiff_t) *step);
        // After the removal the drag's index would name another step or none.
        drag.reset();
        commit (std::move (edited));
    }

    showReadOut (*cell);
}

}
