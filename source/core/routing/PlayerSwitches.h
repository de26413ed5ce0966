#pragma once

namespace norx
{

struct Instrument;

/** Strum mode and the three players. At most one of strum sequencer, riff and tab plays; the sequencer turns strum mode
    on, the riff turns it off. Any thread. */
class PlayerSwitches
{
public:
    explicit PlayerSwitches (Instrument& i) : instrument (i) {}

    void setStrumMode (bool on);
    void setSequencerPlay (bool on);
    void setRiffPlay (bool on);
    void setTabPlay (bool on);

    /** The audio thread starts the tab, or lets it go on at its new tempo: at once, or with its next block. */
    void startTab();
    void retimeTab();

    /** How many of the host's quarter notes one of the tab's lasts. */
    double getTabPeriod() const;

    /** The on-screen keyboard colours its keys by what they do now. */
    void colourKeyboard();

private:
    bool isOn (int parameter) const;
    void store (int parameter, bool on);
    void requireStrumMode (bool on);
    void endRiff();
    void endTab();

    Instrument& instrument;
};

}
