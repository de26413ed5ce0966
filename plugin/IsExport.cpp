#include "IsExport.h"

#include "core/JackExport.h"
#include "core/Norx3AudioProcessor.h"

#include <unistd.h>

bool norx::isExport (juce::AudioProcessor& processor, int numSamples)
{
    // Ardour's "Bounce" computes in the program's main thread. Nobody plays live there.
    if (gettid() == getpid())
        return true;

    auto& guitar = static_cast<Norx3AudioProcessor&> (processor);
    return guitar.pace.isFarAhead (numSamples / guitar.getRenderRate(), HostPace::now(), HostPace::getPauses())
        || JackExport::isRunning();
}
