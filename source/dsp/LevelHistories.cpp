#include "dsp/LevelHistories.h"

namespace norx
{

namespace
{
template <typename... Histories> void pushAll (Histories&... histories)  { (histories.pushPoint(), ...); }
template <typename... Histories> void resetAll (Histories&... histories) { (histories.reset(), ...); }
} // namespace

void CompressorHistories::pushPoints()     { pushAll (grHistory, inHistoryL, inHistoryR, outHistoryL, outHistoryR); }
void CompressorHistories::resetHistories() { resetAll (grHistory, inHistoryL, inHistoryR, outHistoryL, outHistoryR); }

void EchoHistories::pushPoints()
{
    pushAll (inHistoryL, inHistoryR, returnHistoryL, returnHistoryR, reverbSendHistoryL, reverbSendHistoryR);
}

void EchoHistories::resetHistories()
{
    resetAll (inHistoryL, inHistoryR, returnHistoryL, returnHistoryR, reverbSendHistoryL, reverbSendHistoryR);
}

void ReverbHistories::pushPoints()     { pushAll (inHistoryL, inHistoryR, outHistoryL, outHistoryR); }
void ReverbHistories::resetHistories() { resetAll (inHistoryL, inHistoryR, outHistoryL, outHistoryR); }

} // namespace norx
