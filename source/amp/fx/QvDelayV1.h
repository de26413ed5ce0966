#pragma once

#include "amp/fx/DelayTap.h"
#include "amp/fx/FxWorker.h"
#include "amp/nodes/AmpProcessor.h"
#include "dsp/CircularBuffer.h"
#include "dsp/LevelHistories.h"

namespace norx
{

/** The echo of the effects rack: six taps with feedback, each some notes of the song's tempo long. Set and processed on
    the audio thread; the base with the histories is the display's. */
class QvDelayV1 final : public AmpProcessor, public EchoHistories, private FxWorker::Client
{
public:
    static constexpr int numTaps = 6;

    /** In the order of the numbers that the parameter router gives them. */
    // clang-format off
    enum class TapParameter
    {
        lowCutFrequency, highCutFrequency, pan, volume, steps, lowCutOn, highCutOn, feedback, activated, enabled
    };
    // clang-format on

    explicit QvDelayV1 (FxWorker& fxWorker);

    void setActive (bool on);
    void setTapParameter (int tapIndex, TapParameter parameter, float value);
    /** An index into DelayNoteValues. */
    void setGrid (float newGrid);
    /** Quarter notes a minute, from 1 to 300. */
    void syncToTempo (double bpm);
    void setSendDb (float decibels);
    void setReverbSendDb (float decibels);

    /** Set by the editor: the sends' parameters keep their values. Any thread. */
    std::atomic<bool> sendLock { false };

    /** Whether the echo is on and has a tap that is heard, or is still fading out. */
    bool isSounding() const;
    /** Whether no echo is left to come, and no display watches. */
    bool isAtRest() const;

    /** Writes the echoes twice: at the level of the send, and at that of the reverb's send. */
    void process (int numSamples, const float* const* input, float* const* echoReturn, float* const* reverbSend);

    void reset() override;

private:
    void rateChanged() override;
    void build() override;

    void updateLength (DelayTap& tap, bool startAnew);
    void updateLiveTaps();
    void updateSends();
    void prepareInput (int numSamples, const float* const* input);
    void openInput();
    void feedHistories (int numSamples, const float* const* input, const float* const* echoReturn,
                        const float* const* reverbSend);

    using Value = juce::SmoothedValue<float>;

    std::array<DelayTap, numTaps> taps;
    int grid = 4, numLive = 0;
    float tempo = 120.0f;
    bool active = false;
    float sendDb = -12.0f, reverbSendDb = -6.0f;
    Value sendGain { 0.0f }, reverbSendGain { 0.0f };

    // With more than one tap the right input comes late, which spreads the echoes.
    CircularBufferMono offsetDelay { 0.007f, 44100.0f };
    Value offsetPart { 0.0f };
    Value inputGain { 1.0f }; // opens when the echo starts in the middle of a note
    std::array<std::array<float, maxBlockSize>, 2> tapInput;
};

}
