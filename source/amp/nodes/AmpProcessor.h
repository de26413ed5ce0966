#pragma once

#include "amp/nodes/Block.h"

#include <vector>

namespace norx
{

/** A stage of the amp section: works in place on a block of samples, runs its children in series and passes sample
    rates and resets on to them. Stages hold their parts as members; the child list only points at them.

    Everything here is single-threaded: built and bound on any thread, then processed and set on the audio thread,
    or on another one while processing is suspended. */
class AmpProcessor
{
public:
    /** The longest block that a stage is ever given. */
    static constexpr int maxBlockSize = 512;

    AmpProcessor() = default;
    virtual ~AmpProcessor() = default;
    AmpProcessor (const AmpProcessor&) = delete;
    AmpProcessor& operator= (const AmpProcessor&) = delete;

    virtual void process (const Block&);
    virtual void reset();

    /** Sets it for the children, too. Nothing happens while it stays as it is: 44.1 kHz from the start. */
    void setSampleRate (float rate);

    /** Appends a stage to the chain; it stays its owner's. */
    void addChild (AmpProcessor& child) { children.push_back (&child); }

    float getSampleRate() const { return sampleRate; }

protected:
    /** After a new rate was set here and in the children. */
    virtual void rateChanged() {}

    float sampleRate = 44100.0f;

private:
    std::vector<AmpProcessor*> children;
};

}
