#include "dsp/LevelHistories.h"

namespace norx
{

namespace
{
template <typename... Histories> void pushAll (Histories&... histories) { (histories.pushPoint(), ...); }
} // namespace

void CompressorHistories::pushPoints()     { pushAll (grHistory, inHistoryL, inHistoryR, outHistoryL, outHistoryR); }

void EchoHistories::pushPoints()
{
    pushAll (inHistoryL, inHistoryR, returnHistoryL, returnHistoryR, reverbSendHistoryL, reverbSendHistoryR);
}

void ReverbHistories::pushPoints()     { pushAll (inHistoryL, inHistoryR, outHistoryL, outHistoryR); }

} // namespace norx
