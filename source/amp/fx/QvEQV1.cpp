/*
 * Filters a stereo block in place through a chain of eight filters, then applies a makeup gain. A
 * changed band is only noted; at the start of the next block followSettings() retunes the filters
 * that can take the change and builds nextChain for the rest. Both chains then play until the
 * newer one has warmed up and faded in, and it becomes the current one. A solo goes the same way,
 * as a set of bands in which one stands alone.
 */
#include "amp/fx/QvEQV1.h"

#include "amp/fx/FxValues.h"
#include "dsp/Decibels.h"

namespace norx
{

namespace
{
constexpr int warmUpSamples = 2205;         // in which new filters settle on the signal

void play (std::array<EqFilter, 8>& chain, int numSamples, float* const* channels)
{
    for (auto& filter : chain)
        filter.processStereo (numSamples, channels);
}
}

QvEQV1::QvEQV1()
{
    bands[0].frequency = 1000.0f;
    bands[0].activated = bands[0].enabled = true;
    makeupGain.reset (sampleRate, fxGlideSeconds);
}

void QvEQV1::rateChanged()
{
    SwitchableAmpProcessor::rateChanged();
    setHistoryRate (sampleRate);
    chainFade.setSampleRate (sampleRate);
    makeupGain.reset (sampleRate, fxGlideSeconds);
    // Filters are built for one sample rate, so the next block makes new ones instead of retuning.
    startsAnew = true;
    soloBand (-1);
    sendChangeMessage();
}

void QvEQV1::reset()
{
    SwitchableAmpProcessor::reset();
    makeupGain.setCurrentAndTargetValue (makeupGain.getTargetValue());
    startsAnew = true;
}

//==============================================================================
void QvEQV1::setMakeupGainDb (float decibels)
{
    if (std::isfinite (decibels))
        makeupGain.setTargetValue (gainFromDecibels (std::clamp (decibels, -18.0f, 18.0f)));
}

void QvEQV1::setBandParameter (int bandIndex, EqBand::Parameter parameter, float value)
{
    auto& band = bands[(std::size_t) bandIndex];
    const auto before = band;
    band.set (parameter, value);

    if (bandIndex == playedSolo && band != before)
    {
        using Parameter = EqBand::Parameter;
        const auto moves =
            parameter == Parameter::frequency || (parameter == Parameter::q && band.type == FilterType::peak);
        // Once moved, the solo counts as moved through other edits, until the band gets another
        // type.
        soloWasMoved = moves || (soloWasMoved && parameter != Parameter::filterType);
    }
    // Ends the solo only if it is still on this band: another thread may have chosen a different
    // one meanwhile.
    if (before.isHeard() && ! band.isHeard())
        soloedBand.compare_exchange_strong (bandIndex, -1);
    isUpToDate = false;
}

//==============================================================================
/** The bands as they are to sound: all that are in use, or one that stands for the soloed one. */
EqBands QvEQV1::getHeardBands() const
{
    auto heard = bands;
    for (auto& band : heard)
        band.keepEdgesApart();

    if (playedSolo < 0)
        return heard;

    const auto solo = (std::size_t) playedSolo;
    EqBands onlySolo;
    onlySolo[solo] = heard[solo].makeSolo();
    if (soloWasMoved)
        onlySolo[solo].order = ResonantButterworth::maxOrder;
    return onlySolo;
}

void QvEQV1::followSettings()
{
    const auto isSwitching = chainFade.isRunning();
    // Any thread may store any number here; 12 becomes 7 and -5 becomes -1, so the index below
    // stays in range.
    const auto solo = std::clamp (soloedBand.load(), -1, (int) bands.size() - 1);
    if (solo != playedSolo)
    {
        playedSolo = solo;
        soloWasMoved = false;
        isUpToDate = false;
    }

    if (isUpToDate && ! startsAnew)
        return;

    const auto heard = getHeardBands();
    if (startsAnew)
    {
        std::transform (heard.begin(), heard.end(), chain.begin(),
                        [this] (const EqBand& band) { return EqFilter (band, sampleRate); });
        chainFade.stop();
        warmUpRemaining = 0;
        startsAnew = false;
        isUpToDate = true;
        return;
    }

    // Goes through all eight even after a misfit, so that the bands that fit keep following their
    // settings.
    const auto tune = [&heard] (Chain& filters) {
        auto allFit = true;
        for (std::size_t i = 0; i < filters.size(); ++i)
        {
            if (filters[i].fits (heard[i]))
                filters[i].tune (heard[i]);
            else
                allFit = false;
        }
        return allFit;
    };

    // What doesn't fit while two chains play waits until one of them has gone.
    const auto currentFits = tune (chain);
    // During a switch nextChain decides, as chain is about to go. A misfit leaves this false, so
    // each block tries again, and the first one after the fade starts another switch.
    isUpToDate = isSwitching ? tune (nextChain) : currentFits;
    if (! isUpToDate && ! isSwitching)
        startSwitching (heard);
}

void QvEQV1::startSwitching (const EqBands& heard)
{
    auto hasNewFilters = false;
    // The copy takes the filters' state along, so untouched bands play on without settling.
    nextChain = chain;
    for (std::size_t i = 0; i < nextChain.size(); ++i)
    {
        if (nextChain[i].fits (heard[i]))
            continue;

        nextChain[i] = EqFilter (heard[i], sampleRate);
        hasNewFilters = hasNewFilters || heard[i].isHeard();
    }

    // When bands only go, nothing new has to settle, and the fade starts at once.
    warmUpRemaining = hasNewFilters ? warmUpSamples : 0;
    chainFade.start();
    isUpToDate = true;
}

bool QvEQV1::isAtRest() const
{
    return ! isEnabled() || (! isCapturing() && isUpToDate && soloedBand == playedSolo && ! chainFade.isRunning());
}

void QvEQV1::run (const Block& block)
{
    // Read once, so that a block is captured both before and after the filters or not at all.
    const auto captures = isCapturing();
    if (captures)
        capture (Side::input, block.numSamples, block.channels);

    followSettings();
    runFilters (block.numSamples, block.channels);

    if (makeupGain.isSmoothing() || makeupGain.getTargetValue() != 1.0f)
        for (int i = 0; i < block.numSamples; ++i)
        {
            const auto gain = makeupGain.getNextValue();
            block.channels[0][i] *= gain;
            block.channels[1][i] *= gain;
        }

    if (captures)
        capture (Side::output, block.numSamples, block.channels);
}

void QvEQV1::runFilters (int numSamples, float* const* channels)
{
    if (! chainFade.isRunning())
        return play (chain, numSamples, channels);

    float* const newChannels[] { newLeft.data(), newRight.data() };
    // Copied before chain plays, since that overwrites the input.
    std::copy_n (channels[0], numSamples, newChannels[0]);
    std::copy_n (channels[1], numSamples, newChannels[1]);
    play (nextChain, numSamples, newChannels);
    play (chain, numSamples, channels);

    // With blocks of 512 samples, four pass unheard and leave 157 of the 2205; the fifth fades in
    // from sample 157 on.
    const auto fadeStart = std::min (warmUpRemaining, numSamples);
    warmUpRemaining -= fadeStart;
    if (fadeStart < numSamples)
        chainFade.process (numSamples, 2, newChannels, channels, fadeStart);
    if (! chainFade.isRunning())
        chain = nextChain;
}

}
