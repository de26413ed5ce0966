#pragma once

#include "amp/nodes/AudioNodeSwitcher.h"

namespace norx
{

/** Plays one stage of a list. A new choice takes 0.2 s: the new stage first settles on the signal unheard, then fades
    in over the old one, which is reset afterwards. A choice made meanwhile waits for the end of that; the latest one
    wins. Before the first block, and until the next one after a reset, a choice holds at once. */
class SwitchableNodes final : public AmpProcessor
{
public:
    explicit SwitchableNodes (std::vector<AmpProcessor*> nodeList) : nodes (std::move (nodeList)) {}

    /** The index must lie in the list. */
    void select (int index);
    int getSelected() const { return selected; }

    void process (const Block&) override;
    void reset() override;

private:
    void rateChanged() override;
    bool isSwitching();

    std::vector<AmpProcessor*> nodes;
    AudioNodeSwitcher switcher;
    int selected = -1;
    int playing = -1;   // the node that is heard, or being faded in
    int previous = -1;  // the node to reset once the switch is over
    bool hasSounded = false;
};

}
