#include "core/routing/AmpRouting.h"

#include "core/routing/RoutingTable.h"

#include <algorithm>
#include <utility>

namespace norx
{

using Section = QvGuitarAmpModule;

namespace
{
// The four channels, in the order of their parameters: microphones, room, direct.
constexpr int numMics = 2, roomChannel = 2, numChannels = 4;
constexpr int firstSolo = "AMP-Cabinet Mic1 Solo"_param, masterSolo = "AMP-Cabinet Solo"_param,
              firstMute = "AMP-Cabinet Mic1 Mute"_param, masterMute = "AMP-Cabinet Mute"_param;

/** The switch of every amplifier's pedal; the Jazz 120 has none. */
// clang-format off
constexpr int pedalSwitches[]
{
    "AMP-57D-PreODEnabled"_param, "AMP-65T-PreODEnabled"_param, "AMP-65Delux-PreODEnabled"_param, -1,
    "AMP-Rock800-PreODEnabled"_param, "AMP-Triple-PreODEnabled"_param, "AMP-Double-PreODEnabled"_param
};
// clang-format on
}

//==============================================================================
/** One parameter, or several in a row. */
struct AmpRouting::Row
{
    static constexpr int noAmp = -1, everyAmp = -2;

    IndexRange range;
    void (*apply) (AmpRouting&, Section&, float value);
    int choosesPedalOf = noAmp;      // the amplifier whose pedal depends on the parameter
};

// clang-format off
#define AMP [] ([[maybe_unused]] AmpRouting& r, [[maybe_unused]] Section& s, [[maybe_unused]] float value)
#define ON (value > 0.5f)
#define KNOB(knob) AMP { s.knob.setValue (value); }

constexpr AmpRouting::Row AmpRouting::rows[]
{
    { "AMP-Enabled"_param,                  AMP { s.setEnabled (ON); } },
    { "AMP-Type-Index"_param,               AMP { s.selectAmp ((int) value); }, Row::everyAmp },
    { "AMP-57D-Tone"_param,                 KNOB (tweed57.tone) },
    { "AMP-57D-Gain"_param,                 KNOB (tweed57.gain) },
    { "AMP-57D-Master"_param,               KNOB (tweed57.master) },
    { "AMP-57D-PreODEnabled"_param,         AMP { r.takeUpPedalSwitch(); } },
    { "AMP-65T-Volume"_param,               KNOB (twin.volume) },
    { "AMP-65T-Treble"_param,               KNOB (twin.treble) },
    { "AMP-65T-Mid"_param,                  KNOB (twin.middle) },
    { "AMP-65T-Bass"_param,                 KNOB (twin.bass) },
    { "AMP-65T-Bright"_param,               AMP { s.twin.setBright (ON); } },
    { "AMP-65T-Master"_param,               KNOB (twin.master) },
    { { "AMP-65T-PreOD-Drive"_param, "AMP-65T-PreOD-Level"_param },
                                            AMP {}, twinIndex },
    { "AMP-65T-PreODEnabled"_param,         AMP { r.takeUpPedalSwitch(); } },
    { "AMP-65Delux-Volume"_param,           KNOB (deluxe65.volume) },
    { "AMP-65Delux-Treble"_param,           KNOB (deluxe65.treble) },
    { "AMP-65Delux-Mid"_param,              KNOB (deluxe65.middle) },
    { "AMP-65Delux_Bass"_param,             KNOB (deluxe65.bass) },
    { "AMP-65Delux-Bright-Toggle"_param,    AMP { s.deluxe65.setBright (ON); } },
    { "AMP-65Delux-Intensity"_param,        KNOB (deluxe65.master) },
    { { "AMP-65Delux-Reverb"_param, "AMP-65Delux-Speed"_param },
                                            AMP {}, deluxe65Index },
    { "AMP-65Delux-PreODEnabled"_param,     AMP { r.takeUpPedalSwitch(); } },
    { "AMP-JC120-Bright"_param,             AMP { s.jazz120.setBright (ON); } },
    { "AMP-JC120-Volume"_param,             KNOB (jazz120.volume) },
    { "AMP-JC120-Treble"_param,             KNOB (jazz120.treble) },
    { "AMP-JC120-Mid"_param,                KNOB (jazz120.middle) },
    { "AMP-JC120-Bass"_param,               KNOB (jazz120.bass) },
    { "AMP-JC120-Master"_param,             KNOB (jazz120.master) },
    { "AMP-JC120-Distortion"_param,         AMP { s.jazz120.setDistortion (value); } },
    { "AMP-JC120-Speed"_param,              AMP { s.jazz120.setChorusSpeed (value); } },
    { "AMP-JC120-Depth"_param,              AMP { s.jazz120.setChorusDepth (value); } },
    { "AMP-JC120-Chorus"_param,             AMP { s.jazz120.setChorusOn (ON); } },
    { "AMP-Rock800-Presence"_param,         KNOB (lead800.presence) },
    { "AMP-Rock800-Bass"_param,             KNOB (lead800.bass) },
    { "AMP-Rock800-Mid"_param,              KNOB (lead800.middle) },
    { "AMP-Rock800-Treble"_param,           KNOB (lead800.treble) },
    { "AMP-Rock800-Master"_param,           KNOB (lead800.master) },
    { "AMP-Rock800-Preamp"_param,           KNOB (lead800.preamp) },
    { "AMP-Rock800-PreODEnabled"_param,     AMP { s.lead800.setPostEqEnabled (! ON); r.takeUpPedalSwitch(); } },
    { "AMP-Triple-ChannelIndex"_param,      AMP { s.triple.selectChannel (1 + (int) value); }, tripleIndex },
    { "AMP-Triple-Ch3-Presence"_param,      KNOB (triple.channel (3).presence) },
    { "AMP-Triple-Ch3-Master"_param,        KNOB (triple.channel (3).master) },
    { "AMP-Triple-Ch3-Gain"_param,          KNOB (triple.channel (3).gain) },
    { "AMP-Triple-Ch3-Bass"_param,          KNOB (triple.channel (3).bass) },
    { "AMP-Triple-Ch3-Mid"_param,           KNOB (triple.channel (3).middle) },
    { "AMP-Triple-Ch3-Treble"_param,        KNOB (triple.channel (3).treble) },
    { "AMP-Triple-Ch3-Mode"_param,          AMP { s.triple.channel (3).setMode ((int) value); }, tripleIndex },
    { "AMP-Triple-Ch2-Presence"_param,      KNOB (triple.channel (2).presence) },
    { "AMP-Triple-Ch2-Master"_param,        KNOB (triple.channel (2).master) },
    { "AMP-Triple-Ch2-Gain"_param,          KNOB (triple.channel (2).gain) },
    { "AMP-Triple-Ch2-Bass"_param,          KNOB (triple.channel (2).bass) },
    { "AMP-Triple-Ch2-Mid"_param,           KNOB (triple.channel (2).middle) },
    { "AMP-Triple-Ch2-Treble"_param,        KNOB (triple.channel (2).treble) },
    { "AMP-Triple-Ch2-Mode"_param,          AMP { s.triple.channel (2).setMode ((int) value); }, tripleIndex },
    { "AMP-Triple-Ch1-Presence"_param,      KNOB (triple.channel (1).presence) },
    { "AMP-Triple-Ch1-Master"_param,        KNOB (triple.channel (1).master) },
    { "AMP-Triple-Ch1-Gain"_param,          KNOB (triple.channel (1).gain) },
    { "AMP-Triple-Ch1-Bass"_param,          KNOB (triple.channel (1).bass) },
    { "AMP-Triple-Ch1-Mid"_param,           KNOB (triple.channel (1).middle) },
    { "AMP-Triple-Ch1-Treble"_param,        KNOB (triple.channel (1).treble) },
    { "AMP-Triple-Ch1-Mode"_param,          AMP { s.triple.channel (1).setMode ((int) value); }, tripleIndex },
    { "AMP-Double-ChannelIndex"_param,      AMP { s.rectifier.selectChannel (1 + (int) value); }, rectifierIndex },
    { "AMP-Double-Ch3-Presence"_param,      KNOB (rectifier.channel (3).presence) },
    { "AMP-Double-Ch3-Master"_param,        KNOB (rectifier.channel (3).master) },
    { "AMP-Double-Ch3-Gain"_param,          KNOB (rectifier.channel (3).gain) },
    { "AMP-Double-Ch3-Bass"_param,          KNOB (rectifier.channel (3).bass) },
    { "AMP-Double-Ch3-Mid"_param,           KNOB (rectifier.channel (3).middle) },
    { "AMP-Double-Ch3-Treble"_param,        KNOB (rectifier.channel (3).treble) },
    { "AMP-Double-Ch3-Mode"_param,          AMP { s.rectifier.channel (3).setMode ((int) value); }, rectifierIndex },
    { "AMP-Double-Ch2-Presence"_param,      KNOB (rectifier.channel (2).presence) },
    { "AMP-Double-Ch2-Master"_param,        KNOB (rectifier.channel (2).master) },
    { "AMP-Double-Ch2-Gain"_param,          KNOB (rectifier.channel (2).gain) },
    { "AMP-Double-Ch2-Bass"_param,          KNOB (rectifier.channel (2).bass) },
    { "AMP-Double-Ch2-Mid"_param,           KNOB (rectifier.channel (2).middle) },
    { "AMP-Double-Ch2-Treble"_param,        KNOB (rectifier.channel (2).treble) },
    { "AMP-Double-Ch2-Mode"_param,          AMP { s.rectifier.channel (2).setMode ((int) value); }, rectifierIndex },
    { "AMP-Double-Ch1-Presence"_param,      KNOB (rectifier.channel (1).presence) },
    { "AMP-Double-Ch1-Master"_param,        KNOB (rectifier.channel (1).master) },
    { "AMP-Double-Ch1-Gain"_param,          KNOB (rectifier.channel (1).gain) },
    { "AMP-Double-Ch1-Bass"_param,          KNOB (rectifier.channel (1).bass) },
    { "AMP-Double-Ch1-Mid"_param,           KNOB (rectifier.channel (1).middle) },
    { "AMP-Double-Ch1-Treble"_param,        KNOB (rectifier.channel (1).treble) },
    { "AMP-Double-Ch1-Mode"_param,          AMP { s.rectifier.channel (1).setMode ((int) value); }, rectifierIndex },

    { "AMP-Cabinet Mic1 Index"_param,       AMP { s.mic1.selectMic ((int) value); } },
    { "AMP-Cabinet Mic2 Index"_param,       AMP { s.mic2.selectMic ((int) value); } },
    { "AMP-Cabinet Type Index"_param,       AMP { s.selectCabinet ((int) value); } },
    { "AMP-Cabinet Mic1 Pan"_param,         AMP { s.mic1.setPan (value); } },
    { "AMP-Cabinet Mic2 Pan"_param,         AMP { s.mic2.setPan (value); } },
    { "AMP-Cabinet Room Pan"_param,         AMP { s.room.setPan (value); } },
    { "AMP-Cabinet DI Delay"_param,         AMP { s.direct.setDelayMs (value); } },
    { "AMP-Cabinet Pan"_param,              AMP { s.setPan (value); } },
    { "AMP-Cabinet Mic1 Gain"_param,        AMP { s.mic1.setVolume (value); } },
    { "AMP-Cabinet Mic2 Gain"_param,        AMP { s.mic2.setVolume (value); } },
    { "AMP-Cabinet Room Gain"_param,        AMP { s.room.setVolume (value); } },
    { "AMP-Cabinet DI Gain"_param,          AMP { s.direct.setVolume (value); } },
    { "AMP-Cabinet Master"_param,           AMP { s.setVolume (value); } },
    { "AMP-Cabinet Mic1 Inverted"_param,    AMP { s.mic1.setInverted (ON); } },
    { "AMP-Cabinet Mic2 Inverted"_param,    AMP { s.mic2.setInverted (ON); } },
    { "AMP-Cabinet Room Inverted"_param,    AMP { s.room.setInverted (ON); } },
    { "AMP-Cabinet DI Inverted"_param,      AMP { s.direct.setInverted (ON); } },
    { { "AMP-Cabinet Mic1 Solo"_param, "AMP-Cabinet Mute"_param },
                                            AMP { r.takeUpChannels(); } },

    { "AMP-Triple-PreODEnabled"_param,      AMP { r.takeUpPedalSwitch(); } },
    { "AMP-Triple-PreODType"_param,         AMP { r.takeUpPedalType (tripleIndex, value); } },
    { "AMP-Double-PreODEnabled"_param,      AMP { r.takeUpPedalSwitch(); } },
    { "AMP-Double-PreODType"_param,         AMP { r.takeUpPedalType (rectifierIndex, value); } }
};
// clang-format on

#undef KNOB
#undef ON
#undef AMP

//==============================================================================
AmpRouting::AmpRouting (QvGuitarAmpModule& ampSection, MoxParameterList& parameterList,
                        PendingParameters& pendingParameters, const LiveState& liveState)
    : section (ampSection), parameters (parameterList), pending (pendingParameters), live (liveState)
{
    parameters["AMP-Type-Index"_param].addControl (*this);
}

AmpRouting::~AmpRouting() { parameters["AMP-Type-Index"_param].removeControl (*this); }

/** The message thread hears of another amplifier. Its tables can't be loaded where it was chosen: that may have been
    the audio thread. */
void AmpRouting::triggerUpdate()
{
    if (getAmp() == rectifierIndex)
        section.rectifier.loadTables();
}

bool AmpRouting::drives (int index) noexcept { return findRoute<rows> (index) != nullptr; }

void AmpRouting::route (int index)
{
    if (index == "AMP-Type-Index"_param)
        parameters[index].notifyControls();
    if (const auto* row = findRoute<rows> (index); row != nullptr && choosesPedal (*row))
        applyAmpPreOverdrive();

    if (index >= firstMute && index < masterMute)
        savedMutes[(size_t) (index - firstMute)] = parameters.parameterOn (index);

    if (index < firstSolo || index > masterMute)
    {
        pending.mark (index);
    }
    else if (live.isLive())
    {
        if (index < firstMute)
            applyCabinetSolo (index == masterSolo);
        else
            applyCabinetMute (index == masterMute);
        updateCabinetChannelActivity();
    }
}

void AmpRouting::apply (int index)
{
    const auto* row = findRoute<rows> (index);
    if (row == nullptr)
        return;

    row->apply (*this, section, parameters.parameterValue (index));
    if (choosesPedal (*row))
        takeUpPedal();
}

void AmpRouting::set (int index, float value) { parameters[index].setAndShow (value); }

int AmpRouting::getAmp() const
{
    return std::clamp (parameters.parameterInt ("AMP-Type-Index"_param), 0, (int) rectifierIndex);
}

//==== every amplifier has its pedal ===========================================
/** A pedal and its knobs, in the order of their parameters. */
struct AmpRouting::Pedal
{
    enum Type { deluxe, champ, ts808, bossHm2, none };

