/*
 * Renders notes and noises, plans libraries and writes one to disk, then holds the results against
 * limits. The player tests measure the sound itself: centsOff gives the tuning, Spectrum the power
 * by frequency and decibelsOf the level of a stretch. The plan tests count recordings, samples and
 * bytes, and the maker tests compare files in temporary folders. No test depends on another, so
 * they can run in any order. Many limits have two sides, so a change that makes the sound stronger
 * or brighter can fail as well as one that makes it weaker.
 */
#include "GuitarPlayer.h"
#include "LibraryMaker.h"
#include "LibraryPlan.h"
#include "NoisePlayer.h"
#include "SampleLibraryWriter.h"
#include "base/engine/SampleGroups.h"

#include <gtest/gtest.h>
#include <juce_dsp/juce_dsp.h>

#include <algorithm>
#include <array>
#include <complex>
#include <functional>
#include <map>
#include <numeric>
#include <set>

using namespace norx;

namespace
{
constexpr auto fullTurn = 2.0 * std::numbers::pi;

/** Cents between a recording's fundamental and a frequency, over half a second from a time on: how far the phase of
    the second half runs ahead of the first. */
double centsOff (const std::vector<float>& audio, double frequency, double from)
{
    // Two windows of a quarter second follow each other, so the recording must reach half a second
    // beyond the start; at() throws if it doesn't.
    const auto quarter = recordingRate / 4, start = (int) (from * recordingRate);
    const auto phaseAt = [&] (int first) {
        std::complex<double> sum;
        // The raised cosine keeps other partials from leaking into the sum. The reference wave
        // counts from the start of the recording, not of the window, so a tone of exactly the
        // wanted frequency has the same phase in both windows.
        for (int i = 0; i < quarter; ++i)
            sum += audio.at ((size_t) (first + i)) * (1.0 - std::cos (fullTurn * i / quarter))
                 * std::polar (1.0, -fullTurn * frequency * (first + i) / recordingRate);
        return sum;
    };
    // The turn lies within half a circle either way, so errors beyond 2 Hz wrap around and give a
    // wrong answer. A tone 0.1 Hz above 440 Hz turns by 0.157 radians, which makes about 0.39
    // cents.
    const auto turn = std::arg (phaseAt (start + quarter) * std::conj (phaseAt (start)));
    return 1200.0 * std::log2 (1.0 + turn / (fullTurn * 0.25) / frequency);
}

// Far from zero if the recording has a constant offset. The sum starts from 0.0 and not 0, or it
// would be kept as an integer.
double meanOf (const std::vector<float>& audio)
{
    return std::accumulate (audio.begin(), audio.end(), 0.0) / (double) audio.size();
}

/** The power in a stretch of a recording, by frequency. */
struct Spectrum
{
    // The stretch is copied to the front of the zeroed buffer and what follows stays silent, so
    // short stretches are padded. It must begin within the recording and should fit the
    // transform's 32768 frames, since later ones would not be analysed.
    Spectrum (const std::vector<float>& audio, double from, double seconds)
    {
        const auto stretch = std::span (power).first ((size_t) toFrames (seconds));
        const auto rest = std::span (audio).subspan ((size_t) toFrames (from));
        std::copy_n (rest.begin(), std::min (rest.size(), stretch.size()), stretch.begin());
        // Without soft edges the cut itself would spread power over the whole spectrum and hide
        // quiet treble.
        audio::fadeIn (stretch, 0.004);
        audio::fadeOut (stretch, 0.02);
        juce::dsp::FFT (order).performFrequencyOnlyForwardTransform (power.data());
        for (auto& value : power)
            value *= value;
    }

    // The bin at the upper frequency is left out, so neighbouring ranges don't count a bin twice.
    double sum (double low, double high) const { return std::accumulate (at (low), at (high), 0.0); }
    double decibels (double low, double high) const { return 10.0 * std::log10 (sum (low, high)); }
    // Relative to the whole audible power, so it doesn't depend on how loud the note is: -10 means
    // a tenth of the power, -20 a hundredth.
    double share (double low, double high) const { return decibels (low, high) - decibels (50, 20000); }
    // Only as exact as the distance between two bins.
    double peak (double low, double high) const { return frequencyAt (std::max_element (at (low), at (high))); }

