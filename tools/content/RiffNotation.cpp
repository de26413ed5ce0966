/*
 * Reads a riff from a line of words, in which lengths, velocities and chords hold until they are
 * changed and a running tick says where the next sound begins. Marks on notes are applied in a
 * second pass, since some depend on notes that come later. Then RiffHands shifts velocities and
 * times, and only after that do the elements enter the riff. Steps that compare ticks for equality
 * or look for the next note therefore work on the written rhythm.
 */
#include "RiffNotation.h"

#include "Recipe.h"
#include "base/ArticulationTables.h"
#include "performance/generators/StrumGrid.h"

namespace norx::content
{

void RiffNotation::read (QvRiff& riff, const juce::String& text, const Feel& feel)
{
    const QvRiff::ScopedEdit edit (riff);
    RiffNotation notation (riff);
    for (const auto& word : juce::StringArray::fromTokens (text, false))
        notation.readWord (word);

    for (size_t index = 0; index < notation.tones.size(); ++index)
        notation.applyMarks (index);

    // A chord rings into the next strum; before a rest or a single note the hand stops it.
    for (const auto& strum : notation.strums)
    {
        // Exact equality is enough here, as the hands haven't moved anything yet.
        const auto follows = [&strum] (auto& other) { return other->begin == strum->end; };
        const bool isMuted = strum->getArticulation() == RiffArticulation::palmMute;
        if (! strum->isStroke() && (isMuted || std::ranges::none_of (notation.strums, follows)))
            strum->setReleaseType (findRow (strumReleaseNames, "settingsRel"));
    }

    RiffHands (feel, notation.context, notation.tick).play (notation.notes, notation.strums);
    for (const auto& strum : notation.strums)
        strum->refresh();

    // Only "|" counts bars, so the last bar needs one at its end too.
    riff.setMeasures (notation.bars);
    riff.loopEnd = notation.tick;
    riff.addNotes (notation.notes);
    riff.addStrumBlocks (notation.strums);
    riff.addChordBlocks (notation.chords);
}

void RiffNotation::readWord (const juce::String& word)
{
    if (word[0] == '/')
    {
        // The number is read up to the first other character. "/8" is an eighth of a whole note,
        // "/8." one and a half times that, and "/8t" two thirds of it.
        length = ticksPerWholeNote / word.substring (1).getIntValue();
        length = word.endsWith (".") ? length * 3 / 2 : word.endsWith ("t") ? length * 2 / 3 : length;
    }
    else if (word[0] == 'v')
    {
        velocity = word.substring (1).getIntValue();
    }
    else if (word[0] == '[')
    {
        const auto chord = parseChord (word.removeCharacters ("[]"));
        // The block starts one tick long. Each sound, hold or rest that follows stretches it to
        // the current tick, until another chord takes over.
        chords.push_back (context.makeChordBlock (chord.quality, chord.root, { tick, tick + 1 }));
        chords.back()->chord = chord;
    }
    else if (word == "|")
    {
        ++bars;
        // Checks the sum of all lengths so far, so the fault names the first bar that is too short
        // or too long.
        require (tick == bars * context.getTicksPerBar(), riff.name + ": the length of bar " + juce::String (bars));
    }
    else
    {
        // "-" keeps the latest elements and lengthens them, while "." clears them and adds none,
        // which makes a rest. Thus "/8 6:3 - ." is a note of a quarter and a rest of an eighth.
        if (word != "-")
        {
            latest.clear();
            play (word);
        }

        tick += length;
        for (auto* element : latest)
            element->end = tick;
        if (! chords.empty())
            chords.back()->end = tick;
    }
}

void RiffNotation::play (const juce::String& word)
{
    if (word[0] == '@')
    {
        const int noise = findRow (fxNoiseNames, word.substring (1), &ArticulationName::shortName);
        notes.push_back (context.makeFXNote (velocity, noise, tick, tick + length));
        latest.push_back (notes.back().get());
    }
    else if (word.containsChar (':'))
    {
        for (const auto& part : juce::StringArray::fromTokens (word, "+", {}))
            addNote (part);
    }
    else if (word != ".")
    {
        // A strum takes its shape from the current chord, so a chord has to come before the first
        // one.
        require (word.length() == 1 && word.containsOnly ("DUduMXx") && ! chords.empty(), riff.name + ": " + word);
        addStrum (word[0]);
    }
}

void RiffNotation::addNote (const juce::String& word)
{
    // The string is a single digit, as the fret is read from the third character on. "2:12b" is
    // fret 12 on string 2 with the mark b. Strings are counted from the other end inside: 1
    // becomes numRiffStrings - 1.
    const int string = numRiffStrings - word.getIntValue(), fret = word.substring (2).getIntValue();
    const auto marks = word.removeCharacters ("0123456789:");
    const auto note = context.makeToneNoteOnString (tick, marks.containsChar ('!') ? 127 : velocity, string, fret);

    const juce::String articulations (" !nmigp"), legatos (" sh");      // in the order of their numbers
    // The position of a mark in the text is its number. The leading blank takes up 0, which is
    // also what a note without a mark gets. With two marks of a kind, the one further left in the
    // text wins.
    note->articulation = std::max (0, articulations.indexOfAnyOf (marks));
    note->legato = std::max (0, legatos.indexOfAnyOf (marks));
    if (note->isNaturalHarmonic())
    {
        note->setMidiNote (context.getIntervalPitch (string, fret), string);
        note->fret = note->pitchLane;
    }

    tones.push_back ({ note, marks });
    notes.push_back (note);
    // A plain pointer, which stays valid because the list of notes shares the ownership.
    latest.push_back (note.get());
}

void RiffNotation::addStrum (juce::juce_wchar stroke)
{
    const bool isUp = stroke == 'U' || stroke == 'u';
    // Letter case decides the strings rather than the direction: D and d both go down. M is a down
    // strum too, with its palm mute set below.
    const int type = stroke == 'X' ? StrumType::strokeNoise
                   : stroke == 'x' ? StrumType::silentStroke
                   : isUp          ? StrumType::up
                                   : StrumType::down;

    // The faster the rhythm, the faster the hand; upstrokes are lighter.
    const auto block = riff.makeStrumBlock (type, std::clamp (length / 10, 12, 45), velocity - (isUp ? 14 : 0), 0,
                                            stroke == 'M' ? RiffArticulation::palmMute : RiffArticulation::sustain,
                                            RiffLegato::none, tick);
    if (! block->isStroke())
    {
        block->setChord (chords.back()->chord);
        block->setStringRange (stroke == 'd' || stroke == 'u' ? 2 : -1, numRiffStrings);
    }
    strums.push_back (block);
    latest.push_back (block.get());
}

void RiffNotation::applyMarks (size_t index)
{
    auto& note = *tones[index].note;
    const auto has = [&] (char mark) { return tones[index].marks.containsChar (mark); };
    // Copies of the written times. Ringing may lengthen the note below, but the curves and the
    // added legato note keep to these.
    const int begin = note.begin, end = note.end, span = end - begin;

    if (has ('r') || has ('m'))
    {
        // 'r' rings to the end of the bar in which the note begins, 'm' half a beat longer than
        // written but not past that bar. The maximum keeps a note that is already longer from
        // being cut.
        const int barEnd = (begin / context.getTicksPerBar() + 1) * context.getTicksPerBar();
        note.end = std::max (end, has ('r') ? barEnd : std::min (barEnd, end + context.getTicksPerBeat() / 2));
        // A string sounds one note at a time, so ringing stops where the next one on it begins.
        // The legato overlap is added after this cut, which would otherwise remove it.
        for (size_t later = index + 1; later < tones.size(); ++later)
            if (tones[later].note->string == note.string)
                note.end = std::min (note.end, tones[later].note->begin);
    }

    if (note.legato != RiffLegato::none)
        note.end += 20;                          // only notes that overlap are joined
    if (has ('o'))
        notes.push_back (context.makeLegatoNote (0, note.velocity, end - span / 2, end));

    if (has ('b') || has ('c'))
    {
        const float height = has ('b') ? 100.0f : 30.0f;
        // A full bend peaks halfway through the note but no later than 200 ticks in: at 120 for a
        // span of 240, at 200 for 960. The small one keeps rising until 20 ticks before the end.
        const int top = has ('b') ? begin + std::min (span / 2, 200) : end - 20;
        addCurve (ControllerLane::bend, { { begin + 10, 0 }, { top, height }, { end - 2, 0 } });
    }

    // The vibrato waits for a fifth of the note and is full at its half: a span of 1000 starts it
    // at 200, reaches 90 at 500 and drops it at 998.
    if (has ('~'))
        addCurve (ControllerLane::modulation, { { begin + span / 5, 0 }, { begin + span / 2, 90 }, { end - 2, 0 } });
}

/** Rises from the first value to the second, and holds that until it steps to the third. */
void RiffNotation::addCurve (int lane, std::initializer_list<ControlValue> values)
{
    ControlPointList points;
    for (const auto& value : values)
        points.push_back (context.makeControlPoint (lane, value.tick, value.value,
                                                    points.empty() ? ControlPoint::curve : ControlPoint::step));
    riff.getController (lane)->insertPoints (points);
}

}
