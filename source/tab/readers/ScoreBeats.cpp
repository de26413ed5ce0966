/*
 * Turns the rhythm, note and beat elements of a score document into the same structures that the
 * binary readers fill. Children may come in any order, so anything that depends on several of them
 * is worked out after the loop over them. The two dialects differ mainly in bends and the tremolo
 * bar: gpx spreads the bar's curve over the beat's properties, while gp has an element for it and
 * also gets a bend type. A beat names its notes and rhythm by id, and joining them is left to the
 * caller.
 */
#include "tab/readers/ScoreBeats.h"

#include "tab/readers/TabLimits.h"

#include <bit>

namespace norx
{

namespace
{
struct Word
{
    const char* text;
    int value;
};

constexpr Word noteValues[] { { "Whole", 1 }, { "Half", 2 },  { "Quarter", 4 }, { "Eighth", 8 }, { "16th", 16 },
                              { "32nd", 32 }, { "64th", 64 }, { "128th", 128 }, { "256th", 256 } };
constexpr Word dynamics[] { { "PPP", 15 }, { "PP", 30 }, { "P", 50 },   { "MP", 60 },
                            { "MF", 80 },  { "F", 100 }, { "FF", 120 }, { "FFF", 127 } };
constexpr Word tremoloSpeeds[] { { "1/2", 8 }, { "1/4", 16 } };

// A text that isn't in the table gives the fallback, so an unknown word doesn't stop the reading.
int lookUp (std::span<const Word> words, ScoreElement element, int otherwise)
{
    const auto text = element.getText();
    const auto found = std::ranges::find_if (words, [&] (auto& word) { return text == word.text; });
    return found != words.end() ? found->value : otherwise;
}

/** A bend or a move of the tremolo bar, as the document describes it: in four points. */
struct Curve
{
    void take (std::string_view property, int number)
    {
        // Both readings of the number are prepared, and the property's name decides which one is
        // used. As a value, 100 becomes 4; as an offset, 50 becomes 600, held within
        // tabBendLength.
        const auto value = number / 25, position = std::clamp (number * 12, 0, tabBendLength);
        // clang-format off
        if (property == "OriginValue")               origin.value = value;
        else if (property == "OriginOffset")         origin.position = position;
        else if (property == "MiddleValue")          middle1.value = middle2.value = value;
        else if (property == "MiddleOffset1")        middle1.position = position;
        else if (property == "MiddleOffset2")        middle2.position = position;
        else if (property == "DestinationValue")     destination.value = value;
        else if (property == "DestinationOffset")    destination.position = position;
        // clang-format on

        hasMiddle |= property == "MiddleValue";
    }

    std::vector<QvTabBendPoint> getPoints (bool alwaysWithMiddle = false) const
    {
        // Without a middle value the line is straight, and the default middle points must not bend
        // it.
        if (! hasMiddle && ! alwaysWithMiddle)
            return { origin, destination };

        std::vector points { origin };
        // The first middle point is left out if it shares its position or its value with the
        // origin, unless the caller wants it in any case. The second is left out only if it lies
        // at the position of the first.
        if (alwaysWithMiddle || (middle1.position != origin.position && middle1.value != origin.value))
            points.push_back (middle1);
        if (middle2.position != middle1.position)
            points.push_back (middle2);
        points.push_back (destination);
        return points;
    }

    /** The signs that the tablature draws for them. */
    int getBendType() const
    {
        // The order of the tests matters. From 4 over 2 to 0 gives 5, but from 4 over 4 to 0 gives
        // 11. From 2 to 4 gives 12, from 0 to 4 gives 1, and from 0 back to 0 gives 2.
        const auto o = origin.value, m = middle1.value, d = destination.value;
        if (o > 0)
            return m < o && d < m ? 5 : o < d ? 12 : d == 0 ? 11 : 0;
        if (o == 0)
            return d > 0 ? 1 : d == 0 ? 2 : 0;
        return d == 0 ? 8 : 0;
    }

    int getTremoloBarType() const
    {
        const auto o = origin.value, m = middle1.value, d = destination.value;
        // A bar that returns to where it began is told by its middle: 0, -4, 0 gives 6, and 0, 4,
        // 0 gives 9. If it stays at the middle value, as in 0, -4, -4, the result is 7. A move
        // that goes on after the middle gives 11 downwards or 8 upwards.
        if (d == o)
            return m < o ? 6 : 9;
        if (m == d)
            return d < o ? 7 : 10;
        return d < o ? 11 : 8;
    }