    Type type = none;
    std::array<float, 4> knobs {};
};

AmpRouting::Pedal AmpRouting::findPedal() const
{
    const auto champ = [this] (int driveParameter, int levelParameter) {
        const auto knob = [this] (int index) { return (parameters.parameterValue (index) - 1.0f) / 9.0f * 10.0f; };
        return Pedal { Pedal::champ, { knob (driveParameter), knob (levelParameter) } };
    };
    const auto ofChannel = [this] (int channelParameter, int lastModeParameter) {
        const auto channel = parameters.parameterInt (channelParameter);
        return findPedalOfChannel (channel, parameters.parameterInt (lastModeParameter - std::clamp (channel, 0, 2)));
    };

    switch (getAmp())
    {
        case tweed57Index: return { Pedal::deluxe, { 5.0f, 5.0f } };
        case twinIndex: return champ ("AMP-65T-PreOD-Drive"_param, "AMP-65T-PreOD-Level"_param);
        case deluxe65Index: return champ ("AMP-65Delux-Reverb"_param, "AMP-65Delux-Speed"_param);
        case lead800Index: return { Pedal::ts808, { 5.0f, 10.0f, 7.5f } };
        case tripleIndex: return ofChannel ("AMP-Triple-ChannelIndex"_param, "AMP-Triple-Ch1-Mode"_param);
        case rectifierIndex: return ofChannel ("AMP-Double-ChannelIndex"_param, "AMP-Double-Ch1-Mode"_param);
        default: return {};
    }
}

/** The three-channel amplifiers push their sound further with a pedal, except where they are clean or raw. */
AmpRouting::Pedal AmpRouting::findPedalOfChannel (int channel, int mode)
{
    const Pedal overdrive { Pedal::ts808, { 5.0f, 10.0f, 5.0f } }, distortion { Pedal::bossHm2, { 10.0f, 5.0f } };
    if (channel == 0)
        return mode == 0 ? overdrive : Pedal();
    return mode == 0 ? distortion : mode == 1 ? overdrive : Pedal();
}

/** Whether the selected amplifier's pedal depends on this parameter. */
bool AmpRouting::choosesPedal (const Row& row) const
{
    return row.choosesPedalOf == Row::everyAmp || row.choosesPedalOf == getAmp();
}

void AmpRouting::applyAmpPreOverdrive()
{
    const auto pedal = findPedal();
    const auto amp = getAmp();

    // clang-format off
    constexpr std::pair<int, int> knobParameters[]          // the first one, and how many
    {
        { "Pedal-Delux-Drive"_param, 2 }, { "Pedal-Champ-Drive"_param, 2 },
        { "Pedal-808-Tone"_param, 3 }, { "Pedal-HM2-Dist"_param, 4 }, {}
    };
    // clang-format on
    const auto [firstKnob, numKnobs] = knobParameters[pedal.type];
    for (int i = 0; i < numKnobs; ++i)
        set (firstKnob + i, pedal.knobs[(size_t) i]);

    if (amp == jazz120Index)
        set ("AMP-JC120-PreODEnabled"_param, 0.0f);
    if (amp == tripleIndex || amp == rectifierIndex)
    {
        set (pedalSwitches[amp], pedal.type != Pedal::none ? 1.0f : 0.0f);
        if (pedal.type != Pedal::none)
            set (pedalSwitches[amp] + 1, (float) pedal.type);       // its type follows the switch
    }
    pending.mark ("AMP-Type-Index"_param);
}

void AmpRouting::takeUpPedal()
{
    const auto pedal = findPedal();
    if (pedal.type != Pedal::none)
    {
        auto& p = section.pedals;
        SingleValueControl* const knobs[][4] { { &p.deluxe.drive, &p.deluxe.level },
                                               { &p.champ.drive, &p.champ.level },
                                               { &p.ts808.tone, &p.ts808.drive, &p.ts808.level },
                                               { &p.bossHm2.distortion, &p.bossHm2.level, &p.bossHm2.bass,
                                                 &p.bossHm2.treble } };
        p.selectPedal (pedal.type);
        for (size_t i = 0; i < pedal.knobs.size(); ++i)
            if (auto* knob = knobs[pedal.type][i])
                knob->setValue (pedal.knobs[i]);
    }
    takeUpPedalSwitch();
}

void AmpRouting::takeUpPedalSwitch()
{
    const auto index = pedalSwitches[getAmp()];
    section.pedals.setEnabled (index >= 0 && parameters.parameterOn (index));
}

void AmpRouting::takeUpPedalType (int amp, float type)
{
    if (getAmp() == amp)
        section.pedals.selectPedal ((int) type);
}

//==== solo and mute ===========================================================
void AmpRouting::applyCabinetSolo (bool masterSoloChanged)
{
    if (masterSoloChanged)
        return setAllChannels (parameters.parameterValue (masterSolo), 0.0f);

    const auto anySolo = isAnyChannelSoloed();
    for (int channel = 0; channel < numChannels; ++channel)
    {
        const auto isMuted =
            anySolo ? ! parameters.parameterOn (firstSolo + channel) : savedMutes[(size_t) channel].load();
        set (firstMute + channel, isMuted ? 1.0f : 0.0f);
    }
}

void AmpRouting::applyCabinetMute (bool masterMuteChanged)
{
    if (masterMuteChanged)
        return setAllChannels (0.0f, parameters.parameterValue (masterMute));

    if (isAnyChannelSoloed())
        for (int channel = 0; channel < numChannels; ++channel)
            set (firstSolo + channel, parameters.parameterOn (firstMute + channel) ? 0.0f : 1.0f);
}

void AmpRouting::setAllChannels (float solo, float mute)
{
    for (int channel = 0; channel < numChannels; ++channel)
    {
        set (firstSolo + channel, solo);
        set (firstMute + channel, mute);
        savedMutes[(size_t) channel] = mute > 0.5f;
    }
    set (masterSolo, solo);
    set (masterMute, mute);
}

bool AmpRouting::isAnyChannelSoloed() const
{
    for (int channel = 0; channel < numChannels; ++channel)
        if (parameters.parameterOn (firstSolo + channel))
            return true;
    return false;
}

juce::String AmpRouting::getHiddenMutes() const
{
    juce::String digits;
    if (isAnyChannelSoloed())
        for (const auto& isMuted : savedMutes)
            digits << (isMuted ? 1 : 0);
    return digits;
}

void AmpRouting::setHiddenMutes (const juce::String& digits)
{
    if (digits.length() == numChannels && digits.containsOnly ("01"))
        for (int channel = 0; channel < numChannels; ++channel)
            savedMutes[(size_t) channel] = digits[channel] == '1';
}

void AmpRouting::updateCabinetChannelActivity() { pending.mark (firstSolo); }

void AmpRouting::takeUpChannels()
{
    const auto isHeard = [this] (int channel) {
        return parameters.parameterOn (firstSolo + channel) || ! parameters.parameterOn (firstMute + channel);
    };

    // The room alone would be silent without the microphones that it hears.
    const auto areMicsHeard = isHeard (0) || isHeard (1);
    const auto areMicsForRoom = ! areMicsHeard && parameters.parameterOn (firstSolo + roomChannel);
    if (areMicsHeard || areMicsForRoom)
        section.setMicsHeard (areMicsHeard);

    MixableChannel* const channels[numChannels] { &section.mic1, &section.mic2, &section.room, &section.direct };
    for (int channel = 0; channel < numChannels; ++channel)
        channels[channel]->setActive (isHeard (channel)
                                      || (areMicsForRoom && channel < numMics && ! savedMutes[(size_t) channel]));
}
}