    // The mean frequency weighted by power: equal power at 100 and 300 Hz gives 200 Hz. Brighter
    // sounds have a higher one.
    double centroid() const
    {
        double moment = 0;
        for (auto bin = at (50); bin != at (20000); ++bin)
            moment += *bin * frequencyAt (bin);
        return moment / sum (50, 20000);
    }

private:
    using Bin = std::vector<float>::const_iterator;
    Bin at (double frequency) const { return power.begin() + juce::roundToInt (frequency / step); }
    double frequencyAt (Bin bin) const { return (double) (bin - power.begin()) * step; }

    static constexpr int order = 15;
    static constexpr double step = (double) recordingRate / (1 << order);
    // Twice the transform's size, because the transform works in place and needs the second half
    // as room.
    std::vector<float> power = std::vector<float> (2 << order);
};

// From the effective value, so 0.1 gives -20. Rumble below about 60 Hz hardly counts, as loudness
// filters it out first.
double decibelsOf (const std::vector<float>& audio, double from, double seconds)
{
    return 20.0 * std::log10 (audio::loudness (audio, toFrames (from), toFrames (seconds)));
}

// A directory of its own for one test, removed with its contents when the test ends, even if an
// assertion leaves it early.
struct Folder
{
    Folder() { folder.createDirectory(); }
    ~Folder() { folder.deleteRecursively(); }
    juce::File folder = juce::File::createTempFile ("library");
};
}

TEST (GuitarPlayer, notesAreInTuneAndCleanlyCut)
{
    struct Case
    {
        Articulation articulation;
        int string, note;
        // The time at which the pitch is reached, the least length in seconds, and how many
        // semitones the sound lies above the note: 24 for the pinch harmonic, 12 for the natural
        // ones.
        double arrives, seconds, soundsAbove;
    };
    // clang-format off
    const Case cases[] =
    {
        { Articulation::sustain,         0, 40, 0.05,  6.8, 0 },
        { Articulation::sustain,         0, 47, 0.05,  4.7, 0 },
        { Articulation::sustain,         3, 55, 0.05,  5.8, 0 },
        { Articulation::sustain,         5, 64, 0.05,  4.5, 0 },
        { Articulation::sustain,         5, 86, 0.05,  4.7, 0 },
        { Articulation::pinchHarmonic,   1, 52, 0.05,  2.0, 24 },
        { Articulation::naturalHarmonic, 0, 56, 0.05,  3.5, 12 },
        { Articulation::naturalHarmonic, 5, 83, 0.05,  3.5, 12 },
        { Articulation::pop,             2, 50, 0.05,  2.6, 0 },
        { Articulation::hammerOn,        1, 47, 0.04,  4.7, 0 },
        { Articulation::pullOff,         0, 41, 0.04,  4.7, 0 },
        { Articulation::slideUp,         4, 65, 0.115, 4.7, 0 },
        { Articulation::slideDown,       0, 43, 0.115, 4.7, 0 },
        { Articulation::slideIn,         2, 57, 0.17,  4.7, 0 },
        { Articulation::slideGuitar,     3, 62, 0.21,  4.7, 0 }
    };
    // clang-format on
    using Hand = GuitarPlayer::Hand;
    const GuitarPlayer guitars[] { { neckPickup, Hand::pick, 1 },
                                   { bothPickups, Hand::pick, 2 },
                                   { bridgePickup, Hand::pick, 3 },
                                   { neckPickup, Hand::fingers, 4 } };

    for (size_t guitar = 0; guitar < std::size (guitars); ++guitar)
        for (const auto& c : cases)
        {
            SCOPED_TRACE (testing::Message()
                          << "guitar " << guitar << " articulation " << (int) c.articulation << " note " << c.note);
            const auto audio = guitars[guitar].play (c.articulation, c.string, c.note, 0, 0).audio;
            EXPECT_GE ((double) audio.size(), c.seconds * recordingRate);
            // getSeconds has to agree with the rendered length to the frame, because the test of
            // the library's size relies on it instead of rendering the notes.
            EXPECT_EQ (std::ssize (audio),
                       toFrames (guitars[guitar].getSeconds (c.articulation, { c.string, c.note })));
            // Measured a tenth of a second after the arrival, so that a slide or a hammered note
            // has settled. One cent either way is allowed.
            EXPECT_NEAR (centsOff (audio, frequencyOf (c.note + c.soundsAbove), c.arrives + 0.1), 0.0, 1.0);
            EXPECT_NEAR (meanOf (audio), 0.0, 0.0001);
            // A recording that began or ended away from zero would click.
            EXPECT_NEAR (audio.front(), 0.0, 0.0002);
            EXPECT_NEAR (audio.back(), 0.0, 0.0002);
            const auto [lowest, highest] = std::ranges::minmax (audio);
            // Loud enough to use the 16 bits well, yet with room below full scale.
            EXPECT_GT (highest - lowest, 0.25f);
            EXPECT_LT (std::max (highest, -lowest), 0.96f);
        }
}

