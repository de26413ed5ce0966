/*
 * Joins two typefaces into one by fetching each glyph from one of them when it is first needed and
 * storing it in the custom typeface.
 */
#pragma once

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** A Chinese typeface whose file has no Latin letters or numerals: another face lends them. Message thread. */
class ChineseTypeface : public juce::CustomTypeface
{
public:
    ChineseTypeface (Ptr chineseFace, Ptr latinFace) : chinese (chineseFace), latin (latinFace)
    {
        setCharacteristics (chinese->getName(), chinese->getStyle(), chinese->getAscent(), 0);
    }

private:
    bool loadGlyphIfPossible (juce::juce_wchar character) override
    {
        constexpr juce::juce_wchar firstIdeographic = 0x2e80;
        /* The character code alone decides: 0x41 goes to the Latin face and 0x4e2d to the Chinese
           one. */
        auto& face = character < firstIdeographic ? *latin : *chinese;
        juce::Array<int> numbers;
        juce::Array<float> places;
        face.getGlyphPositions (juce::String::charToString (character), numbers, places);
        if (numbers.isEmpty())
            return false;

        juce::Path outline;
        face.getOutlineForGlyph (numbers[0], outline);
        /* One glyph yields two offsets, its start and its end; the second is its advance width. */
        addGlyph (character, outline, places[1]);
        return true;
    }

    const Ptr chinese, latin;
};

}
