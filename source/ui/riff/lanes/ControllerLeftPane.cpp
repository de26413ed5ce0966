/*
 * Builds one row for each controller slot of the riff: a labelled button and an eye that share the
 * slot's number as their index. A click goes from the button or the eye to a method of the pane,
 * which writes the choice into the riff inside a ScopedEdit. The braces end that edit before
 * slotsChanged() runs, so the rows and the host see the finished state. Lane and visibility live
 * in the riff alone, and the rows are refilled from there.
 */
#include "ui/riff/lanes/ControllerLeftPane.h"

#include "ui/kit/Questions.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/riff/lanes/controllers/LaneGeometry.h"

namespace norx
{

/** Names the lane of one slot. */
class ControllerLeftPane::ControllerButton final : public juce::Component
{
public:
    ControllerButton (ControllerLeftPane& owner, int slotToShow) : pane (owner), slot (slotToShow) {}

    void paint (juce::Graphics& g) override
    {
        g.setColour (controllerSlotColours[slot].withAlpha (slot == pane.context.riff.topSlot ? 1.0f : 0.5f));
        g.drawRoundedRectangle (getLocalBounds().toFloat().reduced (0.5f), 2.0f, 1.0f);
        g.setColour (juce::Colours::white);
        g.setFont (baseFontSpec.createFont().withHeight (14.0f));
        g.drawText (getControllerLaneName (pane.getSlot (slot).controller), 4, 0, 54, getHeight(),
                    juce::Justification::centredLeft, false);
    }

    void mouseDown (const juce::MouseEvent& e) override
    {
        // A double click arrives as two presses, so its first press has already made the slot
        // current, if it is visible, before the second selects the points.
        if (e.mods.isRightButtonDown())
            pane.showLaneMenu (slot);
        else if (e.getNumberOfClicks() == 2)
            pane.selectAllPoints (slot, e.mods.isShiftDown() || e.mods.isCtrlDown());
        else
            pane.makeCurrent (slot);
    }

private:
    ControllerLeftPane& pane;
    const int slot;
};

//==============================================================================
ControllerLeftPane::ControllerLeftPane (RiffEditorContext& contextToUse) : context (contextToUse)
{
    setOpaque (true);

    for (int slot = 0; slot < (int) context.riff.controllerSlots.size(); ++slot)
    {
        // Rows are 30 pixels apart, so slot 2 sits at y 70. They are made once, and the riff must
        // keep at least this many slots, since refreshEyeToggles() looks up a slot for each.
        const int y = 10 + 30 * slot;
        auto* button = buttons.add (new ControllerButton (*this, slot));
        button->setBounds (20, y, 60, 20);
        addAndMakeVisible (button);

        auto* eye = eyes.add (new QvSimpleStateButton ({ BinaryData::RiffButtonEye_png, { 4, y, 13, 20 } }));
        eye->onClick = [this, slot, eye] { setSlotVisible (slot, eye->getToggleState()); };
        addAndMakeVisible (eye);
    }

    refreshEyeToggles();
}

// Defined here because the OwnedArray has to see the whole of ControllerButton to delete its
// items, and the header only declares that class.
ControllerLeftPane::~ControllerLeftPane() = default;

void ControllerLeftPane::paint (juce::Graphics& g) { g.fillAll (Palette::darkGround); }

void ControllerLeftPane::refreshEyeToggles()
{
    for (int slot = 0; slot < eyes.size(); ++slot)
    {
        const auto name = getControllerLaneName (getSlot (slot).controller);
        buttons[slot]->setTitle (name);
        eyes[slot]->setTitle (name);
        // Set without notification, so that showing the riff's state isn't taken for a click that
        // writes it back.
        eyes[slot]->setToggleState (getSlot (slot).visible, juce::dontSendNotification);
    }

    repaint();
}

void ControllerLeftPane::slotsChanged()
{
    refreshEyeToggles();
    context.host.controllerSlotChanged();
}

void ControllerLeftPane::setSlotVisible (int slot, bool visible)
{
    {
        const QvRiff::ScopedEdit edit (context.riff);
        getSlot (slot).visible = visible;

        // -1 stands for no current slot; hiding the current one promotes no other.
        if (! visible && context.riff.topSlot == slot)
            context.riff.topSlot = -1;
    }

    if (! visible)
        context.selection.pointsOfLane (getSlot (slot).controller).clear();

    slotsChanged();
}

void ControllerLeftPane::makeCurrent (int slot)
{
    if (slot == context.riff.topSlot || ! getSlot (slot).visible)
        return;

    {
        const QvRiff::ScopedEdit edit (context.riff);
        context.riff.topSlot = slot;
    }

    slotsChanged();
}

void ControllerLeftPane::selectAllPoints (int slot, bool addToSelection)
{
    if (! addToSelection)
        context.selection.clear();

    if (const int lane = getSlot (slot).controller; lane != ControllerLane::velocity)
    {
        context.selection.pointsOfLane (lane).replaceBy (context.riff.getController (lane)->getPoints());
        slotsChanged();
    }

    context.selection.sendChangeMessage();
}

void ControllerLeftPane::showLaneMenu (int slot)
{
    // Lane 0 gets id 2 and lane 5 id 7, and the subtraction below turns them back. Id 0 is kept
    // free, as the menu returns it when it is dismissed without a choice.
    constexpr int idOfLaneZero = 2;
    juce::PopupMenu menu;
    menu.setLookAndFeel (&getLookAndFeelV1());

    for (int lane = ControllerLane::velocity; lane < ControllerLane::count; ++lane)
    {
        const bool used = lane != ControllerLane::velocity && ! context.riff.getController (lane)->getPoints().empty();
        menu.addItem (lane + idOfLaneZero, (used ? "* " : "") + getControllerLaneName (lane), true,
                      lane == getSlot (slot).controller);
    }

    Questions::showMenu (*this, std::move (menu), juce::PopupMenu::Options().withMinimumNumColumns (4),
                         [this, slot] (int id) {
                             if (id != 0)
                                 chooseLane (slot, id - idOfLaneZero);
                         });
}

void ControllerLeftPane::chooseLane (int slot, int lane)
{
    if (lane == getSlot (slot).controller)
        return;

    // What no slot shows any more mustn't be deleted or moved with the rest.
    for (const int each : { lane, getSlot (slot).controller })
        context.selection.pointsOfLane (each).clear();

    {
        // No two slots show the same lane.
        const QvRiff::ScopedEdit edit (context.riff);
        auto& slots = context.riff.controllerSlots;

        // Choosing lane 7 for a slot that shows lane 3 gives lane 3 to the slot that had 7. The
        // search must come before the write below, or it could find this slot itself.
        if (const auto other = std::ranges::find (slots, lane, &ControllerSlot::controller); other != slots.end())
            other->controller = getSlot (slot).controller;

        getSlot (slot).controller = lane;
    }

    slotsChanged();
}

}
