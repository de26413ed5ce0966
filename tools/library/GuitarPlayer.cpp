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

constexpr double heldTime = 4.8;             // seconds that a note rings at least, if a phrase may end on it
constexpr double soloTime = 7.1;             // and where solos are played, whose last notes are held
constexpr double longerStepTime = 0.115;     // the finger-played steps begin a fret earlier, for longer slides
constexpr double muteWindow = 0.15;          // seconds in which a palm mute has said what it has to say
constexpr Palm relaxedPalm { 40.0, 3.2, 6.2 };      // leaves a dull knock over a low note that rings on

// On the thinnest string.
//  strength  mm from bridge  brightness  bite   pull    noise
// clang-format off
constexpr Stroke picked[] =
{
    { 1.00,   95,             5800,       1600,  0.006,  1.00 },    // the hardest layer
    { 0.60,  108,             3200,       2400,  0.006,  0.60 },
    { 0.35,  125,             1500,       3600,  0.007,  0.35 }
};
constexpr Stroke fingered[] =
{
    { 0.90,  125,             4600,       2000,  0.007,  0.30 },
    { 0.55,  140,             2900,       2700,  0.007,  0.20 },
    { 0.30,  160,             1400,       4600,  0.007,  0.10 }
};
// clang-format on
constexpr Stroke snapped { 1.10, 70, 8000, 1100, 0.007, 1.50 };

constexpr double placeDecibels = 2.6;        // up or down, at most
constexpr double layerLevels[] { 1.207, 1.078, 0.916 };          // of the strongest take

/** No hand strikes twice alike. */
struct TakeOfNote
{
    double decibels, cents;
};
// clang-format off
constexpr TakeOfNote takes[]
{
    { -0.6, -0.50 }, { -1.2, -0.17 }, {  0.0, 0.17 }, { -1.8, 0.50 },
    { -0.9, -0.50 }, { -1.5, -0.17 }, { -0.3, 0.17 }, { -2.1, 0.50 }
};
// clang-format on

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
    const auto& string = guitarStrings[note.string];
    stroke.brightness *= string.sharpness * std::pow (note.length / scaleLength, string.yielding);
    return stroke;
}

double heldTimeOf (const StringNote& note)
{
    return ! guitar::isWound (note.string) && note.fret >= 5 ? soloTime : heldTime;
}

/** Seconds that a picked note rings. */
double ringTime (Articulation articulation, const StringNote& note)
{
    const auto fromLowToHigh = [&note] (double lowest, double highest) {
        return juce::jlimit (highest, lowest, juce::jmap ((double) note.pitch, 45.0, 69.0, lowest, highest));
    };
    switch (articulation)
    {
        case Articulation::palmMute: return juce::jlimit (0.25, 0.95, 0.95 * std::exp2 ((40.0 - note.pitch) / 24.0));
        // Chords that are left to ring are played on the first frets.
        case Articulation::sustain:
        case Articulation::slideGuitar: return note.fret < 5 ? fromLowToHigh (6.8, heldTime) : heldTimeOf (note);
        case Articulation::pinchHarmonic: return 2.8;
        case Articulation::naturalHarmonic: return heldTime;
        case Articulation::pop: return fromLowToHigh (3.6, 2.7);
        default: return heldTimeOf (note);
    }
}

double takeGain (int take) { return std::pow (10.0, takes[take].decibels / 20.0); }

void setLevel (std::span<float> recording, double speaksAt, double target, double window = 0.5)
{
    const auto loudness = audio::loudness (recording, toFrames (speaksAt), toFrames (window));
    audio::scale (recording, std::min (target / loudness, highestPeak / audio::highestPeak (recording)));
}

double windingOf (const StringNote& note) { return guitarStrings[note.string].winding; }

/** When the pick lets go. It meets one string after the other: let go all at once, a chord would begin with a spike
    that is over before a compressor has seen it, and keep everything else quiet. */
double letsGo (const StringNote& note) { return GuitarPlayer::pickTime + 0.0003 * (note.string - 2.5); }
}

