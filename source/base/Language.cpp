#include "base/Language.h"

#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"

#include <atomic>

namespace norx
{

static std::atomic<int> currentLanguage { -1 };

int getLanguage()
{
    return currentLanguage;
}

void setLanguage (int index)
{
    if (currentLanguage.exchange (index) == index)
        return;

    const auto exists = juce::isPositiveAndBelow (index, (int) std::size (languageNames));
    setPreference ("Language", exists ? languageNames[index] : "");

    if (exists)
    {
        const auto file = getAppInfo().getLocalisationFolder().getChildFile (translationFileNames[index]);
        juce::LocalisedStrings::setCurrentMappings (new juce::LocalisedStrings (file, true));
    }
}

void setLanguageByName (const juce::String& name)
{
    setLanguage (name == languageNames[Language::chinese] ? Language::chinese
               : name == languageNames[Language::french]  ? Language::french
                                                          : Language::english);
}

}
