#include "amp/models/rectifier/QvGuitarAmpDouble.h"

#include "amp/models/rectifier/DualRectifierCh1.h"
#include "amp/models/rectifier/DualRectifierCh2Ch3.h"
#include "amp/nodes/SwitchableNodes.h"

#include <cmath>

namespace norx
{

using namespace MesaDouble3CH;

struct QvGuitarAmpDouble::Channels
{
    explicit Channels (float sampleRate)  : rate (sampleRate) {}

    const float rate;
    TriodeTablesInUse tablesInUse {};
    DualRectifierCh1 channel1 { rate, tablesInUse };
    DualRectifierCh2 channel2 { rate, tablesInUse };
    DualRectifierCh3 channel3 { rate, tablesInUse };
    SwitchableNodes playing { { &channel1, &channel2, &channel3 } };
};

enum ChannelValue { gainKnob, masterKnob, mode, trebleKnob, bassKnob, midKnob, presenceKnob, numChannelValues };

template <class Channel>
static void set (Channel& channel, int which, float value, int highestMode)
{
    SingleValueControl* const knobs[numChannelValues]
    {
        &channel.gain, &channel.master, nullptr, &channel.treble, &channel.bass, &channel.mid, &channel.presence
    };

    if (which == mode)
        channel.setMode (static_cast<int> (juce::jlimit (0.0f, static_cast<float> (highestMode), value)));
    else
        knobs[which]->setValue (value);
}

QvGuitarAmpDouble::QvGuitarAmpDouble()
{
    values.fill (5.0f);
    values[0] = 2.0f;
    for (int channel = 0; channel < 3; ++channel)
        values[1 + channel * numChannelValues + mode] = 0.0f;

    build (sampleRate);
}

QvGuitarAmpDouble::~QvGuitarAmpDouble() = default;

void QvGuitarAmpDouble::build (float rate)
{
    channels = std::make_unique<Channels> (rate);
    for (int i = 0; i < static_cast<int> (values.size()); ++i)
        apply (i);
    reset();     // no fade is owed to settings that were there before
}

void QvGuitarAmpDouble::setParameter (int index, float value)
{
    if (! juce::isPositiveAndBelow (index, static_cast<int> (values.size())) || ! std::isfinite (value))
        return;

    values[index] = value;
    apply (index);
}

void QvGuitarAmpDouble::apply (int index)
{
    const auto value = values[index];
    const auto which = (index - 1) % numChannelValues;

    if (index == 0)
        channels->playing.select (static_cast<int> (juce::jlimit (0.0f, 2.0f, value)));
    else if (index <= numChannelValues)
        set (channels->channel3, which, value, 2);
    else if (index <= 2 * numChannelValues)
        set (channels->channel2, which, value, 2);
    else
        set (channels->channel1, which, value, 1);
}

void QvGuitarAmpDouble::loadTables()
{
    tables->load();
}

void QvGuitarAmpDouble::chooseTables() noexcept
{
    const auto usable = ! nonRealtime && sampleRate == TriodeTables::sampleRate;
    channels->tablesInUse = usable ? tables->getReady() : TriodeTablesInUse {};
}

void QvGuitarAmpDouble::processStereo (int numSamples, float* const* samples)
{
    chooseTables();
    channels->playing.processStereo (numSamples, samples);
}

void QvGuitarAmpDouble::processMono (int numSamples, float* samples)
{
    chooseTables();
    channels->playing.processMono (numSamples, samples);
}

void QvGuitarAmpDouble::setSampleRate (float rate)
{
    if (std::abs (rate - sampleRate) <= 1.1920929e-7f)
        return;

    sampleRate = rate;
    build (rate);
}

void QvGuitarAmpDouble::reset()
{
    channels->playing.reset();
}

}