GuitarPlayer::GuitarPlayer (const Pickup& p, Hand h, juce::int64 s) : pickup (p), hand (h), seed (s) {}

/** A stroke is the same whichever string it falls on: the strings alone make the difference between them. */
juce::Random GuitarPlayer::chanceFor (Articulation articulation, int pitch, double layer, int take) const
{
    const juce::int64 what = (int) articulation * 128 + pitch;
    juce::Random random (seed + 7919 * ((what * 32 + juce::roundToInt (layer * 10.0)) * 8 + take));
    random.nextInt();
    return random;
}

double GuitarPlayer::getSeconds (Articulation articulation, const StringNote& note) const
{
    const auto lead = hand == Hand::fingers ? legatoTime : 0.0;
    switch (articulation)
    {
        case Articulation::hammerOn:
        case Articulation::pullOff:
        case Articulation::slideUp:
        case Articulation::slideDown: return (hand == Hand::fingers ? longerStepTime : legatoTime) + heldTimeOf (note);
        case Articulation::slideOut: return lead + 0.75;
        case Articulation::releaseNoise: return lead + 0.22;
        default: return pickTime + ringTime (articulation, note);
    }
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
        stroke.fromBridge = std::min (stroke.fromBridge - 15.0, 95.0);      // the hand rests on the bridge
        stroke.bite *= 1.1;
    }
    else if (articulation == Articulation::naturalHarmonic)
    {
        stroke.fromBridge = 60;
        stroke.bite *= 1.2;
    }
    const auto variety = articulation == Articulation::palmMute ? 2.2       // the hand hides some of it
                       : note.fret > 12                         ? 0.4
                                                                : 1.0;                        // a short string shows more
    stroke.strength *= spread (random, 0.06);
    stroke.fromBridge *= spread (random, 0.14 * variety);
    stroke.brightness *= spread (random, 0.18 * variety);
    return onString (stroke, note);
}

/** The string some time after it was picked: darker, and anywhere in its swing. */
StringModes GuitarPlayer::ringing (const StringNote& note, double seconds, juce::Random& random) const
{
    auto modes = pluckString (note, strokeFor (Articulation::sustain, note, 1, random), seed, random);
    juce::Random chance (random.nextInt64());
    int partial = 0;
    double phase = 0;
    for (auto& mode : modes)
    {
        // A blow that follows must neither cancel nor double the lowest partials: they give the note its body.
        if (std::exchange (partial, mode.number) != mode.number)
            phase = 2.0 * std::numbers::pi * (partial <= 2 ? 0.25 : chance.nextDouble());
        mode.amplitude *= std::exp (-mode.decay * seconds);
        mode.phase = phase;
    }
    return modes;
}

/** Lets the pick come down on the string, pull it and let go. */
void GuitarPlayer::pick (PickupSignal& signal, const PickedNote& picked, const Stroke& stroke,
                         juce::Random& random) const
{
    const auto release = letsGo (picked.note);
    const auto slides = picked.slide.end > 0;
    const auto startPitch = slides ? picked.slide.semitones (0) : 0.0;
    signal.addPull (picked.modes, picked.note.length * std::exp2 (-startPitch / 12.0), release, stroke.pullTime);

    // A hard stroke stretches the string for a moment.
    const auto stretch = 0.05 * stroke.strength * stroke.strength;
    const PitchCurve tension { [stretch] (double t) { return stretch * std::exp (-t / 0.05); }, 0.35, false };
    signal.addString (picked.modes, picked.note.length, release, slides ? picked.slide : tension);

    const auto touch = release - stroke.pullTime, noise = 0.05 * stroke.noise * stroke.strength;
    signal.addNoise ({ 1500, 6000, 0.0005, 0.0015, noise }, touch, random);
    signal.addNoise ({ 2000, 5000, stroke.pullTime, 0.002, noise * windingOf (picked.note) }, touch, random);
}

