/*
 * Draws the lanes of the visible controller slots and turns mouse, wheel and curve presets into
 * edits of the current slot, which holds either controller points or note velocities. Moving the
 * mouse keeps the pointer and the hover up to date, and a press acts on what is hovered. A press
 * either does its work at once or leaves Press::waiting, which the first real drag turns into a
 * gesture. The gesture then receives the drags until finishGesture() releases it. The hover stays
 * as the press found it while a gesture runs, because the drags read it to know what was taken.
 */
#include "ui/riff/lanes/ControllerMap.h"

#include "ui/kit/looks/Typefaces.h"
#include "ui/riff/lanes/controllers/CurvePresets.h"
#include "ui/riff/lanes/controllers/LanePainter.h"
#include "ui/riff/lanes/controllers/VelocityGestures.h"

namespace norx
{

ControllerMap::ControllerMap (RiffEditorContext& contextToUse)
    : RiffHorizontalComponent (contextToUse), DragToSelectFeature (this)
{
    setWantsKeyboardFocus (true);
    context.controllerTools.onToolChanged = [this] { updateMouseCursor(); };
    // Only a gesture that has grabbed the preview ends when its tool is left; others go on until
    // the mouse is released.
    context.controllerTools.onLeaveTool = [this] {
        if (preview.grabbed)
            finishGesture();
    };
}

ControllerMap::~ControllerMap()
{
    // The two callbacks hold a pointer to this component, so they must go before it does.
    context.controllerTools.onToolChanged = nullptr;
    context.controllerTools.onLeaveTool = nullptr;
    context.controllerTools.hoveredPoint = nullptr;
}

bool ControllerMap::hasCurrentSlot() const
{
    // The riff's topSlot is -1 when no slot is current, so this has to be asked before the view of
    // the current lane is used for hovering or pressing.
    return juce::isPositiveAndBelow (context.riff.topSlot, context.riff.controllerSlots.size());
}

void ControllerMap::paint (juce::Graphics& g)
{
    const auto area = g.getClipBounds();
    g.fillAll (darkRiffColours.ground);
    paintGridLines (g, darkRiffColours);

    const int numBands = context.controllerTools.isShiftDown() ? 8 : 4;     // Shift snaps to eighths
    g.setColour (darkRiffColours.beatLine);

    // Multiplying before dividing keeps the last line exactly on the lower margin. With 90 pixels
    // between the margins and 4 bands the lines lie 0, 22, 45, 67 and 90 pixels down; dividing
    // first would end at 88.
    for (int line = 0; line <= numBands; ++line)
        g.fillRect (area.getX(), LaneGeometry::margin + line * (getHeight() - 2 * LaneGeometry::margin) / numBands,
                    area.getWidth(), 1);

    g.setFont (mediumFontSpec.createFont().withHeight (14.0f));
    // Inside a viewport the lane's x is negative once it is scrolled: at -300, under a parent 800
    // wide, the pixels from 300 to 1100 are in view.
    const auto inView = getViewport() != nullptr ? juce::Range<int>::withStartAndLength (-getX(), getParentWidth())
                                                 : juce::Range<int> (0, getWidth());
    const auto& slots = context.riff.controllerSlots;

    // Two passes, so that the current slot is painted last and lies over the others, whatever its
    // number.
    for (const bool current : { false, true })
        for (size_t slot = 0; slot < slots.size(); ++slot)
            if (slots[slot].visible && ((int) slot == context.riff.topSlot) == current)
                LanePainter (g, { context, slots[slot].controller, getHeight() }, (int) slot, inView)
                    .paint (hover, preview);

    drawMarquee (g);
}

//==== hovering
juce::MouseCursor ControllerMap::getMouseCursor()
{
    // These two tools show their own cursor over points and handles too; the hand below is for the
    // others.
    if (const auto tool = context.controllerTools.getCurrentTool(); tool == EditTool::Draw || tool == EditTool::Erase)
        return context.controllerTools.getCursor();

    return press == Press::panning || hover.canBeGrabbed() ? juce::MouseCursor::PointingHandCursor
                                                           : juce::MouseCursor::NormalCursor;
}

/** Only a change of the keys chooses the tool anew: the pencil stays one when it comes over a point. */
void ControllerMap::takeModifierKeys (juce::ModifierKeys keys)
{
    const auto& tools = context.controllerTools;

    if (keys.isAltDown() != tools.isAltDown() || keys.isCtrlDown() != tools.isCtrlDown()
        || keys.isShiftDown() != tools.isShiftDown())
        context.setModifierKeys (keys);
}

void ControllerMap::repaintAround (const LaneHover& shown)
{
    const auto repaintAt = [this] (int tick) {
        repaint (getAreaOf ({ tick, tick }, { 0, getHeight() }, LanePainter::reach));
    };

    if (shown.point != nullptr)
        repaintAt (shown.point->tick);

    if (shown.segment != nullptr && shown.segment->showsHandle())
        repaintAt (shown.segment->handleDisplayPoint().tick);

    if (shown.element != nullptr)
        repaintAt (shown.element->begin);
}

void ControllerMap::updateHover()
{
    const auto old =
        std::exchange (hover, pointer && hasCurrentSlot() ? findLaneHover (getView(), *pointer) : LaneHover());
    // Set before the early return, so the tools have the latest point even when nothing needs
    // repainting.
    context.controllerTools.hoveredPoint = hover.point;

    if (old == hover)
        return;

    // The old place loses its highlight and the new one gains it, so both need painting.
    repaintAround (old);
    repaintAround (hover);

    if (old.canBeGrabbed() != hover.canBeGrabbed())
        updateMouseCursor();
}

void ControllerMap::recheckHover()
{
    if (gesture == nullptr)
        updateHover();

    repaint();
}

void ControllerMap::cancelGesture()
{
    // Dropped without release(), unlike in finishGesture(). With the pointer forgotten as well,
    // nothing is hovered until the mouse moves again.
    gesture.reset();
    press = Press::none;
    pointer.reset();
    recheckHover();
}

void ControllerMap::mouseEnter (const juce::MouseEvent& e)
{
    mouseMove (e);

    // What the wheel does from here on is a step of its own.
    if (const auto view = getView(); view.isVelocity() && ! context.selection.notes.isEmpty())
        context.commands.beginTransaction ("Update Selected Note's Velocity", true);
    else if (! view.getSelectedPoints().isEmpty())
        view.beginTransaction ("Change", "CC Point Value");
}

void ControllerMap::mouseMove (const juce::MouseEvent& e)
{
    pointer = e.position;
    // The hover comes before the keys, so that a tool chosen anew is chosen with the point now
    // under the pointer.
    updateHover();
    takeModifierKeys (e.mods);
}

void ControllerMap::mouseExit (const juce::MouseEvent&)
{
    pointer.reset();
    updateHover();
}

//==== presses
void ControllerMap::mouseDown (const juce::MouseEvent& e)
{
    // A gesture left from an earlier press is released first. The move after it finds the hover
    // and the tool for this place, on which the rest of the press depends.
    finishGesture();
    mouseMove (e);
    context.noteMapsTakeArrowKeys = false;
    pressedAt = e.getPosition();

    if (e.mods.isMiddleButtonDown())
    {
        // Panning leaves before the transaction and the selection are touched.
        press = Press::panning;
        return updateMouseCursor();
    }

    context.commands.beginTransaction ({}, true);

    if (! hasCurrentSlot())
        context.selection.clear();
    else if (getView().isVelocity())
        pressVelocities();
    else
        pressPoints (e);

    context.selection.sendChangeMessage();
    // The press may have added or deleted what lies under the pointer, so it is looked up again,
    // unless a gesture has begun.
    recheckHover();
}

void ControllerMap::pressPoints (const juce::MouseEvent& e)
{
    const auto tool = context.controllerTools.getCurrentTool();
    const bool twice = e.getNumberOfClicks() == 2;

    if (tool == EditTool::Erase && hover.point != nullptr)
        return erasePoint();

    if (tool == EditTool::Draw)
    {
        context.selection.clear();
        // A stroke doesn't wait for the first drag: it gets the pressed place at once, and press
        // stays none so that mouseDrag() won't replace it.
        gesture = std::make_unique<StrokeGesture> (getView(), preview);
        return gesture->dragTo (pressedAt);
    }

    if (twice && hover.point != nullptr)
        return resetSelectedPoints();

    if (twice && tool != EditTool::Erase)       // or the eraser would put back what its first click took
        return addPointAt (pressedAt);

    // A selected point keeps its group, so that a drag can move all of it, and a handle leaves the
    // selection alone. An unselected point or empty ground starts afresh, unless the key for
    // adding is down.
    const bool keepsSelection = hover.point != nullptr ? hover.point->selected : hover.overHandle;

    if (! keepsSelection && ! context.controllerTools.isAddToSelectionDown())
        context.selection.clear();

    getView().getSelectedPoints().add (hover.point);
    press = Press::waiting;
}

void ControllerMap::erasePoint()
{
    // Erasing a selected point takes the whole selection with it; an unselected one goes alone.
    if (hover.point->selected)
    {
        context.selection.deleteSelected();
    }
    else
    {
        context.commands.beginTransaction ("Delete CC", true);
        context.commands.deleteCCPoint (context.getCurrentLane(), hover.point);
    }
}

void ControllerMap::resetSelectedPoints()
{
    const auto view = getView();
    view.beginTransaction ("Move", view.getSelectedPoints().size() == 1 ? "CC Point" : "CC Points");
    context.commands.resetCCPointsValue (view.lane, view.getSelectedPoints().getList());
}

void ControllerMap::addPointAt (juce::Point<int> position)
{
    const auto view = getView();
    // A press beyond the riff still clears the selection, though it adds no point.
    context.selection.clear();

    if (! view.isInsideRiff (position.x))
        return;

    const auto at = view.screenToPoint (position.toFloat());
    const auto point = context.riffer.makeControlPoint (view.lane, at.tick, at.value, ControlPoint::step);
    view.beginTransaction ("Add", "CC");
    context.commands.addCCPoint (view.lane, point);
    view.getSelectedPoints().add (point);
}

void ControllerMap::pressVelocities()
{
    const auto& tools = context.controllerTools;

    if (tools.getCurrentTool() == EditTool::Erase)
        return eraseVelocityElementAt (getView(), (float) pressedAt.x);

    // Set after the eraser has returned, so a drag that follows an erasing press starts no
    // gesture.
    press = Press::waiting;

    if (tools.getCurrentTool() != EditTool::Select)
        return;

    if (hover.element == nullptr)
    {
        if (! tools.isAddToSelectionDown())
            context.selection.clear();
    }
    else if (tools.isCtrlDown() || ! hover.element->selected)
    {
        // Ctrl turns the selection of this element round. A selected element pressed without Ctrl
        // never gets here, which keeps the selection whole for a VelocityDrag.
        context.selection.setElementSelected (! hover.element->selected, ! tools.isCtrlDown(), *hover.element);
        context.host.repaintActiveMap();
    }
}

//==== drags
std::unique_ptr<LaneGesture> ControllerMap::makeGesture()
{
    // Decides by the hover and selection that the press left behind. What matches no case ends in
    // a marquee, except that velocities have no gesture for tools other than Draw and Select.
    const auto view = getView();
    const auto tool = context.controllerTools.getCurrentTool();

    if (view.isVelocity())
    {
        if (tool == EditTool::Draw)
            return std::make_unique<VelocityRamp> (view, pressedAt);

        if (tool != EditTool::Select)
            return nullptr;

        if (hover.element != nullptr && hover.element->selected)
            return std::make_unique<VelocityDrag> (view, pressedAt);
    }
    else if (tool == EditTool::Select || tool == EditTool::CopyMove)
    {
        // The press has already added the hovered point to the selection, so a size above 1 means
        // that others are to move with it. Copying uses the group drag even for one point.
        if (hover.point != nullptr && (tool == EditTool::CopyMove || view.getSelectedPoints().size() > 1))
            return std::make_unique<GroupPointDrag> (view, preview, hover.point->getPosition(), pressedAt,
                                                     tool == EditTool::CopyMove);
        if (hover.point != nullptr)
            return std::make_unique<SinglePointDrag> (view, hover.point, pressedAt);

        if (hover.overHandle && hover.segment->showsHandle())
            return std::make_unique<HandleDrag> (view, hover.segment, pressedAt);
    }

    return std::make_unique<LaneMarquee> (*this, pressedAt, [this] (auto area) { selectInMarquee (area); });
}

void ControllerMap::selectInMarquee (juce::Rectangle<int> band)
{
    const auto view = getView();
    const auto area = band.toFloat();

    if (view.isVelocity())
        return selectVelocityElementsIn (view, area);

    // Screen y grows downwards, so the bottom left corner has the lowest tick and value and the
    // top right the highest. The points found are added; the press has already cleared the old
    // ones where it should.
    const auto low = view.screenToPoint (area.getBottomLeft()), high = view.screenToPoint (area.getTopRight());
    view.getSelectedPoints().addAll (view.getController().pointsInRect (low.tick, high.tick, low.value, high.value));
}

// While panning, a view at 300 that was pressed at x 500 and has the pointer at 520 goes to 280;
// the lane shifts right by 20, and the pointer is over 500 again.
void ControllerMap::mouseDrag (const juce::MouseEvent& e)
{
    if (! e.mouseWasDraggedSinceMouseDown())
        return;

    // The lane moves under the pointer, so that the place that was pressed stays under it.
    if (press == Press::panning)
        return setViewPositionX (-getX() - (e.x - pressedAt.x));

    // The exchange lets makeGesture() run once per press, at the first real drag. A click that
    // never becomes a drag makes no gesture here.
    if (std::exchange (press, Press::none) == Press::waiting)
        gesture = makeGesture();

    if (gesture == nullptr)
        return;

    // Taken before and after the step, so that the place the points left is repainted as well as
    // the one they reached.
    const auto before = getTicksInHand();
    gesture->dragTo (e.getPosition());

    if (getMarquee().isEmpty())
        repaintCurveAround (before.united (getTicksInHand()));

    scrollLaneTowards (*this, e.x);
}

/** Of the points that a drag may be changing. None in the velocity lane, whose gestures repaint through the host. */
TickRange ControllerMap::getTicksInHand() const
{
    auto ticks = getView().getSelectedPoints().range();

    if (hover.segment != nullptr)
        ticks.unite ({ hover.segment->tick, hover.segment->tick });

    // Only the first and last are read, so the preview's points have to be in tick order.
    if (! preview.points.empty())
        ticks.unite ({ preview.points.front().tick, preview.points.back().tick });

    return ticks;
}

/** From the point before these ticks to the point after them. */
void ControllerMap::repaintCurveAround (TickRange ticks)
{
    const auto view = getView();

    if (view.isVelocity() || ticks.isEmpty())
        return;

    // The last tick is included, hence the + 1. With points at 0, 96, 192 and 288, the ticks 96 to
    // 192 give 96 as first and 288 as after, and 0 to 288 is repainted. Without a neighbour the
    // riff's start or end serves instead.
    const auto& lane = view.getController();
    const auto first = lane.lowerBound (ticks.first), after = lane.lowerBound (ticks.last + 1);

    ticks.first = first != lane.getPoints().begin() ? first[-1]->tick : 0;
    ticks.last = after != lane.getPoints().end() ? (*after)->tick : context.riff.getLengthInTicks();
    repaint (getAreaOf (ticks, { 0, getHeight() }, LanePainter::reach));
}

void ControllerMap::finishGesture()
{
    press = Press::none;

    // The gesture is moved out before its release, so a call that comes back here meanwhile finds
    // none and can't release it twice. The new transaction keeps later edits out of the gesture's
    // step.
    if (const auto ending = std::move (gesture))
    {
        ending->release();
        context.commands.beginTransaction ({}, true);
        context.selection.sendChangeMessage();
        repaint();
    }
}

void ControllerMap::mouseUp (const juce::MouseEvent& e)
{
    finishGesture();
    // The drags didn't update the pointer, so it is set here, once the gesture is over and the
    // lane has its final state.
    pointer = e.position;
    updateHover();
    updateMouseCursor();
    context.host.pressEnded();
}

//==== the wheel and the presets
void ControllerMap::stepSelectedValue (float wheelDelta)
{
    if (wheelDelta == 0.0f)
        return;

    // Only the direction of the wheel counts: 0.3 gives 1 and -0.1 gives -1.
    const int step = wheelDelta > 0.0f ? 1 : -1;
    auto& selection = context.selection;

    if (const auto view = getView(); view.isVelocity())
    {
        // The leading element decides for the selection: if its velocity would leave 0 to 127,
        // nothing changes.
        const auto* first = selection.findLeadingElement();

        if (first == nullptr || ! juce::isPositiveAndBelow (first->velocity + step, 128))
            return;

        context.host.setSelectedVelocity (first->velocity + step);
    }
    else if (const auto first = view.getSelectedPoints().getFirst())
    {
        // Unlike a velocity, a value is clamped: 126.5 stepped up under a maximum of 127 becomes
        // 127. At the limit it stays equal, and the host isn't called.
        if (const auto value = std::clamp (first->value + (float) step, view.minValue, view.maxValue);
            value != first->value)
            context.host.setSelectedControllerValue (value);
    }
}

void ControllerMap::applyCurvePreset (int preset)
{
    if (getView().isVelocity() || ! juce::isPositiveAndBelow (preset, numCurvePresets))
        return;

    auto& selection = context.selection;
    selection.notes.sort();
    // A copy, so that dropping the notes that aren't tone notes below leaves the selection as it
    // is. With nothing selected, the notes collected from the riff become the selection; if only
    // other notes were selected, no curve is written.
    auto notes = selection.notes.getList();

    if (notes.empty())
    {
        selection.notes.addAll (context.riff.collectNotes (true, true, { RiffLane::legato, RiffLane::fx }));
        notes = selection.notes.getList();
        context.host.repaintActiveMap();
    }
    else if (std::erase_if (notes, [] (const NotePtr& note) { return ! note->isToneNote(); }); notes.empty())
    {
        return;
    }

    selection.clearControllerPoints();
    writeCurvePreset (context, preset, context.getCurrentLane(), notes);

    if (preset == autoModPreset)
        showModulationLane();

    selection.sendChangeMessage();
    recheckHover();
}

void ControllerMap::showModulationLane()
{
    {
        auto& riff = context.riff;
        auto& slots = riff.controllerSlots;
        const QvRiff::ScopedEdit edit (riff);

        // A slot that already shows modulation becomes the current one, so that no two slots show
        // the same lane. Otherwise the current slot gives up its lane. The assignment below serves
        // both cases, and makes a hidden slot visible.
        if (const auto found = std::ranges::find (slots, ControllerLane::modulation, &ControllerSlot::controller);
            found != slots.end())
            riff.topSlot = (int) (found - slots.begin());

        slots[(size_t) riff.topSlot] = { ControllerLane::modulation, true };
    }

    context.host.controllerSlotChanged();
}

}
