#pragma once

#include "dsp/QvWaveSimple.h"

#include <tuple>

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

    auto getAll() { return std::tie (grHistory, inHistoryL, inHistoryR, outHistoryL, outHistoryR); }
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

    auto getAll()
    {
        return std::tie (inHistoryL, inHistoryR, returnHistoryL, returnHistoryR, reverbSendHistoryL,
                         reverbSendHistoryR);
    }
};

/** The display points of the reverb. */
struct ReverbHistories
{
    static constexpr float pointRate = 20.0f, floorDb = -60.0f;

    std::atomic<bool> historiesOn { false };

    QvWaveHistory inHistoryL { pointRate, floorDb, 44100.0f }, inHistoryR { pointRate, floorDb, 44100.0f };
    QvWaveHistory outHistoryL { pointRate, floorDb, 44100.0f }, outHistoryR { pointRate, floorDb, 44100.0f };

    auto getAll() { return std::tie (inHistoryL, inHistoryR, outHistoryL, outHistoryR); }
};

//==== what is done to all histories of a set
/** Audio thread. */
template <typename... Histories>
void pushPoints (std::tuple<Histories&...> set)
{
    std::apply ([] (auto&... histories) { (histories.pushPoint(), ...); }, set);
}

/** Display: whether each has a point to pop. They get them one after the other. */
template <typename... Histories>
bool havePoints (std::tuple<Histories&...> set)
{
    return std::apply ([] (auto&... histories) { return ((histories.getNumReady() > 0) && ...); }, set);
}

/** Display: throws away what was measured for an earlier look. Only the reader's end is touched: the audio thread may
    be at the other. */
template <typename... Histories>
void drain (std::tuple<Histories&...> set)
{
    const auto empty = [] (auto& history) {
        while (history.getNumReady() > 0)
            history.popPoint();
    };
    std::apply ([&] (auto&... histories) { (empty (histories), ...); }, set);
}

}