GuitarPlayer::PickedNote GuitarPlayer::prepare (Articulation articulation, const StringNote& note, const Stroke& stroke,
                                                juce::Random& random) const
{
    PickedNote picked { note, pluckString (note, stroke, seed, random), {} };
    switch (articulation)
    {
        case Articulation::palmMute: {
            // On the thin strings the hand lies more lightly, or nothing would be left but a click.
            const auto lightness = 1.0 + frequencyOf (note.pitch) / 400.0;
            rest (picked.modes, note.length,
                  { relaxedPalm.reach * spread (random, 0.2), relaxedPalm.grip * spread (random, 0.25),
                    relaxedPalm.perKilohertz / lightness * spread (random, 0.2) });
            const auto weight = spread (random, 0.0012);      // of the hand, which bends the string: 2 cents
            for (auto& mode : picked.modes)
                mode.frequency *= weight;
            break;
        }

        case Articulation::pinchHarmonic:
            // The thumb touches the string as the pick leaves it.
            touchNode (picked.modes, 4, 0.12);
            tuneExactly (picked.modes, frequencyOf (note.pitch));
            break;

        case Articulation::naturalHarmonic: {
            picked.note = { note.string, guitar::openNotes[note.string] };
            const auto sounding = frequencyOf (note.pitch + 12);
            const auto partial = juce::roundToInt (sounding / frequencyOf (picked.note.pitch));
            picked.modes = pluckString (picked.note, stroke, seed, random);
            touchNode (picked.modes, partial, 0.06);
            tuneExactly (picked.modes, sounding / partial);
            break;
        }
        case Articulation::slideIn:
            if (const auto from = std::min (3, note.fret); from > 0)
                picked.slide = { [=] (double t) { return overFrets (-from * (1.0 - smoothStep (t / 0.12))); }, 0.12 };
            break;

        case Articulation::slideGuitar:
            picked.slide = { [] (double t) { return -1.2 * (1.0 - smoothStep (t / 0.16)); }, 0.16 };
            break;

        default: break;
    }
    if (picked.slide.end <= 0)
        for (auto& mode : picked.modes)
            mode.frequency *= restingPitch;
    return picked;
}

/** The first seconds of a picked note, as they come from the guitar. */
std::vector<float> GuitarPlayer::strike (Articulation articulation, const StringNote& note, double layer, int take,
                                         double seconds) const
{
    auto random = chanceFor (articulation, note.pitch, layer, take);
    const auto stroke = strokeFor (articulation, note, layer, random);
    auto picked = prepare (articulation, note, stroke, random);
    for (auto& mode : picked.modes)
        mode.frequency *= std::exp2 (takes[take].cents / 1200.0);

    PickupSignal signal (pickup, seconds);
    pick (signal, picked, stroke, random);
    const auto open = frequencyOf (guitar::openNotes[note.string]);
    if (articulation == Articulation::palmMute)      // the hand thumps: the heavier the string, the deeper
    {
        const auto thump = 0.17 * stroke.strength * std::pow (scaleLength / note.length, 1.5);
        signal.addNoise ({ 80, 2.2 * open, 0.002, 0.018, thump }, pickTime, random);
    }
    if (articulation == Articulation::pop)      // the string hits the frets
        signal.addNoise ({ 900, 9000, 0.0003, 0.004, 0.9 }, pickTime + 0.003, random);
    if (picked.slide.end > 0)
        signal.addNoise ({ 1200, 4000, 0.6 * picked.slide.end, 0.03, 0.006 + 0.03 * windingOf (note) }, pickTime,
                         random);
    return signal.finish();
}

/** Every fret answers a little differently. */
double GuitarPlayer::placeGain (const StringNote& note) const
{
    auto neck = characterOf (note, seed + 500);
    return std::pow (10.0, placeDecibels * (2.0 * neck.nextDouble() - 1.0) / 20.0);
}

