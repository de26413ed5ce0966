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
    const auto now = HostPace::now(), paused = HostPace::getPauses();
    if (guitar.pace.isFarAhead (numSamples / guitar.getRenderRate(), now, paused))
        return true;

    // The first notes come before that. But by then JACK has just taken the thread's priority away. The system does so, too,
    // when a program uses too much time; that one soon plays live again.
    if (! guitar.getInstrument().libraries.isLoading())
        return false;

    sched_param scheduling {};
    sched_getparam (0, &scheduling);
    if (scheduling.sched_priority > 0)
    {
        guitar.urgentThread = thread;
        guitar.urgentTime = now - paused;       // another guitar in the song may be waiting for its library
    }
    return scheduling.sched_priority == 0 && thread == guitar.urgentThread && now - paused - guitar.urgentTime < 1.0;
}
