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
    setConfigValue ("info", getAppInfo().getProductCode(), "Language", exists ? languageNames[index] : "");

    if (exists)
    {
        const auto file = getAppInfo().getLocalisationFolder().getChildFile (translationFileNames[index]);
        juce::LocalisedStrings::setCurrentMappings (new juce::LocalisedStrings (file, true));
    }
}

void setLanguageByName (const juce::String& name)
{
    setLanguage (name == languageNames[1] ? 1 : name == languageNames[2] ? 2 : 0);
}

}
