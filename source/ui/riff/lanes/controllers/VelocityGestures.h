#pragma once

#include "ui/riff/lanes/LaneGesture.h"
#include "ui/riff/lanes/controllers/LaneGeometry.h"

namespace norx
{

/** Raises or lowers all that is selected by as much as the grabbed head. */
class VelocityDrag final : public LaneGesture
{
public:
    VelocityDrag (const LaneGeometry& viewToUse, juce::Point<int> pressed) : view (viewToUse), from (pressed) {}
    void dragTo (juce::Point<int>) override;

private:
    const LaneGeometry view;
    const juce::Point<int> from;
};

/** The pencil: every head that it passes goes to its height. */
class VelocityRamp final : public LaneGesture
{
public:
    VelocityRamp (const LaneGeometry& viewToUse, juce::Point<int> pressed)
        : view (viewToUse), last (view.screenToPoint (pressed.toFloat()))
    {
    }

    void dragTo (juce::Point<int>) override;

private:
    const LaneGeometry view;
    ControlValue last;
    bool named = false;
};

/** Deletes the note or strum block that begins there, whatever its velocity. */
void eraseVelocityElementAt (const LaneGeometry&, float x);

/** Adds the notes and strum blocks whose heads lie in the area to the selection. */
void selectVelocityElementsIn (const LaneGeometry&, juce::Rectangle<float>);

}
