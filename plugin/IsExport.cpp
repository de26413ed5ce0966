#include "IsExport.h"

#include "core/Norx3AudioProcessor.h"

#include <sched.h>
#include <unistd.h>

bool norx::isExport (juce::AudioProcessor& processor, int numSamples)
{
    // Ardour's "Bounce" computes in the program's main thread. Nobody plays live there.
    const auto thread = gettid();
    if (thread == getpid())
        return true;

    auto& guitar = static_cast<Norx3AudioProcessor&> (processor);
    const auto length = numSamples / guitar.getRenderRate();
    const auto now = HostPace::now();
    if (guitar.pace.isFarAhead (length, now, HostPace::getPauses()))
        return true;

    // The first notes come before that, but not before JACK has taken the thread's priority away. The system does so, too,
    // when a program uses too much time, but then for good, and that one isn't ahead.
    sched_param scheduling {};
    sched_getparam (0, &scheduling);
    if (scheduling.sched_priority > 0)
    {
        guitar.urgentThread = thread;
        guitar.urgentTime = now;
    }

    const auto hasJustBegun = now - guitar.urgentTime < 1.0;
    return scheduling.sched_priority == 0 && thread == guitar.urgentThread
            && (guitar.pace.getPatience() > now || (hasJustBegun && guitar.getInstrument().libraries.isLoading()));
}
