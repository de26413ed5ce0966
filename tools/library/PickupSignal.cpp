/*
 * Builds what a guitar pickup puts out from the movement of the strings. Two buffers of equal
 * length, displacement and speed, gather what the add methods contribute, so sounds may overlap.
 * Strings and pulls go into both, noises and given movements into speed alone. finish() multiplies
 * the two sums with each other and filters the product; as that depends on the whole mixture, it
 * has to come after the last addition.
 */
#include "PickupSignal.h"

#include <algorithm>
#include <numbers>

namespace norx
{

namespace
{
using std::numbers::pi;

// Over one block a mode keeps its frequency and its gain moves in a straight line, so glides take
// the short one. The scratch buffer in addString() holds one longBlock, no more.
constexpr int lanes = 8, longBlock = 512, shortBlock = 64;
constexpr double silence = 3.0e-6;
constexpr double speedScale = 1.0 / (2.0 * pi * 400.0);   // displacement and speed have the same size at 400 Hz

/** Eight modes side by side, so that the compiler can turn them together. */
struct alignas (32) ModeGroup
{
    // Each lane holds a turning arrow: re is the displacement, im leads to the speed, and one
    // multiplication by turn moves it on a frame and shrinks it by that frame's decay. Lanes left
    // at zero add nothing.
    float re[lanes] {}, im[lanes] {}, turnRe[lanes] {}, turnIm[lanes] {};
    float gain[lanes] {}, gainStep[lanes] {}, toSpeed[lanes] {};

