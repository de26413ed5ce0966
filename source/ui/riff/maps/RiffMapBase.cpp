#include "ui/riff/maps/RiffMapBase.h"

#include "ui/riff/maps/MapCommands.h"
#include "ui/riff/maps/MapMouse.h"
#include "ui/riff/maps/MapPainter.h"
#include "ui/riff/maps/NoteAudition.h"
#include "ui/riff/maps/SelectionProperty.h"

namespace norx
{

RiffMapBase::RiffMapBase (RiffEditorContext& contextToUse)
    : RiffHorizontalComponent (contextToUse), DragToSelectFeature (this),
      audition (std::make_unique<NoteAudition> (context)), labels (std::make_unique<NoteLabels>()),
      mouse (std::make_unique<MapMouse> (*this, *audition)), mapCommands (std::make_unique<MapCommands> (*this))
{
    setWantsKeyboardFocus (true);
}

RiffMapBase::~RiffMapBase() = default;

//==== size, zoom and scrolling
void RiffMapBase::updateContentSize()
{
    setSize (getContentWidth(), getPaneHeight());
    repaint();

    if (auto* viewport = getViewport())
        if (auto* bar = viewport->getHorizontalScrollBar())
        {
            bar->setRangeLimits (0.0, getWidth(), juce::sendNotificationSync);
            bar->setCurrentRange (bar->getCurrentRange().withLength (viewport->getWidth()), juce::sendNotificationSync);
        }

    context.host.mapSizeChanged();
}

void RiffMapBase::zoomAround (float newZoom, int xInViewport)
{
    const auto tick = xToTick (xInViewport - getX());
    context.zoom.set (newZoom);
    updateContentSize();
    scrollToX (juce::roundToInt (tickToX (tick)) - xInViewport);
}

void RiffMapBase::zoomToFit (juce::Range<double> stretch, bool alignEnd)
{
    constexpr double widest = 1.0e9;
    const int viewWidth = getVisibleArea().getWidth();
    const auto width = stretch.isEmpty() ? widest : std::min (widest, std::ceil (viewWidth / stretch.getLength()));
    const auto oldZoom = context.zoom.get();
    context.zoom.set (RiffZoom::zoomForWidth (context.riff.getLengthInTicks(), (int) width));

    if (context.zoom.get() == oldZoom)
        return;

    updateContentSize();
    scrollToX (
        juce::roundToInt (alignEnd ? stretch.getEnd() * getWidth() - viewWidth : stretch.getStart() * getWidth()));
}

void RiffMapBase::ensureTickVisible (int tick)
{
    constexpr int edge = 40;
    const auto view = getVisibleArea();
    const int x = juce::roundToInt (tickToX (tick)), half = view.getWidth() / 2;

    if (view.getRight() - x < edge)
        scrollToX (getWidth() - x < half + edge ? x - edge : x - half);
    else if (x - view.getX() < edge)
        scrollToX (x < half + edge ? 0 : x - half);
}

void RiffMapBase::scrollToX (int x)
{
    if (auto* viewport = getViewport())
        if (auto* bar = viewport->getHorizontalScrollBar())
            bar->setCurrentRangeStart (x, juce::sendNotificationSync);
}

juce::Rectangle<int> RiffMapBase::getVisibleArea() const
{
    return getViewport() != nullptr ? getViewport()->getLocalBounds() - getPosition() : getLocalBounds();
}

int RiffMapBase::nearestTick (int x) const
{
    return std::clamp (juce::roundToInt (xToTick (x)), 0, context.riff.getLengthInTicks());
}

//==== edits and sound
void RiffMapBase::setSelectionProperty (RiffPropertyId id, int value, bool absolute)
{
    changeSelectionProperty (context, id, value, absolute);
}

void RiffMapBase::toolWasChanged() { mouse->updateSplitLine(); }
bool RiffMapBase::keyPressed (const juce::KeyPress& key) { return mapCommands->keyPressed (key); }
void RiffMapBase::auditionNote (const NotePtr& note) { audition->play (note); }
void RiffMapBase::auditionStrumBlock (const QvRiffStrumBlock& block) { audition->play (block); }

//==== painting
void RiffMapBase::paint (juce::Graphics& g)
{
    const auto& colours = context.getColours();
    g.fillAll (colours.ground);

    for (const int y : getRows().getSeparators())
        paintBand (g, { y, y + 1 }, colours.separator);

    paintRows (g);
    MapPainter (g, *this, *labels).paint();
    drawMarquee (g);

    if (const auto tick = mouse->getSplitLine())
    {
        g.setColour (juce::Colours::white);
        g.fillRect ((int) tickToX (*tick), 0, 1, getHeight());
    }
}

void RiffMapBase::paintBand (juce::Graphics& g, RowSpan span, juce::Colour colour) const
{
    const auto band = getLocalBounds().reduced (RiffZoom::margin, 0).withY (span.getStart());
    g.setColour (colour);
    g.fillRect (band.withHeight (span.getLength()).getIntersection (g.getClipBounds()));
}

void RiffMapBase::repaintElement (const QvRiffNote& note, int reachInPixels)
{
    const auto rows = getRows();
    repaint (getAreaOf (note.getSpan(), rows.laneBounds (rows.laneOf (note)), reachInPixels));
}

void RiffMapBase::repaintElement (const QvRiffStrumBlock& block, int reachInPixels)
{
    repaint (getAreaOf (block.getSpan(), getRows().boundsOf (block), reachInPixels));
}

void RiffMapBase::playPositionMoved (int oldTick)
{
    if (! context.playing)
        return;

    const int tick = context.playPosition;
    const TickRange passed { std::min (oldTick, tick) - 1, std::max (oldTick, tick) + 1 };

    const auto hasChanged = [&] (const auto& element) {
        const TickRange playing { element->begin, element->end + 1 };
        return playing.contains (oldTick) != playing.contains (tick);
    };

    const auto lanes = getRows().getShownLanes();

    for (int lane = lanes.getStart(); lane < lanes.getEnd(); ++lane)
        context.riff.getLane (lane).forEachNoteFrom (
            [&] (const NotePtr& note) {
                if (hasChanged (note))
                    repaintElement (*note, MapPainter::reach);
            },
            passed, true);

    for (const auto& block : context.riff.getStrumBlocks())
        if (block->overlaps (passed) && (hasChanged (block) || std::ranges::any_of (block->getNotes(), hasChanged)))
            repaintElement (*block, MapPainter::reach);
}

//==== the mouse
void RiffMapBase::mouseEnter (const juce::MouseEvent& e) { mouseMove (e); }

void RiffMapBase::mouseMove (const juce::MouseEvent& e)
{
    context.setModifierKeys (e.mods);
    mouse->moveTo (e.getPosition());
}

void RiffMapBase::mouseExit (const juce::MouseEvent&)
{
    mouse->release();
    mouse->leave();
}

void RiffMapBase::mouseDown (const juce::MouseEvent& e)
{
    context.noteMapsTakeArrowKeys = true;
    mapCommands->beginNewPitchTransaction();
    mouseMove (e);

    if (! e.mods.isRightButtonDown())
        mouse->press (e);
    else if (mouse->pressRightButton())
        mapCommands->showMenu (e.getScreenPosition());

    if (mouse->isPanning())
        updateMouseCursor();
}

void RiffMapBase::mouseDrag (const juce::MouseEvent& e)
{
    if (e.mouseWasDraggedSinceMouseDown())
        mouse->dragTo (e.getPosition());
}

void RiffMapBase::mouseUp (const juce::MouseEvent& e)
{
    mouse->release();
    mouse->moveTo (e.getPosition());
    context.host.pressEnded();
}

void RiffMapBase::cancelGesture()
{
    mouse->cancel();
    mouse->leave();
}

void RiffMapBase::modifierKeysChanged (const juce::ModifierKeys& keys)
{
    context.setModifierKeys (keys);
    Component::modifierKeysChanged (keys);
}

juce::MouseCursor RiffMapBase::getMouseCursor()
{
    return mouse->isPanning() ? juce::MouseCursor::DraggingHandCursor : context.noteTools.getCursor();
}

}
