#include "amp/stages/TovrinModel.h"

#include <cmath>

namespace norx
{

TovrinModel::TovrinModel (float initialDrive) : QvAmpCompressorBasic (0.0f)
{
    parameterBase = initialDrive;
    TovrinModel::setModelParameter (initialDrive);
}

void TovrinModel::setModelParameter (float newDrive)
{
    driveGain = 0.988592f * std::pow (1.035395f, 150.0f * newDrive);
}

void TovrinModel::processStereo (int numSamples, float* const* channels)
{
    processMono (numSamples, channels[0]);
    processMono (numSamples, channels[1]);
}

void TovrinModel::processMono (int numSamples, float* samples)
{
    for (int i = 0; i < numSamples; ++i)
    {
        const auto driven = samples[i] * driveGain;
        const auto y = driven / std::pow (std::pow (std::abs (driven), 2.505f) + 1.0f, 0.40096232f);
        samples[i] = juce::jlimit (-0.9999f, 0.9999f, y);
    }
}

} // namespace norx
