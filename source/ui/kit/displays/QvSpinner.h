#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The busy sign: a grey petal steps round a white ring while it is visible. */
class QvSpinner : public juce::Component, private juce::Timer
{
public:
    explicit QvSpinner (bool withRoundPetals);

    void paint (juce::Graphics&) override;
    void visibilityChanged() override;

private:
    class ProgressPetal;

    juce::Path createPetal (int position) const;
    void timerCallback() override;

    const bool hasRoundPetals;
    int step = 0;
};

}
