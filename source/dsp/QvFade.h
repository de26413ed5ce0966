#pragma once

#include "base/SharedValues.h"

#include <juce_core/juce_core.h>

#include <vector>

namespace norx
{

enum class FadeCurve { linear, decibel };

/** The timing of a gain ramp. A fade is started by start() and processed while it runs; audio thread.
    A length below two samples raises std::range_error. */
class QvFade
{
public:
    QvFade (float fadeSeconds, FadeCurve fadeCurve);
    virtual ~QvFade() = default;

    /** Both rebuild the tables: call them while the audio is suspended. */
    virtual void setSampleRate (float newRate);
    void setTime (float newSeconds);

    void start() { position = 0; }
    void start (int firstEntry) { position = firstEntry < length ? firstEntry : -1; }
    void stop() { position = -1; }
    bool isRunning() const { return position >= 0; }

    int getPosition() const { return position; }
    int getLength() const { return length; }
    FadeCurve getCurve() const { return curve; }

protected:
    /** How many of the samples still lie inside the fade; moves the position on by them. */
    int advance (int numSamples);

    int position = -1;
    int length = 0;

private:
    void updateLength();

    float seconds;
    float rate = 44100.0f;
    FadeCurve curve;
};

/** Fades a stereo signal in, linearly; the samples after its end pass. */
class QvFadeIn final : public QvFade
{
public:
    explicit QvFadeIn (float fadeSeconds) : QvFade (fadeSeconds, FadeCurve::linear) {}
    void process (int numSamples, float* const* channels);
    float getGain() const;
};

/** Fades a signal out, from 0 to -180 dB; the samples after its end are silent. */
class QvFadeOut final : public QvFade
{
public:
    explicit QvFadeOut (float fadeSeconds);
    void setSampleRate (float newRate) override;
    void process (int numSamples, float* const* channels);
    void processMono (int numSamples, float* samples);
    float getGain() const { return isRunning() ? (*fadeTable)[(std::size_t) position] : 0.0f; }

private:
    void takeTable();

    /** By their length. An instrument has a dozen of these fades, most of them equally long. */
    using Tables = SharedValues<int, std::vector<float>>;
    juce::SharedResourcePointer<Tables> tables;
    std::shared_ptr<const std::vector<float>> fadeTable;
};

/** Mixes an incoming signal over an outgoing one, which lies in the output; after its end only the incoming is left. */
class QvCrossFade final : public QvFade
{
public:
    QvCrossFade (float fadeSeconds, FadeCurve fadeCurve);
    void setSampleRate (float newRate) override;

    /** The samples before start are left alone: a fade may begin inside a block. */
    void process (int numSamples, int numChannels, const float* const* incoming, float* const* output, int start = 0);

private:
    void mix (const float* incoming, float* output, int firstEntry, int fading, int numSamples) const;

    std::vector<float> fadeInTable, fadeOutTable;
};

void makeDecibelFadeTable (int entries, std::vector<float>& table);
void makeDecibelFadeOutTable (int entries, std::vector<float>& table);

}
