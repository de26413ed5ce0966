/*
 * Lays out, paints and plays an upright keyboard. The key rectangles derived from the layout serve
 * both painting and hit testing, so the two agree. A press and a drag take the same path, which
 * ends the old key before it takes the new one. The touched key and whether it sounds are
 * remembered, so that letting go, or destroying the component, can end the note.
 */
#include "ui/riff/maps/panes/PianoKeyboard.h"

#include "base/NoteNames.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

void PianoKeyboard::layoutKeys (float newScale)
{
    scale = newScale;
    layout = layoutPianoKeys (scale);
    setSize (89, layout.getHeight());
}

juce::Rectangle<int> PianoKeyboard::getKeyBounds (int note) const
{
    // The note must lie within the riff's range, as it becomes an index unchecked.
    const auto span = layout.keys[(size_t) (note - lowestRiffNote)];
    return { 0, span.getStart(), isWhiteKey (note) ? getWidth() : 52, span.getLength() };
}

int PianoKeyboard::keyAt (juce::Point<int> position) const
{
    // Black keys are tried first, since they lie over the white ones and win where both contain
    // the point.
    for (const bool white : { false, true })
        for (int note = lowestRiffNote; note <= highestRiffNote; ++note)
            if (isWhiteKey (note) == white && getKeyBounds (note).contains (position))
                return note;

    return -1;
}

void PianoKeyboard::mouseDrag (const juce::MouseEvent& e)
{
    const int note = keyAt (e.getPosition());

    // Moving within a key does not strike it again, and moving off the keys leaves the last one
    // held.
    if (note < 0 || note == touchedKey)
        return;

    // Must come before touchedKey is overwritten, as the note-off is sent for the old key.
    releaseKey();
    touchedKey = note;
    sounds = ! e.mods.isCtrlDown();

    // Measured against the key's own width: x = 44 on a white key 89 wide gives 62, while x = 26
    // on a black one 52 wide gives 63.
    if (sounds)
        context.postMidiEvent (QvMidiEvent::noteOn (note, e.x * 127 / getKeyBounds (note).getWidth()));
    else
        context.selectNotesOfLane (note - lowestRiffNote);
}

void PianoKeyboard::releaseKey()
{
    // The exchange makes a second call harmless, and a key that only selected notes sends no
    // note-off.
    if (std::exchange (sounds, false))
        context.postMidiEvent (QvMidiEvent::noteOff (touchedKey, 65));

    touchedKey = -1;
    repaint();
}

void PianoKeyboard::paint (juce::Graphics& g)
{
    // White keys first, so that the black ones end up on top.
    for (const bool white : { true, false })
        for (int note = lowestRiffNote; note <= highestRiffNote; ++note)
            if (isWhiteKey (note) == white && g.clipRegionIntersects (getKeyBounds (note)))
                paintKey (g, note);
}

void PianoKeyboard::paintKey (juce::Graphics& g, int note) const
{
    auto key = getKeyBounds (note).toFloat();
    const bool white = isWhiteKey (note), pressed = sounds && note == touchedKey;

    juce::Path outline;
    outline.addRoundedRectangle (key.getX(), key.getY(), key.getWidth(), key.getHeight(), 4.0f, 4.0f, false, white,
                                 false, white);
    g.setColour (juce::Colour (white ? (pressed ? 0xffffffff : 0xffd2d2d2) : (pressed ? 0xff000000 : 0xff313131)));
    g.fillPath (outline);

    // Marks that share a key stand side by side.
    for (int string = 0; string < numRiffStrings; ++string)
    {
        if (context.riffer.openStringPitch (string) != note)
            continue;

        const auto size = std::min (key.getHeight(), 16.0f);
        // Cuts the square off the key's right end, so that a further mark or the note name lands
        // to its left.
        const auto circle = key.removeFromRight (size).withSizeKeepingCentre (size, size);
        g.setColour (riffStringColours[string]);
        g.fillEllipse (circle);
        g.setColour (juce::Colours::white);
        g.setFont (baseFontSpec.createFont().withHeight (size));
        // Numbered in reverse: the last string shows 1.
        g.drawText (juce::String (numRiffStrings - string), circle, juce::Justification::centred);
    }

    if (note % 12 == 0)
    {
        g.setColour (juce::Colours::black);
        g.setFont (baseFontSpec.createFont().withHeight (11.0f * scale));
        g.drawText (getNoteNameWithOctave (note), key.removeFromRight (22.0f), juce::Justification::centredLeft);
    }
}

}
