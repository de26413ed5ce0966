#pragma once

#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/common/DragToSelectFeature.h"
#include "ui/riff/common/RiffHorizontalComponent.h"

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
};

}
