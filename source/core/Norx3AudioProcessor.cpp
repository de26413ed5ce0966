#include "core/Norx3AudioProcessor.h"

#include "base/Language.h"
#include "base/PitchRatioTable.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "base/files/UntrustedXml.h"

namespace norx
{

std::atomic<int> Norx3AudioProcessor::instanceCount { 0 };

Norx3AudioProcessor::Norx3AudioProcessor (EditorFactory factory)
    : QvPluginExtAPI (BusesProperties()
                          .withInput ("Input", juce::AudioChannelSet::stereo(), true)
                          .withOutput ("Output", juce::AudioChannelSet::stereo(), true)),
      editorFactory (factory), instrument (*this, getSampleCacheFrames())
{
    buildPitchRatioTable();
    generatedMidi.ensureSize (1 << 16);
    instrument.libraries.onLoadingChanged = [this] { sendChangeMessage(); };

    instrument.parameters.applyAllParameters (*this);
    const juce::ScopedLock sl (instrument.standInLock);
    instrument.parameters.changeTogether ([this] { loadStartUpState(); });
    ++instanceCount;
}

Norx3AudioProcessor::~Norx3AudioProcessor() { --instanceCount; }

void Norx3AudioProcessor::loadStartUpState()
{
    presets.loadDefaults();
    state.chooseStartUpTab();
    instrument.parameters.clearModifiedFlags();
}

void Norx3AudioProcessor::finishStartUp()
{
    const juce::ScopedLock sl (instrument.standInLock);
    if (std::exchange (isStartUpFinished, true))
        return;

    setLanguageByName (getPreference ("Language"));
    instrument.libraries.begin();
    instrument.parameters.changeTogether ([this] { state.loadStartUpTab(); });
}

//==============================================================================
void Norx3AudioProcessor::prepareToPlay (double sampleRate, int longestBlock)
{
    finishStartUp();
    const juce::ScopedLock sl (instrument.standInLock);
    if (instrument.isExporting && std::floor (sampleRate) == hostRate)
    {
        // The export goes on untouched, and the host's next block begins in silence.
        wasSwitchedOff = true;
        return instrument.engine.setLongestBlock (longestBlock);
    }

    hostRate = std::floor (sampleRate);
    converter = std::make_unique<SRCRenderer> (instrument.engine, hostRate);
    instrument.prepare (converter->getEngineRate());
    {
        const Instrument::AudioBlock block (instrument);
        fallSilent();
    }
    if (isNonRealtime())
        instrument.finishChanges();                  // an export doesn't lose its beginning
    else
        instrument.engine.setLongestBlock (longestBlock);
    instrument.prepared = true;
}

void Norx3AudioProcessor::processBlock (juce::AudioBuffer<float>& audio, juce::MidiBuffer& midi)
{
    if (isSuspended() || converter == nullptr)
        return;

    const juce::ScopedNoDenormals noDenormals;
    const Instrument::AudioBlock block (instrument);
    beginBlock();
    const auto numSamples = audio.getNumSamples();
    instrument.isBypassed = false;

    auto position = getPlayHead() != nullptr ? getPlayHead()->getPosition() : HostTransport::Position();
    const auto beforeLoopEnd = transport.getSamplesBeforeLoopEnd (position, numSamples, hostRate);
    const auto play = [&] (int start, int length, const juce::MidiBuffer& incoming) {
        juce::AudioBuffer<float> part (audio.getArrayOfWritePointers(), audio.getNumChannels(), start, length);
        instrument.engine.playLeftOverEvents();
        transport.follow (position, length, hostRate, generatedMidi);
        instrument.applyPendingChanges();
        renderBlock (part, incoming);

        if (start == 0)
            midi.clear();
        if (instrument.sendsMidi)
            midi.addEvents (instrument.engine.midiOut, 0, length, start);
        instrument.engine.midiOut.clear();
    };

    play (0, beforeLoopEnd, midi);                   // the engine keeps the events that lie beyond
    if (beforeLoopEnd < numSamples)
    {
        transport.returnToLoopStart (position);
        play (beforeLoopEnd, numSamples - beforeLoopEnd, {});
    }
}

void Norx3AudioProcessor::beginBlock()
{
    instrument.parameters.beginBlock();
    if (wasSwitchedOff)
        fallSilent();

    const auto offline = isNonRealtime();
    instrument.engine.setDeadline (offline ? HostPace::forever : pace.getDeadline());
    instrument.soundPath.setOffline (offline);
    if (offline && instrument.libraries.isLoading())
    {
        const HostPace::Pause pause;
        instrument.libraries.waitUntilLoaded();      // the song may have been opened a moment ago
    }
}

void Norx3AudioProcessor::renderBlock (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi)
{
    instrument.engine.beginHostBlock (audio.getNumSamples());
    instrument.takeUpStops();
    instrument.controller.drainQueues (instrument.tabPlayer);        // first: a capo's mute ends no note that follows
    addEvents (midi);
    addEvents (generatedMidi, Borrower::controllerLanes);        // the riff's
    generatedMidi.clear();
    converter->render (audio);
    instrument.riffEventsAreQueued = false;
}

void Norx3AudioProcessor::addEvents (const juce::MidiBuffer& midi, std::optional<Borrower> player)
{
    for (const auto message : midi)
    {
        if ((message.numBytes != 2 && message.numBytes != 3)
            || (instrument.isBypassed && ! movesWheelOrPedal (message)))
            continue;

        QvMidiEvent event;
        event.byteCount = message.numBytes;
        event.status = message.data[0] & 0xf0;
        event.channel = message.data[0] & 0x0f;
        event.data1 = message.data[1] & 0x7f;
        event.data2 = message.numBytes == 3 ? message.data[2] & 0x7f : 0;
        event.samplePosition = message.samplePosition;
        event.player = player;
        event.generated = player.has_value();
        event.channelNamesString = ! player;
        instrument.engine.addEvent (event);
        if (! player && (event.isNoteOn() || event.isNoteOff()))
            instrument.keyboard.noteWasPlayed (event.data1, event.isNoteOn());
    }
}

/** By what the controller is assigned to: a pedal may also start a player. */
bool Norx3AudioProcessor::movesWheelOrPedal (const juce::MidiMessageMetadata& message) const
{
    const int status = message.data[0] & 0xf0, number = message.data[1] & 0x7f;
    const int slot = MidiSource::ofMessage (status, number);
    const int parameter = slot >= 0 ? instrument.parameters.ccMap[(size_t) slot].load() : -1;
    return parameter == Param::pitchBend || parameter == "M-Vibrato"_param || parameter == Param::holdPedal;
}

void Norx3AudioProcessor::processBlockBypassed (juce::AudioBuffer<float>& audio, juce::MidiBuffer& midi)
{
    if (converter == nullptr)
        return;

    const Instrument::AudioBlock block (instrument);
    beginBlock();
    if (! instrument.isBypassed.exchange (true))
    {
        // What sounds fades within this block, and nothing begins in it.
        transport.hostStopped();
        renderBlock (audio, {});
        audio.applyGainRamp (0, audio.getNumSamples(), 1.0f, 0.0f);
        addEvents (midi);
        return fallSilent();
    }
    instrument.takeUpStops();                        // who is stopped gives back now what it had changed
    addEvents (midi);
    instrument.engine.playLeftOverEvents (true);
    converter->skip (audio.getNumSamples());
    audio.clear();                                   // a host may hand over what lay in memory
}

void Norx3AudioProcessor::fallSilent()
{
    wasSwitchedOff = false;
    instrument.engine.playLeftOverEvents (true);
    transport.hostStopped();
    instrument.engine.endVoices();
    instrument.soundPath.reset();
    converter->reset();
    for (int note = 0; note < 128; ++note)
        instrument.keyboard.noteWasPlayed (note, false);
}

//==============================================================================
void Norx3AudioProcessor::setSuspended (bool on)
{
    // Counted: one who resumes doesn't let the audio thread into another's work.
    const juce::ScopedLock sl (getCallbackLock());
    suspensions += on ? 1 : -1;
    suspendProcessing (suspensions > 0);
}

void Norx3AudioProcessor::applyState (const juce::XmlElement& document, StateDocument::Keeper keeper)
{
    setSuspended (true);
    {
        const juce::ScopedLock sl (instrument.standInLock);
        instrument.parameters.changeTogether ([&] { state.loadStateXml (document, keeper); });
        if (isNonRealtime())
            instrument.finishChanges();
    }
    setSuspended (false);
}

void Norx3AudioProcessor::getStateInformation (juce::MemoryBlock& destination)
{
    copyXmlToBinary (*state.createStateXml (StateDocument::Keeper::song), destination);
}

void Norx3AudioProcessor::setStateInformation (const void* data, int size)
{
    // What copyXmlToBinary writes: a mark, the text's length, the text. The song may be a stranger's.
    constexpr juce::uint32 mark = 0x21324356;
    constexpr int headerSize = 8;
    const auto* bytes = static_cast<const char*> (data);
    if (size <= headerSize || juce::ByteOrder::littleEndianInt (bytes) != mark)
        return;

    const auto length = juce::jlimit (0, size - headerSize, (int) juce::ByteOrder::littleEndianInt (bytes + 4));
    const std::string text (bytes + headerSize, (size_t) length);
    if (! juce::CharPointer_UTF8::isValidString (text.c_str(), length))
        return;

    if (const auto document = parseUntrustedXml (juce::String::fromUTF8 (text.c_str()), StateDocument::deepest))
        applyState (*document, StateDocument::Keeper::song);
}

juce::Result Norx3AudioProcessor::setInstrumentDirectory (const juce::File& folder)
{
    const auto& info = getAppInfo();
    const auto product = info.getProductCode();

    if (instanceCount > 1)
        return juce::Result::fail (TRANS ("SetPathError1") + product + TRANS ("SetPathError2"));
    if (getConfigValue ("inst", product, info.getInstrumentFolderKey()) == folder.getFullPathName())
        return juce::Result::fail (TRANS ("SetPathError3"));

    setConfigValue ("inst", product, info.getInstrumentFolderKey(), folder.getFullPathName());
    instrument.libraries.reload();
    instrument.editorState.tuningSaved = true;
    return juce::Result::ok();
}

void Norx3AudioProcessor::renderOffline (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi)
{
    if (converter == nullptr)
        prepareToPlay (44100.0, 512);

    setSuspended (true);
    instrument.finishChanges();
    continueOffline (audio, midi);
    setSuspended (false);
}

void Norx3AudioProcessor::continueOffline (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi)
{
    const juce::ScopedLock sl (instrument.standInLock);
    const juce::ScopedNoDenormals noDenormals;
    const Instrument::AudioBlock block (instrument);
    instrument.isBypassed = false;
    instrument.engine.setDeadline (HostPace::forever);
    instrument.soundPath.setOffline (true);
    instrument.applyPendingChanges();
    generatedMidi.addEvents (midi, 0, -1, 0);        // they are the instrument's own, not a keyboard's
    renderBlock (audio, {});
    instrument.engine.midiOut.clear();
}

bool Norx3AudioProcessor::isBusesLayoutSupported (const BusesLayout& layout) const
{
    // The input isn't used. A wider one than the output would come with channels that nobody fills.
    return layout.getMainOutputChannelSet() == juce::AudioChannelSet::stereo()
        && layout.getMainInputChannelSet().size() <= 2;
}

juce::AudioProcessorEditor* Norx3AudioProcessor::createEditor()
{
    return hasEditor() ? editorFactory (*this) : nullptr;
}

}
