#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** The language of every text on screen. TRANS (key) looks a text up; a key without a translation shows as itself.
    Message thread. */

namespace Language { inline constexpr int english = 0, chinese = 1, french = 2; }

inline constexpr const char* languageNames[] = { "English", "Chinese", "French" };
inline constexpr const char* translationFileNames[] =
{
    "Translation_EN.txt", "Translation_CN.txt", "Translation_FR.txt"
};

void setLanguage (int index);                            // also stores the choice
void setLanguageByName (const juce::String& name);       // English for a name that isn't in the list
int getLanguage();                                       // -1 until a language was set
inline bool isChinese()                                  { return getLanguage() == Language::chinese; }

}
