#pragma once

#include "base/engine/ParameterAccess.h"
#include "dsp/LevelSmoother.h"

namespace norx
{

/** The last thing that the sound passes: master volume and pan. Audio thread. */
class OutputVolume
{
public:
    explicit OutputVolume (const ParameterAccess& p) : parameters (p) {}

    void setSampleRate (double rate) { sampleRate = rate; }      // while no audio runs

    void process (float* const* sides, int count, bool noteHasBegun);

private:
    float getMasterVolume (int count, bool noteHasBegun);

    const ParameterAccess& parameters;
    double sampleRate = 44100.0;
    LevelSmoother left, right, master;
    float fadedVolume = 0.0f;        // of the riff that played last
    int fadedFrames = 0;             // for which its echoes keep it
};

}
