#pragma once

#include "amp/models/rectifier/CircuitStates.h"
#include "amp/models/rectifier/RectifierChannel.h"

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

    /** Channels count from 1, as on the panel. One out of range becomes the nearest. */
    void selectChannel (int number);

    /** The modes are Push and Clean in channel 1, Modern, Vintage and Raw in the others. A new sample rate builds the
        channels anew: don't keep the reference. */
    RectifierChannel& channel (int number);

    /** Call it when this amplifier is chosen, from any thread but the audio thread: it starts to load the triode tables
        in the background, and returns at once. The amplifier plays without them, at more cost. */
    void loadTables();

    /** While a host renders offline every sample is solved, so that two renders are equal. */
    void setNonRealtime (bool isNonRealtime) { nonRealtime = isNonRealtime; }

    void process (const Block&) override;

    void reset() override;

private:
    /** Builds all circuits anew, keeping every setting. */
    void rateChanged() override;

    struct Channels;

    void chooseTables() noexcept;

    juce::SharedResourcePointer<CircuitStates> states; // kept for the next instance and the next rate
    juce::SharedResourcePointer<TriodeTables> tables;
    std::unique_ptr<Channels> channels;
    bool nonRealtime = false;
};

}
