#pragma once

#include "amp/fx/EchoMemory.h"
#include "amp/fx/FxValues.h"
#include "dsp/filters/SmoothedBiquad.h"

#include <juce_audio_basics/juce_audio_basics.h>

namespace norx
{

/** One tap of the echo: a delay with feedback, and filters on what is heard of it. Audio thread. */
class DelayTap
{
public:
    DelayTap();

    //==== settings, which are reached in a glide
    void setFeedback (float percent);
    void setPan (float percent);
    void setVolumeDb (float decibels);
    void setLowCutFrequency (float hz);
    void setHighCutFrequency (float hz);
    void setLowCutOn (bool on);
    void setHighCutOn (bool on);
    bool setSteps (float newSteps) { return takeValue (steps, newSteps, 1, 8); }
    int getSteps() const { return steps; }

    /** A tap is live while it has its place on the display and is switched on. */
    void setActivated (bool on) { activated = on; }
    void setEnabled (bool on) { enabled = on; }
    bool isLive() const { return activated && enabled; }

    /** Whether the tap is to be heard, or still is. One that is switched off keeps its echoes for later. */
    void setPlaying (bool shouldPlay) { playing = shouldPlay; }
    bool isSounding() const { return playing || ! isSilent(); }

    /** A new length keeps the echoes that are under way. One that starts anew forgets them at the bottom of a short
        fade. Both wait until the memory is there. */
    void setLength (int frames, bool startAnew);
    int getWantedLength() const { return wantedLength; }

    /** Adds the tap to the output. */
    void process (int numSamples, const float* const* input, float* const* output);

    void setSampleRate (float rate);
    /** Forgets the echoes, and every setting is reached. */
    void reset();

    EchoMemory memory;

private:
    bool isSilent() const { return ! presence.isSmoothing() && presence.getCurrentValue() == 0.0f; }
    void updateGains();
    void updateFilters (int glideSamples);
    void followLength();
    EchoMemory::Frame readDelayed();

    using Value = juce::SmoothedValue<float>;

    float sampleRate = 44100.0f;
    bool activated = false, enabled = false, playing = false;
    int steps = 1;

    int length = 0, wantedLength = 1, fadingLength = 0;
    int fadeRemaining = 0; // from fadingLength to length
    bool startsAnew = false;
    Value presence { 0.0f }; // the short fade, of what comes in and of what goes out

    float feedbackPercent = 50.0f, pan = 0.0f, volumeDb = 0.0f;
    Value feedback { 0.5f }, gainLeft { 1.0f }, gainRight { 1.0f };

    float lowCutHz = 150.0f, highCutHz = 3000.0f;
    bool lowCutOn = false, highCutOn = false;
    struct Filters
    {
        SmoothedBiquad lowCut, highCut;
    };
    Filters left, right;
};

}
