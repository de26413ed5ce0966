#pragma once

#include "sampler/library/VoiceStream.h"
#include "sampler/voices/Interpolator.h"
#include "sampler/voices/QvConfigurator.h"
#include "sampler/voices/VoiceModulator.h"

#include <optional>

namespace norx
{

/** What all voices of an engine read while they render. */
struct VoiceContext
{
    double sampleRate = 44100.0;
    double pitchBend = 1.0;                  // only for voices that follow it
    double tuning = 1.0;                     // master tuning, taken up when a voice starts,
    float velocitySensitivity = 1.0f;        // like this: 0 = every note is as loud
    double deadline = 0.0;                   // until then the disk is waited for
    QvConfigurator* configurator = &asRecorded;

    static inline QvConfigurator asRecorded;
};

/** One sounding sample: where it plays, how fast and how loud. Audio thread. */
class QvVoice
{
public:
    QvVoice (VoiceStream& voiceStream, const VoiceContext& engineContext) noexcept;

    /** A sample to start. Side 1 is the second guitar of a doubled note; a note that isn't doubled is in the middle. */
    struct Entry
    {
        const SampleZone* zone = nullptr;
        int side = 0;
        bool isDoubled = false;
        VoiceStart start;
    };

    void start (const Entry& entry) noexcept;

    /** Fades out, then starts the entry. */
    void stealFor (const Entry& entry) noexcept;

    void release() noexcept;
    void quickStop() noexcept; // only voices that allow a fade
    void fadeOut() noexcept; // every voice, within a millisecond
    void end() noexcept; // at once: while nobody listens

    /** Adds the voice's next samples to a mix. */
    void render (float* mix, int count) noexcept;

    bool isActive() const noexcept { return active; }
    bool isReleasing() const noexcept { return envelope.isReleasing(); }
    bool isQuickStopped() const noexcept { return quickStopped; }
    bool isBeforeEnd() const noexcept; // or looped
    int getSamplesUntil (std::int64_t frame) const noexcept; // 0 when the voice is past it
    float getRecordedLevel() const noexcept; // the recording's highest peak from here on, for 20 ms
    double getLastSpeed() const noexcept { return pitchRatio * frozenBend; } // frames a sample
    const SampleZone* getZone() const noexcept { return zone; }
    int getSide() const noexcept { return side; }
    bool isDoubled() const noexcept { return doubled; }

    /** The note that waits for this voice, if it was stolen. */
    std::optional<Entry> waiting;
    bool releaseWaiting = false; // its note-off came first

    VoiceStart parameters;
    VoiceEnvelope envelope;
    VoiceModulator modulator;

private:
    void runReleaseHook() noexcept; // once for a note
    void finish() noexcept;
    float getVelocityGain() const noexcept;
    int renderRun (float* mix, int count) noexcept;
    int read (float* destination, int count, PlayPosition& next) noexcept;
    int readModulated (float* destination, int count, PlayPosition& next) noexcept;
    double getSpeed() noexcept;

    VoiceStream& stream;
    const VoiceContext& context;
    const SampleZone* zone = nullptr;
    int side = 0;
    bool doubled = false;
    bool active = false, quickStopped = false, releaseHookRun = false;
    PlayPosition position = 0;
    double pitchRatio = 1.0; // frames a sample without bend and vibrato
    double frozenBend = 1.0; // a released voice keeps the bend that it has
    float gain = 0.0f;
};

}
