#include "IsExport.h"

#include "core/Norx3AudioProcessor.h"

#include <unistd.h>

bool norx::isExport (juce::AudioProcessor& processor, int numSamples)
{
    // Ardour's "Bounce" computes in the program's main thread. Nobody plays live there.
    auto& guitar = static_cast<Norx3AudioProcessor&> (processor);
    const auto length = numSamples / guitar.getRenderRate();
    return gettid() == getpid() || guitar.pace.isFarAhead (length, HostPace::now(), HostPace::getPauses());
}
