#pragma once

#include "base/Handover.h"
#include "base/engine/EngineAccess.h"
#include "base/engine/FixedList.h"
#include "base/engine/KeySwitches.h"
#include "base/engine/ParameterAccess.h"

#include <memory>

namespace norx
{

/** Base of the clocks by which an editor lets a chord or a stroke sound: one object for all previews of a kind, so that
    the engine never holds one that is gone.

    The message thread sets the next preview and queues a start with a period of one tick (multiplier 1/480); a start
    while one runs replaces it. Every key that the preview pressed is released when it ends. */
template <typename Preview>
class PreviewClock : public QvClock
{
public:
    PreviewClock (EngineAccess& e, ParameterAccess& p, Borrower who) : engine (e), parameters (p), borrower (who) {}

    /** Message thread. */
    void setPreview (std::unique_ptr<Preview> next)
    {
        previews.publish (std::move (next));
        playing = true;
    }

    /** Any thread: a preview sounds, or is about to. */
    bool isPlaying() const { return playing; }

    void start (double newPeriod, double newMultiplier, const double* newStep, double newStart, bool fireAtStart,
                bool deleteWhenDone) override
    {
        if (active)
        {
            stop();
            muteAll();
        }
        previews.update();
        playing = true;
        QvClock::start (newPeriod, newMultiplier, newStep, newStart, fireAtStart, deleteWhenDone);
    }

    void stop() override
    {
        QvClock::stop();
        playing = false;
        for (const int note : pressed)
            send (QvMidiEvent::noteOff (note, 80));
        pressed.clear();
        parameters.giveBack (borrower);
    }

protected:
    const Preview* preview() const { return previews.get(); }

    void press (int string, int note, int velocity)
    {
        tapKey (KeySwitch::ofString (string), KeySwitch::ofString (string), 30);
        send (QvMidiEvent::noteOn (note, velocity));
        pressed.push (note);
    }

    void release (int note)
    {
        if (const auto* place = pressed.find ([note] (int n) { return n == note; }))
            pressed.take (place);
        send (QvMidiEvent::noteOff (note, 80));
    }

    void tapKey (int note, int velocity, int offVelocity = 80)
    {
        send (QvMidiEvent::noteOn (note, velocity));
        send (QvMidiEvent::noteOff (note, offVelocity));
    }

    void send (QvMidiEvent event)
    {
        event.player = borrower;
        engine.handleMidiEvent (event);
    }

    void borrow (int parameter, float value) { parameters.borrow (parameter, value, borrower); }

    void muteAll() { engine.sendToAllVoices (VoiceCommandType::MuteAll); }

    EngineAccess& engine;

private:
    ParameterAccess& parameters;
    const Borrower borrower;
    Handover<Preview> previews;
    FixedList<int, 16> pressed;
    std::atomic<bool> playing { false };
};

}
