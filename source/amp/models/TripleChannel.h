#pragma once

#include "amp/models/Voicing.h"
#include "amp/nodes/SwitchableNodes.h"
#include "amp/stages/knobs/MasterControl.h"

#include <optional>

namespace norx
{

/** What a channel of the three-channel amplifier is made of. */
struct TripleChannelTable
{
    struct Mode
    {
        VoicingTable voicing;
        bool hasBassBoost = false;
    };

    std::span<const Mode> modes;
    int initialMode;
};

/** A channel of the three-channel amplifier. Every mode is a complete signal path of its own, and follows the
    channel's knobs also while another one plays. */
class TripleChannel final : public AmpProcessor
{
public:
    explicit TripleChannel (const TripleChannelTable& table);
    ~TripleChannel() override;

    /** Modes out of range become the nearest one. */
    void setMode (int mode);

    SingleValueControl gain, bass { 5 }, middle { 5 }, treble { 5 }, presence { 5 };
    MasterControl master;

private:
    struct Mode;

    std::vector<std::unique_ptr<Mode>> modes;
    std::optional<SwitchableNodes> modeSwitch;
};

}
