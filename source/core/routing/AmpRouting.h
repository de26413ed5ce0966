#pragma once

#include "amp/section/QvGuitarAmpModule.h"
#include "base/parameters/MoxParameterList.h"
#include "core/LiveState.h"
#include "core/routing/PendingParameters.h"

namespace norx
{

/** What parameters mean to the amp section, and the rules by which they change each other: every amplifier has its
    pedal, and solo and mute of the four channels follow one another. */
class AmpRouting : private ParameterControl
{
public:
    /** The rules of solo and mute hold while the instrument is live: not while a state document sets the parameters.
        Message thread. */
    AmpRouting (QvGuitarAmpModule& ampSection, MoxParameterList& parameterList, PendingParameters& pendingParameters,
                const LiveState& liveState);
    ~AmpRouting() override;

    //==== any thread, without locks
    static bool drives (int index) noexcept;

    /** After the value was stored: changes the parameters that follow it, and marks what the audio thread takes up. */
    void route (int index);

    /** The pedal that belongs to the selected amplifier. */
    void applyAmpPreOverdrive();
    /** Which of the four channels play. */
    void updateCabinetChannelActivity();

    /** Which channels the player has muted, a digit for each: documents keep it while a solo hides it, and it is empty
        at other times. Set it after the parameters, and before the channels' activity. */
    juce::String getHiddenMutes() const;
    void setHiddenMutes (const juce::String&);

    //==== audio thread, or another one while no audio runs
    /** The amp section takes over the parameter's value. */
    void apply (int index);

private:
    using enum QvGuitarAmpModule::Amp;

    struct Row;
    static const Row rows[];
    struct Pedal;

    int getAmp() const;
    Pedal findPedal() const;
    static Pedal findPedalOfChannel (int channel, int mode);
    bool choosesPedal (const Row&) const;
    void takeUpPedal();
    void takeUpPedalSwitch();
    void takeUpPedalType (int amp, float type);
    void takeUpChannels();

    void applyCabinetSolo (bool masterSoloChanged);
    void applyCabinetMute (bool masterMuteChanged);
    void setAllChannels (float solo, float mute);
    bool isAnyChannelSoloed() const;
    void set (int index, float value);
    void triggerUpdate() override;

    QvGuitarAmpModule& section;
    MoxParameterList& parameters;
    PendingParameters& pending;
    const LiveState& live;
    std::array<std::atomic<bool>, 4> savedMutes {}; // what a channel returns to when no other one is soloed
};

}
