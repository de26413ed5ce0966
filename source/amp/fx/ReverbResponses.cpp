#include "amp/fx/ReverbResponses.h"

#include "dsp/Decibels.h"
#include "embedded/reverbs.h"

namespace norx
{

ReverbResponses::Response ReverbResponses::getSpace (int index)
{
    return spaces.get (index, [index]
    {
        const auto& file = embedded::reverbs()[static_cast<std::size_t> (index)];
        return ImpulseResponse::read (std::make_unique<juce::MemoryInputStream> (file.data, file.size, false));
    });
}

ReverbResponses::Response ReverbResponses::atRate (const Response& response, float sampleRate)
{
    if (response->sampleRate == sampleRate)
        return response;

    return resampled.get ({ response, sampleRate }, [&]
    {
        return std::make_unique<ImpulseResponse> (response->resampled (sampleRate));
    });
}

std::shared_ptr<const ConvolverResponse> ReverbResponses::getPlayed (const Response& response,
                                                                     const ReverbSettings& settings)
{
    static constexpr float spaceGainsDb[] { 6.0f, 12.0f, 11.0f, 10.0f, 0.0f };
    return played.get ({ response, settings }, [&]
    {
        auto shaped = response->shaped (settings);
        shaped.normalise();
        shaped.samples.applyGain (gainFromDecibels (spaceGainsDb[settings.impulseIndex]));
        return std::make_unique<ConvolverResponse> (shaped.samples);
    });
}

} // namespace norx
