#include "GuitarPlayer.h"

#include <algorithm>
#include <functional>
#include <numbers>
#include <utility>

namespace norx
{

namespace
{
constexpr double level = 0.12;               // loudness of a note while it is fresh
constexpr double highestPeak = 0.95;
constexpr double restingPitch = 0.9998;      // a stroke's own tension makes up for it

constexpr double heldTime = 4.95;            // seconds that a note rings at least, if a phrase may end on it
constexpr double dyingTime = 2.1;            // the last of them

// On the thinnest string.
//  strength  mm from bridge  brightness  bite   pull    noise
constexpr Stroke picked[] =
{
    { 1.00,   95,             5800,       1600,  0.007,  1.00 },    // the hardest layer
    { 0.60,  108,             3200,       2400,  0.009,  0.60 },
    { 0.35,  125,             1500,       3600,  0.012,  0.35 }
};
constexpr Stroke fingered[] =
{
    { 0.90,  130,             4200,       2000,  0.012,  0.30 },
    { 0.55,  150,             2400,       3000,  0.016,  0.20 },
    { 0.30,  170,             1300,       5000,  0.020,  0.10 }
};
constexpr Stroke snapped
    { 1.10,   70,             8000,       1100,  0.012,  1.50 };

constexpr double layerLevels[] { 1.207, 1.078, 0.916 };          // of the strongest take
constexpr double takeDecibels[] { -0.4, -1.3, 0.0, -0.85 };      // no hand strikes twice alike

/** What a table of the three layers gives for a stroke that may lie between two of them. */
template <typename Row, typename Value = std::identity>
double atLayer (const Row (&rows)[3], double layer, Value value = {})
{
    const auto harder = std::min ((int) layer, 1);
    return std::lerp (std::invoke (value, rows[harder]), std::invoke (value, rows[harder + 1]), layer - harder);
}

/** The thicker a string and the shorter, the more its stiffness rounds a stroke off. */
Stroke onString (Stroke stroke, const StringNote& note)
{
    const auto sharpness = guitarStrings[note.string].sharpness;
    stroke.brightness *= sharpness * std::pow (note.length / scaleLength, 1.0 - sharpness);
    return stroke;
}

/** Seconds that a note rings: long on the low strings, shorter at the top. */
double ringTime (const StringNote& note, double lowest, double highest)
{
    return juce::jlimit (highest, lowest, juce::jmap ((double) note.pitch, 45.0, 69.0, lowest, highest));
}

void setLevel (std::span<float> recording, double speaksAt, double target, double window = 0.5)
{
    const auto loudness = audio::loudness (recording, toFrames (speaksAt), toFrames (window));
    audio::scale (recording, std::min (target / loudness, highestPeak / audio::highestPeak (recording)));
}

double windingOf (const StringNote& note)     { return guitarStrings[note.string].winding; }
}

GuitarPlayer::GuitarPlayer (const Pickup& p, Hand h, juce::int64 s) : pickup (p), hand (h), seed (s)
{
}

Stroke GuitarPlayer::strokeFor (Articulation articulation, const StringNote& note, double layer,
                                juce::Random& random) const
{
    auto stroke = snapped;
    if (articulation != Articulation::pop)
        for (const auto value : { &Stroke::strength, &Stroke::fromBridge, &Stroke::brightness, &Stroke::bite,
                                  &Stroke::pullTime, &Stroke::noise })
            stroke.*value = atLayer (hand == Hand::fingers ? fingered : picked, layer, value);

    if (articulation == Articulation::palmMute)
    {
        stroke.fromBridge -= 25;
        stroke.bite *= 1.1;
    }
    else if (articulation == Articulation::naturalHarmonic)
    {
        stroke.fromBridge = 60;
        stroke.bite *= 1.2;
    }
    stroke.strength *= spread (random, 0.06);
    stroke.fromBridge *= spread (random, 0.09);
    stroke.brightness *= spread (random, 0.12);
    return onString (stroke, note);
}

/** The string some time after it was picked: darker, and anywhere in its swing. */
StringModes GuitarPlayer::ringing (const StringNote& note, double seconds, juce::Random& random) const
{
    auto modes = pluckString (note, strokeFor (Articulation::sustain, note, 1, random), seed, random);
    int partial = 0;
    double phase = 0;
    for (auto& mode : modes)
    {
        // A blow that follows must neither cancel nor double the lowest partials: they give the note its body.
        if (std::exchange (partial, mode.number) != mode.number)
            phase = 2.0 * std::numbers::pi * (partial <= 2 ? 0.25 : random.nextDouble());
        mode.amplitude *= std::exp (-mode.decay * seconds);
        mode.phase = phase;
    }
    return modes;
}

/** Lets the pick come down on the string, pull it and let go at pickTime. */
void GuitarPlayer::pick (PickupSignal& signal, const PickedNote& picked, const Stroke& stroke,
                         juce::Random& random) const
{
    const auto slides = picked.slide.end > 0;
    const auto startPitch = slides ? picked.slide.semitones (0) : 0.0;
    signal.addPull (picked.modes, picked.note.length * std::exp2 (-startPitch / 12.0), pickTime, stroke.pullTime);

    // A hard stroke stretches the string for a moment.
    const auto stretch = 0.05 * stroke.strength * stroke.strength;
    const PitchCurve tension { [stretch] (double t) { return stretch * std::exp (-t / 0.05); }, 0.35, false };
    signal.addString (picked.modes, picked.note.length, pickTime, slides ? picked.slide : tension);

    const auto touch = pickTime - stroke.pullTime, noise = 0.05 * stroke.noise * stroke.strength;
    signal.addNoise ({ 1500, 6000, 0.0005, 0.0015, noise }, touch, random);
    signal.addNoise ({ 2000, 5000, stroke.pullTime, 0.002, noise * windingOf (picked.note) }, touch, random);
}

GuitarPlayer::PickedNote GuitarPlayer::prepare (Articulation articulation, const StringNote& note, const Stroke& stroke,
                                                juce::Random& random) const
{
    // Chords that are left to ring are played on the first frets.
    const auto rings = ringTime (note, note.fret < 5 ? 7.3 : 6.0, heldTime);
    PickedNote picked { note, pluckString (note, stroke, seed, random), rings, {} };
    switch (articulation)
    {
        case Articulation::palmMute:
        {
            // The hand lies on the strings at the bridge: what moves fast there dies first.
            const auto hold = juce::jmap ((double) note.pitch, 40.0, 86.0, 1.05, 0.45);
            damp (picked.modes, hold, 5.0);
            picked.rings = 0.9 * hold;
            break;
        }
        case Articulation::pinchHarmonic:
            // The thumb touches the string as the pick leaves it.
            touchNode (picked.modes, 4, 0.12);
            tuneExactly (picked.modes, frequencyOf (note.pitch));
            picked.rings = 3.1;
            break;

        case Articulation::naturalHarmonic:
        {
            picked.note = { note.string, guitar::openNotes[note.string] };
            const auto sounding = frequencyOf (note.pitch + 12);
            const auto partial = juce::roundToInt (sounding / frequencyOf (picked.note.pitch));
            picked.modes = pluckString (picked.note, stroke, seed, random);
            touchNode (picked.modes, partial, 0.06);
            tuneExactly (picked.modes, sounding / partial);
            picked.rings = heldTime;
            break;
        }
        case Articulation::pop:
            picked.rings = ringTime (note, 4.0, 3.0);
            break;

        case Articulation::slideIn:
            if (const auto from = std::min (3, note.fret); from > 0)
                picked.slide = { [=] (double t) { return overFrets (-from * (1.0 - smoothStep (t / 0.12))); }, 0.12 };
            picked.rings = heldTime;
            break;

        case Articulation::slideGuitar:
            picked.slide = { [] (double t) { return -1.2 * (1.0 - smoothStep (t / 0.16)); }, 0.16 };
            break;

        default:
            break;
    }
    if (picked.slide.end <= 0)
        for (auto& mode : picked.modes)
            mode.frequency *= restingPitch;
    return picked;
}

Recording GuitarPlayer::playPicked (Articulation articulation, const StringNote& note, double layer, int take,
                                    juce::Random& random) const
{
    const auto stroke = strokeFor (articulation, note, layer, random);
    const auto picked = prepare (articulation, note, stroke, random);
    const auto muted = articulation == Articulation::palmMute;

    PickupSignal signal (pickup, pickTime + picked.rings);
    pick (signal, picked, stroke, random);
    if (muted)
        signal.addNoise ({ 70, 260, 0.002, 0.018, 0.3 * stroke.strength }, pickTime, random);
    if (articulation == Articulation::pop)      // the string hits the frets
        signal.addNoise ({ 900, 9000, 0.0003, 0.004, 0.9 }, pickTime + 0.003, random);
    if (picked.slide.end > 0)
        signal.addNoise ({ 1200, 4000, 0.6 * picked.slide.end, 0.03, 0.006 + 0.03 * windingOf (note) },
                         pickTime, random);

    Recording recording { signal.finish(), toFrames (pickTime + 0.02) };
    const auto strokeLevel = level * atLayer (layerLevels, layer);
    const auto left = muted ? 0.75 : articulation == Articulation::pinchHarmonic ? 0.65 : 1.0;   // by palm or thumb
    setLevel (recording.audio, pickTime, strokeLevel * left, muted ? 0.15 : 0.5);
    // Afterwards: strokes that the highest peak holds back would all come out alike.
    audio::scale (recording.audio, std::pow (10.0, takeDecibels[take] / 20.0));
    if (muted)
        audio::fadeOut (recording.audio, 0.3 * picked.rings);
    else
        audio::dieAway (recording.audio, dyingTime);
    return recording;
}

Recording GuitarPlayer::playLegato (Articulation articulation, const StringNote& note, juce::Random& random) const
{
    PickupSignal signal (pickup, legatoTime + heldTime);
    signal.addString (ringing (note, 0.25, random), note.length, legatoTime);

    // The string hits the fret: a soft blow at its very end, and the finger on the wood. Or the finger plucks it as it
    // leaves the higher fret.
    const auto hammered = articulation == Articulation::hammerOn;
    const auto blow = hammered ? Stroke { 0.25, 0.06 * note.length, 2600, 5000, 0, 0 }
                               : Stroke { 0.35, 0.11 * note.length, 3500, 3000, 0, 0 };
    signal.addString (pluckString (note, onString (blow, note), seed, random), note.length, legatoTime);
    signal.addNoise (hammered ? NoiseBurst { 180, 2400, 0.002, 0.006, 0.25 }
                              : NoiseBurst { 900, 5000, 0.001, 0.003, 0.06 + 0.08 * windingOf (note) },
                     legatoTime, random);

    Recording recording { signal.finish(), 0, toFrames (legatoTime) };
    audio::fadeIn (std::span (recording.audio).subspan ((size_t) recording.cueStart), 0.003);
    setLevel (recording.audio, legatoTime, 0.8 * level);
    audio::dieAway (recording.audio, dyingTime);
    return recording;
}

Recording GuitarPlayer::playSlide (Articulation articulation, const StringNote& note, juce::Random& random) const
{
    // A step of one fret. The finger-played recordings begin a fret earlier, for longer slides.
    const auto direction = articulation == Articulation::slideUp ? -1.0 : 1.0;
    const auto longer = hand == Hand::fingers;
    const auto path = [=] (double t)
    {
        return direction * (longer ? 2.0 - smoothStep ((t - 0.045) / 0.02) - smoothStep ((t - 0.085) / 0.03)
                                   : 1.0 - smoothStep ((t - 0.015) / 0.03));
    };
    const auto arrives = longer ? 0.115 : 0.045;

    PickupSignal signal (pickup, arrives + heldTime);
    signal.addString (ringing (note, 0.2, random), note.length, 0, { path, arrives });
    signal.addNoise ({ 1200, 4000, 0.02, 0.012, 0.01 + 0.04 * windingOf (note) }, arrives - 0.035, random);

    Recording recording { signal.finish() };
    audio::fadeIn (recording.audio, 0.003);
    setLevel (recording.audio, arrives, 0.8 * level);
    audio::dieAway (recording.audio, dyingTime);
    if (longer)
    {
        recording.relPos = toFrames (0.035);
        recording.cueStart = toFrames (0.075);
    }
    return recording;
}

Recording GuitarPlayer::playSlideOut (const StringNote& note, juce::Random& random) const
{
    const auto lead = hand == Hand::fingers ? legatoTime : 0.0, duration = lead + 0.75;
    const auto path = [lead, frets = std::min (12, note.fret - 1)] (double t)
    {
        return overFrets (-frets * std::pow (juce::jlimit (0.0, 1.0, (t - lead - 0.03) / 0.6), 1.6));
    };

    auto modes = ringing (note, 0.15, random);
    damp (modes, 4.0);       // the finger keeps the string down, and lets go only at the end of its way
    PickupSignal signal (pickup, duration);
    signal.addString (modes, note.length, 0, { path, duration });
    signal.addNoise ({ 1000, 3500, 0.25, 0.09, 0.01 + 0.03 * windingOf (note) }, lead + 0.05, random);

    Recording recording { signal.finish(), 0, toFrames (lead) };
    audio::fadeIn (recording.audio, 0.003);
    audio::fadeOut (recording.audio, 0.3);
    audio::removeRumble (recording.audio, 40.0);
    setLevel (recording.audio, lead, 0.8 * level, 0.2);
    return recording;
}

Recording GuitarPlayer::playRelease (const StringNote& note, juce::Random& random) const
{
    const auto lead = hand == Hand::fingers ? legatoTime : 0.0;
    auto modes = ringing (note, 0.4, random);
    damp (modes, 0.16, 6.0);
    PickupSignal signal (pickup, lead + 0.22);
    signal.addString (modes, note.length, lead);
    signal.addNoise ({ 250, 2600, 0.004, 0.012, 0.06 + 0.08 * windingOf (note) }, lead, random);

    Recording recording { signal.finish(), 0, toFrames (lead) };
    audio::fadeIn (std::span (recording.audio).subspan ((size_t) recording.cueStart), 0.004);
    audio::fadeOut (recording.audio, 0.08);
    audio::removeRumble (recording.audio, 60.0);
    setLevel (recording.audio, lead, 0.25 * level, 0.08);
    return recording;
}

Recording GuitarPlayer::play (Articulation articulation, int string, int pitch, double layer, int take) const
{
    const juce::int64 place = ((int) articulation * guitar::strings + string) * 128 + pitch;
    juce::Random random (seed + 7919 * ((place * 32 + juce::roundToInt (layer * 10.0)) * 4 + take));
    random.nextInt();
    const StringNote note (string, pitch);

    Recording recording;
    switch (articulation)
    {
        case Articulation::hammerOn:
        case Articulation::pullOff:         recording = playLegato (articulation, note, random); break;
        case Articulation::slideUp:
        case Articulation::slideDown:       recording = playSlide (articulation, note, random); break;
        case Articulation::slideOut:        recording = playSlideOut (note, random); break;
        case Articulation::releaseNoise:    recording = playRelease (note, random); break;
        default:                            recording = playPicked (articulation, note, layer, take, random); break;
    }
    audio::dither (recording.audio, random);
    return recording;
}

}
