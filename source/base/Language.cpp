#include "base/Language.h"

#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"

#include <algorithm>
#include <atomic>

namespace norx
{

static std::atomic<int> currentLanguage { -1 };
static std::atomic<bool> hasTexts { false }; // the setup installs them, perhaps while a host has the guitar open

int getLanguage() { return currentLanguage; }

void setLanguage (int index)
{
    if (currentLanguage.exchange (index) == index && hasTexts)
        return;

    const auto exists = juce::isPositiveAndBelow (index, (int) std::size (languages));
    setPreference ("Language", exists ? languages[index].name : "");

    if (exists)
    {
        const auto file = getAppInfo().getLocalisationFolder().getChildFile (languages[index].file);
        hasTexts = file.existsAsFile();
        juce::LocalisedStrings::setCurrentMappings (new juce::LocalisedStrings (file, true));
    }
}

void setLanguageByName (const juce::String& name)
{
    const auto found = std::ranges::find_if (languages, [&] (auto& language) { return name == language.name; });
    setLanguage (found != std::end (languages) ? (int) (found - languages) : Language::english);
}

}
