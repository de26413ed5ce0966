/*
 * Builds a reverb's response in three cached steps: a space is read from embedded data, brought to
 * the playing rate, then shaped by the settings. What one step returns is part of the next one's
 * key, so reverbs share the later steps by passing on the same response.
 */
#include "amp/fx/ReverbResponses.h"

#include "dsp/Decibels.h"
#include "embedded/reverbs.h"

namespace norx
{

static constexpr float spaceGainsDb[] { 6.0f, 12.0f, 11.0f, 10.0f, 0.0f };      // the last is the user's response

ReverbResponses::Response ReverbResponses::getSpace (int index)
{
    return spaces.get (index, [] (int space) {
        const auto& file = embedded::reverbs()[(std::size_t) space];
        return ImpulseResponse::read (std::make_unique<juce::MemoryInputStream> (file.data, file.size, false));
    });
}

ReverbResponses::Response ReverbResponses::atRate (const Response& response, float sampleRate)
{
    if (response->sampleRate == sampleRate)
        return response;

    return resampled.get ({ response, sampleRate },
                          [&] (auto&) { return std::make_unique<ImpulseResponse> (response->resampled (sampleRate)); });
}

std::shared_ptr<const ConvolverResponse> ReverbResponses::getPlayed (const Response& response,
                                                                     const ReverbSettings& settings)
{
    return played.get ({ response, settings }, [&] (auto&) {
        auto shaped = response->shaped (settings);
        shaped.normalise();
        // Comes after normalise(), or the levelling would take it away again. Place 4, the user's
        // response, gets 0 dB.
        shaped.samples.applyGain (gainFromDecibels (spaceGainsDb[settings.impulseIndex]));
        return std::make_unique<ConvolverResponse> (shaped.samples);
    });
}

}
