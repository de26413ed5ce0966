#pragma once

#include "base/BoundedQueue.h"
#include "base/engine/EditorUpdate.h"
#include "base/engine/ParameterAccess.h"
#include "sampler/QvSamplerEngine.h"

#include <juce_events/juce_events.h>

namespace norx
{

class QvTabPlayer;

/** What the editor and other threads ask of the audio thread: a voice command, or one of the players' buttons. */
struct ControlMessage
{
    // clang-format off
    enum class Type
    {
        VoiceCommand = 0,
        SequencerPlayOn = 6, SequencerPlayOff = 7,
        TabPlayOn = 18, TabPlayOff, TabSeek, TabToStart, TabPreviousMarker, TabPreviousMeasure, TabNextMeasure,
        TabNextMarker, TabToEnd
    };
    // clang-format on

    Type type = Type::VoiceCommand;
    QvVoiceCommand command;                  // for VoiceCommand
    int seekMeasure = -1, seekBeat = -1;     // for TabSeek
};

/** Carries messages between the threads: MIDI events and commands to the audio thread, update flags to the editor. */
class TwLocalPluginController : public EditorUpdates, private juce::Timer
{
public:
    TwLocalPluginController (QvSamplerEngine&, ParameterAccess&);
    ~TwLocalPluginController() override;

    //==== any thread; neither locks nor allocates. False: the queue is full, the message is lost
    bool postControlMessage (const ControlMessage&) noexcept;
    bool postVoiceCommand (const QvVoiceCommand&) noexcept;
    bool postMidiEvent (const QvMidiEvent&) noexcept;
    bool postPlayedEvent (const QvMidiEvent&) noexcept;     // a key on the screen: it counts as one of the host's
    void postEditorUpdate (EditorUpdate update) override;

    /** Audio thread, at the start of every block: MIDI events, commands, then played keys, each in their order. */
    void drainQueues (QvTabPlayer&);

    /** Message thread: who hears the updates, or none. What was posted before is forgotten. */
    void setEditorListener (std::function<void (EditorUpdate)> newListener);

    /** Message thread: tells now what the timer would tell within a frame. */
    void deliverUpdates();

private:
    void perform (const ControlMessage&, QvTabPlayer&);
    void timerCallback() override { deliverUpdates(); }

    QvSamplerEngine& engine;
    ParameterAccess& parameters;
    BoundedQueue<ControlMessage, 1024> controlQueue;
    BoundedQueue<QvMidiEvent, 1024> midiQueue, playedQueue;
    std::atomic<std::uint32_t> pendingUpdates { 0 };       // one bit an update
    std::function<void (EditorUpdate)> editorListener;
};

}