// Compares the first twelve frets of each string: the mean level must be alike on all strings,
// while neighbouring frets must differ in level and decay, though not by so much that a scale
// sounds uneven.
TEST (GuitarPlayer, everyFretHasItsCharacterAndTheStringsAreEquallyStrong)
{
    constexpr int frets = 12;
    for (const auto& pickup : { neckPickup, bridgePickup })
    {
        const GuitarPlayer guitar (pickup, GuitarPlayer::Hand::pick, 1);
        for (int string = 0; string < guitar::strings; ++string)
        {
            SCOPED_TRACE (string);
            std::vector<double> levels, decays;
            for (int fret = 1; fret <= frets; ++fret)
            {
                const auto note = guitar::openNotes[string] + fret;
                const auto pitch = frequencyOf (note);
                const auto audio = guitar.play (Articulation::sustain, string, note, 1, 0).audio;
                // A tenth to either side of the pitch holds the fundamental and leaves out the
                // octave above it.
                const auto fundamentalAt = [&] (double from) {
                    return Spectrum (audio, from, 0.4).decibels (0.9 * pitch, 1.1 * pitch);
                };
                levels.push_back (decibelsOf (audio, GuitarPlayer::pickTime, 0.5));
                // The logarithm of the decibels lost in 1.5 seconds turns differences between
                // frets into ratios. A fundamental that didn't fall would give no number, and the
                // comparison below would fail.
                decays.push_back (std::log (fundamentalAt (0.2) - fundamentalAt (1.7)));
            }
            // The mean distance from one fret to the next, whichever way it goes: levels of -18,
            // -19 and -17 give (1 + 2) / 2 = 1.5, which lies within the limits.
            const auto meanStep = [] (const std::vector<double>& values) {
                double sum = 0;
                for (size_t i = 1; i < values.size(); ++i)
                    sum += std::abs (values[i] - values[i - 1]) / (double) (values.size() - 1);
                return sum;
            };
            EXPECT_NEAR (std::accumulate (levels.begin(), levels.end(), 0.0) / frets, -18.4, 1.5);
            EXPECT_GT (meanStep (levels), 0.6);
            EXPECT_LT (meanStep (levels), 2.5);
            // On average the decay of neighbouring frets differs by more than a tenth.
            EXPECT_GT (meanStep (decays), std::log (1.1));
        }
    }
}

TEST (GuitarPlayer, hardNotesAreBrightButNotSharp)
{
    // The most treble each pickup may have on average over five notes, in decibels below the whole
    // sound. The least is 8 lower, so the bridge pickup must lie between -23 and -15.
    const std::pair<Pickup, double> cases[] { { neckPickup, -18.0 }, { bothPickups, -17.0 }, { bridgePickup, -15.0 } };
    for (const auto& [pickup, most] : cases)
    {
        const GuitarPlayer guitar (pickup, GuitarPlayer::Hand::pick, 1);
        double treble = 0;
        for (const auto& [string, note] : { std::pair (3, 57), { 4, 61 }, { 5, 66 }, { 5, 71 }, { 5, 79 } })
            treble +=
                Spectrum (guitar.play (Articulation::sustain, string, note, 0, 0).audio, 0.05, 0.3).share (3200, 8000)
                / 5.0;
        EXPECT_LT (treble, most);
        EXPECT_GT (treble, most - 8.0);
    }
}

