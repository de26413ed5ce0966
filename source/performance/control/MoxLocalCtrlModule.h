#pragma once

#include "base/engine/QvControlModule.h"
#include "performance/control/NotePlacer.h"
#include "performance/control/StrumKeys.h"

#include <functional>

namespace norx
{

/** The guitarist: turns every MIDI event into what hands on a guitar would do.

    Reads the key switches, finds string and fret, remembers what sounds and gives the engine one voice command for
    each event. Audio thread only, except where a line says otherwise. */
class MoxLocalCtrlModule : public QvControlModule
{
public:
    MoxLocalCtrlModule (EngineAccess&, ParameterAccess&, PerformanceState&, const TempoState&, EditorUpdates&,
                        QvStrummer&, ChordShape& detectedChord);

    void beginBlock (int numSamples) override;
    void endBlock (int numSamples) override;
    QvVoiceCommand processMidiEvent (QvMidiEvent&) override;
    QvMidiEvent deriveSecondEvent (const QvMidiEvent&, const QvVoiceCommand&) override;
    void prepareVoiceCommand (QvVoiceCommand&) override;
    void zoneStarted() override;

    /** Any thread: forget the held keys at the start of the next block; strum mode was switched. */
    void requestClearPendingNotes() { clearRequested = true; }
    void clearPendingNotes();

    /** Audio thread: the next note finds its own string. */
    void freeString() { hand.freeString(); }

    /** Any thread: the router calls these when capo, tuning or the hand's reach change. */
    void setCapoPosition (int fret) { hand.setHandPosition (fret); }
    void setArticulationMode (ArticulationMode m) { hand.setArticulationMode (m); }
    void giveBackArticulation (Borrower player) { hand.giveBackArticulation (player); }

    /** Called at the start of every chunk: the riff player takes up its changes there. */
    std::function<void()> onBeginBlock;

private:
    void noteOn (QvMidiEvent&, QvVoiceCommand&);
    void noteOff (const QvMidiEvent&, QvVoiceCommand&);
    void playInNormalMode (QvMidiEvent&, QvVoiceCommand&);
    void playArticulationKey (const QvMidiEvent&);
    void playCapoKey (int key, int velocity, QvVoiceCommand&);
    void passToControllers (const QvMidiEvent&);
    void handleMuteController (int value);
    bool isStrumming() const { return context.isOn (Param::strumToggle); }
    bool isStrumKey (const QvMidiEvent&) const;

    GuitarContext context;
    GuitarHand hand;
    SoundingNotes notes;
    NotePlacer placer;
    StrumKeys strumKeys;

    struct DoubledNote
    {
        int note, second;
    };
    FixedList<DoubledNote, 64> doublingPairs;
    int lastSustainOrMuteKey = -1, capoSetNote = -1;
    std::atomic<bool> clearRequested { false };
};

}
