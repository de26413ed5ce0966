/*
 * Decides for each block whether one stage plays or the switcher runs two. isSwitching() is asked
 * once per block, as it also changes the state: it ends a finished switch, then starts the one
 * that is waiting.
 */
#include "amp/nodes/SwitchableNodes.h"

namespace norx
{

void SwitchableNodes::select (int index)
{
    selected = index;
    if (! hasSounded)
        playing = index;
}

bool SwitchableNodes::isSwitching()
{
    hasSounded = playing >= 0;
    if (switcher.isRunning())
        return true;

    // This comes before the next start: on the way back from stage 1 to stage 0, stage 0 is reset
    // before it settles again.
    if (previous >= 0)
    {
        // Otherwise its old echoes would be heard when it is chosen again.
        nodes[(std::size_t) previous]->reset();
        previous = -1;
    }

    if (selected == playing)
        return false;

    switcher.start (*nodes[(std::size_t) selected], *nodes[(std::size_t) playing]);
    previous = playing;
    playing = selected;
    return true;
}

void SwitchableNodes::process (const Block& block)
{
    if (isSwitching())
        switcher.process (block);
    else if (playing >= 0)
        nodes[(std::size_t) playing]->process (block);
}

void SwitchableNodes::rateChanged()
{
    for (auto* node : nodes)
        node->setSampleRate (sampleRate);
    switcher.setSampleRate (sampleRate);
}

void SwitchableNodes::reset()
{
    for (auto* node : nodes)
        node->reset();

    switcher.stop();
    playing = selected;
    previous = -1;
    hasSounded = false;
}

}
