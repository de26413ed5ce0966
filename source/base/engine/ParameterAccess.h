#pragma once

#include "base/engine/Loans.h"

namespace norx
{

/** Parameters as the engine rooms see them: by index, as one float. The parameter list implements it. */
class ParameterAccess
{
public:
    virtual ~ParameterAccess() = default;

    /** The value that is in force: Int parameters as their number, Bool parameters as 1 or 0. Any thread, no lock. */
    virtual float parameterValue (int index) const = 0;

    /** Changes a parameter through the one change router, from any thread. With notify the bound controls and the
        host are told (never synchronously on the audio thread). */
    virtual void setParameterValue (int index, float value, bool notify) = 0;

    /** For a choice among what is loaded: its last value. */
    virtual void setMaximum (int index, float value) = 0;

    /** The value that a normalised position (0..1) of this parameter stands for. */
    virtual float fromNormalised (int index, float position) const = 0;

    /** A MIDI controller moved: learns the assignment that a window waits for, or sets the assigned parameter. Those
        of a riff only borrow it. Slots are counted in MidiSource.h. */
    virtual void controllerMoved (int slot, float normalisedValue, bool fromHost) = 0;

    //==== any thread, no lock
    /** Puts a player's value in force. Songs, presets and the host go on knowing the user's own, which comes back when
        nobody borrows the parameter any more. What user or host choose meanwhile takes its place. */
    virtual void borrow (int index, float value, Borrower) = 0;

    /** All that the player has borrowed, its articulation included. */
    virtual void giveBack (Borrower) = 0;
    virtual float usersValue (int index) const = 0;

    /** A riff's lane has nothing to say at the place where play goes on: the slot's parameter is given back. */
    virtual void controllerLeft (int slot) = 0;

    int parameterInt (int index) const { return (int) parameterValue (index); }
    bool parameterOn (int index) const { return parameterValue (index) > 0.5f; }
};

}
