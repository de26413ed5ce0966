#pragma once

#include "amp/fx/FxWorker.h"
#include "amp/nodes/SwitchableAmpProcessor.h"
#include "base/Handover.h"
#include "dsp/EnvelopeDetectors.h"
#include "dsp/LevelHistories.h"
#include "dsp/curves/GainCurve.h"
#include "dsp/curves/OctaveTable.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

/** The compressor of the effects rack: a level detector, a gain curve with an optional soft knee, and a gain that
    follows the curve with the user's attack and release. Set and processed on the audio thread.

    The base with the histories is the display's. */
class QvCompressorV1 final : public SwitchableAmpProcessor, public CompressorHistories, private FxWorker::Client
{
public:
    explicit QvCompressorV1 (FxWorker& fxWorker);

    void setAttackMs (float ms);
    void setReleaseMs (float ms);
    void setSoftKnee (bool on);
    void setThresholdDb (float decibels);
    void setRatio (float newRatio);
    void setRmsDetection (bool on) { rmsDetection = on; }
    void setAutoGain (bool on) { autoGainMix.setTargetValue (on ? 1.0f : 0.0f); }
    void setAutoRelease (bool on) { autoRelease = on; }
    void setMakeupDb (float decibels);
    void setLevelAttackMs (float ms);
    void setLevelReleaseMs (float ms);

    void reset() override;

    /** Whether it has let go completely, and no display watches. */
    bool isAtRest() const;
    /** Silence passes while it is at rest: the automatic gain takes much longer to come back. */
    void skip (int numSamples);

    /** Display: the oldest point of every history, in dB. False when none waits. */
    struct HistoryPoint
    {
        float inputDb[2], outputDb[2], gainReductionDb;
    };
    bool popHistoryPoint (HistoryPoint& point);

    /** The level curve of these settings. Displays draw one of their own. */
    static std::unique_ptr<GainCurve> makeCurve (float thresholdDb, float ratio, bool softKnee);

private:
    void rateChanged() override;
    void run (const Block&) override;
    void build() override;

    /** The gain for a detector input: the magnitude of a sample, or its square with RMS detection. */
    double nextGain (double x);
    double nextAutoGain (double x, double offsetDb);
    void setAutoReleaseTime();

    std::atomic<float> threshold { -18.0f }, ratio { 2.0f };    // what the worker reads
    std::atomic<bool> softKnee { false };
    /** A gain table, and the level that the automatic gain gives back for it: both change together. */
    struct Curve
    {
        OctaveTable gains;
        double autoGainOffset;
    };
    std::unique_ptr<Curve> sampleCurve() const;
    Handover<Curve> curve;

    CfAttRelEnvelope gainSmoother, autoReleaseSmoother;
    PeakAttRelEnvelope peakDetector;
    AttRelEnvelopeV1 rmsDetector;
    EnvelopeDetectorV1 crestDetector;
    AutoGainEnvelope autoGainFollower;
    juce::SmoothedValue<float> makeupGain { 1.0f }, autoGainMix { 0.0f };
    juce::SmoothedValue<double> autoGainOffset { curve.get()->autoGainOffset };
    bool rmsDetection = false, autoRelease = false;
    float attackMs = 5.0f, releaseMs = 500.0f, levelAttackMs = 0.2f, levelReleaseMs = 1.0f;

    struct State
    {
        double gain = 1.0, level = 0.0, meanSquare = 0.0;
        double crestPeak = 1.0e-6, crestAverage = 1.0e-6, autoGain = 1.0;
    };
    State state;
};

}
