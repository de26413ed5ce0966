#include "core/TwLocalPluginController.h"

#include "base/engine/ParameterIndex.h"
#include "tab/player/QvTabPlayer.h"

namespace norx
{

TwLocalPluginController::TwLocalPluginController (QvSamplerEngine& e, ParameterAccess& p) : engine (e), parameters (p)
{
}

TwLocalPluginController::~TwLocalPluginController() = default;

bool TwLocalPluginController::postControlMessage (const ControlMessage& m) noexcept { return controlQueue.push (m); }
bool TwLocalPluginController::postMidiEvent (const QvMidiEvent& e) noexcept { return midiQueue.push (e); }
bool TwLocalPluginController::postPlayedEvent (const QvMidiEvent& e) noexcept { return playedQueue.push (e); }

bool TwLocalPluginController::postVoiceCommand (const QvVoiceCommand& command) noexcept
{
    ControlMessage message;
    message.command = command;
    return postControlMessage (message);
}

void TwLocalPluginController::drainQueues (QvTabPlayer& tabPlayer)
{
    QvMidiEvent event;
    while (midiQueue.pop (event))
        engine.handleMidiEvent (event);

    ControlMessage message;
    while (controlQueue.pop (message))
        perform (message, tabPlayer);

    // Like the host's notes they come last: no mute that was asked for earlier may end them.
    while (playedQueue.pop (event))
        engine.handlePlayedEvent (event);
}

void TwLocalPluginController::perform (const ControlMessage& message, QvTabPlayer& tabPlayer)
{
    using enum ControlMessage::Type;
    if (message.type >= TabPlayOn && ! tabPlayer.hasSong())
        return;

    switch (message.type)
    {
        case VoiceCommand: {
            auto command = message.command;
            engine.executeVoiceCommand (command);
            break;
        }
        case SequencerPlayOn:
        case SequencerPlayOff:
            parameters.setParameterValue (Param::sequencerPlay, message.type == SequencerPlayOn ? 1.0f : 0.0f, true);
            break;

        case TabPlayOn:
        case TabPlayOff:
            parameters.setParameterValue (Param::tabPlay, message.type == TabPlayOn ? 1.0f : 0.0f, true);
            break;

        case TabSeek: tabPlayer.seek (message.seekMeasure, message.seekBeat); break;
        case TabToStart: tabPlayer.seek (0, 0); break;
        case TabPreviousMarker: tabPlayer.seekToMarker (-1); break;
        case TabNextMarker: tabPlayer.seekToMarker (1); break;
        case TabPreviousMeasure: tabPlayer.seekByMeasures (-1); break;
        case TabNextMeasure: tabPlayer.seekByMeasures (1); break;
        case TabToEnd: tabPlayer.seekToEnd(); break;
    }
}

//==============================================================================
void TwLocalPluginController::postEditorUpdate (EditorUpdate update)
{
    pendingUpdates.fetch_or (1u << (int) update, std::memory_order_release);
}

void TwLocalPluginController::setEditorListener (std::function<void (EditorUpdate)> newListener)
{
    editorListener = std::move (newListener);
    pendingUpdates = 0;

    if (editorListener)
        startTimerHz (60);
    else
        stopTimer();
}

void TwLocalPluginController::deliverUpdates()
{
    const auto updates = pendingUpdates.exchange (0, std::memory_order_acquire);
    for (int i = 0; i < numEditorUpdates; ++i)
        if ((updates & (1u << i)) != 0 && editorListener)
            editorListener ((EditorUpdate) i);
}

}
