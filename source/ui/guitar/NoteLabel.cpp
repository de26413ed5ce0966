/*
 * Keeps one line of text that notes and tunings overwrite in turn, and gives the same text to the
 * screen and to accessibility clients.
 */
#include "ui/guitar/NoteLabel.h"

#include "base/Language.h"
#include "base/NoteNames.h"
#include "ui/kit/ReadOnlyHandler.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{
namespace
{
constexpr int lowestShown = 38, highestShown = 86;        // the low string tuned down; the high one's last fret
}

void NoteLabel::setNote (int string, int fret, int note)
{
    const std::array place { string, fret, note };

    // The exchange stands last in the test, so negative input changes neither the text nor the
    // remembered note.
    if (string < 0 || fret < 0 || note < 0 || std::exchange (lastNote, place) == place)
        return;

    // A string or pitch outside the guitar shows as "--", yet it is remembered as the last note.
    const auto isOnGuitar = string < (int) std::size (openStringNotes) && note >= lowestShown && note <= highestShown;
    setText (isOnGuitar ? getStringFretDescription (isChinese(), note, string, fret) : "--");
}

void NoteLabel::setTuning (int string, int semitones)
{
    // Players count strings from the highest: string 0 with -2 begins "String 6, Tune -2". The
    // string must be a valid index of openStringNotes. lastNote stays untouched, so a note still
    // sounding doesn't overwrite the tuning.
    const juce::String number (6 - string), tuning (semitones);

    setText ((isChinese() ? number + juce::String::fromUTF8 ("弦, 调音") : "String " + number + ", Tune ") + tuning
             + ", " + getNoteNameWithOctave (openStringNotes[string] + semitones));
}

void NoteLabel::setText (const juce::String& newText)
{
    text = newText;
    repaint();
}

void NoteLabel::paint (juce::Graphics& g)
{
    g.setColour (juce::Colour (0xff5a5a5a));
    g.drawRoundedRectangle (getLocalBounds().toFloat().reduced (0.5f), 9.0f, 1.0f);

    g.setColour (Palette::text);
    g.setFont (getFontForText (text, baseFontSpec.createFont().withHeight (14.0f)));
    g.drawText (text, getLocalBounds(), juce::Justification::centred);
}

std::unique_ptr<juce::AccessibilityHandler> NoteLabel::createAccessibilityHandler()
{
    // The function reads the text when it is called, so it gives the current one.
    return createReadOnlyHandler (*this, [this] { return text; });
}

}
