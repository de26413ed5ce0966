#pragma once

#include "ui/editor/settings/EnvelopeCurve.h"
#include "ui/editor/settings/SettingsPage.h"
#include "ui/kit/ShowingWatcher.h"

namespace norx
{

/** The folder of the sample libraries, tuning, polyphony and what is in use of it, pitch bend and automatic vibrato. */
class SystemPage : public SettingsPage, private juce::Timer
{
public:
    SystemPage (juce::Component& window, const SettingsContext&);

private:
    juce::Label& addReadOut (Bounds, const char* titleKey);
    void browse();
    void changeFolder (const juce::File&);
    void timerCallback() override;

    juce::Label &folderLabel, &voicesLabel, &memoryLabel;
    std::vector<juce::Component*> polyphonyControls;
    QvAHDSCurve vibratoEnvelope;
    ShowingWatcher watcher;
};

}
