/*
 * Fills one bar at random with an arpeggio or a strummed rhythm. generateBar settles the voicing
 * and builds a Rhythm, which holds a weight for each step and the number of steps wanted. Both
 * generators begin on step 0, draw further steps until that number is reached and strike each off
 * with use. They then walk a map sorted by step, so that the results come out by begin. The riff
 * itself is left unchanged.
 */
#include "ui/riff/page/pane/RiffGenerator.h"

#include "base/SharedRandom.h"
#include "base/SharedTables.h"
#include "riff/model/RiffContext.h"
#include "ui/riff/page/pane/RhythmRows.h"

#include <map>

namespace norx
{

namespace
{
// Entry i is the weight of i + 1 notes: six notes have 64 of 168 in all, or about 38 percent.
constexpr int noteCountWeights[] { 1, 1, 4, 4, 16, 64, 32, 16, 8, 8, 4, 4, 2, 2, 1, 1 };
constexpr int voicingWeights[] { 60, 20, 20 };
// Styles below firstStrumStyle give arpeggios, the others strums.
constexpr int firstStrumStyle = 2, strumTime = 15;

using Strings = FixedList<int, 6>;

int pick (std::span<const int> weights) { return pickWeightedRandomIndex ((int) weights.size(), weights.data()); }
// The count must be above 0, as it is the divisor.
int randomBelow (int count) { return (int) (nextSharedRandom() % (std::uint32_t) count); }

// Evenly spread on both sides: 80 with a variation of 10 gives 70 to 90. The result may leave the
// MIDI range, so callers clamp it.
int drawVelocity (const GeneratorRequest& request)
{
    return request.velocity - request.velocityVariation + randomBelow (2 * request.velocityVariation + 1);
}

// The lower limit is 1, since a MIDI note-on with velocity 0 means note-off.
int soften (int velocity, int percent) { return std::clamp (velocity * percent / 100, 1, 127); }

/** The steps of one bar, and how likely each is still to be played. */
class Rhythm
{
public:
    Rhythm (const RiffGrid& grid, const GeneratorRequest& request)
        : numSteps (grid.signature.numerator * (grid.step.triplet ? 3 : 4)),
          barStart (request.bar * grid.signature.getTicksPerBar()),
          stepLength (std::max (1, grid.signature.getTicksPerBar() / numSteps)), row (findRow (grid))
    {
        const auto& stored = rhythmRows[std::clamp (request.style, 0, (int) std::size (rhythmRows) - 1)][row];

        // A bar that is longer than any row has the row of 4/4 over and over, with a beat's weight at each start.
        const bool repeats = numSteps > (int) std::size (stored);
        constexpr int period = 16;

        // When repeating with a period of 16, step 17 takes entry 1, while step 16 takes entry 4
        // instead of the bar's opening weight.
        for (int step = 0; step * getStride() < numSteps; ++step)
            weights.push_back (stored[! repeats || step == 0 ? step : step % period == 0 ? 4 : step % period]);

        // Row 7 asks for 8 notes in a bar of 16 steps and for 6 in one of 12. A row past the table
        // has the number drawn.
        const int wanted = request.noteNumber >= (int) std::size (noteCountWeights)
                             ? pick (noteCountWeights) + 1
                             : (request.noteNumber + 1) * numSteps / 16;
        // No more than there are steps with a weight, or the generators would go on drawing after
        // every weight had become 0.
        count = std::max (1, std::min (wanted, (int) std::ranges::count_if (weights, [] (int w) { return w > 0; })));
    }

    int getCount() const { return count; }
    bool isTriplet() const { return juce::String (timeSignatures[row]).endsWith ("Tri"); }
    int getStepsPerBeat() const { return isTriplet() ? 3 : 4; }

    int drawFreeStep() const { return pick (weights); }
    void use (int step) { weights[(size_t) step] = 0; }

    // A step beyond the bar is held at its end, which getEndTick relies on. In 6/8 the stride of 2
    // puts step 5 at ten step lengths, and the bar ends at 24.
    int getTick (int step) const { return barStart + std::min (numSteps, step * getStride()) * stepLength; }
    int getEndTick() const { return getTick (numSteps); }

private:
    enum { fourFour = 2, sixEight = 3 };

    // The result is an index into both rhythmRows and timeSignatures. Other numerators borrow the
    // row of 4/4.
    static int findRow (const RiffGrid& grid)
    {
        const bool triplet = grid.step.triplet;

        switch (grid.signature.numerator)
        {
            case 2: return 0;
            case 3: return triplet ? 5 : 1;
            case 4: return triplet ? 4 : fourFour;
            case 5: return 6;
            case 6: return grid.signature.denominator == 8 ? sixEight : 7;
            case 7: return 8;
            case 8: return triplet ? 10 : 9;
            default: return fourFour;
        }
    }

    /** The rows of 6/8 are written in sixteenths, of which that bar has half as many as steps. */
    int getStride() const { return row == sixEight ? 2 : 1; }

