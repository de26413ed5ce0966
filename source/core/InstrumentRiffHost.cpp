/*
 * Answers the riffer's questions from the instrument's parameters, engine and processor, and
 * passes its events on to the controller. It also makes the object that renders a riff offline:
 * while that exists, the processor is suspended, the players are off and some parameters are
 * borrowed. Its destructor gives all this back, so its lifetime is the export's.
 */
#include "core/InstrumentRiffHost.h"

#include "base/NoteNames.h"
#include "core/Instrument.h"
#include "core/QvPluginExtAPI.h"

namespace norx
{

namespace
{
class RiffRender : public RiffHost::OfflineRender
{
public:
    // The processor is suspended first, since the rest does the audio thread's work.
    // finishChanges() comes last, so that the switches and borrowed values are in force before the
    // first render().
    RiffRender (Instrument& i, QvPluginExtAPI& p) : instrument (i), processor (p)
    {
        processor.setSuspended (true);
        // Must be noted before the loop below turns the tab off.
        instrument.tabWaitsForHost = parameters.parameterOn (Param::tabPlay);
        for (const auto player : { Param::riffPlay, Param::sequencerPlay, Param::tabPlay })
            parameters.setParameterValue (player, 0.0f, true);
        silence();                                   // the players give back what they had changed

        // Held at zero for the export, so the user's play mode and bends don't colour it; the
        // destructor gives them back.
        for (const int index : { Param::playMode, Param::autoLegato, Param::strumToggle, Param::pitchBend })
            parameters.borrow (index, 0.0f, Borrower::riff);

        instrument.engine.resetRoundRobin();
        instrument.isExporting = true;
        instrument.finishChanges();
    }

    ~RiffRender() override
    {
        // Cleared before silence(), which has to end notes, as nothing may do while an export is
        // marked as running.
        instrument.isExporting = false;
        for (const auto who : { Borrower::riff, Borrower::controllerLanes })
            parameters.giveBack (who);
        silence();
        instrument.finishChanges();                  // the export's reverb doesn't ring into the host's song
        // Set while the processor is still suspended, so that the host's next block finds the
        // request.
        instrument.riffWaitsForHost = followedHost;
        processor.setSuspended (false);
    }

    void render (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi) override
    {
        processor.continueOffline (audio, midi);
    }

private:
    // Leaves nothing sounding, before the export and after it. The requests are only queued; the
    // short render of 512 samples lets them take effect before everything is muted.
    void silence()
    {
        instrument.controlModule.requestClearPendingNotes();
        instrument.engine.queueStopAllClocks();
        instrument.controller.postMidiEvent (QvMidiEvent::controller (StrumMark::controller, StrumMark::end));

        // First what was released makes its noises, then all of it fades.
        juce::AudioBuffer<float> unheard (2, 512);
        processor.renderOffline (unheard, {});
        instrument.controller.postVoiceCommand ({ VoiceCommandType::MuteAll, {} });
        // Half a second for the fade: 24000 samples at 48000 Hz.
        unheard.setSize (2, (int) instrument.riffHost.getHostSampleRate() / 2);
        processor.continueOffline (unheard, {});
    }

    Instrument& instrument;
    QvPluginExtAPI& processor;
    MoxParameterList& parameters = instrument.parameters;
    // Members are initialised before the constructor's body runs, so this tells how the riffer was
    // before it was switched off.
    const bool followedHost = instrument.riffer.isFollowingHost();
};
}

std::array<int, 6> InstrumentRiffHost::getOpenStringPitches() const
{
    const auto& parameters = instrument.parameters;
    std::array<int, 6> pitches;
    // A string whose open note is 40, with its tuner at -2, gives 38. The cast drops fractions of
    // a semitone.
    for (int string = 0; string < (int) pitches.size(); ++string)
        pitches[(size_t) string] = openStringNotes[string] + (int) parameters.usersValue (Param::tuner + string);
    return pitches;
}

int InstrumentRiffHost::midiChannelForString (int string) const
{
    // Channels are stored from 0 and handed out from 1.
    return instrument.parameters.performance.midiGuitarChannels[(size_t) string] + 1;
}

std::array<int, 3> InstrumentRiffHost::getVelocityLayers() const
{
    const auto& loudestFirst = instrument.engine.getVelocityLayerThresholds();
    // The engine lists the loudest layer first, the riffer gets the softest first.
    return { loudestFirst[2], loudestFirst[1], loudestFirst[0] };
}

RiffHost::Timing InstrumentRiffHost::getHostTiming() const
{
    const auto tempo = instrument.parameters.getHostTempo();
    return { tempo.bpm, tempo.numerator, tempo.denominator };
}

int InstrumentRiffHost::getHandPosition() const { return instrument.parameters.performance.capoPosition; }
double InstrumentRiffHost::getHostSampleRate() const { return processor.getRenderRate(); }
bool InstrumentRiffHost::isNonRealtime() const { return processor.isNonRealtime(); }

void InstrumentRiffHost::riffWasChanged()
{
    // A new riff needs no file of its own, but the sound's holds another.
    auto& riffer = instrument.riffer;
    instrument.parameters.setRiffModified (! riffer.getRiff().isSaved() || riffer.getEditCommands().isRiffNew());
    instrument.parameters.songChanged();
}

void InstrumentRiffHost::postVoiceCommand (const QvVoiceCommand& c) { instrument.controller.postVoiceCommand (c); }
void InstrumentRiffHost::postMidiEvent (const QvMidiEvent& event) { instrument.controller.postMidiEvent (event); }
void InstrumentRiffHost::postEditorUpdate (EditorUpdate update) { instrument.controller.postEditorUpdate (update); }

std::unique_ptr<RiffHost::OfflineRender> InstrumentRiffHost::beginOfflineRender()
{
    return std::make_unique<RiffRender> (instrument, processor);
}

}