Recording GuitarPlayer::playPicked (Articulation articulation, const StringNote& note, double layer, int take) const
{
    Recording recording { strike (articulation, note, layer, take, getSeconds (articulation, note)),
                          toFrames (pickTime + 0.02) };
    const auto strength = level * atLayer (layerLevels, layer);
    if (articulation == Articulation::palmMute)
    {
        setLevel (recording.audio, pickTime, 0.75 * strength, muteWindow);
        audio::scale (recording.audio, takeGain (take));
        audio::fadeOut (recording.audio, 0.3 * ringTime (articulation, note));
        return recording;
    }

    const auto left = articulation == Articulation::pinchHarmonic ? 0.57 : 1.0;      // by the thumb
    setLevel (recording.audio, pickTime, strength * left * placeGain (note));
    // Afterwards: strokes that the highest peak holds back would all come out alike.
    audio::scale (recording.audio, takeGain (take));
    audio::dieAway (recording.audio);
    return recording;
}

/** A finger moves a ringing string on by one fret. A slide is heard on its way, a hammer-on or pull-off only from
    where it arrives; the fret sets the string going anew in both. */
Recording GuitarPlayer::playLegato (bool upwards, const StringNote& note, juce::Random& random) const
{
    const auto longer = hand == Hand::fingers;
    const auto arrives = longer ? longerStepTime : legatoTime;
    const auto path = [=] (double t) {
        const auto frets =
            1.0 - smoothStep ((t - arrives + 0.03) / 0.03) + (longer ? 1.0 - smoothStep ((t - 0.045) / 0.02) : 0.0);
        return upwards ? -frets : frets;
    };

    // Upwards the string hits the fret, a soft blow at its very end. Downwards the finger plucks it as it leaves.
    const auto blow = upwards ? Stroke { 0.30, 34, 3000, 4000, 0, 0 } : Stroke { 0.35, 52, 2800, 4000, 0, 0 };
    PickupSignal signal (pickup, getSeconds (Articulation::slideUp, note));
    signal.addString (ringing (note, 0.2, random), note.length, 0, { path, arrives });
    signal.addString (pluckString (note, onString (blow, note), seed, random), note.length, 0, { path, arrives });
    signal.addNoise ({ 1200, 4000, 0.02, 0.012, 0.01 + 0.04 * windingOf (note) }, arrives - 0.035, random);
    signal.addNoise (upwards ? NoiseBurst { 180, 2400, 0.007, 0.006, 0.09 }       // the finger on the wood
                             : NoiseBurst { 900, 5000, 0.006, 0.003, 0.02 + 0.02 * windingOf (note) },
                     arrives, random);

    Recording recording { signal.finish() };
    audio::fadeIn (recording.audio, 0.003);
    setLevel (recording.audio, arrives, 0.8 * level);
    audio::dieAway (recording.audio);
    recording.arrival = toFrames (arrives);
    if (longer)
    {
        recording.relPos = toFrames (0.035);
        recording.cueStart = toFrames (0.075);
    }
    return recording;
}

Recording GuitarPlayer::playSlideOut (const StringNote& note, juce::Random& random) const
{
    const auto lead = hand == Hand::fingers ? legatoTime : 0.0, duration = getSeconds (Articulation::slideOut, note);
    const auto path = [lead, frets = std::min (12, note.fret - 1)] (double t) {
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
    PickupSignal signal (pickup, getSeconds (Articulation::releaseNoise, note));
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
    auto random = chanceFor (articulation, pitch, layer, take);
    const StringNote note (string, pitch);

    Recording recording;
    switch (articulation)
    {
        case Articulation::hammerOn:
        case Articulation::slideUp: recording = playLegato (true, note, random); break;
        case Articulation::pullOff:
        case Articulation::slideDown: recording = playLegato (false, note, random); break;
        case Articulation::slideOut: recording = playSlideOut (note, random); break;
        case Articulation::releaseNoise: recording = playRelease (note, random); break;
        default: recording = playPicked (articulation, note, layer, take); break;
    }
    audio::dither (recording.audio, random);
    return recording;
}

}