TEST (GuitarPlayer, aPitchIsRounderOnAThickerString)
{
    using enum Articulation;
    using Hand = GuitarPlayer::Hand;
    const GuitarPlayer guitars[] { { neckPickup, Hand::pick, 1 },
                                   { bothPickups, Hand::pick, 1 },
                                   { neckPickup, Hand::fingers, 1 } };      // the bridge pickup has room to spare

    // Where it is closest: neighbouring strings on the first frets, and the last frets, which lie near the neck pickup.
    struct Place
    {
        // The same note on a thick string and on a higher one: 61 is fret 21 of string 0 and fret
        // 2 of string 4.
        int note, string, highest;
    };
    constexpr Place places[] { { 46, 0, 1 }, { 51, 1, 2 }, { 56, 2, 3 }, { 60, 3, 4 },
                               { 61, 0, 4 }, { 71, 2, 5 }, { 76, 3, 5 }, { 80, 4, 5 } };
    for (const auto& player : guitars)
        for (const auto articulation : { sustain, palmMute, hammerOn, slideDown })
        {
            double woundRatios = 0, woundPlaces = 0;
            for (const auto& place : places)
            {
                const auto centroidOn = [&] (int string) {
                    const auto recording = player.play (articulation, string, place.note, 0, 0);
                    // A slide reaches its note later than a stroke does. Measuring from the pick
                    // would compare the way there and not the note.
                    const auto speaks = std::max (GuitarPlayer::pickTime, (double) recording.arrival / recordingRate);
                    return Spectrum (recording.audio, speaks, 0.3).centroid();
                };
                // Below 1 the thicker string is the darker one.
                const auto ratio = centroidOn (place.string) / centroidOn (place.highest);
                EXPECT_LT (ratio, guitar::isWound (place.string) ? 0.9 : 1.05) // a fret may stand out a little
                    << "guitar " << &player - guitars << " articulation " << (int) articulation << " note "
                    << place.note;
                // Five of the eight places have a wound string. Only these enter the mean, which
                // has a stricter limit than a single place.
                woundRatios += guitar::isWound (place.string) ? ratio : 0.0;
                woundPlaces += guitar::isWound (place.string);
            }
            // Under the palm there is less treble to tell them apart.
            EXPECT_LT (woundRatios / woundPlaces, articulation == palmMute ? 0.8 : 0.75)
                << "guitar " << &player - guitars << " articulation " << (int) articulation;
        }
}

TEST (GuitarPlayer, heldNotesSinkSlowlyThroughTheLevelsWhereAnOverdrivenAmplifierLetsGo)
{
    using enum Articulation;
    const GuitarPlayer guitar (bridgePickup, GuitarPlayer::Hand::pick, 1);
    for (const auto articulation : { sustain, hammerOn, slideDown, slideIn })
        for (const auto& [string, note] : { std::pair (2, 62), { 5, 69 }, { 5, 83 }, { 5, 84 } })
        {
            SCOPED_TRACE (testing::Message() << "articulation " << (int) articulation << " note " << note);
            const auto audio = guitar.play (articulation, string, note, 0, 0).audio;
            // Relative to the note's own level shortly after its start, and without the highest
            // treble, which is gone early.
            const auto levelAt = [&] (double from) {
                return Spectrum (audio, from, 0.1).decibels (50, 4000) - Spectrum (audio, 0.1, 0.1).decibels (50, 4000);
            };
            const auto end = (double) audio.size() / recordingRate;
            // Notes from the fifth fret up on an unwound string, which must hold longer: they may
            // not be below -69 dB after 6 seconds, the others not below -66 dB after 3.75.
            const auto isSolo = note > guitar::openNotes[string] + 4 && ! guitar::isWound (string);
            EXPECT_GT (levelAt (isSolo ? 6.0 : 3.75), isSolo ? -69.0 : -66.0);
            // Together these ask for an end that is quiet, but not reached by a cliff: at most
            // 18.5 dB in half a second.
            EXPECT_LT (levelAt (end - 0.7) - levelAt (end - 0.2), 18.5);
            EXPECT_LT (levelAt (end - 0.2), -60.0);
        }
}

TEST (GuitarPlayer, aRecordingThatIsStillLoudDiesAwayWithoutATick)
{
    // Up to 5 seconds the tail that dieAway shapes is 2.4 seconds long, nearly the whole of the
    // shortest recording. At 7.15 seconds it grows to 2.9.
    for (const auto seconds : { 2.75, 3.65, 4.85, 7.15 }) // popped notes, the shortest and the longest; held ones
    {
        std::vector<float> audio ((size_t) toFrames (seconds));
        for (size_t i = 0; i < audio.size(); ++i)
            audio[i] = (float) (0.3 * std::sin (fullTurn * 1000.0 * (double) i / recordingRate));
        // dieAway changes the recording in place, so the original is kept to work out the gain.
        const auto before = audio;
        audio::dieAway (audio);

        auto last = 1.0f, highestStep = 0.0f;
        // The gain is read only where the wave is well away from zero, as the quotient is
        // unreliable near its crossings. The last 0.2 seconds are left out: there the final fade
        // reaches zero, and ratios between neighbouring gains grow without limit.
        for (size_t i = 0; i + (size_t) toFrames (0.2) < audio.size(); ++i)
            if (std::abs (before[i]) > 0.2f)
            {
                const auto gain = audio[i] / before[i];
                highestStep = std::max (highestStep, std::abs (gain / last - 1.0f));
                last = gain;
            }
        // A jump of 2 percent from one reading to the next would be heard as a tick.
        EXPECT_LT (highestStep, 0.02f) << seconds;
    }
}

