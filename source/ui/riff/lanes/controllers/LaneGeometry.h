#pragma once

#include "ui/riff/common/RiffHorizontalComponent.h"

namespace norx
{

inline constexpr Palette::Argb controllerSlotColours[] = {
    { 0xffecb000 }, { 0xff00b0ec }, { 0xff38ec00 }, { 0xffec0038 }, { 0xff00ecb0 }
};

/** Where the ticks and values of one lane lie in the controller strip. A value, cheap to make and to copy. */
class LaneGeometry final : public RiffHorizontalComponent
{
public:
    static constexpr int margin = 6;        // above the highest value and below the lowest

    LaneGeometry (RiffEditorContext&, int laneToShow, int stripHeight);

    const int lane, height;
    const float minValue, maxValue;

    bool isVelocity() const { return lane == ControllerLane::velocity; }
    RiffEditorContext& getContext() const { return context; }

    /** These three are not for the velocity lane. */
    const MidiController& getController() const { return *context.riff.getController (lane); }
    SelectedControllerPoints& getSelectedPoints() const { return context.selection.pointsOfLane (lane); }
    juce::String nameTransaction (const juce::String& verb, const juce::String& what) const; // "Move Bend CC Point"
    void beginTransaction (const juce::String& verb, const juce::String& what) const;

    int valueToY (float value) const;
    float yToValue (float y) const; // whole, and within the lane's range
    float valueDeltaForPixels (float dy) const;

    juce::Point<float> pointToScreen (ControlValue) const;
    ControlValue screenToPoint (juce::Point<float>) const;

    /** False in the margins before and after the riff. */
    bool isInsideRiff (int x) const;

private:
    float getSpan() const { return (float) std::max (1, height - 2 * margin); }
};

}
