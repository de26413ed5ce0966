#pragma once

#include "amp/models/rectifier/BothSides.h"
#include "amp/models/rectifier/Ch3Stages.h"
#include "amp/models/rectifier/RectifierChannel.h"
#include "amp/models/rectifier/RectifierToneStack.h"
#include "amp/stages/knobs/KnobBindings.h"

#include <algorithm>
#include <memory>

namespace norx::MesaDouble3CH
{

/** The tubes that channels 2 and 3 have in common: two triodes around the Gain knob, then two clipping stages. */
class DualRectifierCh2Ch3Common final : public AmpProcessor
{
public:
    DualRectifierCh2Ch3Common (float rate, const TriodeTablesInUse& tables, SingleValueControl& gainKnob);

    void process (const Block&) override;
    void reset() override;

private:
    BothSides<Ch3V1a> v1a;
    QvAmpGainWrap gain;
    BothSides<Ch3V2a> v2a;
    const ClipCurves& curves { ClipCurves::get() };
};

/** The master pot of channel 2, for one channel of sound. */
class Ch3MasterModern
{
public:
    explicit Ch3MasterModern (float rate) : circuit (Ch3MasterModernSchematic::network (rate)) {}

    float process (float input) noexcept;
    float settle (float input) noexcept;

private:
    WdfSourceCircuit<decltype (Ch3MasterModernSchematic::network (1.0f))> circuit;
    const WdfNode& Pm { circuit.node ("Pm") };
};

/** What the three modes of a channel share: the common tubes and the tone network behind them. */
class DualRectifierCh2Core final : public AmpProcessor
{
public:
    DualRectifierCh2Core (float rate, const TriodeTablesInUse& tables, SingleValueControl& gainKnob);

    void process (const Block&) override;
    void reset() override;

private:
    DualRectifierCh2Ch3Common common;
    BothSides<RectifierToneStack<ToneStackVariant::modern>> toneStack;
    Ch3MasterModern masterPot[2];
    float restingOutput = 0.0f;      // the tone network passes direct voltage: silence has to be 0 V
};

class DualRectifierCh3Core final : public AmpProcessor
{
public:
    DualRectifierCh3Core (float rate, const TriodeTablesInUse& tables, SingleValueControl& gainKnob);

    void process (const Block&) override;
    void reset() override;

private:
    DualRectifierCh2Ch3Common common;
    BothSides<RectifierToneStack<ToneStackVariant::nonModern>> toneStack;
};

/** How one mode of channel 2 or 3 wraps the channel's core. */
struct RectifierMode
{
    std::span<const FilterRow> preEq, postEq;
    std::span<const BindingRow> gainBindings;       // of the Gain knob to the pre-equaliser
    int firstToneFilter;                            // in postEq: bass, mid, treble and presence follow one another
    std::array<float, 3> midCurve;                  // dB at 10, 5 and 0; the other three knobs give 6, 0 and -6
    float outputLevel = 0;                          // dB
};

struct RectifierChannelTable
{
    std::array<float, 3> masterCurve;               // dB at 10, 5 and 0
    std::array<RectifierMode, 3> modes;             // Modern, Vintage, Raw
};

extern const RectifierChannelTable channel2Table, channel3Table;

/** Channel 2 or 3 of the rectifier amplifier: its core between the equalisers of its mode, then the master. */
class DualRectifierCh2Ch3 : public RectifierChannel
{
public:
    /** 0 Modern, 1 Vintage, 2 Raw. */
    void setMode (int mode) override { modeFade.select (std::clamp (mode, 0, 2)); }

    void process (const Block&) override;
    void reset() override;

protected:
    DualRectifierCh2Ch3 (const RectifierChannelTable&, float rate);

    virtual AmpProcessor& getCore() = 0;

private:
    struct Mode
    {
        Mode (const RectifierMode&, float rate, DualRectifierCh2Ch3&);

        FilterChain preEq, postEq;
        QvAmpGain output;
    };

    std::array<std::unique_ptr<Mode>, 3> modes;
};

class DualRectifierCh2 final : public DualRectifierCh2Ch3
{
public:
    DualRectifierCh2 (float rate, const TriodeTablesInUse& tables)
        : DualRectifierCh2Ch3 (channel2Table, rate), core (rate, tables, gain)
    {
    }

private:
    AmpProcessor& getCore() override { return core; }

    DualRectifierCh2Core core;
};

class DualRectifierCh3 final : public DualRectifierCh2Ch3
{
public:
    DualRectifierCh3 (float rate, const TriodeTablesInUse& tables)
        : DualRectifierCh2Ch3 (channel3Table, rate), core (rate, tables, gain)
    {
    }

private:
    AmpProcessor& getCore() override { return core; }

    DualRectifierCh3Core core;
};

}