TEST (GuitarPlayer, stringsAreStiffAndTheWoundOnesRingBrightly)
{
    const GuitarPlayer guitar (bridgePickup, GuitarPlayer::Hand::pick, 1);
    for (const auto& [string, note] : { std::pair (0, 43), { 2, 52 }, { 3, 57 }, { 5, 69 } })
    {
        SCOPED_TRACE (note);
        const auto audio = guitar.play (Articulation::sustain, string, note, 0, 0).audio;
        const Spectrum early (audio, 0.4, 0.7), late (audio, 1.4, 0.7);
        const auto twelfth = 12.0 * frequencyOf (note);
        // Stiffness pushes high partials above whole multiples of the fundamental. The twelfth is
        // sought from 2 percent below to 4 percent above its ideal place.
        const auto stretch = early.peak (0.98 * twelfth, 1.04 * twelfth) / twelfth;
        // With partial n at n * f * sqrt (1 + B * n * n), this solves for B relative to the
        // fundamental. The limit of 5.0e-5 for wound strings asks for a twelfth partial about 0.36
        // percent sharp.
        const auto inharmonicity = (stretch * stretch - 1.0) / (12 * 12 - 1);
        EXPECT_GT (inharmonicity, guitar::isWound (string) ? 5.0e-5 : 2.0e-5);
        // The two stretches begin one second apart, so the difference is the fall per second and
        // the quotient the time for 60 dB. A fall of 20 dB gives 3 seconds, which passes.
        EXPECT_GT (60.0 / (early.decibels (1400, 2800) - late.decibels (1400, 2800)), 2.8);
    }
}

// If all strings peaked at the same instant with the same sign, the sum would be as high as the
// single peaks together. It must stay below 60 percent of that.
TEST (GuitarPlayer, aChordDoesNotBeginWithASpike)
{
    const GuitarPlayer guitar (bothPickups, GuitarPlayer::Hand::pick, 1);
    for (const auto& chord : { std::array { 40, 47, 52, 56, 59, 64 }, { 43, 47, 50, 55, 59, 67 } })
    {
        std::vector<float> together ((size_t) toFrames (0.003));
        float peaks = 0;
        for (int string = 0; string < guitar::strings; ++string)
        {
            const auto audio = guitar.play (Articulation::sustain, string, chord[(size_t) string], 0, 0).audio;
            // Three milliseconds around the stroke, beginning 1.5 before it.
            const auto start =
                std::span (audio).subspan ((size_t) toFrames (GuitarPlayer::pickTime - 0.0015), together.size());
            std::ranges::transform (start, together, together.begin(), std::plus());
            peaks += audio::highestPeak (start);
        }
        EXPECT_LT (audio::highestPeak (together), 0.6f * peaks);
    }
}

TEST (GuitarPlayer, underThePalmTheLowStringRingsOn)
{
    const GuitarPlayer guitar (bridgePickup, GuitarPlayer::Hand::pick, 1);
    // Both ends of the range of layers, and eight takes of each, as many as the plan has for a
    // palm mute.
    for (const auto layer : { 0.0, 1.0 })
        for (int take = 0; take < 8; ++take)
        {
            const auto audio = guitar.play (Articulation::palmMute, 0, 40, layer, take).audio;
            const auto levelAfter = [&] (double seconds) {
                return decibelsOf (audio, GuitarPlayer::pickTime + seconds, 0.02);
            };
            // Against the loudest of three short windows after the stroke, so a late swell can't
            // make the ring seem stronger than it is.
            EXPECT_GT (levelAfter (0.16) - std::max ({ levelAfter (0), levelAfter (0.02), levelAfter (0.04) }), -18.0)
                << layer << ' ' << take;
        }
}

