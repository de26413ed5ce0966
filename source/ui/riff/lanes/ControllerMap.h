#pragma once

#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/common/DragToSelectFeature.h"
#include "ui/riff/common/RiffHorizontalComponent.h"
#include "ui/riff/lanes/controllers/LaneHover.h"
#include "ui/riff/lanes/controllers/PointGestures.h"

namespace norx
{

/** The controller lane: edits the lane of the riff's current slot, and shows the other visible slots behind it. It
    lives in a viewport, and the viewer gives it its size. It installs the controller tools' callbacks itself. */
class ControllerMap final : public QvViewPortContentComponent,
                            public RiffHorizontalComponent,
                            public DragToSelectFeature
{
public:
    explicit ControllerMap (RiffEditorContext&);
    ~ControllerMap() override;

    /** After an edit from elsewhere: what is hovered may have gone. Repaints. */
    void recheckHover();

    /** Another riff takes over: forgets the gesture under way and what is hovered. */
    void cancelGesture();

    /** One step up or down, however far the wheel turned. The viewer routes the wheel. */
    void stepSelectedValue (float wheelDelta);

    /** Writes one of the six ready-made curves under the selected notes, or under all. May change the slots. */
    void applyCurvePreset (int preset);

    void paint (juce::Graphics&) override;
    juce::MouseCursor getMouseCursor() override;
    void mouseEnter (const juce::MouseEvent&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;

private:
    /** A press waits for its first move: the tool of that moment says what the drag is. */
    enum class Press { none, waiting, panning };

    bool hasCurrentSlot() const;
    LaneGeometry getView() const { return { context, context.getCurrentLane(), getHeight() }; }

    void takeModifierKeys (juce::ModifierKeys);
    void updateHover();
    void repaintAround (const LaneHover&);

    void pressPoints (const juce::MouseEvent&);
    void pressVelocities();
    void erasePoint();
    void resetSelectedPoints();
    void addPointAt (juce::Point<int>);
    void selectInMarquee (juce::Rectangle<int>);

    std::unique_ptr<LaneGesture> makeGesture();
    TickRange getTicksInHand() const;
    void repaintCurveAround (TickRange);
    void finishGesture();
    void showModulationLane();

    std::optional<juce::Point<float>> pointer;      // while it is over the lane
    LaneHover hover;
    LanePreview preview;

    Press press = Press::none;
    juce::Point<int> pressedAt;
    std::unique_ptr<LaneGesture> gesture;
};

}
