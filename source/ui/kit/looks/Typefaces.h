#pragma once

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** A text's look by family, style and height. Built once, it knows whether a typeface that the instrument carries
    serves it or one of the system. Message thread. */
class FontSpec
{
public:
    FontSpec (const juce::String& family, const juce::String& style, float height);

    juce::Font createFont() const;

    juce::String family, style;
    float height;
    int embeddedIndex;                  // place in the list of carried typefaces, -1 for one of the system
};

/** The looks that all windows draw with. */
inline const FontSpec baseFontSpec { "DINPro", "Regular", 16.0f }, mediumFontSpec { "DINPro", "Medium", 16.0f },
    tabFontSpec { "VantrelTab", "Regular", 16.0f }, bodyFontSpecEnglish { "Helvetica", "Regular", 14.0f },
    bodyFontSpecChinese { "FZHei-B01S", "Regular", 14.0f }, headerFontSpecEnglish { "Helvetica", "Bold", 14.0f },
    headerFontSpecChinese { "FZDaHei-B02S", "Regular", 14.0f },
    titleFontSpecEnglish { "HelveticaNeue LT 67 MdCn", "Regular", 18.0f },
    titleFontSpecChinese { "FZDaHei-B02S", "Regular", 16.0f };

/** A typeface by its family name. For those that systems bring, such as "Arial", a carried one serves. */
juce::Font createSystemFont (const juce::String& family, const juce::String& style, float height);

/** Fonts of the language that the user chose; the framework's own before one is chosen. */
juce::Font getBodyFont();
juce::Font getTitleFont();
juce::Font getTableHeaderFont();

/** The given font in English; in the other languages, one that has their letters. */
juce::Font getFontForLanguage (const juce::Font& english);

/** The given font, or a Chinese one of its height where the text needs that: a name may, whatever the language. */
juce::Font getFontForText (const juce::String&, const juce::Font&);

/** Whether a text needs a Chinese typeface. */
bool containsCjkIdeograph (const char* utf8);

}
