#include "amp/fx/QvCompressorV1.h"

#include "amp/fx/FxValues.h"
#include "dsp/Decibels.h"

namespace norx
{

namespace
{
constexpr float lowestLevelDb = -60.0f;     // the curve's left end: below it nothing is compressed

double toDecibels (double gain) { return gain > 1.0e-5 ? 20.0 * std::log10 (gain) : -100.0; }
}

std::unique_ptr<GainCurve> QvCompressorV1::makeCurve (float thresholdDb, float ratio, bool softKnee)
{
    constexpr auto tableStep = 0.05f;
    const auto knee = softKnee ? 0.5f : 0.0f;      // of the curve's width
    auto curve = std::make_unique<GainCurve> (lowestLevelDb, lowestLevelDb, 0.0f, 0.0f, knee, tableStep);
    curve->setPoint (0, lowestLevelDb, lowestLevelDb, false);
    curve->setPoint (1, thresholdDb, thresholdDb, false);
    curve->setPoint (2, 0.0f, thresholdDb - thresholdDb / ratio, true);
    return curve;
}

QvCompressorV1::QvCompressorV1 (FxWorker& fxWorker) : FxWorker::Client (fxWorker), curve (sampleCurve())
{
    gainSmoother.setAttackMs (attackMs);
    gainSmoother.setReleaseMs (releaseMs);
    autoReleaseSmoother.setAttackMs (attackMs);
    peakDetector.setAttackMs (levelAttackMs);
    peakDetector.setReleaseMs (levelReleaseMs);
    rmsDetector.setAttackMs (levelAttackMs);
    rmsDetector.setReleaseMs (levelReleaseMs);
    crestDetector.setTimeMs (50.0);
    autoGainFollower.setTimeMs (10000.0);
    QvCompressorV1::rateChanged();
}

//==============================================================================
void QvCompressorV1::setAttackMs (float ms)
{
    if (! takeValue (attackMs, ms, 0.1f, 100.0f))
        return;

    gainSmoother.setAttackMs (attackMs);
    autoReleaseSmoother.setAttackMs (attackMs);
}

void QvCompressorV1::setReleaseMs (float ms)
{
    if (takeValue (releaseMs, ms, 10.0f, 1000.0f))
        gainSmoother.setReleaseMs (releaseMs);
}

void QvCompressorV1::setLevelAttackMs (float ms)
{
    if (! takeValue (levelAttackMs, ms, 0.01f, 10.0f))
        return;

    peakDetector.setAttackMs (levelAttackMs);
    rmsDetector.setAttackMs (levelAttackMs);
}

void QvCompressorV1::setLevelReleaseMs (float ms)
{
    if (! takeValue (levelReleaseMs, ms, 0.1f, 500.0f))
        return;

    peakDetector.setReleaseMs (levelReleaseMs);
    rmsDetector.setReleaseMs (levelReleaseMs);
}

void QvCompressorV1::setMakeupDb (float decibels)
{
    if (std::isfinite (decibels))
        makeupGain.setTargetValue (gainFromDecibels (std::clamp (decibels, 0.0f, 24.0f)));
}

void QvCompressorV1::setSoftKnee (bool on)
{
    if (softKnee.exchange (on) != on)
        requestBuild();
}

void QvCompressorV1::setThresholdDb (float decibels)
{
    float value = threshold;
    if (! takeValue (value, decibels, -59.9f, 0.0f, 0.01f))
        return;

    threshold = value;
    requestBuild();
}

void QvCompressorV1::setRatio (float newRatio)
{
    float value = ratio;
    if (! takeValue (value, newRatio, 1.0f, 8.0f, 0.01f))
        return;

    ratio = value;
    requestBuild();
}

void QvCompressorV1::build() { curve.publish (sampleCurve()); }

std::unique_ptr<QvCompressorV1::Curve> QvCompressorV1::sampleCurve() const
{
    const float thresholdDb = threshold, r = ratio;
    const auto byDecibels = makeCurve (thresholdDb, r, softKnee)->sampleGainTable();
    OctaveTable gains (0x1p-10f, 1.0f, [&] (double level) {
        const auto decibels = toDecibels (level);
        return decibels > lowestLevelDb ? byDecibels->interpolate (std::min (decibels, -0.001)) : 1.0;
    });
    return std::make_unique<Curve> (Curve { std::move (gains), (1.0 - 1.0 / r) * thresholdDb * 0.5 });
}

//==============================================================================
void QvCompressorV1::rateChanged()
{
    SwitchableAmpProcessor::rateChanged();
    gainSmoother.setSampleRate (sampleRate);
    autoReleaseSmoother.setSampleRate (sampleRate);
    peakDetector.setSampleRate (sampleRate);
    rmsDetector.setSampleRate (sampleRate);
    crestDetector.setSampleRate (sampleRate);
    autoGainFollower.setSampleRate (sampleRate);
    makeupGain.reset (sampleRate, fxGlideSeconds);
    autoGainMix.reset (sampleRate, fxGlideSeconds);
    autoGainOffset.reset (sampleRate, fxGlideSeconds);
    inHistoryL.setSampleRate (sampleRate);
}

void QvCompressorV1::reset()
{
    SwitchableAmpProcessor::reset();
    state = {};
    makeupGain.setCurrentAndTargetValue (makeupGain.getTargetValue());
    autoGainMix.setCurrentAndTargetValue (autoGainMix.getTargetValue());
    curve.update();
    autoGainOffset.setCurrentAndTargetValue (curve.get()->autoGainOffset);
}

//==============================================================================
/** Sustained sounds let go slowly, plucked ones at once. */
void QvCompressorV1::setAutoReleaseTime()
{
    constexpr auto longestMs = 2000.0;
    const auto ms = longestMs * state.crestAverage / state.crestPeak - attackMs;
    autoReleaseSmoother.setReleaseMs (ms > 0.0 ? ms : 1.0e-6);
}

double QvCompressorV1::nextGain (double x)
{
    // Always, so that the automatic release knows the sound when it is switched on.
    state.crestPeak = std::max (x, crestDetector.follow (state.crestPeak, x));
    state.crestAverage = crestDetector.follow (state.crestAverage, x);
    if (autoRelease)
        setAutoReleaseTime();

    if (rmsDetection)
    {
        state.meanSquare = rmsDetector.next (state.meanSquare, x);
        state.level = std::sqrt (state.meanSquare);
    }
    else
    {
        state.level = peakDetector.next (state.level, x);
    }

    const auto& smoother = autoRelease ? autoReleaseSmoother : gainSmoother;
    return state.gain = smoother.next (state.gain, curve.get()->gains ((float) state.level));
}

double QvCompressorV1::nextAutoGain (double x, double offsetDb)
{
    const auto inputDb = rmsDetection ? toDecibels (std::sqrt (x)) : toDecibels (x);
    return autoGainFollower.next (state.autoGain, inputDb, toDecibels (state.gain), offsetDb);
}

void QvCompressorV1::run (const Block& block)
{
    if (curve.update())
        autoGainOffset.setTargetValue (curve.get()->autoGainOffset);
    const auto measures = historiesOn.load();
    auto* left = block.channels[0];
    auto* right = block.channels[1];

    for (int i = 0; i < block.numSamples; ++i)
    {
        const auto inputLeft = std::abs (left[i]), inputRight = std::abs (right[i]);
        const double magnitude = std::max (inputLeft, inputRight);
        const auto x = rmsDetection ? magnitude * magnitude : magnitude;
        const auto gain = nextGain (x);

        auto factor = gain * makeupGain.getNextValue();
        const auto offsetDb = autoGainOffset.getNextValue();
        if (const auto automatic = autoGainMix.getNextValue(); automatic > 0.0f)
            factor += automatic * (nextAutoGain (x, offsetDb) - factor);

        left[i] *= (float) factor;
        right[i] *= (float) factor;

        if (measures)
        {
            inHistoryL.feed (inputLeft);
            inHistoryR.feed (inputRight);
            outHistoryL.feed (left[i]);
            outHistoryR.feed (right[i]);
            grHistory.feed ((float) gain);
            if (inHistoryL.tick())
                pushPoints (getAll());
        }
    }
}

bool QvCompressorV1::isAtRest() const
{
    return ! isEnabled()
        || (! historiesOn && ! autoGainOffset.isSmoothing() && state.gain > 1.0 - 1.0e-6 && state.level < 1.0e-6);
}

void QvCompressorV1::skip (int numSamples)
{
    if (! isEnabled() || autoGainMix.getTargetValue() == 0.0f)
        return;

    const auto resting = -autoGainOffset.getTargetValue();
    state.autoGain = resting + (state.autoGain - resting) * std::pow (1.0 - autoGainFollower.getGain(), numSamples);
}

bool QvCompressorV1::popHistoryPoint (HistoryPoint& point)
{
    if (! havePoints (getAll()))
        return false;

    point = { { inHistoryL.popPoint(), inHistoryR.popPoint() },
              { outHistoryL.popPoint(), outHistoryR.popPoint() },
              grHistory.popPoint() };
    return true;
}

}
