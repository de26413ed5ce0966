/*
 * Runs a chain of six band-pass sections for several bands at once, with one band to a lane.
 * Designing turns a band's edges into coefficients in its lane. Processing goes through the input
 * in blocks, filters each side into a buffer of lanes and deals these out to the outputs of the
 * bands. The histories live on between calls, and the right one is taken from the left when a
 * second side comes in.
 */
#include "dsp/filters/BandSplitter.h"

#include "dsp/Lanes.h"
#include "dsp/filters/ResonantButterworth.h"

#include <algorithm>
#include <cstring>

namespace norx
{

void BandSplitter::addBand (float lowEdge, float highEdge)
{
    // The index of a band is also its lane in the gains and sections, so there is room for
    // maxBands and no more.
    bands.push_back ({ lowEdge, highEdge });
    design (bands.size() - 1);
}

void BandSplitter::setSampleRate (float rate)
{
    sampleRate = rate;
    for (std::size_t band = 0; band < bands.size(); ++band)
        design (band);
    reset();
}

void BandSplitter::reset() noexcept
{
    // The right side needs no clearing: with the flag set, the next call with two sides copies the
    // left one over it.
    left = {};
    areSidesEqual = true;
}

void BandSplitter::design (std::size_t band)
{
    const auto [low, high] = bands[band];
    ResonantButterworth filter (ResonantButterworth::Kind::bandPass);
    // Edges of 200 and 800 Hz give a centre of 500 Hz and a width of 600 Hz.
    filter.setParameters (
        { .sampleRate = sampleRate, .frequency = (low + high) * 0.5f, .bandwidth = high - low, .order = order });

    gains[band] = 1.0;
    for (std::size_t i = 0; i < order; ++i)
    {
        const auto& section = filter.getSections()[i];
        gains[band] *= section.b0;
        sections[i].a1[band] = section.a1;
        sections[i].a2[band] = section.a2;
    }
}

/** The bands from the first on that a register holds. A section of a band-pass is b0 * (1 - z^-2) over its poles, and
    the gains of all sections are applied at once. */
template <class Register>
[[gnu::always_inline]] inline void BandSplitter::run (int firstBand, Side& side, int numSamples, const float* input,
                                                      Lanes* output) const noexcept
{
    const auto load = [firstBand] (Register& lanes, const Lanes& from) {
        std::memcpy (&lanes, from.data() + firstBand, sizeof (lanes));
    };
    const auto store = [firstBand] (const Register& lanes, Lanes& to) {
        std::memcpy (to.data() + firstBand, &lanes, sizeof (lanes));
    };

    Register gain, a1[order], a2[order], first[order], second[order];
    load (gain, gains);
    for (int k = 0; k < order; ++k)
    {
        load (a1[k], sections[k].a1);
        load (a2[k], sections[k].a2);
        load (first[k], side[k].first);
        load (second[k], side[k].second);
    }

    for (int i = 0; i < numSamples; ++i)
    {
        auto x = gain * (double) input[i];

#pragma GCC unroll 6
        for (int k = 0; k < order; ++k)
        {
            // Amounts to y = x - x2 - a1 * y1 - a2 * y2, where the digits count samples back. The
            // order matters: first is read before it takes over the old second, and second needs x
            // before y replaces it.
            const auto y = x - first[k];
            first[k] = second[k] + a1[k] * y;
            second[k] = x + a2[k] * y;
            x = y;
        }
        store (x, output[i]);
    }

    // The histories were worked on in local registers and have to go back for the next block.
    for (int k = 0; k < order; ++k)
    {
        store (first[k], side[k].first);
        store (second[k], side[k].second);
    }
}

#ifdef __x86_64__
bool BandSplitter::hasWideRegisters() noexcept { return __builtin_cpu_supports ("avx2"); }
[[gnu::target ("avx2")]]
#else
bool BandSplitter::hasWideRegisters() noexcept { return false; }
#endif
void BandSplitter::runWide (Side& side, int numSamples, const float* input, Lanes* output) const noexcept
{
    // run is inlined here and so compiled for this function's target. The processor must support
    // it when isWide is set.
    run<FourDoubles> (0, side, numSamples, input, output);
}

void BandSplitter::process (int numSamples, int numSides, const float* const* input,
                            const std::array<float*, 2>* outputs) noexcept
{
    // While one side stood for both, the right history stood still. It catches up here, so that
    // the second side begins without a jump.
    if (numSides == 2 && areSidesEqual)
        right = left;
    areSidesEqual = numSides == 1;

    // A block is filtered completely before its outputs are written, which lets the first output
    // share the input's memory. 300 samples go in blocks of 128, 128 and 44.
    std::array<Lanes, 128> lanes;
    for (int start = 0; start < numSamples; start += (int) lanes.size())
        for (int s = 0; s < numSides; ++s)
        {
            auto& side = s == 0 ? left : right;
            const auto count = std::min (numSamples - start, (int) lanes.size());
            if (isWide)
            {
                runWide (side, count, input[s] + start, lanes.data());
            }
            else
            {
                run<StereoSample> (0, side, count, input[s] + start, lanes.data());
                // A register of two holds bands 0 and 1. The others take a second pass over the
                // same input, which must still be unwritten.
                if (bands.size() > 2)
                    run<StereoSample> (2, side, count, input[s] + start, lanes.data());
            }

            for (std::size_t band = 0; band < bands.size(); ++band)
                for (int i = 0; i < count; ++i)
                    outputs[band][s][start + i] = (float) lanes[i][band];
        }
}

}
