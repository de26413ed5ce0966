#pragma once

#include "riff/model/TickRange.h"
#include "ui/riff/common/RiffCommand.h"

namespace norx
{

/** How a map or a lane reaches the rest of the editor: none of them knows another. The viewer implements it. Not to be
    called from a pane's constructor or destructor. Message thread. */
class RiffEditorHost
{
public:
    virtual ~RiffEditorHost() = default;

    /** Each repaints all that shows of a pane. For a hover, a pane repaints just the element, by itself. */
    virtual void repaintActiveMap() = 0;
    virtual void repaintRuler() = 0;
    virtual void repaintChordLane() = 0;
    virtual void repaintControllerLane() = 0;

    /** For a step of a drag: only where the active map, the ruler and the controller lane show these ticks. */
    virtual void repaintTicks (TickRange) = 0;

    /** The active map has a new size, after a zoom: ruler and lanes take its width, the play cursor its new place. */
    virtual void mapSizeChanged() = 0;

    /** The mouse has let go of the active map or the controller lane. */
    virtual void pressEnded() = 0;

    /** Another controller slot is current, or a slot shows another lane or was hidden. */
    virtual void controllerSlotChanged() = 0;

    virtual void followPlaybackChanged() = 0;

    /** One that works on the whole selection. */
    virtual void handleCommand (RiffCommand) = 0;

    /** The first selected element takes the value, the others keep their distance. Consecutive calls are the steps of one
        drag, before which a transaction was begun. */
    virtual void setSelectedVelocity (int) = 0;
    virtual void setSelectedControllerValue (float) = 0;

    /** Notes were moved or copied, and the selected chord blocks go along, in the transaction that is open. */
    virtual void moveSelectedChordBlocks (int tickDelta, bool copy) = 0;
};

}
