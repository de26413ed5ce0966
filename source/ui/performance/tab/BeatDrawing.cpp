/*
 * Draws one beat of a tablature with its rhythm, numbers and playing signs, at the layoutX that
 * the beat already carries. drawBeat leads: a rest ends after its sign, while a beat with notes
 * gets its stem, then its notes, bends and signs, and last the links from the beat before. String
 * numbers grow downwards on the page, so the greatest is the lowest line. The pen's colour is
 * shared: black is set at the start, and whoever changes it sets it back.
 */
#include "ui/performance/tab/BeatDrawing.h"

#include "ui/performance/tab/SheetGeometry.h"

#include <bit>

namespace norx
{

namespace
{
// Stems reach down to here, and flags, beams and dots are stacked upwards from it.
constexpr int stemEnd = 132;

// Takes a single character out of a set, so the index has to lie within it.
juce::String getGlyph (const char* set, int index) { return juce::String (set + index, 1); }

// If both flags are set, dotted wins and one dot is drawn.
void drawDots (const TabPen& pen, const QvTabDuration& duration, int x, int y)
{
    if (duration.dotted || duration.doubleDotted)
        pen.dot (x, y);
    if (! duration.dotted && duration.doubleDotted)
        pen.dot (x + 3, y);
}

/** Hundredths of a step, as a number and a fraction around the middle of a box. */
void drawAmount (const TabPen& pen, int amount, juce::Rectangle<int> box, int numberShift)
{
    // 150 is a 1 with the second glyph, and 200 a 2 moved 5 pixels towards the middle. Fractions
    // other than 25, 50 and 75 are dropped, and amounts of 0 or less draw nothing.
    const auto whole = amount / 100, fraction = amount % 100;

    if (fraction > 0 && fraction % 25 == 0)
        pen.glyphs (12.0f, getGlyph (":;<", fraction / 25 - 1), box.translated (whole > 0 ? 3 : 0, 0));
    if (const auto shift = numberShift + (fraction == 0 ? 5 : 0); whole > 0)
        pen.text (pen.smallNumbers, juce::String (whole), box.translated (shift, 0));
}

//==== notes
juce::Colour getNumberColour (int velocity)
{
    static constexpr int steps[] { 127, 120, 100, 80, 60, 50, 30 };
    // Every threshold above the velocity lightens the number by 10: 127 is black, 100 has two
    // above it and gives 20, and anything below 30 gives 70.
    const auto level = (juce::uint8) (0x0a * std::ranges::count_if (steps, [=] (int s) { return velocity < s; }));
    return { level, level, level };
}

int getFretWidth (const QvTabNote& note)
{
    // A dead note is a single x whatever its fret. Fret 12 takes 13 pixels, and 19 with the
    // brackets of a ghost note.
    return (note.fret < 10 || note.effect.deadNote ? 8 : 13) + (note.effect.ghostNote ? 6 : 0);
}

void drawFrets (const TabPen& pen, const QvTabNote& note, int x, int y)
{
    // The backing goes first, so that the string's line doesn't run through the number.
    const auto write = [&] (const juce::Font& font, const juce::String& text, int centreX, juce::Colour backing,
                            juce::Rectangle<int> backed) {
        pen.g.setColour (backing);
        pen.fill (backed);
        pen.g.setColour (getNumberColour (note.velocity));
        pen.text (font, text, { centreX - 12, y - 6, 24, 12 });
    };

    const auto& effect = note.effect;
    const auto fret = effect.deadNote ? "x" : juce::String (note.fret);
    const auto width = getFretWidth (note);
    write (pen.numbers, effect.ghostNote ? "(" + fret + ")" : fret, x, TabPen::fretBacking,
           { x - width / 2, y - 5, width, 10 });

    if (effect.hasTrill)
    {
        const auto isShort = effect.trill.fret < 10;
        write (pen.numbers, "(" + juce::String (effect.trill.fret) + ")", x + 15, TabPen::sideBacking,
               { x + (isShort ? 8 : 6), y - 5, isShort ? 14 : 19, 10 });
    }

    if (effect.hasGrace)
    {
        const auto& grace = effect.grace;
        const auto graceWidth = grace.fret < 10 || grace.dead ? 6 : 9;
        // Moves further left as the number grows wider: 9 pixels for a one-digit fret, 11 for fret
        // 12 with a one-digit grace note.
        const auto graceX = x - std::max (9, width / 2 + graceWidth / 2 + 2);
        write (pen.smallNumbers, grace.dead ? "x" : juce::String (grace.fret), graceX, TabPen::sideBacking,
               { graceX - graceWidth / 2, y - 6, graceWidth, 10 });
    }

    pen.g.setColour (TabPen::black);
}

/** The amounts of strings that are bent together stand one above the other, clear of all their arrows. */
void drawBends (const TabPen& pen, const QvTabBeat& beat)
{
    const auto x = beat.layoutX;
    const auto isBent = [] (const QvTabNote& note) { return note.effect.hasBend; };

    for (const auto& note : beat.notes())
    {
        if (! isBent (note))
            continue;

        // The newer formats often name neither shape nor amount: then the curve tells.
        const auto& bend = note.effect.bend;
        int peak = 0;
        for (const auto& point : bend.points)
            peak = std::max (peak, point.value);

        // A curve that ends below its peak counts as released and takes shape 2, any other shape
        // 1. A type from 1 to 5 goes before the curve.
        const auto isReleased = ! bend.points.empty() && bend.points.back().value < peak;
        const auto shape = bend.type >= 1 && bend.type <= 5 ? bend.type : isReleased ? 2 : 1;
        pen.glyphs (12.0f, getGlyph ("efghi", shape - 1), { x + 5, TabPen::stringY (note.string) - 12, 12, 12 });

        int highest = note.string, numBelow = 0;
        for (const auto& other : beat.notes())
        {
            // All amounts are placed from the topmost bent string, and each bent string below a
            // note lifts its amount by 10. With strings 2 and 3 bent, that of 3 stands 21 above
            // string 2 and that of 2 stands 31 above it.
            highest = isBent (other) ? std::min (highest, other.string) : highest;
            numBelow += isBent (other) && other.string > note.string ? 1 : 0;
        }

        const juce::Rectangle<int> box (x - 8, TabPen::stringY (highest) - 21 - 10 * numBelow, 40, 10);
        // A point's value counts quarters of a step: a peak of 4 gives 100 and is written as
        // "Full", 6 gives 150.
        if (const auto amount = bend.value > 0 ? bend.value : 25 * peak; amount == 100)
            pen.text (pen.smallNumbers, "Full", box);
        else
            drawAmount (pen, amount, box, -4);
    }
}

void drawSlideInOrOut (const TabPen& pen, TabSlide slide, int x, int y)
{
    using enum TabSlide;
    // Slides out of a note stand to its right, slides into it to its left. The remaining kinds
    // draw nothing here; drawLinks sees to slides between two beats.
    const auto left = slide == outDownwards || slide == outUpwards ? x + 4 : x - 12;

    if (slide == outDownwards || slide == inFromAbove)
        pen.line ({ left, y - 3 }, { left + 8, y + 4 });
    else if (slide == outUpwards || slide == inFromBelow)
        pen.line ({ left, y + 4 }, { left + 8, y - 3 });
}

void drawNote (const TabPen& pen, const QvTabTrack& track, TabPosition position, const QvTabNote& note, int x)
{
    const auto y = TabPen::stringY (note.string);
    const auto& effect = note.effect;

    // A tied note has no number; the arc below leads to it from where the tie began, provided that
    // its origin is known.
    if (! note.tied)
        drawFrets (pen, note, x, y);
    if (effect.hasSlide)
        drawSlideInOrOut (pen, effect.slideType, x, y);

    if (effect.letRing)
    {
        pen.g.setColour (TabPen::grey);
        // Two dots just behind the number, further out the wider it is.
        for (const auto offset : { 0, 3 })
            pen.dot (x + (getFretWidth (note) + 1) / 2 + offset, y + 2);
        pen.g.setColour (TabPen::black);
    }

    if (note.tied && note.tieOriginMeasure >= 0)
    {
        const auto start = findTieStartX (track, position, note.string);
        pen.arc ({ start, y + 1, x - start, 8 }, true);
    }
}

//==== the rhythm
void drawRest (const TabPen& pen, const QvTabDuration& duration, int x)
{
    // clang-format off
    static constexpr struct { int value; const char* glyph; int y, dotX, dotY; } rests[] =
    {
        { 1, nullptr, 53, 5, 56 },  { 2, nullptr, 59, 5, 62 },  { 4, "F", 35, 3, 68 },   { 8, "G", 32, 2, 63 },
        { 16, "H", 32, 3, 69 },     { 32, "I", 32, 4, 75 },     { 64, "J", 32, 5, 81 }
    };
    // clang-format on

    for (const auto& rest : rests)
    {
        // A value that isn't in the table draws neither a rest nor dots.
        if (rest.value != duration.value)
            continue;

        if (rest.glyph == nullptr)
            pen.fill ({ x - 5, rest.y, 9, 5 });
        else
            pen.glyphs (26.0f, rest.glyph, { x - 13, rest.y, 26, 26 });

        drawDots (pen, duration, x + rest.dotX, rest.dotY);
    }
}

void drawStem (const TabPen& pen, const QvTabBeat& beat, int lowestY)
{
    const auto& duration = beat.voices[0].duration;
    const auto x = beat.layoutX, numFlags = getNumFlags (duration.value);

    if (duration.value >= 2)
    {
        // A whole note has no stem, a half note a short one of 8 pixels, and shorter notes one
        // from the lowest fretted string.
        const auto top = duration.value == 2 ? 124 : lowestY;
        pen.fill ({ x, top, 1, stemEnd - top });
    }

    // Beats under a beam get no flags of their own.
    if (duration.value > 4 && ! beat.beamed && ! beat.beamStart)
        for (int level = 0; level < numFlags; ++level)
            drawBeamLevel (pen, level, x, 6);

    // The dots stand above the flags: at y 128 for an eighth, 125 for a sixteenth. A quarter
    // counts as one flag and has them at 128 too.
    drawDots (pen, duration, x + 4, stemEnd - 1 - 3 * numFlags);

    const auto picked = beat.tremoloPickingDuration.value;
    // The limits keep the index within the three glyphs: 8 takes the first, 16 the second, 32 the
    // third.
    if (beat.anyTremoloPicking && picked >= 8 && picked <= 32)
        pen.glyphs (30.0f, getGlyph ("pqr", getNumFlags (picked) - 1), { x - 15, lowestY + 5, 30, 30 },
                    juce::Justification::centredTop);
}

//==== what concerns the whole beat
void drawStroke (const TabPen& pen, QvTabStroke::Direction direction, int x)
{
    // The arrow shows the pick's way across the lines, where the lowest string is at the bottom.
    const auto tip = direction == QvTabStroke::down ? 45 : 92, barbs = direction == QvTabStroke::down ? 48 : 89;

    pen.fill ({ x + 8, 45, 1, 47 });
    pen.line ({ x + 9, tip }, { x + 6, barbs });
    pen.line ({ x + 8, tip }, { x + 11, barbs });
}

// There is room for one name, so the first that applies wins. A slide to the next beat leaves the
// place empty even if the beat is also slapped, popped or tapped.
void drawTechnique (const TabPen& pen, const QvTabBeat& beat)
{
    using enum TabSlide;
    const auto x = beat.layoutX;

    // clang-format off
    if (beat.slides (outDownwards) || beat.slides (outUpwards))      pen.technique ("SO", x);
    else if (beat.slides (inFromBelow) || beat.slides (inFromAbove)) pen.technique ("SI", x);
    else if (beat.anySlide)                                          return;     // named between the two beats
    else if (beat.slapping)                                          pen.technique ("FX", x);
    else if (beat.popping)                                           pen.technique ("Pop", x);
    else if (beat.tapping)                                           pen.technique ("T", x);
    // clang-format on
    else if (beat.anyTrill)
        pen.glyphs (20.0f, "o", { x - 24, 19, 48, 12 });
}

void drawSigns (const TabPen& pen, const QvTabBeat& beat)
{
    const auto x = beat.layoutX;

    // These share one place: staccato goes before an accent, and an accent before a fade-in.
    if (beat.anyStaccato)
        pen.dot (x - 1, 36);
    else if (beat.anyAccent || beat.fadeIn)
        pen.text (pen.numbers, beat.anyAccent ? ">" : "<", { x - 12, 30, 24, 12 });

    if (beat.hasTremoloBar)
    {
        // The type just chooses a glyph, and one outside 6 to 11 has none; the amount is written
        // either way.
        if (const auto type = beat.tremoloBar.type; type >= 6 && type <= 11)
            pen.glyphs (10.0f, getGlyph ("tuvwxy", type - 6), { x - (type == 9 ? 28 : 27), 27, 48, 12 });
        drawAmount (pen, beat.tremoloBar.value, { x - 20, 19, 40, 10 }, -5);
    }

    pen.text (pen.words, withoutMarker (beat.chord.name), getChordNameBox (x));
    drawTechnique (pen, beat);
}

/** Hammer-ons, pull-offs and slides from one beat to the next. */
void drawLinks (const TabPen& pen, const QvTabBeat& previous, const QvTabBeat& beat)
{
    const auto left = previous.layoutX, right = beat.layoutX;
    bool hammersOn = false, pullsOff = false, slides = false;

    for (const auto& from : previous.notes())
    {
        for (const auto& to : beat.notes())
        {
            // Links join notes on the same string with different frets, so two chords are compared
            // note by note.
            if (from.string != to.string || from.fret == to.fret)
                continue;

            const auto y = TabPen::stringY (to.string);
            const auto rises = to.fret > from.fret, isLowString = to.string > 3;

            if (from.effect.hammer)
            {
                // The arc lies above the upper three strings and below the others.
                pen.arc ({ left, isLowString ? y + 1 : y - 9, right - left, 8 }, isLowString);
                (rises ? hammersOn : pullsOff) = true;
            }

            // An open string at either end gets no slide line.
            if (from.effect.slidesIntoNext() && std::min (from.fret, to.fret) > 0)
            {
                pen.line ({ left + 4, rises ? y + 3 : y - 3 }, { right - 4, rises ? y - 3 : y + 3 });
                slides = true;
            }
        }
    }

    // One name stands for all strings: if one hammers on and another pulls off, it is "H". Without
    // a link the text is empty.
    pen.technique (hammersOn ? "H" : pullsOff ? "P" : slides ? "LS" : "", (left + right) / 2);
}

const QvTabBeat* getBeatBefore (const QvTabTrack& track, TabPosition position)
{
    if (position.beat > 0)
        return &track.measures[(size_t) position.measure].beats[(size_t) position.beat - 1];
    // At the start of a measure this is the last played beat of the measure before, which must
    // have one. The very first beat has none before it.
    return position.measure > 0 ? &track.measures[(size_t) position.measure - 1].playedBeats().back() : nullptr;
}
}

// 8 gives 1, 16 gives 2, 32 gives 3 and 64 gives 4; longer notes are raised to 1.
int getNumFlags (int noteValue) noexcept { return std::max (1, (int) std::bit_width ((unsigned) noteValue) - 3); }

void drawBeamLevel (const TabPen& pen, int level, int x, int width)
{
    // Level 0 lies at y 131 and each further one 3 pixels higher, which leaves a gap of one
    // between them.
    pen.fill ({ x, stemEnd - 1 - 3 * level, width, 2 });
}

void drawBeat (const TabPen& pen, const QvTabTrack& track, TabPosition position)
{
    const auto& beat = track.measures[(size_t) position.measure].beats[(size_t) position.beat];
    pen.g.setColour (TabPen::black);

    if (beat.hasStroke())
        drawStroke (pen, beat.stroke.direction, beat.layoutX);

    // This return also protects the search for the lowest string below, whose result is used
    // without a check.
    if (beat.notes().empty())
        return drawRest (pen, beat.voices[0].duration, beat.layoutX);

    drawStem (pen, beat, TabPen::stringY (std::ranges::max_element (beat.notes(), {}, &QvTabNote::string)->string));

    for (const auto& note : beat.notes())
        drawNote (pen, track, position, note, beat.layoutX);

    drawBends (pen, beat);
    drawSigns (pen, beat);

    // Comes after the notes, whose backings would otherwise cover the ends of the lines.
    if (const auto* previous = getBeatBefore (track, position))
        drawLinks (pen, *previous, beat);
}

}
