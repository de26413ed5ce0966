#include "ui/riff/lanes/ChordComponent.h"

#include "riff/edit/ElementStates.h"
#include "ui/kit/Questions.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/riff/lanes/chords/ChordEdits.h"
#include "ui/riff/lanes/chords/ChordSelector.h"

namespace norx
{

ChordComponent::ChordComponent (RiffEditorContext& contextToUse, juce::Component& selectorParent)
    : RiffHorizontalComponent (contextToUse), DragToSelectFeature (this), selectorHolder (selectorParent)
{
    context.commands.addChangeListener (this);
}

ChordComponent::~ChordComponent() { context.commands.removeChangeListener (this); }

void ChordComponent::moveSelectedChordBlocks (int tickDelta, bool copy)
{
    ChordEdits::moveSelected (context, tickDelta, copy);
}

void ChordComponent::cancelGesture()
{
    gesture.reset();
    selector.reset();
    setHovered (nullptr);
    repaint();
}

void ChordComponent::changeListenerCallback (juce::ChangeBroadcaster*)
{
    closeSelectorIfOrphaned();

    if (const auto block = getHovered(); block != nullptr && ! isPresent (context.riff, *block))
        setHovered (nullptr);
}

//==== painting
void ChordComponent::paint (juce::Graphics& g)
{
    g.fillAll (juce::Colours::black);
    g.setFont (baseFontSpec.createFont());

    const auto ticks = getTicksToPaint (g, 1);
    const bool moving = preview.tickDelta != 0;

    for (const auto& block : context.riff.getChordBlocks())
        if (block->overlaps (ticks) && ! (moving && block->selected && ! preview.copy))
            drawBlock (g, *block, block->getSpan(), block->selected && ! moving);

    if (moving)
        for (const auto& block : context.selection.chordBlocks)
            if (const auto span = ChordEdits::findMovedSpan (context, *block, preview.tickDelta); span.overlaps (ticks))
                drawBlock (g, *block, span, true);

    drawMarquee (g);
}

void ChordComponent::drawBlock (juce::Graphics& g, const ChordBlock& block, TickRange span, bool selected) const
{
    const bool lit = &block == getHovered().get() || (context.playing && span.contains (context.playPosition));
    const juce::Rectangle<float> box (tickToX (span.first) + 1.0f, 1.0f,
                                      std::max (1.0f, ticksToWidth (span.getLength()) - 2.0f), 18.0f);
    const auto outline = selected ? Palette::amber : lit ? Palette::Argb { 0xffb4b4b4 } : Palette::strongOutline;

    if (box.getWidth() < 2.0f * Palette::cornerSize)
    {
        g.setColour (outline);
        return g.fillRect (box);
    }

    g.setColour (juce::Colour (selected || lit ? 0xff4b4b4b : 0xff323232));
    g.fillRoundedRectangle (box, Palette::cornerSize);
    g.setColour (outline);
    g.drawRoundedRectangle (box.reduced (0.5f), Palette::cornerSize, 1.0f);
    g.setColour (juce::Colours::white);
    g.drawText (block.chord.getName(), box.withTrimmedLeft (2.0f), juce::Justification::centredLeft);
}

void ChordComponent::repaintBlock (const ChordBlockPtr& block)
{
    if (block != nullptr)
        repaint (getAreaOf (block->getSpan(), { 0, getHeight() }, 1));
}

void ChordComponent::playPositionMoved (int oldTick)
{
    const auto before = context.riff.getChordBlockAt (oldTick);
    const auto now = context.riff.getChordBlockAt (context.playPosition);

    if (before != now)
    {
        repaintBlock (before);
        repaintBlock (now);
    }
}

//==== hovering
Edge ChordComponent::getEdgeInReach() const
{
    const auto tool = context.noteTools.getCurrentTool();
    return tool == EditTool::Select || tool == EditTool::Draw ? hoveredEdge : Edge::none;
}

juce::MouseCursor ChordComponent::getMouseCursor()
{
    if (getEdgeInReach() != Edge::none)
        return juce::MouseCursor::LeftRightResizeCursor;

    for (const auto tool : { EditTool::Draw, EditTool::Erase, EditTool::CopyMove, EditTool::Split, EditTool::Glue })
        if (tool == context.noteTools.getCurrentTool())
            return context.noteTools.getCursor();

    return juce::MouseCursor::NormalCursor;
}

void ChordComponent::setHovered (const ChordBlockPtr& block, Edge edge)
{
    if (const auto old = getHovered(); old != block)
    {
        context.noteTools.setHover ({ .chordBlock = block });
        repaintBlock (old);
        repaintBlock (block);
    }

    if (std::exchange (hoveredEdge, edge) != edge)
        updateMouseCursor();
}

void ChordComponent::mouseEnter (const juce::MouseEvent& e) { mouseMove (e); }
void ChordComponent::mouseExit (const juce::MouseEvent&) { setHovered (nullptr); }

void ChordComponent::mouseMove (const juce::MouseEvent& e)
{
    context.setModifierKeys (e.mods);
    const auto block = context.riff.getChordBlockAt ((int) xToTick (e.position.x));

    if (block == nullptr)
        return setHovered (nullptr);

    constexpr float reach = 8.0f;
    setHovered (block, findNearEdge (e.position.x, tickToX (block->begin), tickToX (block->end), reach));
}

//==== presses and drags
void ChordComponent::mouseDown (const juce::MouseEvent& e)
{
    gesture.reset();
    context.commands.beginTransaction ({}, true);
    mouseMove (e);

    const bool twice = e.getNumberOfClicks() == 2 && ! e.mods.isRightButtonDown();
    const auto pressed = twice ? pressTwice (e) : pressOnce (e);
    closeSelectorIfOrphaned();

    if (pressed == nullptr || e.mods.isRightButtonDown())
        return;

    if (isSelectorOpen())
    {
        if (selector->getChordBlock() != pressed)
            selector->setChordBlock (pressed);

        selector->grabKeyboardFocus();      // the press took Return and Escape from it
    }

    if (twice)
    {
        if (! isSelectorOpen())
            openChordSelector (pressed);
    }
    else if (const auto edge = getEdgeInReach(); edge != Edge::none)
    {
        gesture = std::make_unique<ChordEdgeDrag> (context, pressed, edge, e.x);
    }
    else if (context.noteTools.getForcedTool() == EditTool::Select)
    {
        gesture = std::make_unique<ChordMoveDrag> (context, preview, e.x);
    }
}

ChordBlockPtr ChordComponent::pressTwice (const juce::MouseEvent& e)
{
    if (const auto block = getHovered())
        return getEdgeInReach() == Edge::none ? block : nullptr;

    const auto tool = context.noteTools.getCurrentTool();
    const bool adds = tool == EditTool::Select || tool == EditTool::Draw || tool >= EditTool::Strum;
    return adds ? ChordEdits::add (context, (int) xToTick (e.x)) : nullptr;
}

ChordBlockPtr ChordComponent::pressOnce (const juce::MouseEvent& e)
{
    if (context.noteTools.getCurrentTool() == EditTool::Draw && getEdgeInReach() == Edge::none)
        return ChordEdits::add (context, (int) xToTick (e.x));

    if (const auto block = getHovered())
        return pressBlock (block, e);

    if (! context.noteTools.isAddToSelectionDown())
    {
        context.selection.clear();
        selectionWasChanged();
    }

    gesture = std::make_unique<LaneMarquee> (*this, e.getPosition(), [this] (auto area) { selectInMarquee (area); });
    return nullptr;
}

ChordBlockPtr ChordComponent::pressBlock (const ChordBlockPtr& block, const juce::MouseEvent& e)
{
    const auto tool = context.noteTools.getCurrentTool();
    auto& selected = context.selection.chordBlocks;

    if (e.mods.isShiftDown())
    {
        if (! block->selected && (tool == EditTool::Select || tool == EditTool::Draw))
        {
            selected.addAll (context.riff.chordBlocksInRange (selected.range().united (block->getSpan())));
            selectionWasChanged();
            return nullptr;
        }
    }
    else if (! block->selected)
    {
        if (! e.mods.isCtrlDown())
            context.selection.clear();

        selected.add (block);
    }
    else if (e.mods.isCtrlDown() && tool == EditTool::Select && selected.size() > 1)
    {
        selected.remove (block);
    }

    selectionWasChanged();

    if (tool == EditTool::Erase)
    {
        ChordEdits::erase (context, block);
        setHovered (nullptr);
        return nullptr;
    }

    if (tool == EditTool::Split)
    {
        const auto rest = ChordEdits::split (context, block, (int) xToTick (e.x));
        setHovered (rest != nullptr ? rest : block);
        return getHovered();
    }

    if (tool == EditTool::Glue)
        ChordEdits::glueToNext (context, block);
    else if (e.mods.isRightButtonDown())
        showMenu (block);

    return block;
}

void ChordComponent::mouseDrag (const juce::MouseEvent& e)
{
    if (gesture == nullptr || ! e.mouseWasDraggedSinceMouseDown())
        return;

    gesture->dragTo (e.getPosition());
    scrollLaneTowards (*this, e.x);
}

void ChordComponent::mouseUp (const juce::MouseEvent& e)
{
    if (const auto ending = std::move (gesture))
    {
        ending->release();
        context.commands.beginTransaction ({}, true);
    }

    closeSelectorIfOrphaned();

    if (getLocalBounds().contains (e.getPosition()))
        mouseMove (e);
}

//==== the selection
void ChordComponent::selectionWasChanged()
{
    context.selection.sendChangeMessage();
    repaint();
}

void ChordComponent::selectInMarquee (juce::Rectangle<int> area)
{
    context.selection.chordBlocks.addAll (
        context.riff.chordBlocksInRange ({ (int) xToTick (area.getX()), (int) xToTick (area.getRight()) }));
    selectionWasChanged();
}

void ChordComponent::showMenu (const ChordBlockPtr& block)
{
    juce::PopupMenu menu;
    menu.setLookAndFeel (&getLookAndFeelV1());

    menu.addItem (juce::translate ("__RiffSelChords"), [this, block] {
        auto same = context.riff.getChordBlocks();
        std::erase_if (same, [&] (const ChordBlockPtr& other) { return ! other->sameChord (*block); });
        context.selection.clear();
        context.selection.chordBlocks.addAll (same);
        selectionWasChanged();
    });

    menu.addItem (juce::translate ("__RiffApplyChordsToAllSelected"), [this, block] {
        ChordEdits::applyChordToSelected (context, block->chord);
        refreshChordSelector();
    });

    Questions::showMenu (*this, std::move (menu), juce::PopupMenu::Options().withStandardItemHeight (27), {});
}

//==== the selector
bool ChordComponent::isSelectorOpen() const { return selector != nullptr && selector->isVisible(); }

void ChordComponent::closeSelectorIfOrphaned()
{
    if (selector != nullptr && ! isPresent (context.riff, *selector->getChordBlock()))
        selector.reset();
}

void ChordComponent::refreshChordSelector()
{
    closeSelectorIfOrphaned();

    if (isSelectorOpen())
        selector->refreshFromBlock();

    repaint();
}

void ChordComponent::openChordSelector (const ChordBlockPtr& block)
{
    selector = std::make_unique<ChordSelector> (context, block);

    const auto carryOut = [this] (auto edit) {
        return [this, edit] {
            if (isPresent (context.riff, *selector->getChordBlock()))
                edit (context, selector->getChordBlock(), selector->getChord());
        };
    };

    selector->onConfirm = carryOut (&ChordEdits::changeChord);
    selector->onTranspose = carryOut (&ChordEdits::transposeChord);

    // Just after the block's begin or, where there is no room, before it.
    const juce::Component& shown = getViewport() != nullptr ? *getParentComponent() : *this;
    const auto strip = selectorHolder.getLocalArea (&shown, shown.getLocalBounds());
    const int begin = selectorHolder.getLocalPoint (this, juce::Point<int> ((int) tickToX (block->begin), 0)).x;
    const int x = begin + selector->getWidth() > strip.getRight() ? begin - selector->getWidth() : begin + 20;
    const int room = selectorHolder.getHeight() - selector->getHeight();        // where there is none, its margins go
    selector->setTopLeftPosition (std::max (strip.getX(), x),
                                  room < 0 ? room / 2
                                           : std::clamp (strip.getY() - selector->getHeight() / 2 + 10, 0, room));

    selectorHolder.addAndMakeVisible (*selector);

    if (selector->isShowing())
        selector->grabKeyboardFocus();
}

}
