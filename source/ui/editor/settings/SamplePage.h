#pragma once

#include "ui/editor/settings/EnvelopeCurve.h"
#include "ui/editor/settings/SettingsPage.h"

namespace norx
{

/** How the takes of a note follow each other, and the envelope of all samples. */
class SamplePage : public SettingsPage
{
public:
    SamplePage (juce::Component& window, const SettingsContext&);

private:
    QvADSRCurve envelope;
};

}
