#pragma once

#include "base/engine/MidiSource.h"
#include "base/engine/ParameterAccess.h"
#include "base/engine/TempoState.h"
#include "base/parameters/ParameterRouter.h"
#include "base/parameters/QvParam.h"

#include <juce_events/juce_events.h>

#include <array>
#include <set>
#include <span>
#include <string>
#include <unordered_map>

namespace norx
{

/** All parameters by index, and every way of changing one: control, host, MIDI controller, player.

    Each way ends in the router, which the core provides. Changes work on any thread; what the message thread has to
    do about them (tell the host, the controls and the listeners) a timer does there. A change message is sent when
    the modified state changes. */
class QvParameterList : public juce::ChangeBroadcaster, public ParameterAccess, private juce::Timer
{
public:
    explicit QvParameterList (std::span<const ParameterRow> rows);
    ~QvParameterList() override;

    //==== parameters
    int getNumParameters() const noexcept { return (int) parameters.size(); }
    QvParam& operator[] (int index) const { return *parameters[(size_t) index]; }
    QvParam* getParameter (int index) const noexcept;           // null outside the table
    int findParameter (const juce::String& name) const;         // whatever its letter case; -1: there is none

    /** The user's value as state documents store it: some switches read -1 when off. 0 outside the table. */
    float getValue (int index) const;

    //==== changing them; an index outside the table does nothing
    void setRouter (ParameterRouter* newRouter) noexcept { router = newRouter; }

    /** Stores the value and lets the instrument act on it. Tells no control and leaves the modified state alone. */
    void routeParameterChange (int index, float value);

    /** Message thread: a control changed its parameter; the others that show it are told. */
    void setParameterFromControl (int index, float value, ParameterControl* source);

    float parameterValue (int index) const override;
    void setParameterValue (int index, float value, bool notify) override;
    void setMaximum (int index, float value) override { parameters[(size_t) index]->maxValue = value; }
    float fromNormalised (int index, float position) const override;
    void controllerMoved (int slot, float normalisedValue, bool fromHost) override;
    void borrow (int index, float value, Borrower) override;
    void giveBack (Borrower) override;
    float usersValue (int index) const override;
    void controllerLeft (int slot) override;

    /** Routes every default, offers the automatable parameters to the host and starts the timer. Once, while the
        processor is built. */
    void applyAllParameters (juce::AudioProcessor& processor);

    /** Any thread but the audio thread: makes many changes, and tells the host of them before it returns. The timer
        stays out meanwhile. On Linux it runs beside the host's own thread, and an old value that it is just telling
        would come back from the host and replace the new one.
        The song doesn't count as changed: it may be the host that restores it. Whoever loads a preset says so after. */
    void changeTogether (const std::function<void()>& makeChanges);

    /** Audio thread, once for each block of the host: by blocks the parameters know an echo of what the host was told
        from automation. */
    void beginBlock();
    unsigned getBlockCount() const noexcept { return blockCount; }

    void beginChangeGesture (int index); // around the drag of a control
    void endChangeGesture (int index);

    //==== controls (message thread)
    /** For controls that watch several parameters; the others are added to their parameter. */
    void registerMultiControl (ParameterControl& control, std::set<int> indices);
    void unregisterMultiControl (ParameterControl& control);
    void notifyMultiControls (ParameterControl* source, int index);

    /** Without an open editor, changes that don't come from a control leave the modified state alone. */
    void setEditorOpen (bool isOpen) noexcept { editorOpen = isOpen; }

    /** Does at once what the timer does 30 times a second: for whoever can't wait, such as a state that has just
        been loaded. */
    void deliverPendingChanges();

    //==== tempo: the record for all clocks, and the way to change it (audio thread)
    TempoState tempo;
    void setTempo (double bpm, int numerator, int denominator);
    void setSampleRate (double newRate);

    struct HostTempo
    {
        double bpm;
        int numerator, denominator;
    };

    /** Any thread: what setTempo took last. Numerator and denominator always belong together. */
    HostTempo getHostTempo() const noexcept;

    //==== MIDI controllers: parameter index by MidiSource, -1 for none
    using ControllerMap = std::array<std::atomic<int>, MidiSource::count>;
    ControllerMap ccMap, savedCcMap;
    std::atomic<int> learnTarget { -1 }; // takes the next controller that moves

    //==== modified state
    bool isModified() const noexcept { return parametersModified || ccMapModified || contentModified || riffModified; }

    void updateModifiedState (int index);
    void updateCcMapModified(); // after every edit of ccMap
    void markContentModified(); // riff, patterns or pickup have changes that no preset holds
    void setRiffModified (bool); // the same for edits of the riff, which its history can take back
    void clearModifiedFlags(); // after loading or saving; leaves the controllers' flag alone

    /** Any thread: the user has changed something that the host's song keeps, but no parameter that the host sees. The
        host is told soon, or it would close the song without asking. */
    void songChanged() noexcept
    {
        songChangePending = true;
        requestDelivery();
    }

private:
    friend class QvParam;

    struct MultiControl
    {
        ParameterControl* control;
        std::set<int> indices;
    };

    struct TimeSignature
    {
        int numerator, denominator;
    };
    static_assert (std::atomic<TimeSignature>::is_always_lock_free);

    void createHostParameters (juce::AudioProcessor& processor);
    void requestDelivery() noexcept { deliveryPending = true; }
    void sendChangeSoon() noexcept;
    void timerCallback() override { deliverPendingChanges(); }

    std::vector<std::unique_ptr<QvParam>> parameters;
    std::unordered_map<std::string, int> indexOfName; // names in lower case
    std::vector<MultiControl> multiControls;
    juce::CriticalSection deliveryLock;
    ParameterRouter* router = nullptr;
    juce::AudioProcessor* plugin = nullptr;
    std::atomic<bool> parametersModified { false }, ccMapModified { false };
    std::atomic<bool> contentModified { false }, riffModified { false };
    std::atomic<bool> editorOpen { false }, deliveryPending { false };
    std::atomic<bool> changeMessagePending { false }, songChangePending { false }, hostMayInsist { false };
    std::atomic<unsigned> blockCount { 0 };
    std::atomic<double> hostBpm { tempo.tempo };
    std::atomic<TimeSignature> hostSignature { { tempo.timeSignatureNumerator, tempo.timeSignatureDenominator } };
};

}
