#pragma once

#include <array>
#include <atomic>

namespace norx
{

/** The input and output meters of a mixer channel or of the amp section. The audio thread measures while metering is
    on; the amp page switches it and reads the levels on the message thread. */
class AmpHistory
{
public:
    enum class Set { input, output };

    static constexpr float restingDb = -70.0f;

    void setMetering (bool shouldMeter);
    bool isMetering() const { return metering; }
    /** In dB: the highest sample of the last 20 ms. */
    float getLevel (Set set, int channel) const;

    void setSampleRate (float rate);
    void measure (Set set, int numSamples, const float* samples, int channel);
    void measureStereo (Set set, int numSamples, const float* const* channels);
    /** In place of measuring, for a side that sends nothing: its last level would stay. */
    void showSilentOutput (int channel);

private:
    static constexpr float restingPeak = 0.000316227766f;

    struct Meter
    {
        std::atomic<float> level { restingDb };
        float peak = restingPeak;
        int counter = 0;
        int run = 0;  // the metering run that peak and counter belong to
    };

    std::atomic<bool> metering { false };
    std::atomic<int> currentRun { 0 };
    int window = 882;
    std::array<std::array<Meter, 2>, 2> meters; // by set and channel
};

}
