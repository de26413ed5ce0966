#pragma once

#include <array>
#include <cstddef>
#include <vector>

namespace norx
{

/** Splits a sound into up to four bands of the sixth order (see ResonantButterworth), whose neighbours sum flat. The
    filters are computed side by side, all at once where the processor has registers for four numbers: alone, each of
    their steps would wait for the last. */
class BandSplitter
{
public:
    static constexpr int maxBands = 4;
    static bool hasWideRegisters() noexcept;

    /** The sound doesn't depend on the registers. */
    explicit BandSplitter (bool shouldUseWideRegisters = hasWideRegisters()) : isWide (shouldUseWideRegisters) {}

    /** While building. */
    void addBand (float lowEdge, float highEdge);

    void setSampleRate (float rate);
    void reset() noexcept;

    /** One side or two; one stands for both while they are equal. There is an output for each band, and the first may
        be the input itself. */
    void process (int numSamples, int numSides, const float* const* input,
                  const std::array<float*, 2>* outputs) noexcept;

private:
    static constexpr int order = 6;
    using Lanes = std::array<double, maxBands>; // a number of each band

    struct Edges
    {
        float low, high;
    };
    struct Section
    {
        Lanes a1 {}, a2 {};
    };
    struct Memory
    {
        Lanes first {}, second {};
    };
    using Side = std::array<Memory, order>;

    template <class Register>
    void run (int firstBand, Side&, int numSamples, const float*, Lanes*) const noexcept;
    void runWide (Side&, int numSamples, const float*, Lanes*) const noexcept;
    void design (std::size_t band);

    std::vector<Edges> bands;
    std::array<Section, order> sections;
    Lanes gains {};
    Side left, right;
    float sampleRate = 44100.0f;
    bool isWide, areSidesEqual = true;
};

}
