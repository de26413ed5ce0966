/*
 * Follows a stream of keys and keeps the state of a playing hand: its position, the articulation,
 * the legato in force and the notes it starts from. press sorts each key into a noise, a pitch or
 * a switch; switches only change the state that the next pitches are played with, except for a
 * slide out, which becomes a note itself. A pitch is given a string by a forced string, the legato
 * group or the hand, and makeNote writes it down. Keys must come in the order of time and pass
 * understandsKey first, because press takes every key above the pitches for a known noise.
 */
#include "riff/files/PerformanceReader.h"

#include "base/ArticulationTables.h"

namespace norx
{

namespace
{

constexpr int chordWindow = 43;                          // keys this close are one chord: 45 ms at 120
constexpr int topString = numRiffStrings - 1;

// The row in the noise table, or -1 for a key that is no noise.
int noiseOfKey (int number)
{
    const auto* noise = std::ranges::find (fxNoiseNames, number, &ArticulationName::keySwitch);
    return noise != std::end (fxNoiseNames) ? (int) (noise - fxNoiseNames) : -1;
}

/** Sustain may also be a pop: each note's velocity decides. */
int articulationOfKey (int number)
{
    return (int) (std::ranges::find (articulationNames, number, &ArticulationName::keySwitch) - articulationNames);
}

}

PerformanceReader::PerformanceReader (RiffContext& contextToUse, const MidiImportSettings& settingsToUse)
    : context (contextToUse), settings (settingsToUse)
{
    moveHandTo (settings.capo);
}

bool PerformanceReader::understandsKey (int number)
{
    return (number >= KeySwitch::pinchHarmonic && number <= highestRiffNote) || noiseOfKey (number) >= 0;
}

//==== the hand
int PerformanceReader::lowestFret (int string) const
{
    // The higher strings are reached further up the neck: at position 5 the six strings begin at
    // frets 5, 5, 7, 7, 10 and 10.
    constexpr int slant[] { 0, 0, 2, 2, 5, 5 };
    return position + (settings.extendedCapoRange ? 0 : slant[string]);
}

int PerformanceReader::highestFret (int string) const
{
    if (string == topString)
        return position + getReach (settings.extendedCapoRange);
    // One fret below the pitch where the next string takes over. At position 5, with the second
    // string tuned 5 semitones above the first, the first one ends at fret 9.
    return context.openStringPitch (string + 1) + lowestFret (string + 1) - 1 - context.openStringPitch (string);
}

void PerformanceReader::followWithHand (const QvRiffToneNote& note, int slide)
{
    if (! handFollows)
        return;

    // In a slide the hand travels the whole distance; otherwise it moves just far enough to bring
    // the fret within reach.
    if (slide != 0 && legato == RiffLegato::slide)
        moveHandTo (position + slide);
    else if (note.fret < lowestFret (note.string))
        moveHandTo (position + note.fret - lowestFret (note.string));
    else if (note.fret > highestFret (note.string))
        moveHandTo (position + note.fret - highestFret (note.string));
}

int PerformanceReader::chooseString (int pitch)
{
    const auto fretOn = [&] (int string) { return pitch - context.openStringPitch (string); };

    if (settings.openStringsFirst)
        for (int string = 0; string < numRiffStrings; ++string)
            if (fretOn (string) == 0)
                return string;

    // A pitch out of reach moves the hand even when handFollows is off, which governs only forced
    // strings and legato.
    if (fretOn (0) < position)
        moveHandTo (fretOn (0));
    else if (fretOn (topString) > highestFret (topString))
        moveHandTo (position + fretOn (topString) - highestFret (topString));

    // The highest string on which the pitch isn't below the hand wins, and the lowest string takes
    // what is left.
    int string = topString;
    while (string > 0 && fretOn (string) < lowestFret (string))
        --string;
    return string;
}

//==== the keys
void PerformanceReader::press (const Key& key)
{
    if (key.end == key.begin)
        return;

    if (key.number > highestRiffNote)
    {
        notes.push_back (context.makeFXNote (key.velocity, noiseOfKey (key.number), key.begin, key.end));
    }
    else if (key.number >= lowestRiffNote)
    {
        // After the capo key, keys in the range of pitches don't sound. One that names no valid
        // position is swallowed, and the capo key goes on waiting.
        if (! nextKeySetsCapo)
        {
            playPitch (key);
        }
        else if (const int fret = key.number - KeySwitch::firstCapoPosition; fret >= 0 && fret <= getLastPosition())
        {
            moveHandTo (fret);
            nextKeySetsCapo = false;
        }
    }
    else if (key.number == KeySwitch::capoForce)
    {
        nextKeySetsCapo = true;
    }
    else if (KeySwitch::choosesString (key.number))
    {
        // Holds for one pitch only; playPitch takes it back. A hard key also lets the hand move
        // there.
        forcedString = key.number - KeySwitch::firstString;
        handFollows = isHard (key.velocity);
    }
    else if (key.number == KeySwitch::legatoSlide || key.number == KeySwitch::hammerPull)
    {
        legato = key.number == KeySwitch::legatoSlide ? RiffLegato::slide : RiffLegato::hammerOnPullOff;
        handFollows = isHard (key.velocity);
    }
    else
    {
        switchArticulation (key);
    }
}

void PerformanceReader::release (int tick)
{
    // A legato key that was only tapped waits for its notes.
    if (! legatoGroup.empty() && std::ranges::all_of (legatoGroup, [=] (auto& note) { return note->end <= tick; }))
        endLegato();
}

void PerformanceReader::endLegato()
{
    legato = RiffLegato::none;
    legatoGroup.clear();
}

void PerformanceReader::switchArticulation (const Key& key)
{
    // An articulation key ends the legato, even when it turns out to be a slide out.
    endLegato();

    // Pressed strictly inside a sounding pitch, the key means a slide out of it and leaves the
    // articulation alone; at any other time it switches to a slide in.
    if (key.number == KeySwitch::slideInOut && latestBegin < key.begin && key.begin < latestEnd)
    {
        notes.push_back (context.makeLegatoNote (0, key.velocity, key.begin, key.end));      // slides out of the note
        return;
    }

    const int previous = articulationKey.number;
    // With the sustain and palm mute keys overlapping, in either order, the velocity of each note
    // chooses between the two.
    mutesByVelocity = articulationKey.end > key.begin && std::min (previous, key.number) == KeySwitch::sustain
                   && std::max (previous, key.number) == KeySwitch::palmMute;
    articulationKey = key;
    articulation = articulationOfKey (key.number);
    playedSinceSwitch = false;
}

void PerformanceReader::playPitch (const Key& key)
{
    // A slide in is for one note or chord, unless its key is held.
    if (articulationKey.number == KeySwitch::slideInOut && playedSinceSwitch
        && std::max (articulationKey.end, latestEnd) <= key.begin)
    {
        articulationKey.number = KeySwitch::sustain;
        articulation = RiffArticulation::sustain;
    }

    // The order matters: a harmonic finds its own place even if a string is forced, and a pitch
    // below the lowest open string can only be tried on that string.
    if (articulation == RiffArticulation::naturalHarmonic)
        makeNote (key, placeHarmonic (key.number - lowestRiffNote), false);
    else if (forcedString >= 0)
        playOnString (key, forcedString);
    else if (key.number < context.openStringPitch (0))
        playOnString (key, 0);
    else if (! continueLegatoGroup (key))
        playOnString (key, chooseString (key.number));

    // Not before the note is made, since playOnString still asks whether the string was forced.
    forcedString = -1;
    playedSinceSwitch = true;
    latestBegin = key.begin;
    latestEnd = std::max (latestEnd, key.end);
}

void PerformanceReader::playOnString (const Key& key, int string)
{
    // A pitch that the string can't play is dropped.
    if (! context.canPlayPitch (string, key.number))
        return;

    const auto from = std::ranges::find (legatoGroup, string, [] (const auto& other) { return other->string; });
    const NotePlace place { key.number - lowestRiffNote, string, key.number - context.openStringPitch (string) };
    // A note that continues a legato isn't muted by its velocity.
    const auto note = makeNote (key, place, mutesByVelocity && from == legatoGroup.end());
    int slide = 0;

    if (legato == RiffLegato::none)
    {
        // Without a legato key, a note that still sounds when the next begins on its string is
        // tied to it, if the settings ask for that.
        const auto last = std::exchange (lastOnString[string], note);
        if (last != nullptr && last->end > key.begin && settings.autoLegato != AutoLegato::off)
            last->legato = settings.autoLegato == AutoLegato::slide ? RiffLegato::slide : RiffLegato::hammerOnPullOff;
    }
    else if (from == legatoGroup.end())
    {
        note->legato = legato;
        legatoGroup.push_back (note);
    }
    else if (key.begin < (*from)->end)
    {
        (*from)->legato = legato;
        // Taken before the new note replaces the old one, from which the next legato would have
        // started.
        slide = note->fret - (*from)->fret;
        *from = note;
    }
    else
    {
        // The earlier note has ended, so there is nothing to slide or hammer from: the string
        // leaves the group and the note is played plainly.
        legatoGroup.erase (from);
        lastOnString[string] = note;
    }

    if (forcedString >= 0 || slide != 0)
        followWithHand (*note, slide);
}

/** One key beyond the group takes all its notes along. False when the key is no business of the group's. */
bool PerformanceReader::continueLegatoGroup (const Key& key)
{
    // Keys within the chord window of the group's first note still belong to the same chord and
    // are placed one by one.
    if (legatoGroup.empty() || key.begin - legatoGroup.front()->begin <= chordWindow)
        return false;

    std::erase_if (legatoGroup, [&] (const auto& note) { return note->end <= key.begin; });
    if (legatoGroup.empty())
        return false;

    const auto pitchOf = [] (const ToneNotePtr& note) { return note->getMidiNote(); };
    const auto [lowest, highest] = std::ranges::minmax (legatoGroup, {}, pitchOf);
    // For a group of 50, 55 and 59, key 61 gives 2 and key 48 gives -2. Key 57 lies within the
    // group and gives 0, so it is used up without a note.
    const int slide = key.number - std::clamp (key.number, pitchOf (lowest), pitchOf (highest));
    if (slide == 0)
        return true;

    // Notes that the move would take off the neck are left behind.
    std::erase_if (legatoGroup, [&] (auto& n) { return ! context.isFretPlayable (n->string, n->fret + slide); });

    for (auto& note : legatoGroup)
    {
        note->legato = legato;
        note = makeNote (key, { note->pitchLane + slide, note->string, note->fret + slide }, false);
    }

    // The hand follows the outermost note in the direction of the slide: the product is greatest
    // for the highest pitch going up and for the lowest going down.
    if (! legatoGroup.empty())
        followWithHand (*std::ranges::max (legatoGroup, {}, [=] (auto& n) { return pitchOf (n) * slide; }), slide);
    return true;
}

ToneNotePtr PerformanceReader::makeNote (const Key& key, NotePlace place, bool muteByVelocity)
{
    // With a limit of 63, velocity 63 is sustained and 62 is palm muted.
    const int played = ! muteByVelocity                           ? articulationFor (key.velocity, articulation)
                     : key.velocity >= settings.softVelocityLimit ? RiffArticulation::sustain
                                                                  : RiffArticulation::palmMute;

    auto note = context.makeToneNote (key.velocity, key.offVelocity, played, key.begin, key.end);
    note->setMidiNote (place.getPitch(), place.string);
    note->fret = place.fret;
    notes.push_back (note);
    return note;
}

}
