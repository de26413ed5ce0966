#pragma once

namespace norx
{

/** What the voices pass on their way to the output. Audio thread. */
class VoiceOutput
{
public:
    virtual ~VoiceOutput() = default;

    /** The voices' sum, at most 512 samples of its two sides, becomes what is heard, in place. */
    virtual void process (float* const* sides, int count) = 0;
};

}
