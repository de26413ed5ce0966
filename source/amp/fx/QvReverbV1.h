#pragma once

#include "amp/convolution/Convolver.h"
#include "amp/fx/FxWorker.h"
#include "amp/fx/ReverbResponses.h"
#include "amp/nodes/AmpProcessor.h"
#include "dsp/LevelHistories.h"
#include "dsp/QvFade.h"

#include <mutex>

namespace norx
{

/** The convolution reverb of the effects rack. Set and processed on the audio thread, except where a line says
    otherwise; the base with the histories is the display's. */
class QvReverbV1 final : public AmpProcessor, public ReverbHistories, private FxWorker::Client
{
public:
    explicit QvReverbV1 (FxWorker& fxWorker);

    void setActive (bool on);
    void setParameter (ReverbSettings::Parameter parameter, float value);
    void setVolumeDb (float decibels);
    void setSendDb (float decibels);

    /** Set by the editor: the send's parameter keeps its value. Any thread. */
    std::atomic<bool> sendLock { false };

    //==== message thread
    /** Takes a WAV file as the user's response. False when there is no sound in it: then the one before stays. The
        path is kept in any case, as presets store it. */
    bool setUserImpulsePath (const juce::String& path);
    juce::String getUserImpulsePath() const;

    /** What these settings sound like, to be drawn; null for the user's response while there is none. */
    std::unique_ptr<ImpulseResponse> getImpulseView (const ReverbSettings& viewedSettings) const;

    //==== audio thread
    /** Whether the reverb is on, or still fading out. */
    bool isSounding() const { return active || fadeOut.isRunning(); }
    /** Whether nothing rings, and no display watches. */
    bool isAtRest() const { return ! isSounding() || (! historiesOn && convolver.isAtRest()); }
    /** Writes the reverb alone. */
    void process (int numSamples, const float* const* input, float* const* output);

    void reset() override;

private:
    void rateChanged() override;
    void build() override;
    void settingsChanged();
    void updateSend();
    void restart();
    void feedHistories (int numSamples, const float* const* input, const float* const* output);
    std::shared_ptr<const ImpulseResponse> getSource (int index) const;

    /** Longer than any built-in space with its pre-delay. */
    static constexpr int longestSpace = 48000 * 5;

    Convolver convolver { longestSpace };
    bool active = false, restartsAfterFade = false;
    QvFadeOut fadeOut { 0.1f };
    float volumeDb = 0.0f, sendDb = -12.0f;
    juce::SmoothedValue<float> sendGain;
    std::array<std::array<float, maxBlockSize>, 2> sent;

    ReverbSettings settings;
    struct Shared       // the same settings, where the worker reads them
    {
        std::atomic<int> impulseIndex, sizePercent, preDelayMs;
        std::atomic<bool> bassOn, trebleOn;
        std::atomic<float> bassGainDb, trebleGainDb, sampleRate;
    };
    Shared shared;

    juce::SharedResourcePointer<ReverbResponses> responses;
    struct Built        // the worker's: what it has built last
    {
        ReverbSettings settings;
        std::shared_ptr<const ImpulseResponse> source, atEngineRate;
        float sampleRate = 0.0f;
    };
    Built built;

    mutable std::mutex userLock;        // not the audio thread's
    juce::String userPath, userResponsePath;
    std::shared_ptr<const ImpulseResponse> userResponse;
};

}
