#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** The language of every text on screen. TRANS (key) looks a text up; a key without a translation shows as itself.
    Message thread. */

namespace Language
{
inline constexpr int english = 0, chinese = 1, french = 2;
}

/** By these numbers. Another language is a row here and its file, in which each name is translated, too. */
// clang-format off
inline constexpr struct { const char *name, *file; } languages[]
{
    { "English", "Translation_EN.txt" },
    { "Chinese", "Translation_CN.txt" },
    { "French",  "Translation_FR.txt" }
};
// clang-format on

void setLanguage (int index);                            // also stores the choice
void setLanguageByName (const juce::String& name);       // English for a name that isn't in the list
int getLanguage();                                       // -1 until a language was set
inline bool isChinese() { return getLanguage() == Language::chinese; }

}
