#pragma once

#include "base/BoundedQueue.h"
#include "base/engine/EngineAccess.h"
#include "base/engine/PerformanceState.h"
#include "base/engine/QvControlModule.h"
#include "dsp/LevelMeterBallistics.h"
#include "sampler/ClockList.h"
#include "sampler/library/QvSampleDatabase.h"
#include "sampler/voices/QvAudioModule.h"
#include "sampler/voices/VoiceOutput.h"

#include <thread>

namespace norx
{

/** The real-time core: runs the events and clocks of a block in order, and renders the voices from one to the next.

    The host's audio thread renders. The settings and read-outs may be used from any thread. */
class QvSamplerEngine : public EngineAccess
{
public:
    QvSamplerEngine (std::shared_ptr<QvSampleDatabase> sampleDatabase, int streamBufferFrames);
    ~QvSamplerEngine() override;

    /** Before the first block. All of them outlive the last one; without them the engine renders what
        executeVoiceCommand starts, as it was recorded. */
    void setControlModule (QvControlModule* module) noexcept { controlModule = module; }
    void setConfigurator (QvConfigurator& configurator) noexcept { context.configurator = &configurator; }
    void setOutput (VoiceOutput& voiceOutput) noexcept { output = &voiceOutput; }
    void setMidiOutChannels (const PerformanceState* state) noexcept { performanceState = state; }

    /** While no block is rendered: the rate of the voices, and the host's, in which event positions are given. Voices
        that sound end. */
    void setSampleRates (double engineRate, double hostRate) noexcept;

    /** While no block is rendered, after the rates: the host's longest block, in its own frames. */
    void setLongestBlock (int numHostFrames)
    {
        voices.setLongestBlock (juce::roundToInt (numHostFrames * eventTimeScale));
    }

    //==== blocks; audio thread
    /** The host's next block begins: positions in midiOut count from here. */
    void beginHostBlock (int numHostFrames) noexcept;

    /** Settings, libraries and stops that other threads have left. render() does it too: this is for whoever starts
        notes before it, which they would otherwise end. */
    void takeUpRequests();

    /** An event of the host's block, its position in host frames. Each is handled once, also when its turn comes only
        in the next block: nobody needs to clear anything. */
    void addEvent (const QvMidiEvent& event);

    /** Before a player may stop: the last of its events that have waited for this block, because the two rates gave the
        one before a frame less. They would undo what its stop puts right. Before the voices end, the host's too. */
    void playLeftOverEvents (bool alsoTheHosts = false);

    /** Between two blocks, while nobody listens: every voice ends at once. */
    void endVoices() noexcept { voices.endAll(); }

    /** Renders 1 or 2 channels. */
    void render (float* const* channels, int numChannels, int numSamples);

    /** Time passes without sound, while the host bypasses the instrument. */
    void advanceControlTime (int numSamples);

    /** The notes that were played, for the host. Whoever copies them clears them. */
    juce::MidiBuffer midiOut;

    /** Until then voices wait for the disk, by HostPace's clock: forever while the host exports. Audio thread. */
    void setDeadline (double time) noexcept { context.deadline = time; }

    //==== settings
    /** The libraries for new notes; see QvAudioModule::setSampleSets. */
    void setSampleSets (std::shared_ptr<const SampleSet> main, std::shared_ptr<const SampleSet> common,
                        const StreamPool::ShouldStop& shouldStop = {});
    void setPolyphony (int count) noexcept; // 2..256; ends every voice
    void resetVoices() noexcept { resetRequested = true; }
    void setVelocitySensitivity (float sensitivity) noexcept { velocitySensitivity = sensitivity; }
    void setMasterTuning (int hertz) noexcept; // 430..450
    void setPitchBendRatio (float ratio) noexcept { pitchBendRatio = ratio; }
    void setDoubling (bool on) noexcept { voices.doubling = on; }
    void setCycleMode (int mode) noexcept; // a CycleMode
    std::array<std::atomic<int>, 3>& getVelocityLayerThresholds() noexcept { return voices.velocityLayerThresholds; }
    void setPerStringMidiChannels (bool on) noexcept { perStringMidiChannels = on; }

