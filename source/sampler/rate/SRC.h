#pragma once

namespace norx
{

/** One stage of the rate conversion, for two channels. Audio thread. */
class SRC
{
public:
    virtual ~SRC() = default;

    /** How many input frames the next `outputFrames` frames take. */
    virtual int inputFramesFor (int outputFrames) const = 0;

    /** The input frame count must be what inputFramesFor says. */
    virtual void process (const float* const* inputs, int inputFrames, float* const* outputs, int outputFrames,
                          int numChannels) = 0;

    /** Forgets the sound that it holds. */
    virtual void reset() = 0;
};

}
