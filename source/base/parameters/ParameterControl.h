#pragma once

namespace norx
{

/** What the parameters know of a control on screen. The kit's controls implement it; every call comes on the message
    thread, and the control reads the new value when it gets round to it. */
class ParameterControl
{
public:
    virtual ~ParameterControl() = default;

    /** The one parameter that the control is bound to has changed. */
    virtual void triggerUpdate() = 0;

    /** For a control that watches several parameters: this one has changed. */
    virtual void markPending ([[maybe_unused]] int index) {}
};

}
