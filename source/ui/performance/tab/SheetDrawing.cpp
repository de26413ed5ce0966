/*
 * Paints the part of a track that lies in the clip region: string lines first, then the cursor,
 * then bar by bar the bar lines, captions, beats, effects, beams and tuplets. All horizontal
 * places come from the layoutX of bars and beats, so the drawing agrees with what QvTab uses for
 * the cursor. The helpers share one TabPen and with it the current colour, which some of them take
 * as they find it. The order of calls therefore decides both what lies on top and what colour it
 * has.
 */
#include "ui/performance/tab/SheetDrawing.h"

#include "ui/performance/tab/BeatDrawing.h"
#include "ui/performance/tab/SheetGeometry.h"

namespace norx
{

namespace
{
using Beats = std::span<const QvTabBeat>;

constexpr int numLines = 6;
constexpr Palette::Argb cursorFill { 0xccfae6ba };

//==== bar lines and what stands at them
void drawBarLines (const TabPen& pen, std::initializer_list<int> places)
{
    pen.g.setColour (TabPen::grey);
    // The height is the distance from the first string to the last, so bar lines follow if the
    // string spacing changes.
    for (const auto x : places)
        pen.fill ({ x, TabPen::stringY (1), 1, TabPen::stringY (numLines) - TabPen::stringY (1) });
}

void drawRepeatDots (const TabPen& pen, int x)
{
    pen.g.setColour (TabPen::black);
    for (const auto y : { 36, 46 })
        pen.glyphs (50.0f, "s", { x, y, 50, 50 }, juce::Justification::centredLeft);
}

void drawMarkerFlag (const TabPen& pen, int x)
{
    const auto left = (float) x;
    juce::Path flag;
    flag.addTriangle (left, 4.0f, left + 4.0f, 7.0f, left, 10.0f);

    pen.g.setColour (TabPen::red);
    pen.g.fillPath (flag);
}

void drawEndings (const TabPen& pen, const QvTabMeasure& measure, int right)
{
    const auto left = measure.layoutX;
    const auto endings = measure.header.repeatAlternative;

    // Chord names stand at the bracket's own height: it leaves a gap for them.
    juce::RectangleList<int> bracket ({ left, 11, right - left, 1 });

    for (const auto& beat : measure.playedBeats())
    {
        // The gap is the name's width plus 4, with the name limited to its box of 80. A name 30
        // wide over a beat at 100 clears 83 to 117. Beats without notes leave no gap.
        const auto width = pen.words.getStringWidth (withoutMarker (beat.chord.name));

        if (const auto box = getChordNameBox (beat.layoutX); width > 0 && ! beat.notes().empty())
            bracket.subtract (box.withSizeKeepingCentre (std::min (width, box.getWidth()) + 4, box.getHeight()));
    }

    pen.g.setColour (TabPen::black);
    pen.g.fillRectList (bracket);
    pen.fill ({ left, 11, 1, 9 });

    // The lowest bit is the first ending: a value of 5 writes "1." and "3.". Only a number that is
    // written moves x on by 8, so they stand side by side without holes.
    for (int ending = 1, x = left - 2; ending <= 8; ++ending)
        if ((endings >> (ending - 1) & 1) != 0)
            pen.text (pen.smallNumbers, juce::String (ending) + ".", { std::exchange (x, x + 8), 9, 14, 14 });
}

void drawMeasure (const TabPen& pen, const QvTabTrack& track, size_t index)
{
    const auto& header = track.measures[index].header;
    const auto isFirst = index == 0, isLast = index + 1 == track.measures.size();
    const auto x = track.measures[index].layoutX;
    // A bar ends where the next begins; the last one has no next and ends 9 before the sheet's
    // edge.
    const auto end = isLast ? track.layoutWidth - 9 : track.measures[index + 1].layoutX;

    if (header.markerTitle.isNotEmpty())
    {
        drawMarkerFlag (pen, x);
        // A marker makes a double line with the bar's own at x. The first bar gets its opening
        // lines below instead.
        if (! isFirst)
            drawBarLines (pen, { x - 2 });
    }

    if (header.repeatAlternative != 0)
        drawEndings (pen, track.measures[index], end - (isLast ? 4 : 3));

    pen.g.setColour (TabPen::red);
    pen.text (pen.smallNumbers, juce::String (header.number), { x - 12, 32, 24, 12 });

    drawBarLines (pen, { x });
    // Together with the line at x this makes a thick line two pixels wide and a thin one after it.
    if (isFirst || header.repeatOpen)
        drawBarLines (pen, { x + 1, x + 3 });
    if (header.repeatOpen)
        drawRepeatDots (pen, x + 5);

    // The mirror image of the opening: thin, then thick. Where the piece goes on, the line at end
    // is missing here because the next bar draws it as its own.
    if (isLast)
        drawBarLines (pen, { end - 3, end - 1, end });
    else if (header.repeatClose > 0)
        drawBarLines (pen, { end - 3, end - 1 });
    if (header.repeatClose > 0)
        drawRepeatDots (pen, end - 11);
    // A value of 1 gets the dots alone, 3 also gets "3x" above them.
    if (header.repeatClose > 1)
        pen.text (pen.numbers, juce::String (header.repeatClose) + "x", { end - 12, 18, 24, 12 });

    const auto signatureOf = [&] (size_t measure) {
        const auto& signature = track.measures[measure].header.timeSignature;
        return std::pair (signature.numerator, signature.denominator.value);
    };

    // The signature is written only where it changes. Testing isFirst first keeps index - 1 from
    // wrapping round at zero.
    if (isFirst || signatureOf (index) != signatureOf (index - 1))
    {
        const auto [upper, lower] = signatureOf (index);
        // Moves clear of what opens the bar: 8 past repeat dots, 3 past the first bar's lines. A
        // first bar with a repeat takes the 8.
        const auto left = x + (header.repeatOpen ? 8 : isFirst ? 3 : 0);

        pen.g.setColour (TabPen::black);
        pen.glyphs (30.0f, juce::String (upper), { left, 56, 30, 15 }, juce::Justification::centredBottom);
        pen.glyphs (30.0f, juce::String (lower), { left, 75, 30, 15 }, juce::Justification::centredBottom);
    }
}

//==== the line of markers and texts
bool showsText (const QvTabBeat& beat) { return ! beat.notes().empty() && beat.text.length() > 1; }

/** Where a bar first writes on that line, if it does. */
std::optional<int> findFirstCaptionX (const QvTabMeasure& measure)
{
    if (measure.header.markerTitle.isNotEmpty())
        return measure.layoutX;

    // A marker would stand at the bar's start, so the beats matter only without one.
    const auto beats = measure.playedBeats();
    const auto first = std::ranges::find_if (beats, showsText);
    return first != beats.end() ? std::optional (first->layoutX) : std::nullopt;
}

/** Nothing is written over anything else: a text waits for those before it, and ends where a later bar's begins. */
void drawCaptions (const TabPen& pen, const QvTabTrack& track, size_t index)
{
    constexpr int longest = 200, gap = 4;
    const auto& measure = track.measures[index];
    if (! findFirstCaptionX (measure).has_value())
        return;

    // With the last beat at 500 the captions may reach 700; a later bar at 600 that has a marker
    // cuts this to 596. Since end is also the loop's limit, the search stops at the first bar
    // beyond it.
    auto firstFree = 0, end = measure.playedBeats().back().layoutX + longest;
    for (auto later = index + 1; later < track.measures.size() && track.measures[later].layoutX < end; ++later)
        if (const auto taken = findFirstCaptionX (track.measures[later]))
            end = std::min (end, *taken - gap);

    // Above an ending they make room for the tails of g and y.
    auto top = 0;

    // One ending anywhere within reach lifts the whole line of this bar, so its captions stay
    // level with each other.
    for (auto below = index; below < track.measures.size() && track.measures[below].layoutX < end; ++below)
        if (track.measures[below].header.repeatAlternative != 0)
            top = -2;

    // Calls have to go from left to right, as each text moves firstFree on: one 30 wide at 100
    // lets the next start at 134 at the earliest. A text with no room left is dropped, one with
    // too little is limited to the space up to right.
    const auto write = [&] (const juce::String& text, int x, juce::Colour colour) {
        const auto left = std::max (x, firstFree), right = std::min (x + longest, end);
        if (text.isEmpty() || left >= right)
            return;

        pen.g.setColour (colour);
        pen.text (pen.words, text, { left, top, right - left, 12 }, juce::Justification::left);
        firstFree = std::min (left + pen.words.getStringWidth (text), right) + gap;
    };

    write (getShownText (measure.header.markerTitle), measure.layoutX + 6, TabPen::red);
    for (const auto& beat : measure.playedBeats())
        if (showsText (beat))
            write (getShownText (beat.text), beat.layoutX, TabPen::black);
}

//==== effects that last
void drawNamedRun (const TabPen& pen, const char* name, int first, int last)
{
    // A run of one beat is just the name. From 100 to 130 there are dashes at 113 and 121, a last
    // one at 129 cut to one pixel, and the closing tick at 130.
    pen.technique (name, first);
    if (last == first)
        return;

    for (auto x = first + 13; x < last; x += 8)
        pen.g.fillRect ((float) x, 27.75f, (float) std::min (5, last - x), 0.5f);
    pen.fill ({ last, 25, 1, 7 });
}

void drawWavyRun (const TabPen& pen, const char* wave, int first, int last)
{
    // At least three waves, even for a single beat, then one more for each 5 pixels from 10 on: a
    // run 40 long gets 10.
    const auto numWaves = 3 + std::max (0, (last - first) / 5 - 1);
    for (int i = 0; i < numWaves; ++i)
        pen.glyphs (20.0f, wave, { first - 24 + 5 * i, 9, 48, 12 });
}

// The type counts only if some note has a harmonic at all, hence the first test.
bool hasNaturalHarmonic (const QvTabBeat& b) { return b.anyHarmonic && b.harmonicType == TabHarmonic::natural; }

// Each row is an effect with its own test, drawing function and sign. A beat may be in several
// runs at once, as every row goes over the beats by itself.
constexpr struct
{
    bool (*isOn) (const QvTabBeat&);
    void (*draw) (const TabPen&, const char* sign, int firstX, int lastX);
    const char* sign;
}
// clang-format off
lastingEffects[] =
{
    { [] (const QvTabBeat& b) { return b.anyPalmMute; },                             drawNamedRun, "PM" },
    { hasNaturalHarmonic,                                                            drawNamedRun, "NH" },
    { [] (const QvTabBeat& b) { return b.anyHarmonic && ! hasNaturalHarmonic (b); }, drawNamedRun, "AH" },
    { [] (const QvTabBeat& b) { return b.anyVibrato; },                              drawWavyRun,  "m" },
    { [] (const QvTabBeat& b) { return b.vibrato; },                                 drawWavyRun,  "n" }
};
// clang-format on

void drawEffectRuns (const TabPen& pen, Beats beats)
{
    pen.g.setColour (TabPen::black);

    for (const auto& effect : lastingEffects)
    {
        for (size_t i = 0; i < beats.size(); ++i)
        {
            if (! effect.isOn (beats[i]))
                continue;

            const auto first = beats[i].layoutX;
            // A tied beat prolongs a run even if the effect is not set on it, but can't start one.
            // The index stops on the run's last beat, so the outer loop goes on after it. Runs end
            // with the bar, because only one bar's beats are passed in.
            while (i + 1 < beats.size() && (effect.isOn (beats[i + 1]) || beats[i + 1].anyTied))
                ++i;
            effect.draw (pen, effect.sign, first, beats[i].layoutX);
        }
    }
}

//==== beams and tuplets
void drawBeam (const TabPen& pen, const QvTabBeat& first, const QvTabBeat& last, bool areNeighbours, int group)
{
    const auto flagsOf = [] (const QvTabBeat& beat) { return getNumFlags (beat.voices[0].duration.value); };
    // Neighbours share as many beams as the one with fewer flags has. Further apart only level 0
    // joins them, since the beats between are not looked at here.
    const auto shared = areNeighbours ? std::min (flagsOf (first), flagsOf (last)) : 1;

    // The extra pixel takes the beam across the last beat's stem.
    for (int level = 0; level < shared; ++level)
        drawBeamLevel (pen, level, first.layoutX, last.layoutX + 1 - first.layoutX);

    // Levels that are not shared become stubs 6 wide, pointing into the group: with 1 and 3 flags,
    // the second beat gets stubs at levels 1 and 2. A beat that names another group gets none
    // here, so that its stubs are not drawn for this one too.
    for (const auto& [beat, stubX] : { std::pair (&first, first.layoutX), std::pair (&last, last.layoutX - 5) })
        if (beat->beamGroup == group)
            for (auto level = shared; level < flagsOf (*beat); ++level)
                drawBeamLevel (pen, level, stubX, 6);
}

void drawTuplet (const TabPen& pen, int number, int left, int right)
{
    // The bracket takes the colour it finds, which is black after drawEffectRuns or an earlier
    // tuplet.
    pen.fill ({ left, 135, 1, 5 });
    pen.fill ({ right, 135, 1, 5 });
    pen.fill ({ left, 140, right + 1 - left, 1 });

    const auto middle = (left + right) / 2, width = number < 10 ? 8 : 16;
    // A patch in the backing colour interrupts the bracket, so that the number can be read. It is
    // wider for two digits.
    pen.g.setColour (TabPen::sideBacking);
    pen.fill ({ middle - width / 2, 134, width, 12 });
    pen.g.setColour (TabPen::black);
    pen.text (pen.numbers, juce::String (number), { middle - 12, 134, 24, 12 });
}

void drawBeamsAndTuplets (const TabPen& pen, const QvTabMeasure& measure)
{
    const auto beats = measure.playedBeats();
    // Groups hold beat indices. One that is negative, reversed or beyond the played beats is
    // skipped, not drawn in part.
    const auto isValid = [&] (int from, int to) { return 0 <= from && from <= to && to < (int) beats.size(); };

    // The index counts skipped groups as well, since beats refer to their group by its place in
    // this list.
    for (size_t group = 0; group < measure.beamGroups.size(); ++group)
        if (const auto [first, last] = measure.beamGroups[group]; isValid (first, last))
            drawBeam (pen, beats[(size_t) first], beats[(size_t) last], last - first < 2, (int) group);

    for (const auto& [first, last] : measure.tupletGroups)
        if (isValid (first, last))
            drawTuplet (pen, beats[(size_t) first].voices[0].duration.tupletEnters, beats[(size_t) first].layoutX,
                        beats[(size_t) last].layoutX);
}
}

// 15 wide with the cursor in the middle: 100 covers 93 to 107. QvTab::show repaints exactly this
// box when the cursor moves, so a cursor drawn beyond it would leave traces.
juce::Rectangle<int> getCursorBox (int cursorX) noexcept { return { cursorX - 7, 37, 15, 74 }; }

void drawSheet (juce::Graphics& g, const QvTabTrack& track, int cursorX)
{
    const TabPen pen (g);
    const auto inSight = g.getClipBounds().getHorizontalRange();
    // The strings run from the first bar to the closing line at layoutWidth - 9; the range's end
    // is exclusive, hence the 8. The track needs at least one bar.
    const auto lines = inSight.getIntersectionWith ({ track.measures.front().layoutX, track.layoutWidth - 8 });

    g.setColour (TabPen::grey);
    for (int string = 1; string <= numLines; ++string)
        pen.fill ({ lines.getStart(), TabPen::stringY (string), lines.getLength(), 1 });

    // Drawn after the strings and before the bars, so notes stay readable on top of the cursor.
    g.setColour (cursorFill);
    g.fillRect (getCursorBox (cursorX));
    g.setColour (TabPen::black);
    g.drawRect (getCursorBox (cursorX));

    const auto measures = findMeasuresInSight (track, inSight);
    for (auto index = measures.getStart(); index < measures.getEnd(); ++index)
    {
        const auto& measure = track.measures[(size_t) index];
        drawMeasure (pen, track, (size_t) index);
        drawCaptions (pen, track, (size_t) index);

        for (int beat = 0; beat < measure.numPlayedBeats; ++beat)
            drawBeat (pen, track, { index, beat });

        // Goes before the beams and tuplets, as it leaves the pen black for them even when no
        // effect is on.
        drawEffectRuns (pen, measure.playedBeats());
        drawBeamsAndTuplets (pen, measure);
    }
}

}
