#pragma once

#include "ui/riff/lanes/LaneGesture.h"
#include "ui/riff/lanes/controllers/CCLaneShape.h"

namespace norx
{

/** What a gesture would make of the current lane if it ended now. */
struct LanePreview
{
    std::vector<ControlPoint> points;                       // by tick
    std::function<bool (const ControlPoint&)> replaces;     // asked of the lane's points
    bool isStroke = false;                                  // its points get no markers
    std::optional<ControlValue> grabbed;
};

/** The only selected point: it stays between its neighbours. */
class SinglePointDrag final : public LaneGesture
{
public:
    SinglePointDrag (const LaneGeometry&, ControlPointPtr, juce::Point<int> pressed);
    void dragTo (juce::Point<int>) override;

private:
    const LaneGeometry view;
    const ControlPointPtr point;
    const juce::Point<int> from;
};

/** Moves or copies the lane's selected points. Selected notes go along, and with them the other slots' points. The riff
    changes only at the release. */
class GroupPointDrag final : public LaneGesture
{
public:
    GroupPointDrag (const LaneGeometry&, LanePreview&, ControlValue grabbedAt, juce::Point<int> pressed,
                    bool shouldCopy);
    ~GroupPointDrag() override { preview = {}; }

    void dragTo (juce::Point<int>) override;
    void release() override;

private:
    void takeNotesAlong() const;

    const LaneGeometry view;
    RiffEditorContext& context;
    LanePreview& preview;
    const ControlValue grabbed;
    const juce::Point<int> from;
    const bool copy;
    const ControlPointList points;
    const TickRange span; // of the whole selection
    ControlValue delta;
    std::set<int> targetTicks;
};

/** Bends the way from a point to the next. */
class HandleDrag final : public LaneGesture
{
public:
    HandleDrag (const LaneGeometry&, ControlPointPtr segmentStart, juce::Point<int> pressed);
    void dragTo (juce::Point<int>) override;

private:
    const LaneGeometry view;
    const ControlPointPtr point;
    const juce::Point<int> from;
    const ControlValue handle;
};

/** The pencil. */
class StrokeGesture final : public LaneGesture
{
public:
    StrokeGesture (const LaneGeometry& viewToUse, LanePreview& previewToFill)
        : view (viewToUse), preview (previewToFill), shape (viewToUse)
    {
    }

    ~StrokeGesture() override { preview = {}; }

    void dragTo (juce::Point<int>) override;
    void release() override;

private:
    const LaneGeometry view;
    LanePreview& preview;
    CCLaneShape shape;
};

}
