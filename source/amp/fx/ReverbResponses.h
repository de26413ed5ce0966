#pragma once

#include "amp/convolution/ConvolverResponse.h"
#include "amp/fx/ImpulseResponse.h"
#include "base/SharedValues.h"

namespace norx
{

/** What reverbs are built from, and what they play. All instances share it, through juce::SharedResourcePointer, so that
    reverbs with equal settings are built once. Each part is gone with its last holder. Not for the audio thread. */
class ReverbResponses
{
public:
    using Response = std::shared_ptr<const ImpulseResponse>;

    /** One of the built-in spaces. */
    Response getSpace (int index);

    Response atRate (const Response&, float sampleRate);

    /** Shaped and as loud as any other response; the settings say, too, which space it is. */
    std::shared_ptr<const ConvolverResponse> getPlayed (const Response&, const ReverbSettings&);

private:
    SharedValues<int, ImpulseResponse> spaces;
    SharedValues<std::pair<Response, float>, ImpulseResponse> resampled;
    SharedValues<std::pair<Response, ReverbSettings>, ConvolverResponse> played;
};

}
