#pragma once

#include "base/HostPace.h"
#include "base/files/QvAppInfo.h"
#include "core/HostTransport.h"
#include "core/Instrument.h"
#include "core/QvPluginExtAPI.h"
#include "core/state/InstrumentPresets.h"
#include "core/state/StateDocument.h"
#include "sampler/rate/SRCRenderer.h"

namespace norx
{

/** The instrument as the host sees it: one object for every instance in a song. */
class Norx3AudioProcessor : public QvPluginExtAPI,
                            public juce::ChangeBroadcaster       // a library begins to load, or is loaded
{
public:
    /** The processor knows no window: whoever makes it says how one is made, or that it has none. */
    using EditorFactory = juce::AudioProcessorEditor* (*) (Norx3AudioProcessor&);

    explicit Norx3AudioProcessor (EditorFactory = nullptr);
    ~Norx3AudioProcessor() override;

    /** "Success", or why there is no sound. Any thread but the audio thread. */
    juce::String getStatusText() const { return instrument.libraries.getStatusText(); }

    /** What the instrument needs before it is played or shown, but not while a host only looks at it: the recorded
        guitar, the first tab, the translations. Message thread, or the one that prepares; once is enough. */
    void finishStartUp();

    //==== for the window
    Instrument& getInstrument() noexcept { return instrument; }
    PresetLibraries& getPresetLibraries() noexcept { return presets.libraries; }
    DocumentValues& getDocumentValues() noexcept { return state; }

    /** Another folder with sample libraries. A refusal says why, in the user's language. */
    juce::Result setInstrumentDirectory (const juce::File& folder);

    //==== blocks
    void prepareToPlay (double sampleRate, int maximumBlockSize) override;
    void releaseResources() override {}
    void reset() override { wasSwitchedOff = true; }             // on any thread
    void processBlock (juce::AudioBuffer<float>& audio, juce::MidiBuffer& midi) override;
    void processBlockBypassed (juce::AudioBuffer<float>& audio, juce::MidiBuffer& midi) override;
    HostPace pace;                                               // plugin/IsExport.cpp keeps these three
    int urgentThread = 0;                                        // the host's last one with real-time priority
    double urgentTime = 0.0;                                     // when it last had that, without the pauses
    using juce::AudioProcessor::processBlock;
    using juce::AudioProcessor::processBlockBypassed;

    //==== the host's song
    void getStateInformation (juce::MemoryBlock& destination) override;
    void setStateInformation (const void* data, int size) override;

    //==== QvPluginExtAPI
    void setSuspended (bool on) override;
    void renderOffline (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi) override;
    void continueOffline (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi) override;
    double getRenderRate() const noexcept override { return hostRate; }

    //==== identity
    bool isBusesLayoutSupported (const BusesLayout&) const override;
    juce::AudioProcessorEditor* createEditor() override;
    bool hasEditor() const override { return editorFactory != nullptr; }
    const juce::String getName() const override { return getAppInfo().getProductName(); }
    bool acceptsMidi() const override { return true; }
    bool producesMidi() const override { return true; }
    double getTailLengthSeconds() const override { return 0.0; }
    int getNumPrograms() override { return 1; }
    int getCurrentProgram() override { return 0; }
    void setCurrentProgram (int) override {}
    const juce::String getProgramName (int) override { return {}; }
    void changeProgramName (int, const juce::String&) override {}

private:
    void loadStartUpState();
    void applyState (const juce::XmlElement&, StateDocument::Keeper);
    void beginBlock();                           // bypassed or not

    /** During a bypass only wheels and pedal are followed: they stay where the player leaves them. */
    void addEvents (const juce::MidiBuffer& midi, std::optional<Borrower> player = {});
    bool movesWheelOrPedal (const juce::MidiMessageMetadata&) const;

    /** The host has switched the instrument off: nothing sounds when it is on again, until something is played. */
    void fallSilent();
    void renderBlock (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi);

    const EditorFactory editorFactory;
    Instrument instrument;
    InstrumentPresets presets { instrument, state,
                                [this] (auto& sound) { applyState (sound, StateDocument::Keeper::preset); } };
    StateDocument state { instrument, presets.libraries };
    HostTransport transport { instrument };
    bool isStartUpFinished = false;
    std::unique_ptr<SRCRenderer> converter;
    std::atomic<double> hostRate { 44100.0 };    // an export asks for it on a thread of its own
    std::atomic<bool> wasSwitchedOff { false };  // since the last block
    juce::MidiBuffer generatedMidi;              // what the riff plays along with the host
    int suspensions = 0;                         // guarded by the callback lock

    static std::atomic<int> instanceCount;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (Norx3AudioProcessor)
};

}
