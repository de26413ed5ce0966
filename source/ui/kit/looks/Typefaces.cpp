#include "ui/kit/looks/Typefaces.h"

#include "base/Language.h"
#include "ui/kit/Shared.h"
#include "ui/kit/looks/ChineseTypeface.h"
#include "ui/kit/looks/TablatureFace.h"

#include <embedded/typefaces.h>

namespace norx
{

namespace
{

struct EmbeddedTypeface
{
    const char* family;
    const char* style;
    const char* file;
};

constexpr const char* chineseFile = "DroidSansFallbackFull.ttf";

// clang-format off
constexpr EmbeddedTypeface embeddedTypefaces[] =
{
    { "DINPro",                   "Regular", "Roboto-Regular.ttf" },
    { "DINPro",                   "Medium",  "Roboto-Medium.ttf" },
    { "DINPro",                   "Bold",    "Roboto-Bold.ttf" },
    { "Helvetica",                "Regular", "Roboto-Regular.ttf" },
    { "Helvetica",                "Bold",    "Roboto-Bold.ttf" },
    { "HelveticaNeue LT 67 MdCn", "Regular", "RobotoCondensed-Medium.ttf" },
    { "FZHei-B01S",               "Regular", chineseFile },
    { "FZDaHei-B02S",             "Regular", chineseFile },
    { "VantrelTab",               nullptr,   nullptr },                        // drawn by the instrument; any style
};
// clang-format on

/** Carried faces, regular and bold, in place of a system's own: every window looks the same on every machine. */
struct StandIn
{
    const char* family;
    int regular, bold;
};

constexpr StandIn standIns[] = { { "Calibri", 0, 2 }, { "Arial", 0, 2 }, { "Verdana", 0, 2 }, { "SimSun", 6, 7 } };

bool isInstalled (const juce::String& family, const juce::String& style)
{
    const auto names = juce::Font::findAllTypefaceNames();
    const auto place = names.indexOf (family, true);
    return place >= 0 && juce::Font::findAllTypefaceStyles (names[place]).contains (style, true);
}

/** The carried typefaces, each made when a text first needs it. */
class EmbeddedFonts
{
public:
    /** What the framework writes by itself comes in the same face. */
    EmbeddedFonts()
    {
        juce::LookAndFeel::getDefaultLookAndFeel().setDefaultSansSerifTypeface (get (0).getTypefacePtr());
    }

    juce::Font get (int index)
    {
        auto& font = fonts[(size_t) index];
        if (! font.has_value())
            font.emplace (create (index));
        return *font;
    }

private:
    juce::Typeface::Ptr create (int index)
    {
        const auto* file = embeddedTypefaces[index].file;
        if (file == nullptr)
            return createTablatureTypeface();

        for (size_t other = 0; other < fonts.size(); ++other)                  // one file may serve two places
            if (fonts[other].has_value() && juce::String (file) == juce::String (embeddedTypefaces[other].file))
                return fonts[other]->getTypefacePtr();

        for (const auto& embedded : embedded::typefaces())
            if (juce::String (file) == embedded.name)
            {
                const auto face = juce::Typeface::createSystemTypefaceFor (embedded.data, embedded.size);
                return juce::String (file) == chineseFile ? new ChineseTypeface (face, get (0).getTypefacePtr()) : face;
            }
        return {};
    }

    std::array<std::optional<juce::Font>, std::size (embeddedTypefaces)> fonts;
};

}

FontSpec::FontSpec (const juce::String& familyName, const juce::String& styleName, float fontHeight)
    : family (familyName), style (styleName), height (fontHeight), embeddedIndex (-1)
{
    for (int i = 0; i < juce::numElementsInArray (embeddedTypefaces) && embeddedIndex < 0; ++i)
        if (family == embeddedTypefaces[i].family
            && (embeddedTypefaces[i].style == nullptr || style == embeddedTypefaces[i].style))
            embeddedIndex = i;

    if (embeddedIndex < 0 && ! isInstalled (family, style))
    {
        family = "SimSun";
        style = "Regular";
        height = 13.0f;
    }
}

juce::Font FontSpec::createFont() const
{
    return embeddedIndex < 0 ? createSystemFont (family, style, height)
                             : Shared<EmbeddedFonts>::get().get (embeddedIndex).withHeight (height);
}

juce::Font createSystemFont (const juce::String& family, const juce::String& style, float height)
{
    for (const auto& standIn : standIns)
        if (family == standIn.family)
            return Shared<EmbeddedFonts>::get()
                .get (style.containsIgnoreCase ("Bold") ? standIn.bold : standIn.regular)
                .withHeight (height);
    return { family, style, height };
}

static juce::Font getFontOfLanguage (const FontSpec& english, const FontSpec& chinese, const char* otherStyle,
                                     float otherHeight)
{
    switch (getLanguage())
    {
        case -1: return {};
        case Language::english: return english.createFont();
        case Language::chinese: return chinese.createFont();
        default: return createSystemFont ("Calibri", otherStyle, otherHeight);
    }
}

juce::Font getBodyFont() { return getFontOfLanguage (bodyFontSpecEnglish, bodyFontSpecChinese, "Regular", 15.0f); }

juce::Font getTitleFont() { return getFontOfLanguage (titleFontSpecEnglish, titleFontSpecChinese, "Bold", 16.0f); }

juce::Font getTableHeaderFont()
{
    return getFontOfLanguage (headerFontSpecEnglish, headerFontSpecChinese, "Bold", 16.0f);
}

juce::Font getFontForLanguage (const juce::Font& english)
{
    switch (getLanguage())
    {
        case Language::english: return english;
        case Language::chinese: return bodyFontSpecChinese.createFont().withHeight (16.0f);
        default: return getBodyFont();
    }
}

juce::Font getFontForText (const juce::String& text, const juce::Font& font)
{
    const auto hasIdeographs = containsCjkIdeograph (text.toRawUTF8());
    return hasIdeographs ? bodyFontSpecChinese.createFont().withHeight (font.getHeight()) : font;
}

bool containsCjkIdeograph (const char* utf8)
{
    for (juce::CharPointer_UTF8 text (utf8); ! text.isEmpty();)
        if (const auto c = text.getAndAdvance(); c >= 0x4e00 && c < 0xa000)
            return true;
    return false;
}

}