    const int numSteps, barStart, stepLength, row;
    std::vector<int> weights;
    int count = 0;
};

//==============================================================================
NoteList generateArpeggio (RiffContext& context, const GeneratorRequest& request, const ChordShape& chord,
                           Rhythm& rhythm)
{
    constexpr int patience = 100; // after so many tries a string may follow itself
    // There must be a sounding string, which generateBar checks; the first and last are read
    // without a test.
    const auto strings = chord.soundingStrings();
    const int lowest = strings[0], highest = strings[strings.size() - 1];

    std::map<int, int> alternating, played; // the string of each step

    for (int attempt = 0; (int) played.size() < rhythm.getCount(); ++attempt)
    {
        const int string = played.empty() ? lowest : strings[randomBelow ((int) strings.size())];
        const int step = played.empty() ? 0 : rhythm.drawFreeStep();

        // The step is still free, so these are its played neighbours on either side. With string 1
        // on step 0 and string 3 on step 8, string 3 is refused for step 4 and string 2 is taken.
        // Strings placed after patience ran out aren't entered in alternating, so they don't block
        // later ones. A chord of one string gets past its first note in this way alone.
        const auto after = alternating.lower_bound (step);
        const bool alternates = (after == alternating.end() || after->second != string)
                             && (after == alternating.begin() || std::prev (after)->second != string);
        if (alternates)
            alternating[step] = string;

        if (alternates || attempt > patience)
        {
            played[step] = string;
            rhythm.use (step);
        }
    }

    NoteList notes;
    std::array<NotePtr, numRiffStrings> ringing;

    for (const auto& [step, string] : played)
    {
        const int velocity = soften (drawVelocity (request), string == lowest || string == highest ? 100 : 70);
        const auto note =
            context.makeToneNoteOnString (rhythm.getTick (step), velocity, string, chord.frets[(size_t) string]);
        note->end = rhythm.getEndTick();

        // A note rings to the end of the bar unless its string is played again, which cuts it off
        // there.
        if (const auto earlier = std::exchange (ringing[(size_t) string], note))
            earlier->end = note->begin;

        notes.push_back (note);
    }

    return notes;
}

//==============================================================================
/** Of the sounding strings, counted from the side where the stroke begins. A soft stroke takes fewer. */
juce::Range<int> chooseStruckStrings (bool up, int velocity, int count)
{
    if (up && velocity < 32)
        return { count > 2 ? 1 : 0, std::min (count, 4) };

    if (up || randomBelow (2) == 0)
        return { 0, std::min (count, velocity < 64 ? 3 : velocity < 96 ? 4 : count) };

    const int allButLast = count > 2 ? count - 1 : count;

    // Of six strings, this takes places 2 to 4, the middle strength 1 to 4, and a hard stroke 2 to
    // 5.
    if (velocity < 64)
        return { std::max (0, count - 4), allButLast };
    if (velocity < 96)
        return { count == 6 ? 1 : 0, allButLast };
    return { std::max (0, count - 4), count };
}

void strikePart (QvRiffStrumBlock& block, const Strings& strings)
{
    const bool up = block.getStrumType() == StrumType::up;
    const int count = (int) strings.size();
    const auto struck = chooseStruckStrings (up, block.velocity, count);
    // An upstroke counts from the other end: places 0 to 2 of six become 3 to 5.
    const int first = up ? count - struck.getEnd() : struck.getStart(), end = first + struck.getLength();

    // Both limits are exclusive: the sounding strings next to the struck part, or -1 and
    // numRiffStrings where there are none.
    block.setStringRange (first > 0 ? strings[first - 1] : -1, end < count ? strings[end] : numRiffStrings);
}

StrumBlockList generateStrums (const QvRiff& riff, const GeneratorRequest& request, const ChordShape& chord,
                               Rhythm& rhythm)
{
    // Drawn once for the bar, so that the strokes differ by their accents alone; an arpeggio draws
    // for each note.
    const int barVelocity = std::clamp (drawVelocity (request), 1, 127), beat = rhythm.getStepsPerBeat();
    std::map<int, StrumBlockPtr> played;

    while ((int) played.size() < rhythm.getCount())
    {
        const int step = played.empty() ? 0 : rhythm.drawFreeStep(), inBeat = step % beat;
        const int percent = inBeat == 0 ? 100 : inBeat == 2 && ! rhythm.isTriplet() ? 80 : 70;

        // Even steps of a beat go down and odd ones up. At a bar velocity of 80 the four steps of
        // a beat get 80, 56, 64 and 56.
        auto block = riff.makeStrumBlock (inBeat % 2 == 1 ? StrumType::up : StrumType::down, strumTime,
                                          soften (barVelocity, percent), 0, 0, 0, rhythm.getTick (step));
        block->setChord (chord);
        strikePart (*block, chord.soundingStrings());

        played[step] = block;
        rhythm.use (step);
    }

    StrumBlockList blocks;

    for (const auto& [step, block] : played)
    {
        // Of two strokes in a beat with room between them, the hand plays the second on its way back.
        const int beatStart = step - step % beat;
        const auto first = played.lower_bound (beatStart), end = played.lower_bound (beatStart + beat);

        // With strokes on steps 4 and 6, the one on 6 turns into an upstroke. Its string range
        // stays as it was chosen for a downstroke.
        if (std::distance (first, end) == 2 && step > first->first + 1)
            block->setStrumType (StrumType::up);

        // Cuts the previous stroke where this one begins, so that blocks don't overlap.
        if (! blocks.empty() && blocks.back()->end > block->begin)
            blocks.back()->setEnd (block->begin);

        blocks.push_back (block);
    }

    return blocks;
}
}

GeneratedBar generateBar (const QvRiff& riff, const GeneratorRequest& request)
{
    auto chord = request.chord;

    if (request.chooseVoicing)
        chord.setAll (chord.root, chord.type, pick (voicingWeights), chord.root);

    // Comes after the voicing is drawn, as that replaces the frets on which the answer depends.
    if (chord.countSoundingStrings() == 0)
        return {};

    Rhythm rhythm (riff.getContext().getGrid(), request);

    if (request.style < firstStrumStyle)
        return { .notes = generateArpeggio (riff.getContext(), request, chord, rhythm) };

    return { .strumBlocks = generateStrums (riff, request, chord, rhythm) };
}

}
