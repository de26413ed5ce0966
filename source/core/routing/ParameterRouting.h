#pragma once

#include "base/engine/QvVoiceCommand.h"
#include "base/parameters/ParameterRouter.h"
#include "core/routing/PendingParameters.h"
#include "core/routing/PlayerSwitches.h"

namespace norx
{

/** What every parameter means: stores the value and hands it to what it drives. Any thread.

    Its table has a row for each parameter that does more than keep its value. Amp section and effects rack have their
    own: their parameters are only marked here, and the audio thread takes them up at the start of its block. */
class ParameterRouting : public ParameterRouter
{
public:
    explicit ParameterRouting (Instrument& i) : instrument (i) {}

    void routeParameterChange (int index, float value) override;
    void sampleRateChanged() override;
    void tempoChanged() override;
    void playerLeft (Borrower) override;

    PendingParameters pendingChanges;

private:
    struct Row;
    static const Row rows[];

    void store (int index, float value);                 // nothing but the value
    void set (int index, float value);                   // as if a player had moved it
    void toggle (int index, bool on, void (PlayerSwitches::*change) (bool));
    void playSequencer (bool on);
    void playTab (bool on);

    void play (const QvVoiceCommand&);                   // at once on the audio thread, else with the next block
    void command (VoiceCommandType);                     // to every voice
    void playWheelNoise (float previous, float next, bool bothSides);

    void setDoubling (bool on);
    void setPitchBend (float bend);
    void setVibrato (float depth);
    void moveHoldPedal();
    void setCapo (int capo);
    void setReach (int logic);
    void moveHand (int frets);
    void tune (int string, float semitones);
    void setCycleMode (int mode);
    void transposeChords (int semitones);
    void chooseTrack (int track);
    void limitVoices();

    Instrument& instrument;
};

}
