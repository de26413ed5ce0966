#pragma once

#include "dsp/Lanes.h"

#include <array>

namespace norx
{

/** The stereo low-, high- and band-pass of the amplifiers and the equaliser: Butterworth-like designs with a resonance,
    whose neighbouring bands sum flat. While it sounds, a new design is reached in a glide; before the first block, and
    until the next one after a reset, it holds at once. */
class ResonantButterworth
{
public:
    enum class Kind { lowPass, highPass, bandPass };

    struct Parameters
    {
        double sampleRate = 44100.0;
        double frequency = 2000.0; // the cutoff, or the band's centre
        double resonance = 1.0; // low- and high-pass only
        double bandwidth = 1720.0; // band-pass only, in Hz
        int order = 2;

        bool operator== (const Parameters&) const = default;
    };

    static constexpr int maxOrder = 6;
    static constexpr int glideSamples = 2048;

    explicit ResonantButterworth (Kind filterKind) : kind (filterKind) {}

    /** A new sample rate holds at once too. Values beyond the design's range are held at its ends. */
    void setParameters (const Parameters& newParameters);
    const Parameters& getParameters() const { return target; }

    void processStereo (int numSamples, float* const* channels);
    void processMono (int numSamples, float* samples);

    /** The linear magnitude at a frequency in cycles per sample. */
    double magnitudeAt (double frequency) const;

    /** Clears the state and keeps the latest design. */
    void reset();

    struct Section
    {
        double b0 = 0.0, b1 = 0.0, b2 = 0.0, a1 = 0.0, a2 = 0.0;
    };

    /** The present design: a band-pass has as many sections as its order. */
    const std::array<Section, maxOrder>& getSections() const { return sections; }

private:
    struct State
    {
        StereoSample z1 {}, z2 {};
    };

    void design (const Parameters& parameters);
    void designPass (const Parameters& parameters);
    void designBand (const Parameters& parameters);
    void glideOneSample();
    void run (int numSamples, float* left, float* right);
    template <std::size_t count, bool isBand>
    void runSections (int numSamples, float* left, float* right);

    Kind kind;
    int numSections = 0;
    std::array<Section, maxOrder> sections;
    std::array<State, maxOrder> states {};
    Parameters current, target, step;
    int glideRemaining = 0;
    bool hasSounded = false;
};

}
