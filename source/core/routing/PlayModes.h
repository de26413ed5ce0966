#pragma once

#include <atomic>

namespace norx
{

struct Instrument;

/** Strum mode and the three players. At most one of strum sequencer, riff and tab plays; the sequencer turns strum mode
    on, the riff turns it off. Any thread. */
class PlayModes
{
public:
    explicit PlayModes (Instrument& i) : instrument (i) {}

    void setStrumMode (bool on);
    void setSequencerPlay (bool on);
    void setRiffPlay (bool on);
    void setTabPlay (bool on);

    /** The values that "Play Mode" and "Auto Legato" return to when the riff stops. */
    int getSavedPlayMode() const noexcept        { return savedPlayMode; }
    int getSavedAutoLegato() const noexcept      { return savedAutoLegato; }

private:
    bool isOn (int parameter) const;
    void store (int parameter, bool on);
    void endRiff();
    void endTab();

    Instrument& instrument;
    std::atomic<int> savedPlayMode { 0 }, savedAutoLegato { 0 };
};

}