    QvTabBendPoint origin { 0 }, middle1 { tabBendLength / 2 }, middle2 { tabBendLength / 2 };
    QvTabBendPoint destination { tabBendLength };
    bool hasMiddle = false;              // a straight line names only its ends
};

void readWhammy (ScoreElement whammy, QvTabBeat& beat)
{
    const auto point = [whammy] (const char* offset, const char* value) -> QvTabBendPoint {
        const auto position = juce::String (whammy.getAttribute (offset).data()).getDoubleValue() * 12.0;
        // Limited while still a double, because converting one that is out of range to int is
        // undefined. Zero and negative offsets become 0.
        return { position > 0.0 ? (int) std::min (position, (double) tabBendLength) : 0,
                 whammy.getIntAttribute (value) / 25 };
    };

    // The points must stand in the order of the members. Both middle points share one value, and
    // hasMiddle remains false, so getPoints is told below to include the middle.
    const Curve curve { point ("originOffset", "originValue"), point ("middleOffset1", "middleValue"),
                        point ("middleOffset2", "middleValue"), point ("destinationOffset", "destinationValue") };
    beat.hasTremoloBar = true;
    beat.tremoloBar = { curve.getTremoloBarType(), 0, curve.getPoints (true) };
}

QvTabStroke::Direction toDirection (ScoreElement element)
{
    return element.getText() == "Up" ? QvTabStroke::up : QvTabStroke::down;
}

void readBeatProperties (ScoreElement properties, QvTabBeat& beat, ScoreDialect dialect)
{
    Curve curve;
    // The exact name WhammyBar is tested before the prefix; names that go on after it are parts of
    // the curve, passed on without those 9 letters.
    for (const auto property : properties)
    {
        const auto name = property.getAttribute ("name");
        // clang-format off
        if (name == "Brush")                         beat.stroke.direction = toDirection (property["Direction"]);
        else if (name == "Slapped")                  beat.slapping = true;
        else if (name == "Popped")                   beat.popping = true;
        else if (name == "VibratoWTremBar")          beat.vibrato = true;
        else if (name == "WhammyBar")                beat.hasTremoloBar |= dialect == ScoreDialect::gpx;
        else if (name.starts_with ("WhammyBar"))     curve.take (name.substr (9), property["Float"].getInt());
        // clang-format on
    }

    // Built after the loop, when all parts of the curve are known. In the gp dialect readWhammy
    // supplies the points instead.
    if (dialect == ScoreDialect::gpx && beat.hasTremoloBar)
        beat.tremoloBar.points = curve.getPoints();
}

void readNoteProperties (ScoreElement properties, QvTabNote& note, ScoreDialect dialect)
{
    auto& effect = note.effect;
    Curve curve;
    // Bended must be tested before the prefix Bend, which would otherwise catch it and leave
    // hasBend unset.
    for (const auto property : properties)
    {
        const auto name = property.getAttribute ("name");
        // clang-format off
        if (name == "String")                note.string = property["String"].getInt();
        else if (name == "Fret")             note.fret = std::clamp (property["Fret"].getInt(), -1, maxTabFret);
        else if (name == "Midi")             note.midiNumber = property["Number"].getInt();
        else if (name == "Tapped")           note.tapped = true;
        else if (name == "HarmonicFret")     effect.harmonic.data = property["HFret"].getInt();
        else if (name == "PalmMuted")        effect.palmMute = (bool) property["Enable"];
        else if (name == "Muted")            effect.deadNote = (bool) property["Enable"];
        else if (name == "HopoOrigin")       effect.hammer = true;
        else if (name == "Bended")           effect.hasBend = true;
        else if (name.starts_with ("Bend"))  curve.take (name.substr (4), property["Float"].getInt());
        // clang-format on
        else if (name == "HarmonicType" && property["HType"])
        {
            effect.hasHarmonic = true;
            // Every type but Natural counts as artificial.
            effect.harmonic.type =
                property["HType"].getText() == "Natural" ? TabHarmonic::natural : TabHarmonic::artificial;
        }
        else if (name == "Slide")
        {
            // One bit for each kind, in the order of TabSlide; the highest counts.
            const auto kinds = (unsigned) property["Flags"].getInt() & 0x3f;
            effect.hasSlide = true;
            // Flags of 5 have bits 0 and 2 set, so the bit width is 3 and the result is the kind
            // with value 2. Without a bit the note still has a slide, but of kind none.
            effect.slideType = kinds != 0 ? (TabSlide) (std::bit_width (kinds) - 1) : TabSlide::none;
        }
    }

    if (effect.hasBend)
        effect.bend.points = curve.getPoints();
    if (effect.hasBend && dialect == ScoreDialect::gp)
    {
        effect.bend.type = curve.getBendType();
        // Multiplying by 25 undoes the division made in Curve: a rise from 0 to 4 gives 100.
        effect.bend.value = (curve.destination.value - curve.origin.value) * 25;
    }
}
}

QvTabDuration readScoreRhythm (ScoreElement rhythm)
{
    QvTabDuration duration;
    // An unknown name counts as a quarter note.
    if (const auto value = rhythm["NoteValue"])
        duration.value = lookUp (noteValues, value, 4);
    if (const auto tuplet = rhythm["PrimaryTuplet"])
    {
        // Both numbers are held at 1 or more, so neither part of the ratio can be zero.
        duration.tupletEnters = std::clamp (tuplet.getIntAttribute ("num"), 1, 128);
        duration.tupletTimes = std::clamp (tuplet.getIntAttribute ("den"), 1, 128);
    }
    // The conditional picks one of the two members and sets it, so a double dot doesn't set dotted
    // as well.
    if (const auto dots = rhythm["AugmentationDot"])
        (dots.getIntAttribute ("count") >= 2 ? duration.doubleDotted : duration.dotted) = true;
    return duration;
}

QvTabNote readScoreNote (ScoreElement element, ScoreDialect dialect)
{
    QvTabNote note;
    auto& effect = note.effect;
    for (const auto child : element)
    {
        const auto name = child.getName();
        // clang-format off
        if (name == "Properties")        readNoteProperties (child, note, dialect);
        else if (name == "AntiAccent")   effect.ghostNote = child.getText().equalsIgnoreCase ("normal");
        else if (name == "LetRing")      effect.letRing = true;
        else if (name == "Vibrato")      effect.vibrato = true;
        // clang-format on
        else if (name == "Trill")
        {
            effect.hasTrill = true;
            effect.trill.fret = child.getInt();
            // The element gives no speed that is read here, so trills are set to 32nd notes.
            effect.trill.duration.value = 32;
        }
        else if (name == "Accent")
        {
            // The bits are independent: 9 means staccato and accentuated.
            const auto flags = child.getInt();
            effect.staccato = (flags & 0x01) != 0;
            effect.heavyAccentuated = (flags & 0x04) != 0;
            effect.accentuated = (flags & 0x08) != 0;
        }
        else if (name == "Tie")
        {
            // The document marks both ends of a tie itself, so no earlier note is searched for,
            // unlike in the binary readers.
            note.tieContinues = child.isAttributeTrue ("origin");
            note.tied = child.isAttributeTrue ("destination");
        }
    }
    return note;
}

ScoreBeat readScoreBeat (ScoreElement element, ScoreDialect dialect)
{
    ScoreBeat result;
    auto& beat = result.beat;
    for (const auto child : element)
    {
        const auto name = child.getName();
        // clang-format off
        if (name == "Notes")             result.noteIds = child.getInts();
        else if (name == "Rhythm")       result.rhythmId = child.getIntAttribute ("ref");
        else if (name == "Dynamic")      result.velocity = lookUp (dynamics, child, 80);
        else if (name == "GraceNotes")   result.isGrace = true;
        else if (name == "Properties")   readBeatProperties (child, beat, dialect);
        else if (name == "Fadding")      beat.fadeIn = child.getText() == "FadeIn";
        else if (name == "Arpeggio")     beat.stroke.direction = toDirection (child);
        else if (name == "FreeText")     beat.text = "t" + child.getText();
        // clang-format on
        else if (name == "Whammy" && dialect == ScoreDialect::gp)
            readWhammy (child, beat);
        else if (name == "Tremolo")
        {
            beat.anyTremoloPicking = true;
            // Of the speeds, 1/2 gives eighths and 1/4 gives 16ths; any other text gives 32nds.
            beat.tremoloPickingDuration.value = lookUp (tremoloSpeeds, child, 32);
        }
    }

    // Waits until the loop is over, since either a brush or an arpeggio may have set the
    // direction.
    if (beat.hasStroke())
    {
        const auto ticks = element["XProperties"]["XProperty"]["Int"].getInt();      // 480 to a quarter note
        // Divides a whole note by the ticks: 120 gives 16 and 60 gives 32. At 30 or fewer the
        // result is 64, and above 1920, where the division gives 0, it is raised to 1.
        beat.stroke.value = ticks > 30 ? std::max (1, 1920 / ticks) : 64;
    }
    return result;
}

}