TEST (GuitarPlayer, noTwoTakesAreAlike)
{
    const GuitarPlayer guitar (bothPickups, GuitarPlayer::Hand::pick, 1); // its dips make them most alike
    constexpr int takes = 8;

    for (const auto& [string, note] : { std::pair (0, 40), { 2, 53 }, { 5, 64 }, { 5, 79 } })
    {
        SCOPED_TRACE (note);
        std::vector<std::vector<float>> mutes;
        std::vector<double> levels;
        for (int take = 0; take < takes; ++take)
        {
            mutes.push_back (guitar.play (Articulation::palmMute, string, note, 0, take).audio);
            // What comes before the stroke is cut off and the rest brought to one length, so the
            // takes are compared from the stroke on and over equally many frames.
            mutes.back().erase (mutes.back().begin(), mutes.back().begin() + toFrames (GuitarPlayer::pickTime));
            mutes.back().resize ((size_t) toFrames (0.15));
            levels.push_back (decibelsOf (mutes.back(), 0, 0.15));
            EXPECT_LT (audio::highestPeak (mutes.back()), 0.96f);
        }
        for (size_t i = 0; i < takes; ++i)
            for (size_t j = 0; j < i; ++j)
            {
                const auto& a = mutes[i];
                const auto& b = mutes[j];
                const auto product = [] (const auto& x, const auto& y) {
                    return std::inner_product (x.begin(), x.end(), y.begin(), 0.0);
                };
                // The product is divided by both energies, so takes that differ only in loudness
                // would give 1 and fail. Each of the 28 pairs is compared once.
                EXPECT_LT (product (a, b) / std::sqrt (product (a, a) * product (b, b)), 0.99) << i << ' ' << j;
            }
        const auto [softest, loudest] = std::ranges::minmax (levels);
        // The loudest and the softest of the eight takes lie 1.5 to 3.5 dB apart.
        EXPECT_NEAR (loudest - softest, 2.5, 1.0);
    }

    // So that a doubled note doesn't stand still.
    std::vector<double> cents;
    for (int take = 0; take < 4; ++take)
        cents.push_back (centsOff (guitar.play (Articulation::sustain, 2, 57, 1, take).audio, frequencyOf (57), 0.5));
    std::ranges::sort (cents);
    // Sorted, the four takes stand at even steps, about one cent from the lowest to the highest.
    // Takes with equal tuning would give a step of 0 and fail.
    for (size_t i = 1; i < cents.size(); ++i)
        EXPECT_NEAR (cents[i] - cents[i - 1], 0.33, 0.1);
}

TEST (GuitarPlayer, aSlideOutIsHeardOnItsWayDown)
{
    const GuitarPlayer guitar (neckPickup, GuitarPlayer::Hand::pick, 1);
    const auto audio = guitar.play (Articulation::slideOut, 2, 57, 0, 0).audio;
    // A tenth of a second on the way down may be at most 12 dB weaker than the first tenth.
    EXPECT_GT (decibelsOf (audio, 0.35, 0.1) - decibelsOf (audio, 0.0, 0.1), -12.0); // three frets lower
}

TEST (NoisePlayer, handsDoNotHiss)
{
    constexpr int fretNoise = 6, neckSlides[] { 60, 61 };
    const NoisePlayer noises (1);
    // The noise on a low note may lie between -51 and -41 dB, while that on a high note has to be
    // far quieter.
    EXPECT_NEAR (decibelsOf (noises.play (fretNoise, 45, 0).audio, 0, 0.1), -46.0, 5.0);
    EXPECT_LT (decibelsOf (noises.play (fretNoise, 69, 0).audio, 0, 0.1), -58.0);

    for (const auto slide : neckSlides)
        for (const auto from : { 0.2, 0.5, 0.8 })
            EXPECT_LT (Spectrum (noises.play (slide, 0, 0).audio, from, 0.2).share (1000, 20000), -10.0) << from;
}

TEST (NoisePlayer, theWheelsStaySoftBehindAnOverdrivenAmplifier)
{
    const NoisePlayer noises (1);
    for (const auto wheel : { Group::wheel1, Group::wheel2 })
        for (int take = 0; take < 4; ++take)
        {
            const auto audio = noises.play (wheel, 0, take).audio;
            // Two-sided: the noise has to stay tiny, but must not vanish.
            EXPECT_NEAR (audio::highestPeak (audio), 0.004, 0.001);
            EXPECT_LT (Spectrum (audio, 0, 0.5).share (400, 4000), -20.0);
        }
}

