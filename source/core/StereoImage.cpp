#include "core/StereoImage.h"

#include "base/parameters/ParameterTable.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <algorithm>
#include <array>

namespace norx
{

StereoImage::StereoImage (const ParameterAccess& p) : parameters (p), delay (0.002f, 44100.0f) {}

void StereoImage::setSampleRate (double newRate)
{
    const auto rate = (float) newRate;
    highPass.reset();
    highPass.setup (rate, 300.0f, 2, 1.0f);
    shelf.reset();
    shelf.setup (FilterType::highShelf, rate, 4000.0f, 1.0f, 6.0f);
    delay.setSampleRate (rate);
    delay.prepare();
}

void StereoImage::reset()
{
    highPass.reset();
    shelf.reset();
    delay.clear();
}

void StereoImage::process (float* const* sides, int count)
{
    mainLevel.setTarget (parameters.parameterValue ("M-Mic 1 Vol"_param));
    widthLevel.setTarget (parameters.parameterValue ("M-Mic 2 Vol"_param));

    const auto isWide =
        parameters.parameterInt ("Sound Mode"_param) == 0 && ! parameters.parameterOn ("M-Doubling Tog"_param);
    if (! isWide && widening == asPlayed)
        return applyLevel (sides, count);

    auto* main = sides[0];
    auto* width = sides[1];
    if (widening == asPlayed)
        reset();                     // what the width signal holds was played before
    std::array<float, 512> second;
    std::copy_n (width, count, second.begin());
    highPass.processMono (count, width);
    shelf.processMono (count, width);
    for (int i = 0; i < count; ++i)
        width[i] *= 0.5f * widthLevel.next();
    delay.process (count, width);

    constexpr float step = 1.0f / 512;           // for each sample
    for (int i = 0; i < count; ++i)
    {
        widening = juce::jlimit (asPlayed, 1.0f, widening + (isWide ? step : -step));
        const auto share = std::max (0.0f, widening);
        const auto right = share * main[i] + (1.0f - share) * second[(size_t) i];
        const auto level = mainLevel.next(), side = level * share * width[i];
        main[i] = level * main[i] - side;
        width[i] = level * right + side;
    }
}

void StereoImage::applyLevel (float* const* sides, int count)
{
    int i = 0;
    for (; i < count && ! mainLevel.isSettled(); ++i)
    {
        const auto level = mainLevel.next();
        sides[0][i] *= level;
        sides[1][i] *= level;
    }
    if (i < count)
        for (int side = 0; side < 2; ++side)
            juce::FloatVectorOperations::multiply (sides[side] + i, mainLevel.next(), count - i);
}

}
