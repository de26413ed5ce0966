#include "NoisePlayer.h"

#include "base/engine/SampleGroups.h"

#include <algorithm>
#include <numbers>
#include <optional>

namespace norx
{

/** A hand passing over strings that are kept from ringing. */
struct NoisePlayer::Strum
{
    int group;
    double length, gap;          // seconds, of the recording and between two strings
    int first, last;             // strings, in the order of the stroke
    double strength, brightness; // as in Stroke
    double ring;                 // seconds in which a string dies
    double pickNoise;
    double knock;                // of the hand on the strings
    double level;                // highest peak
};

namespace
{
constexpr double firstStroke = GuitarPlayer::pickTime;
constexpr double wheelPeak = 0.004;          // the most that stays well below a note behind the highest gain

/** Skin sliding along a wound string catches on every turn of the winding: a rough tone whose pitch and strength follow
    the hand's speed (0 to 1, over the time from 0 to 1). */
std::vector<float> squeak (double seconds, double highestPitch, double level,
                           const std::function<double (double)>& speedAt, juce::Random& random)
{
    std::vector<float> movement ((size_t) toFrames (seconds));
    double turn = 0, spacing = 1, grip = 1;
    for (size_t i = 0; i < movement.size(); ++i)
    {
        const auto speed = speedAt ((double) i / (double) movement.size());
        turn += highestPitch * speed * spacing / recordingRate;
        if (turn >= 1.0)
        {
            turn -= 1.0;
            spacing = spread (random, 0.06);
            grip = spread (random, 0.4);
        }
        const auto angle = 2.0 * std::numbers::pi * turn;
        const auto wave = std::sin (angle) + 0.4 * std::sin (2.0 * angle) + 0.15 * std::sin (3.0 * angle);
        movement[i] = (float) (level * grip * speed * speed * wave);
    }
    return movement;
}
}

NoisePlayer::NoisePlayer (juce::int64 s) : seed (s) {}

void NoisePlayer::strum (PickupSignal& signal, const Strum& s, juce::Random& random) const
{
    const auto direction = s.last >= s.first ? 1 : -1;
    auto time = firstStroke;
    for (auto string = s.first; string != s.last + direction; string += direction)
    {
        // A finger that only rests on the string leaves no clear pitch.
        const StringNote note (string, guitar::openNotes[string] + 3 + random.nextInt (9));
        const Stroke stroke { s.strength * spread (random, 0.25), 90, s.brightness, 1500, 0, 0 };
        auto modes = pluckString (note, stroke, seed, random);
        for (auto& mode : modes)
            mode.frequency *= spread (random, 0.03);
        damp (modes, s.ring * spread (random, 0.3), 4.0);
        signal.addString (modes, note.length, time);
        signal.addNoise ({ 1300, 6500, 0.001, 0.003, s.pickNoise * spread (random, 0.4) }, time - 0.001, random);
        time += s.gap * spread (random, 0.3);
    }
    if (s.knock > 0)
        signal.addNoise ({ 70, 600, 0.002, 0.02, s.knock }, firstStroke, random);
}

/** Fingertips leaving the strings: a soft knock, and on the wound ones a short squeak. */
std::vector<float> NoisePlayer::playFretNoise (int note, juce::Random& random) const
{
    auto string = guitar::strings - 1;
    while (guitar::openNotes[string] > note)
        --string;
    const auto winding = guitarStrings[string].winding;

    PickupSignal signal (bothPickups, 0.2);
    signal.addNoise ({ 90, 450, 0.006, 0.012, 0.05 }, 0.005, random);
    if (guitar::isWound (string))
    {
        const auto seconds = 0.09 * spread (random, 0.25), pitch = 1000.0 / winding * spread (random, 0.2);
        const auto flick = [] (double t) { return std::sin (std::numbers::pi * std::pow (t, 0.7)); };
        signal.addSpeed (squeak (seconds, pitch, 0.03, flick, random), 0);
    }
    auto noise = signal.finish();
    audio::scale (noise, 0.006 * winding / audio::loudness (noise, 0, toFrames (0.1)));
    return noise;
}

/** The edge of the pick dragged along a wound string: every turn of the winding gives a tick, and the string sounds
    on both sides of the pick. */
std::vector<float> NoisePlayer::playPickScrape (juce::Random& random) const
{
    const auto length = 2.4, waveSpeed = 2.0 * scaleLength * frequencyOf (guitar::openNotes[0]); // mm/s
    std::vector<float> scrape ((size_t) toFrames (length));
    std::vector<double> toBridge ((size_t) recordingRate / 20), toNut (toBridge.size());
    double turn = 0, bridgeFilter = 0, nutFilter = 0;
    for (size_t i = 0; i < scrape.size(); ++i)
    {
        const auto t = (double) i / (double) scrape.size();
        const auto pick = 50.0 + 420.0 * std::pow (t, 1.3); // mm from the bridge
        const auto ticksPerSecond = 420.0 + 900.0 * std::sin (std::numbers::pi * std::sqrt (t));
        turn += ticksPerSecond / recordingRate * spread (random, 0.5);
        const auto tick = turn >= 1.0 ? 0.6 * spread (random, 0.5) : 0.0;
        turn -= turn >= 1.0 ? 1.0 : 0.0;
        const auto excitation = tick + 0.02 * (random.nextDouble() - 0.5);

        const auto side = [&] (std::vector<double>& delay, double distance, double& filter) {
            const auto frames = 2.0 * distance / waveSpeed * recordingRate;
            const auto whole = (size_t) frames;
            const auto fraction = frames - (double) whole;
            const auto at = [&] (size_t back) { return delay[(i + delay.size() - back) % delay.size()]; };
            const auto echo = at (whole) * (1.0 - fraction) + at (whole + 1) * fraction;
            filter += 0.6 * (echo - filter);
            return delay[i % delay.size()] = excitation - 0.86 * filter;
        };
        scrape[i] = (float) (side (toBridge, pick, bridgeFilter) + 0.7 * side (toNut, scaleLength - pick, nutFilter));
    }
    PickupSignal signal (bridgePickup, length);
    signal.addSpeed (scrape, 0);
    return signal.finish();
}

/** The hand runs over the low strings from high up the neck to the nut, or up first. */
std::vector<float> NoisePlayer::playNeckSlide (bool upAndDown, juce::Random& random) const
{
    const auto length = upAndDown ? 1.5 : 1.1;
    const auto path = [=] (double t) {
        const auto x = std::min (1.0, t / (length * 0.9));
        return overFrets (upAndDown ? -14.0 * (1.0 - std::sin (std::numbers::pi * x)) : -15.0 * smoothStep (x));
    };
    PickupSignal signal (bothPickups, length);
    for (int string = 0; string < 2; ++string)
    {
        const StringNote note (string, guitar::openNotes[string] + 16);
        auto modes = pluckString (note, { 0.8, 90, 2200, 2000, 0, 0 }, seed, random);
        damp (modes, 8.0, 0.5);
        signal.addString (modes, note.length, 0.005 * string, { path, length });
    }
    const auto handSpeed = [=] (double t) { return std::abs (std::sin (std::numbers::pi * t * (upAndDown ? 2 : 1))); };
    signal.addSpeed (squeak (length * 0.9, 1700, 0.004, handSpeed, random), 0);
    auto slide = signal.finish();
    audio::fadeOut (slide, 0.25);
    return slide;
}

/** The springs of the tremolo hum in the wood. What an overdriven amplifier would lift above the notes, a knock or
    anything high, isn't in it. */
std::vector<float> NoisePlayer::playTremoloArm (double attack, juce::Random& random) const
{
    StringModes springs;
    for (const auto frequency : { 189.0, 207.0, 232.0 })
        springs.push_back ({ 1, frequency * spread (random, 0.03), spread (random, 0.5), 22.0, 0 });
    PickupSignal signal (bothPickups, 0.5);
    signal.addString (springs, scaleLength, 0);
    auto hum = signal.finish();
    audio::fadeIn (hum, attack);
    return hum;
}

Recording NoisePlayer::play (int groupId, int note, int take) const
{
    // clang-format off
    static constexpr Strum strums[] =
    {
        //  group               length gap      strings  strength bright.  ring   pick   knock  level
        { Group::silentPress,   0.30,  0.003,   2, 5,    0.25,   1500,    0.06,  0.01,  0.25,  0.25 },
        { Group::raking,        0.55,  0.032,   0, 5,    0.80,   6500,    0.07,  0.12,  0.05,  0.45 },
        { Group::scratch1,      0.32,  0.0035,  0, 5,    0.60,   5500,    0.05,  0.12,  0.10,  0.40 },
        { Group::scratch2,      0.32,  0.0030,  5, 0,    0.55,   6500,    0.045, 0.14,  0.06,  0.40 },
        { Group::slap,          0.40,  0.0008,  0, 5,    0.45,   3000,    0.09,  0.10,  0.80,  0.55 },
        { Group::downstroke1,   0.30,  0.0055,  0, 5,    0.12,   7000,    0.03,  0.16,  0.02,  0.22 },
        { Group::downstroke2,   0.32,  0.0080,  0, 5,    0.20,   6000,    0.035, 0.14,  0.03,  0.24 },
        { Group::silentStroke,  0.34,  0.0060,  0, 5,    0.45,   3200,    0.055, 0.05,  0.12,  0.35 },
        { Group::upstroke1,     0.28,  0.0050,  5, 1,    0.12,   7500,    0.03,  0.16,  0.00,  0.20 },
        { Group::upstroke2,     0.30,  0.0070,  5, 0,    0.18,   6500,    0.035, 0.14,  0.02,  0.22 }
    };
    // clang-format on

    juce::Random random (seed + (int) (104729u * (unsigned) ((groupId * 128 + note) * 16 + take + 1)));
    random.nextInt();
    Recording recording;
    std::optional<double> peak; // of those that don't set their own level
    if (const auto* s = std::ranges::find (strums, groupId, &Strum::group); s != std::end (strums))
    {
        PickupSignal signal (bothPickups, firstStroke + s->length);
        strum (signal, *s, random);
        recording.audio = signal.finish();
        // Strokes and the slap start like picked notes, the others are played from their first frame.
        if (groupId != Group::slap && ! Group::isStrokeNoise (groupId))
            recording.audio.erase (recording.audio.begin(), recording.audio.begin() + toFrames (firstStroke - 0.004));
        peak = s->level;
    }
    else
    {
        switch (groupId)
        {
            case Group::fretNoise: recording.audio = playFretNoise (note, random); break;
            case Group::pickScrape:
                recording.audio = playPickScrape (random);
                peak = 0.3;
                break;
            case Group::slide1:
                recording.audio = playNeckSlide (false, random);
                peak = 0.45;
                break;
            case Group::slide2:
                recording.audio = playNeckSlide (true, random);
                peak = 0.45;
                break;
            case Group::wheel1:
                recording.audio = playTremoloArm (0.015, random);
                peak = wheelPeak;
                break;
            default:
                recording.audio = playTremoloArm (0.04, random);
                peak = wheelPeak;
                break;
        }
    }

    audio::fadeIn (recording.audio, 0.002);
    audio::fadeOut (recording.audio, 0.05);
    if (peak)
        audio::scale (recording.audio, *peak / audio::highestPeak (recording.audio));
    audio::dither (recording.audio, random);
    return recording;
}

}
