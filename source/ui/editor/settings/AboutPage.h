#pragma once

#include "ui/editor/settings/SettingsPage.h"

namespace norx
{

/** Version, credits and the links to the maker's pages. */
class AboutPage : public SettingsPage
{
public:
    AboutPage (juce::Component& window, const SettingsContext&);

    std::function<void (const juce::URL&)> openAddress = [] (const juce::URL& url) { url.launchInDefaultBrowser(); };
};

}