TEST (LibraryPlan, keepsWithinItsRoomOnTheDiskAndInMemory)
{
    const LibraryPlan plan (guitar::libraryGroups());
    EXPECT_LT (plan.takes.size(), 3500u); // the start of each stays in memory

    const GuitarPlayer player (neckPickup, GuitarPlayer::Hand::fingers, 1); // whose recordings are the longest
    const NoisePlayer noises (1);
    constexpr size_t headerBytes = 32, descriptionBytes = 340;
    // Each recording is stored once with its header, while several samples may refer to it, each
    // with a description of its own.
    auto bytes = plan.takes.size() * headerBytes + plan.samples.size() * descriptionBytes;
    // Two bytes a frame for 16 bits. The length of a note comes from getSeconds, which is much
    // quicker than rendering it; noises are rendered. For these the string field goes where other
    // tests pass the noise's id.
    for (const auto& t : plan.takes)
        bytes += 2
               * (t.articulation == Articulation::noise
                      ? noises.play (t.string, t.note, t.take).audio.size()
                      : (size_t) toFrames (player.getSeconds (t.articulation, { t.string, t.note })));
    EXPECT_LT (bytes, 780'000'000u);
}

TEST (LibraryPlan, givesEveryPlaceOnTheNeckItsOwnSound)
{
    const auto groups = guitar::libraryGroups();
    const LibraryPlan plan (groups);

    // A set, so a recording that several samples share is counted once.
    std::map<std::tuple<int, int, int>, std::set<size_t>> recordings; // by group, note and layer
    for (const auto& sample : plan.samples)
        recordings[{ sample.groupId, sample.note, sample.layer }].insert (sample.recording);

    using enum Articulation;
    for (const auto& group : groups)
        for (const auto note : group.rootNotes)
            if (std::set { sustain, palmMute, hammerOn, pullOff, slideUp, slideDown }.contains (group.articulation))
            {
                SCOPED_TRACE (group.name + " " + juce::String (note));
                const auto& takes = recordings[{ group.id, note, 0 }];
                // Above the twelfth fret, where two takes of a sustained note are enough: on the
                // low E string from note 53.
                const auto isHigh = note > guitar::openNotes[group.string] + 12;
                EXPECT_EQ (takes.size(), group.articulation == palmMute  ? 8u
                                         : group.articulation != sustain ? 1u
                                         : isHigh                        ? 2u
                                                                         : 4u);
                for (const auto take : takes)
                    EXPECT_EQ (plan.takes[take].string, group.string);
            }
}

TEST (LibraryPlan, hasEveryNoteInUnbrokenLayersAndTakes)
{
    std::map<int, std::set<int>> notes; // by group
    std::map<std::tuple<int, int, int>, std::vector<int>> takes; // by group, note and layer
    const LibraryPlan plan (guitar::libraryGroups());
    for (const auto& sample : plan.samples)
    {
        notes[sample.groupId].insert (sample.note);
        auto& numbers = takes[{ sample.groupId, sample.note, sample.layer }];
        // The takes of a note must be listed in order as 0, 1, 2 and so on: the number expected is
        // how many were seen before. A layer above 0 must follow the one below it.
        EXPECT_EQ (sample.take, (int) numbers.size());
        EXPECT_TRUE (sample.layer == 0 || takes.count ({ sample.groupId, sample.note, sample.layer - 1 }) == 1);
        numbers.push_back ((int) sample.recording);
    }

    for (int string = 0; string < guitar::strings; ++string)
        for (int fret = 0; fret <= guitar::frets; ++fret)
        {
            const auto note = guitar::openNotes[string] + fret;
            for (const auto playedOnAllFrets : { Group::sustain, Group::palmMute, Group::pinchHarmonic, Group::pop })
                EXPECT_TRUE (notes[playedOnAllFrets - string].count (note));
            // A hammer-on, an upward slide or a release needs a fret, so the open string has none.
            // Pull-offs and downward slides come from a higher fret, so the last fret has none.
            for (const auto reachedFromBelow : { Group::hammerOn, Group::slideUp, Group::releaseNoise })
                EXPECT_EQ (notes[reachedFromBelow - string].count (note), fret > 0);
            for (const auto reachedFromAbove : { Group::pullOff, Group::slideDown })
                EXPECT_EQ (notes[reachedFromAbove - string].count (note), fret < guitar::frets);
            EXPECT_EQ (notes[Group::slideOut - string].count (note), fret > 1);
            // Asked with count, since [] would create the missing entry.
            EXPECT_EQ (string >= 2, notes.count (Group::slideIn - string) == 1);
            EXPECT_TRUE (notes[Group::fretNoise].count (note));
        }
    for (int noise = 0; noise <= Group::wheel2; ++noise)
        EXPECT_EQ (notes[noise] == std::set<int> { 0 }, isSpecialArticulationId (noise) && noise != Group::fretNoise);

    // The same note on two strings at once is never the same recording twice.
    const auto openB = takes[{ Group::sustain - 4, 59, 0 }], fourthFretOfG = takes[{ Group::sustain - 3, 59, 0 }];
    // These are indices of recordings, so different numbers mean different recordings.
    EXPECT_NE (openB.front(), fourthFretOfG.front());
}

