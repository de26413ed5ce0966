#pragma once

#include "dsp/QvWaveSimple.h"

#include <atomic>

namespace norx
{

/** The display points of the compressor. Each of these sets is a base of its unit: the audio thread feeds every
    history, and whenever inHistoryL's clock says that a point is due, pushes a point of each. */
struct CompressorHistories
{
    static constexpr float pointRate = 75.0f, floorDb = -70.0f;

    /** Set by the editor while it is shown. */
    std::atomic<bool> historiesOn { false };

    QvGRHistory grHistory { pointRate, 44100.0f };
    QvWaveHistory inHistoryL { pointRate, floorDb, 44100.0f }, inHistoryR { pointRate, floorDb, 44100.0f };
    QvWaveHistory outHistoryL { pointRate, floorDb, 44100.0f }, outHistoryR { pointRate, floorDb, 44100.0f };

    void pushPoints();
};

/** The display points of the echo. */
struct EchoHistories
{
    static constexpr float pointRate = 50.0f, floorDb = -200.0f;

    std::atomic<bool> historiesOn { false };

    QvWaveHistory inHistoryL { pointRate, floorDb, 44100.0f }, inHistoryR { pointRate, floorDb, 44100.0f };
    QvWaveSend returnHistoryL { pointRate, floorDb, 44100.0f }, returnHistoryR { pointRate, floorDb, 44100.0f };
    QvWaveHistory reverbSendHistoryL { pointRate, floorDb, 44100.0f };
    QvWaveHistory reverbSendHistoryR { pointRate, floorDb, 44100.0f };

    void pushPoints();
};

/** The display points of the reverb. */
struct ReverbHistories
{
    static constexpr float pointRate = 20.0f, floorDb = -60.0f;

    std::atomic<bool> historiesOn { false };

    QvWaveHistory inHistoryL { pointRate, floorDb, 44100.0f }, inHistoryR { pointRate, floorDb, 44100.0f };
    QvWaveHistory outHistoryL { pointRate, floorDb, 44100.0f }, outHistoryR { pointRate, floorDb, 44100.0f };

    void pushPoints();
};

} // namespace norx