    //==== read-outs
    int getActiveVoiceCount() const noexcept { return activeVoiceCount; }
    float getLevel (int channel) const noexcept { return meters[(size_t) channel].getLevel(); }
    float getMemoryMegabytes() const noexcept { return voices.getMemoryMegabytes(); }

    /** The sample of the string note that started last: only to compare with, it may be gone. */
    const SampleZone* getLastNotifiedZone() const noexcept { return lastNotifiedZone; }

    QvSampleDatabase& getDatabase() noexcept { return *database; }

    /** The sounding voices, oldest first. Audio thread. */
    const QvAudioModule::VoiceList& getActiveVoices() const noexcept { return voices.getActiveVoices(); }

    /** Audio thread: an event of the player's own, which the play mode may double with a fifth or an octave. */
    void handlePlayedEvent (QvMidiEvent event);

    /** Audio thread: sounding notes are held, or no longer. */
    void holdPedalMoved();

    //==== EngineAccess
    QvVoiceCommand handleMidiEvent (QvMidiEvent event) override;
    void executeVoiceCommand (QvVoiceCommand& command) override;
    void addClock (QvClock& clock, double period, double multiplier, const double* step, double start, bool fireAtStart,
                   bool autoDelete) override;
    void removeClock (QvClock& clock) override;
    void queueStartClock (QvClock& clock, double period, double multiplier, const double* step, double start) override;
    void queueStopClock (QvClock& clock) override;
    void queueStopAllClocks() override;
    void allNotesOff() override;
    void fadeInto (Legato next, int note) override;
    void quickStopString (int playedString, StringVoices which) override;
    void quickStopHeldVoices() override;
    void stopFollowingPitchBend (int note, int articulationId) override;
    bool isStillPlaying (int note, int articulationId) const override;
    float levelOfString (int playedString) const override;
    void resetRoundRobin() override { voices.resetRoundRobin(); }
    int currentSample() const override { return position; }
    double engineSampleRate() const override { return context.sampleRate; }
    bool isFingerPicked() const override { return voices.isFingerPicked(); }
    int softVelocityLimit() const override { return voices.velocityLayerThresholds[1]; }

private:
    struct ClockCommand
    {
        enum class Type { Start, Stop, StopAll } type = Type::StopAll;
        QvClock* clock = nullptr;
        double period = 0.0, multiplier = 0.0;
        const double* step = nullptr;
        double start = 0.0;
    };

    void renderBlock (float* const* channels, int numChannels, int numSamples);
    void dispatchEvents();
    QvVoiceCommand dispatchEvent (QvMidiEvent& event);
    void finishCommand (const QvVoiceCommand& command);
    void echoVoiceCommandToMidiOut (const QvVoiceCommand& command);
    void queue (const ClockCommand& command);
    void apply (const ClockCommand& command);
    void applyPendingCommands();

    const std::shared_ptr<QvSampleDatabase> database;
    VoiceContext context;
    QvAudioModule voices;
    ClockList clocks;
    BoundedQueue<ClockCommand, 1024> pendingCommands;
    std::atomic<std::thread::id> renderingThread {};

    QvControlModule* controlModule = nullptr;
    VoiceOutput* output = nullptr;
    const PerformanceState* performanceState = nullptr;

    // the block being rendered, in engine frames
    std::vector<QvMidiEvent> events; // by position
    size_t nextEvent = 0;
    double eventTimeScale = 1.0; // engine frames to a host frame
    int hostFrames = 0, framesInHostBlock = 0; // of the host's block; rendered for it so far
    int chunkStart = 0, position = 0; // of the chunk in the render call, of the sample in the chunk
    alignas (16) std::array<std::array<float, QvAudioModule::longestRun>, 2> mix {};

    std::atomic<float> velocitySensitivity { 1.0f }, pitchBendRatio { 1.0f };
    std::atomic<double> tuning { 1.0 };
    std::atomic<bool> resetRequested { false }, perStringMidiChannels { false };

    std::array<LevelMeterBallistics, 2> meters;
    std::atomic<int> activeVoiceCount { 0 };
    std::atomic<const SampleZone*> lastNotifiedZone { nullptr };

    JUCE_DECLARE_NON_COPYABLE (QvSamplerEngine)
};

}
