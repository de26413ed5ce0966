#pragma once

#include <juce_graphics/juce_graphics.h>

/** The signs of all icons, drawn in a square of 26 with one pen. */
struct Glyph
{
    juce::Path lines, areas;      // to be stroked; to be filled

    /** The sign in one outline, with the pen at its one width. */
    juce::Path outline (float pen = 1.5f) const;
};

Glyph getGlyph (const juce::String& name);

/** Its outline in a square of this size and place; the pen keeps its width. */
juce::Path placeGlyph (const juce::String& name, float x, float y, float size, float pen = 1.5f);
