#pragma once

#include "base/engine/ParameterAccess.h"
#include "base/parameters/ParameterControl.h"
#include "base/parameters/ParameterTable.h"
#include "base/parameters/ToldValues.h"

#include <juce_audio_processors/juce_audio_processors.h>

#include <array>
#include <atomic>
#include <memory>
#include <vector>

namespace norx
{

class QvParameterList;

/** One setting that the host can automate, a control shows or the state document stores.

    Its value travels as one float: an Int holds a whole number, a Bool 1 or 0. Reading and setting it works on any
    thread without locking or allocating. The four kinds are in QvParamKinds.h. */
class QvParam
{
public:
    QvParam (QvParameterList& owner, const ParameterRow& row);
    virtual ~QvParam() = default;

    //==== value
    /** The one in force. A player may have borrowed the parameter: the host, songs and presets know the user's own. */
    float getValue() const noexcept { return value.load (std::memory_order_relaxed); }
    float getUsersValue() const noexcept { return usersValue; }
    int getInt() const noexcept { return (int) getValue(); }
    bool isOn() const noexcept { return getValue() > 0.5f; }

    /** Stores the value as this kind keeps it (Int: truncated, Bool: on above 0.5) and lets the host know, unless it
        is the host who sets it. Neither routes nor tells the controls: QvParameterList does. */
    void setValue (float newValue);
    void setAndShow (float newValue); // the controls hear of it a moment later

    /** The value at a position 0..1 of the parameter's range. */
    virtual float fromNormalised (float position) const = 0;

    /** The nearest value that a song or preset may hold. */
    float clamp (float newValue) const noexcept;

    //==== players, as in ParameterAccess
    void borrow (float newValue, Borrower);
    void giveBack (Borrower);

    //==== modified: differs from what was last loaded or saved
    bool isModified() const noexcept { return modified; }
    void setModified (bool isNowModified); // false: the present value becomes the saved one
    bool countsForModifiedState() const noexcept { return savedInState && countsAsModified; }

    /** While it lives, the parameter is changed by what plays, and not by the user who edits the sound. */
    class NoEdit
    {
    public:
        explicit NoEdit (QvParam& p) : parameter (p), wasModified (p.modified) {}
        ~NoEdit() { parameter.modified = wasModified; }

    private:
        QvParam& parameter;
        const bool wasModified;
    };

    /** The host's song keeps the value, but the host doesn't see it change. */
    bool isHiddenInSong() const noexcept;

    //==== controls (message thread)
    void addControl (ParameterControl& control); // a control is listed once
    void removeControl (ParameterControl& control);

    /** Tells every control but the source. With a source: message thread. Without one: any thread, and the controls
        hear of it a moment later. */
    void notifyControls (ParameterControl* source = nullptr);

    //==== host
    void beginChangeGesture(); // message thread; unbalanced calls do no harm
    void endChangeGesture();
    juce::RangedAudioParameter* getHostParameter() const noexcept { return hostParameter; }

    /** Called by the host's side of this parameter. What looks like an echo changes nothing unless the host stays with
        it: an echo of the present value follows soon. */
    void hostParameterChanged (float newValue);

    const int index;
    const ParameterKind kind;
    const juce::String name, hostId, description;
    const float minValue;
    std::atomic<float> maxValue; // the tab player adapts that of "T-Track Index" to its song
    const float defaultValue;
    const bool savedInState, opensAtZero, countsAsModified, automatable, resetsToDefault, minusOneWhenOff;

protected:
    virtual float toStoredForm (float newValue) const noexcept = 0;
    virtual std::unique_ptr<juce::RangedAudioParameter> createHostParameter() = 0;

    const bool endsWithUsersOwn;
    QvParameterList& list;
    juce::RangedAudioParameter* hostParameter = nullptr; // the processor owns it

private:
    friend class QvParameterList;
    void tellHost(); // message thread
    void listenToHostAgain(); // audio thread
    void triggerControls (ParameterControl* source);
    void putInForce (float newValue, Borrower);

    std::vector<ParameterControl*> controls;
    std::atomic<float> value { 0.0f }, usersValue { 0.0f }, savedValue { 0.0f };
    Loans<float> loans;
    std::atomic<bool> modified { false }, gestureActive { false };
    std::atomic<bool> hostPending { false }, controlsPending { false }; // still to be told
    std::atomic<bool> hostMayInsist { false };
    ToldValues toldValues;

    // Keep a change from echoing between the two sides: only the thread that is inside one is concerned.
    std::atomic<juce::Thread::ThreadID> settingThread { nullptr }, hostThread { nullptr };
    std::array<std::atomic<juce::Thread::ThreadID>, numBorrowers> borrowingThreads {};
};

}
