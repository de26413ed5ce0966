#pragma once

#include "amp/nodes/AmpProcessor.h"
#include "amp/stages/knobs/KnobCurve.h"

namespace norx
{

/** A stage that follows one or more knobs. */
class KnobListener
{
public:
    virtual ~KnobListener() = default;
    virtual void knobMoved() = 0;
};

/** A front-panel knob. It may carry stages of its own as children; the stages that listen to it follow its value. */
class SingleValueControl : public AmpProcessor
{
public:
    explicit SingleValueControl (float initialValue) : value (initialValue) {}

    /** Ignores values that are not finite. */
    virtual void setValue (float newValue);
    float getValue() const { return value; }

    void addListener (KnobListener& listener);

private:
    float value;
    std::vector<KnobListener*> listeners;
};

/** A knob and how it drives one value of a stage. */
struct ControlBinding
{
    const SingleValueControl* knob;
    KnobCurve curve;
};

/** The knobs that drive one value: each adds what it gives beyond its middle position. */
class ControlBindings
{
public:
    void add (const SingleValueControl& knob, const KnobCurve& curve) { bindings.push_back ({ &knob, curve }); }
    bool isEmpty() const { return bindings.empty(); }
    ControlBinding& front() { return bindings.front(); }

    /** For levels, whose curves are bound as makeRelativeKnobCurve() makes them. */
    float sum() const;
    /** For frequencies and Q, whose curves are bound as they stand: they interpolate in ratios. */
    float sumDb() const;

private:
    std::vector<ControlBinding> bindings;
};

}
