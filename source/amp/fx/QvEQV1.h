#pragma once

#include "amp/fx/EqFilter.h"
#include "amp/fx/QvEQHistory.h"
#include "amp/nodes/SwitchableAmpProcessor.h"

#include <juce_audio_basics/juce_audio_basics.h>
#include <juce_events/juce_events.h>

namespace norx
{

/** The eight-band equaliser of the effects rack. Set and processed on the audio thread, except where a line says
    otherwise; the base with the spectra is the display's.

    A band glides to new settings. Whatever else changes what is heard (a band comes or goes, gets another type or
    order, is soloed; a band-pass gets other edges) is built as a second set of filters, which settles unheard and then
    fades in. */
class QvEQV1 final : public SwitchableAmpProcessor,
                     public QvEQHistory,
                     public juce::ChangeBroadcaster         // the sample rate has changed
{
public:
    QvEQV1();

    void setBandParameter (int bandIndex, EqBand::Parameter parameter, float value);
    void setMakeupGainDb (float decibels);

    void reset() override;
    /** Whether it plays what was set, and no display watches. */
    bool isAtRest() const;

    /** Any thread: lets only this band's range be heard, or everything with -1. Ends when the band goes, and
        at a new sample rate. */
    void soloBand (int bandIndex) { soloedBand = bandIndex; }
    int getSoloBand() const { return soloedBand; }

private:
    void rateChanged() override;

    using Chain = std::array<EqFilter, std::tuple_size_v<EqBands>>;

    void run (const Block&) override;
    void runFilters (int numSamples, float* const* channels);
    void followSettings();
    void startSwitching (const EqBands& heardBands);
    EqBands getHeardBands() const;

    EqBands bands;
    Chain chain, nextChain;
    bool isUpToDate = false, startsAnew = true;
    std::atomic<int> soloedBand { -1 };
    int playedSolo = -1;
    bool soloWasMoved = false;      // then it is cut out more steeply

    int warmUpRemaining = 0;
    QvCrossFade chainFade { 0.1f, FadeCurve::linear };
    std::array<float, maxBlockSize> newLeft, newRight;
    juce::SmoothedValue<float> makeupGain { 1.0f };
};

}
