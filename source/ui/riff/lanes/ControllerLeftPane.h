#pragma once

#include "ui/kit/buttons/PlainToggles.h"
#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** The five slots beside the controller lane. It writes what the user chooses into the riff and tells the host. */
class ControllerLeftPane final : public juce::Component
{
public:
    explicit ControllerLeftPane (RiffEditorContext&);
    ~ControllerLeftPane() override;

    /** Shows the slots as the riff has them now. */
    void refreshEyeToggles();

    void paint (juce::Graphics&) override;

private:
    class ControllerButton;

    void setSlotVisible (int slot, bool);
    void makeCurrent (int slot);
    void selectAllPoints (int slot, bool addToSelection);
    void showLaneMenu (int slot);
    void chooseLane (int slot, int lane);
    void slotsChanged();

    ControllerSlot& getSlot (int slot) const { return context.riff.controllerSlots[(size_t) slot]; }

    RiffEditorContext& context;
    juce::OwnedArray<ControllerButton> buttons;
    juce::OwnedArray<QvSimpleStateButton> eyes;
};

}
