#pragma once

namespace norx
{

/** Lets a stage sleep from the moment when what goes in and what comes out have been silent for a while, until the next
    sound arrives. Audio thread. */
class SleepTimer
{
public:
    /** The time must outlast every pause in the stage's tail, and every glide that follows wake(). */
    SleepTimer (float secondsOfSilence, float silentOutputLevel)
        : seconds (secondsOfSilence), silentOutput (silentOutputLevel)
    {
    }

    void setSampleRate (float rate) { sampleRate = rate; }

    /** Starts the time anew. */
    void wake() { silentSamples = 0; }
    bool isDue() const { return silentSamples > (int) (sampleRate * seconds); }

    /** Calls the stage, which works on the block in place, or returns false and leaves pure silence. A stage that holds
        sound for later, or has other work to do, says that it may not sleep. */
    template <typename Stage>
    bool run (int numSamples, int numChannels, float* const* channels, bool maySleep, Stage&& stage)
    {
        const auto inputIsSilent = isBelow (silentInput, numSamples, numChannels, channels);
        if (inputIsSilent && maySleep && isDue())
        {
            clear (numSamples, numChannels, channels);
            return false;
        }

        stage();
        if (! (inputIsSilent && isBelow (silentOutput, numSamples, numChannels, channels)))
            wake();
        else if (! isDue())
            silentSamples += numSamples;
        return true;
    }

    /** Leaves room for the gain of a drive stage. */
    static constexpr float silentInput = 1.0e-10f;
    static bool isBelow (float limit, int numSamples, int numChannels, const float* const* channels);

private:
    static void clear (int numSamples, int numChannels, float* const* channels);

    const float seconds, silentOutput;
    float sampleRate = 44100.0f;
    int silentSamples = 0;
};

}
