#pragma once

#include "amp/nodes/AmpProcessor.h"

#include <array>
#include <memory>

#include <juce_core/juce_core.h>

namespace norx
{

class TriodeTables;

/** The rectifier amplifier: three channels of simulated tube circuits, one of which plays. Processed and set on the
    audio thread, or on another one while processing is suspended. */
class QvGuitarAmpDouble final : public AmpProcessor
{
public:
    QvGuitarAmpDouble();
    ~QvGuitarAmpDouble() override;

    /** 0 is the channel that plays (0 to 2). Then come gain, master, mode, treble, bass, mid and presence of channel 3
        (1 to 7), of channel 2 (8 to 14) and of channel 1 (15 to 21). Knobs run from 0 to 10; the modes are Push and
        Clean in channel 1, Modern, Vintage and Raw in the others. Other indices and values that are not finite are
        ignored. */
    void setParameter (int index, float value);

    /** Call it when this amplifier is chosen, from any thread but the audio thread: it starts to load the triode tables
        in the background, and returns at once. The amplifier plays without them, at more cost. */
    void loadTables();

    /** While a host renders offline every sample is solved, so that two renders are equal. */
    void setNonRealtime (bool isNonRealtime)  { nonRealtime = isNonRealtime; }

    void processStereo (int numSamples, float* const* channels) override;
    void processMono (int numSamples, float* samples) override;

    /** A new rate builds all circuits anew, keeping every setting. Not while processing. */
    void setSampleRate (float rate) override;
    void reset() override;

private:
    struct Channels;

    void build (float rate);
    void apply (int index);
    void chooseTables() noexcept;

    std::array<float, 22> values;
    juce::SharedResourcePointer<TriodeTables> tables;
    std::unique_ptr<Channels> channels;
    bool nonRealtime = false;
};

}