TEST (LibraryMaker, makesTheSameBytesFromTheSameSeed)
{
    const Folder first, second;
    const LibraryMaker maker (first.folder, 5);
    EXPECT_FALSE (maker.isComplete ("NORXCm"));
    // Takes the last progress reported, which must be exactly 1 at the end.
    double done = 0;
    ASSERT_TRUE (maker.make ("NORXCm", [&done] (double d) { done = d; }));
    EXPECT_DOUBLE_EQ (done, 1.0);
    EXPECT_TRUE (maker.isComplete ("NORXCm"));
    // The same files don't count as complete for another seed.
    EXPECT_FALSE (LibraryMaker (first.folder, 6).isComplete ("NORXCm"));

    ASSERT_TRUE (LibraryMaker (second.folder, 5).make ("NORXCm", [] (double) {}));
    const auto files = first.folder.findChildFiles (juce::File::findFiles, false);
    EXPECT_EQ (files.size(), 3);
    for (const auto& file : files)
    {
        const auto name = file.getFileName();
        // Byte for byte, so nothing that varies between runs, such as a time or a path, may get
        // into the files.
        EXPECT_TRUE (file.hasIdenticalContentTo (second.folder.getChildFile (name))) << name;
    }
    const auto container = first.folder.findChildFiles (juce::File::findFiles, false, "NORXCm*.dat").getFirst();

    container.deleteFile();
    // The other two files are still there, but without its recordings the library is not whole.
    EXPECT_FALSE (maker.isComplete ("NORXCm"));
}

TEST (LibraryMaker, keepsTheEarlierEditionUntilTheNewOneIsWhole)
{
    const Folder target;
    const auto description = SampleLibraryWriter::getLibraryFile (target.folder, "NORXCm");
    const auto earlier = target.folder.getChildFile ("NORXCm.dat"), other = target.folder.getChildFile ("NORXNk.dat");
    // Any content will do, as these files are only checked for being kept or removed.
    for (const auto& file : { description, earlier, other })
        file.replaceWithText ("earlier");
    const auto earlierIsWhole = [&] { return description.loadFileAsString() == "earlier" && earlier.existsAsFile(); };
    const auto findFiles = [&] (const char* names) {
        return target.folder.findChildFiles (juce::File::findFiles, false, names);
    };

    // The recordings can be written, but not what describes them.
    const LibraryMaker maker (target.folder);
    // A directory with something in it takes the place of the file, so writing that file fails
    // late, after the recordings.
    const auto inTheWay = SampleLibraryWriter::getAttackTable (target.folder, "NORXCm");
    inTheWay.getChildFile ("something").create();
    const auto failure = maker.make ("NORXCm", [] (double) {});
    // Must do nothing after a failure, or the user would be left without any edition.
    maker.removeEarlierEditions ("NORXCm");
    EXPECT_TRUE (failure.getErrorMessage().contains ("Can't write"));
    EXPECT_TRUE (earlierIsWhole());
    // The three earlier files and no remains of the failed run. The directory in the way is not
    // counted, as only files are searched.
    EXPECT_EQ (findFiles ("*").size(), 3);

    inTheWay.deleteRecursively();
    target.folder.getChildFile ("NORXCm-4.1.dat.part").create(); // of a run that was broken off
    // Checked at each report of progress, so the switch to the new edition can't come before the
    // last one.
    ASSERT_TRUE (maker.make ("NORXCm", [&] (double done) { EXPECT_TRUE (earlierIsWhole()) << done; }));
    maker.removeEarlierEditions ("NORXCm");
    EXPECT_TRUE (maker.isComplete ("NORXCm"));
    // The pattern also matches the earlier container and the unfinished part file, so both must be
    // gone and only the new container left.
    EXPECT_EQ (findFiles ("NORXCm*.dat*").size(), 1);
    // Tidying up one library must not touch the files of another.
    EXPECT_TRUE (other.existsAsFile());
}
