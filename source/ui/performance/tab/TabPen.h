#pragma once

#include "ui/kit/looks/Palette.h"

namespace norx
{

/** What the tablature is written with, for the length of one paint. Texts and glyphs take the colour last set. */
struct TabPen
{
    static constexpr Palette::Argb black { 0xff000000 }, grey { 0xff787878 }, red { 0xffff0000 },
        fretBacking { 0xfff1efe6 }, sideBacking { 0xe6f1efe6 };

    /** The line of a string; 1 is the highest. */
    static constexpr int stringY (int string) noexcept { return 31 + 12 * string; }

    explicit TabPen (juce::Graphics&);

    void fill (juce::Rectangle<int> area) const { g.fillRect (area); }
    void dot (int x, int y) const { g.fillRect (x, y, 2, 2); }
    void line (juce::Point<int> from, juce::Point<int> to) const;

    /** The lower or the upper half of an ellipse. */
    void arc (juce::Rectangle<int> ellipse, bool lower) const;

    void text (const juce::Font&, const juce::String&, juce::Rectangle<int>,
               juce::Justification = juce::Justification::centred) const;

    /** Characters of the tablature's own typeface. */
    void glyphs (float height, const juce::String&, juce::Rectangle<int>,
                 juce::Justification = juce::Justification::centred) const;

    /** A word or a letter for the way in which the beat at x is played. */
    void technique (const juce::String& name, int x) const { text (words, name, { x - 24, 22, 48, 12 }); }

    juce::Graphics& g;
    const juce::Font words, numbers, smallNumbers, signs;
};

/** A song's text as it is shown. Files don't say in which encoding they are: what isn't ASCII isn't shown. */
juce::String getShownText (const juce::String& textWithMarker);

}