    void render (float* displacement, float* speed, int frames)
    {
        for (int i = 0; i < frames; ++i)
            for (int j = 0; j < lanes; ++j)
            {
                const auto turnedRe = re[j] * turnRe[j] - im[j] * turnIm[j];
                const auto turnedIm = re[j] * turnIm[j] + im[j] * turnRe[j];
                displacement[i * lanes + j] += re[j] * gain[j];
                speed[i * lanes + j] -= im[j] * gain[j] * toSpeed[j];
                re[j] = turnedRe;
                im[j] = turnedIm;
                gain[j] += gainStep[j];
            }
    }
};
}

PickupSignal::PickupSignal (const Pickup& p, double duration)
    : pickup (p), displacement ((size_t) toFrames (duration)), speed (displacement.size())
{
}

void PickupSignal::addString (std::span<const StringMode> modes, double length, double startTime,
                              const PitchCurve& curve)
{
    struct Running
    {
        const StringMode* mode;
        double phase, weight;
    };
    std::vector<Running> running;
    for (const auto& mode : modes)
        running.push_back ({ &mode, mode.phase, 0 });

    // Without a glide curve.end is 0, and the empty semitones function is never called.
    const auto pitchAt = [&] (double t) { return t < curve.end ? curve.semitones (t) : 0.0; };
    // A finger 12 semitones up halves the sounding length, which changes how the pickup hears a
    // mode; a change of tension moves the pitch alone.
    const auto lengthFor = [&] (double semitones) {
        return curve.movesFinger ? length * std::exp2 (-semitones / 12.0) : length;
    };
    for (auto& r : running)
        r.weight = hear (pickup, r.mode->number, lengthFor (pitchAt (0)));

    std::vector<ModeGroup> groups;
    std::vector<float> sums ((size_t) longBlock * lanes * 2);
    const auto total = (int) displacement.size(), startFrame = toFrames (startTime);
    for (int start = startFrame; start < total && ! running.empty();)
    {
        const auto t = (double) (start - startFrame) / recordingRate;
        const auto gliding = t < curve.end;
        const auto frames = std::min (gliding ? shortBlock : longBlock, total - start);
        const auto tEnd = t + (double) frames / recordingRate;
        // The pitch in the middle of the block stands for all of it; the length is taken at the
        // end, where the gain ramp has to arrive.
        const auto frequencyRatio = gliding ? std::exp2 (pitchAt ((t + tEnd) / 2) / 12.0) : 1.0;
        const auto lengthAtEnd = gliding ? lengthFor (pitchAt (tEnd)) : length;

        groups.assign ((running.size() + lanes - 1) / lanes, {});
        for (size_t i = 0; i < running.size(); ++i)
        {
            auto& r = running[i];
            auto& group = groups[i / lanes];
            const auto lane = i % lanes;
            // Level and phase are set anew from doubles for each block, so the rounding of the
            // float arrows can't build up over a long note.
            const auto level = r.mode->amplitude * std::exp (-r.mode->decay * t);
            const auto angle = 2.0 * pi * r.mode->frequency * frequencyRatio / recordingRate;
            const auto shrink = std::exp (-r.mode->decay / recordingRate);
            // What has died away fades out over its last stretch: partials that end together would click.
            const auto speedAtEnd = r.mode->amplitude * r.mode->frequency * std::exp (-r.mode->decay * tEnd);
            // Amplitude times frequency / 400 is the scaled speed, hence the 400 beside silence: a
            // mode of 0.01 at 1200 Hz starts at 12 and ends once decay has brought it below
            // 0.0012.
            const auto weightAtEnd = std::abs (speedAtEnd) < silence * 400.0 ? 0.0
                                   : gliding ? hear (pickup, r.mode->number, lengthAtEnd)
                                             : r.weight;

            group.re[lane] = (float) (level * std::cos (r.phase));
            group.im[lane] = (float) (level * std::sin (r.phase));
            group.turnRe[lane] = (float) (shrink * std::cos (angle));
            group.turnIm[lane] = (float) (shrink * std::sin (angle));
            group.gain[lane] = (float) r.weight;
            group.gainStep[lane] = (float) ((weightAtEnd - r.weight) / frames);
            group.toSpeed[lane] = (float) (angle * recordingRate * speedScale);
            r.phase = std::remainder (r.phase + angle * frames, 2.0 * pi);
            r.weight = weightAtEnd;
        }

        std::fill (sums.begin(), sums.end(), 0.0f);
        auto* const speedSums = sums.data() + longBlock * lanes;
        for (auto& group : groups)
            group.render (sums.data(), speedSums, frames);
        for (int i = 0; i < frames; ++i)
            for (int j = 0; j < lanes; ++j)
            {
                displacement[(size_t) (start + i)] += sums[(size_t) (i * lanes + j)];
                speed[(size_t) (start + i)] += speedSums[i * lanes + j];
            }

        start += frames;
        // The ramp has arrived at exactly 0.0 by now, so taking the mode out makes no step.
        std::erase_if (running, [] (const Running& r) { return r.weight == 0.0; });
    }
}

void PickupSignal::addPull (std::span<const StringMode> modes, double length, double releaseTime, double pullTime)
{
    // This is where addString() starts the same modes when nothing glides, so the pull ends where
    // the vibration begins.
    double shape = 0;
    for (const auto& mode : modes)
        shape += mode.amplitude * std::cos (mode.phase) * hear (pickup, mode.number, length);

    const auto releaseFrame = toFrames (releaseTime), pullFrames = toFrames (pullTime);
    for (int i = 0; i < pullFrames; ++i)
    {
        const auto x = pi * i / pullFrames;
        // The pull fills the frames just before the release: 4 frames give 0, 0.15, 0.5 and 0.85
        // of the shape, and the vibration follows at 1. The caller has to keep it inside the
        // recording, with releaseTime no less than pullTime.
        const auto frame = (size_t) (releaseFrame - pullFrames + i);
        displacement[frame] += (float) (shape * 0.5 * (1.0 - std::cos (x)));
        speed[frame] += (float) (shape * 0.5 * std::sin (x) * pi * recordingRate / pullFrames * speedScale);
    }
}

void PickupSignal::addNoise (const NoiseBurst& burst, double startTime, juce::Random& random)
{
    addSpeed (audio::render (burst, random), startTime);
}

void PickupSignal::addSpeed (std::span<const float> movement, double startTime)
{
    const auto start = (size_t) toFrames (startTime);
    for (size_t i = 0; i < movement.size() && start + i < speed.size(); ++i)
        speed[start + i] += movement[i];
}

std::vector<float> PickupSignal::finish()
{
    // Coil and cable: a resonant low-pass.
    const auto w = 2.0 * pi * pickup.resonance / recordingRate;
    const auto alpha = std::sin (w) / (2.0 * pickup.quality), norm = 1.0 / (1.0 + alpha);
    const auto b0 = 0.5 * (1.0 - std::cos (w)) * norm, a1 = -2.0 * std::cos (w) * norm, a2 = (1.0 - alpha) * norm;

    std::vector<float> output (speed.size());
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    for (size_t i = 0; i < output.size(); ++i)
    {
        // The slope of d + asymmetry * d * d: with asymmetry 0.1, speed counts 1.1 times at
        // displacement 0.5 and 0.9 times at -0.5. This adds overtones and mixes the partials.
        const auto x = speed[i] * (1.0 + 2.0 * pickup.asymmetry * displacement[i]);
        const auto y = b0 * (x + 2.0 * x1 + x2) - a1 * y1 - a2 * y2;
        x2 = x1;
        x1 = x;
        y2 = y1;
        y1 = y;
        output[i] = (float) y;
    }
    audio::removeRumble (output);
    return output;
}

}
