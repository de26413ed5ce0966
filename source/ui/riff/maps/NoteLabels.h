#pragma once

#include "riff/model/QvRiffNote.h"
#include "riff/model/RiffGrid.h"

#include <juce_graphics/juce_graphics.h>

#include <unordered_map>

namespace norx
{

/** Rows of noteLabelKeys. */
enum class NoteLabelMode { fret, pitch, pitchAndFret, velocity, offVelocity, position, none };

/** What is written on a tone note. */
juce::String noteText (const QvRiffToneNote&, NoteLabelMode, TimeSignature);

/** Writes on notes. A map shows the same few texts hundreds of times, so each is laid out only once. */
class NoteLabels
{
public:
    static constexpr int narrowestNote = 6;

    /** In the current colour, as many letters as the note has room for. */
    void paint (juce::Graphics&, const juce::String& text, juce::Rectangle<int> note);

    const juce::Font font { 11.0f };

private:
    std::unordered_map<juce::String, juce::GlyphArrangement> layouts;
};

}
