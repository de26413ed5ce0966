#pragma once

#include "riff/model/RiffElement.h"

namespace norx
{

struct ControlValue
{
    int tick = 0;
    float value = 0.0f;

    bool operator== (const ControlValue&) const = default;
};

/** A point of a bend or controller lane, with the shape of the way to the next one. Made by a RiffContext.

    Whoever changes the tick of a point that is in a lane calls the lane's sortPoints() afterwards. */
struct ControlPoint
{
    enum CurveType { step, curve };

    int laneIndex = 0;
    int tick = 0;
    float value = 0.0f;
    int curveType = curve;
    float curveTickProportion = 0.5f;        // where the handle lies between this point and the next
    float curveValueProportion = 0.5f;

    ControlPoint* previous = nullptr;        // kept by the lane; null outside one
    ControlPoint* next = nullptr;
    TieRank rank = 0;

    bool selected = false;                   // the editor's own

    ControlValue getPosition() const { return { tick, value }; }
    ControlPointPtr clone (RiffContext& context) const;

    ControlValue handleFor (ControlValue target) const;
    bool showsHandle() const;

    //==== these need a next point
    ControlValue getHandle() const { return handleFor (next->getPosition()); }

    /** The Bezier curve whose two inner points are the handle, from 0 here to 1 at the next point. */
    ControlValue curveAt (float x) const;

    /** Where the handle is drawn: on the curve. */
    ControlValue handleDisplayPoint() const;
};

}
