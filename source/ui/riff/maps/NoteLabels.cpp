#include "ui/riff/maps/NoteLabels.h"

#include "base/NoteNames.h"
#include "riff/model/Fingering.h"

namespace norx
{

namespace
{

/** Where a natural harmonic is touched on its usual string and on its other one, and to which side of the written
    pitch it sounds. */
struct HarmonicPosition
{
    int fret;
    const char* sign;
    int otherFret = -1;
};

constexpr int lowestHarmonicLane = 2;

// clang-format off
constexpr HarmonicPosition naturalHarmonicPositions[] = {
    { 12, "" },   { 12, "+" },  { 12, "+" },  { 12, "-" },  { 12, "-" },  { 12, "" },   { 7, "-" },   { 7, "" },
    { 7, "+" },   { 12, "-" },  { 12, "" },   { 12, "+" },  { 7, "", 5 }, { 7, "+" },   { 12, "-" },  { 12, "" },
    { 9, "", 4 }, { 7, "", 5 }, { 12, "-" },  { 12, "" },   { 12, "+" },  { 9, "", 4 }, { 7, "", 5 }, { 12, "-" },
    { 12, "" },   { 7, "-" },   { 7, "" },    { 5, "" },    { 5, "+" },   { 3, "" },    { 3, "+" },   { 7, "", 5 },
    { 7, "+" },   { 3, "-" },   { 3, "" },    { 9, "", 4 }, { 5, "" },    { 5, "+" },   { 3, "" },    { 3, "+" },
    { 9, "" },    { 9, "+" },   { 3, "-" },   { 3, "" } };
// clang-format on

juce::String fretText (const QvRiffToneNote& note)
{
    if (! note.isNaturalHarmonic())
        return juce::String (note.fret);

    const int row = note.pitchLane - lowestHarmonicLane;

    if (! juce::isPositiveAndBelow (row, std::size (naturalHarmonicPositions)))
        return "*";

    const auto& position = naturalHarmonicPositions[row];
    const auto strings = getHarmonicStrings (note.pitchLane);
    const int fret = note.string == strings.usual ? position.fret : position.otherFret;
    return (strings.includes (note.string) ? juce::String (fret) : juce::String()) + position.sign;
}

}

juce::String noteText (const QvRiffToneNote& note, NoteLabelMode mode, TimeSignature signature)
{
    switch (mode)
    {
        case NoteLabelMode::fret: return fretText (note);
        case NoteLabelMode::pitch: return getNoteNameWithOctave (note.getMidiNote());
        case NoteLabelMode::pitchAndFret: return getNoteNameWithOctave (note.getMidiNote()) + "," + fretText (note);
        case NoteLabelMode::velocity: return juce::String (note.velocity);
        case NoteLabelMode::offVelocity: return juce::String (note.offVelocity);
        case NoteLabelMode::none: break;

        case NoteLabelMode::position:
            return juce::String (note.begin % signature.getTicksPerBeat() % (ticksPerQuarterNote / 4));
    }

    return {};
}

void NoteLabels::paint (juce::Graphics& g, const juce::String& text, juce::Rectangle<int> note)
{
    constexpr int indent = 3;
    const auto [entry, isNew] = layouts.try_emplace (text);

    if (isNew)
        entry->second.addLineOfText (font, text, 0.0f, 0.0f);

    const auto baseline = std::round (note.toFloat().getCentreY() - font.getHeight() / 2.0f + font.getAscent());
    const auto place = juce::AffineTransform::translation ((float) (note.getX() + indent), baseline);

    for (const auto& glyph : entry->second)
        if (glyph.getRight() <= (float) (note.getWidth() - indent + 1))
            glyph.draw (g, place);
}

}
