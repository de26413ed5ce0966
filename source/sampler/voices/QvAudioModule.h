#pragma once

#include "base/engine/FixedList.h"
#include "sampler/library/DiskStreamThread.h"
#include "sampler/voices/QvVoice.h"
#include "sampler/voices/ZonePicker.h"

#include <chrono>
#include <memory>

namespace norx
{

/** The voices of one engine: turns voice commands into starts, releases and stops. Audio thread, except where a line
    says otherwise. */
class QvAudioModule
{
public:
    static constexpr int maxVoices = StreamPool::numStreams;
    static constexpr int longestRun = 512;                       // samples in one call of render()
    using VoiceList = FixedList<QvVoice*, maxVoices>;

    /** The disk threads outlive the module. */
    QvAudioModule (DiskStreamThread& diskThreads, int chunkFrames, const VoiceContext& engineContext);
    ~QvAudioModule();

    /** Any thread but the audio thread. From the next block on new notes play these libraries, either of which may be
        missing. What sounds fades out, and its libraries go when nobody else plays them: at once when nothing sounds,
        even if the host has stopped rendering. */
    void setSampleSets (std::shared_ptr<const SampleSet> main, std::shared_ptr<const SampleSet> common,
                        const StreamPool::ShouldStop& shouldStop = {});

    /** The host may ask for this many samples in one go: what they play must be in memory before. While no block is
        rendered. */
    void setLongestBlock (int numSamples);

    /** Start and end of a render call. */
    void beginBlock() noexcept;
    void endBlock (int numSamples) noexcept;

    /** Writes the voices' sum to both buffers, the two sides of doubled notes each to its own. */
    void render (float* left, float* right, int count) noexcept;

    /** Returns the sample that the command started, or null. */
    const SampleZone* executeVoiceCommand (const QvVoiceCommand& command) noexcept;

    void releaseAll() noexcept;
    void muteAll() noexcept; // fast fade of what allows it
    void fadeOutAll() noexcept; // silent within a millisecond
    void endAll() noexcept; // silent at once: while nobody listens

    /** Oldest first. */
    const VoiceList& getActiveVoices() const noexcept { return activeVoices; }

    /** Whether the finger-picked library plays. */
    bool isFingerPicked() const noexcept { return fingerPicked; }

    //==== settings; any thread
    std::atomic<int> polyphony { 64 };
    std::atomic<bool> doubling { false }; // every note plays a second take on the other side
    std::atomic<CycleMode> cycleMode { CycleMode::RoundRobin };
    std::array<std::atomic<int>, 3> velocityLayerThresholds { 95, 63, 31 }; // the softer layers start here
    void resetRoundRobin() noexcept { restartCycles = true; }
    float getMemoryMegabytes() const noexcept { return streams->getMegabytes(); }

private:
    struct Instrument;
    using Clock = std::chrono::steady_clock;

    void wakeReaders (double samplesWithoutThem) noexcept;
    void measureLead (int numSamples) noexcept;

    const SampleZone* startNote (const QvVoiceCommand& command, int side, const SampleZone* firstSide) noexcept;
    void releaseNote (const QvVoiceCommand& command, int side) noexcept;
    void stopNote (const QvVoiceCommand& command, int side) noexcept;
    void steal (const QvVoice::Entry& entry) noexcept;
    void removeEndedVoices() noexcept;
    void takeInstrument() noexcept;
    void leaveInstrument() noexcept;
    void discardUnusedInstruments() noexcept;

    DiskStreamThread& diskThread;
    const VoiceContext& context;
    std::shared_ptr<StreamPool> streams;
    std::vector<std::unique_ptr<QvVoice>> voices;
    VoiceList activeVoices, idleVoices;
    int samplesSinceWakeUp = 0; // of a disk thread
    double samplesInOneGo = 0.0; // that the host has computed faster than they play
    Clock::time_point lastBlockEnd;

    // The instrument lies on the table while nothing sounds. Whoever brings a new one may then take the old away.
    std::atomic<Instrument*> table { nullptr };
    Instrument* instrument = nullptr; // what new notes play
    bool fingerPicked = false;
    FixedList<Instrument*, 8> retired; // what only old notes play
    std::atomic<bool> restartCycles { false };
};

}
