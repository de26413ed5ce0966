#pragma once

#include "ui/kit/EditorUpdateListener.h"
#include "ui/performance/strum/ChordArea.h"
#include "ui/performance/strum/PatternArea.h"

namespace norx
{

/** The strummer page: on the left how a stroke is played, then the chords, then the patterns. It has no timer: all
    that it shows comes with the parameters' and the engine's news. Message thread. */
class TwStrumPanelV2 : public juce::Component, public EditorUpdateListener
{
public:
    explicit TwStrumPanelV2 (const StrummerContext&);

    void editorUpdated (EditorUpdate) override;
    void paint (juce::Graphics&) override;

private:
    void updateReleaseControls();

    const MoxParameterList& parameters;
    std::vector<std::pair<juce::Image, Bounds>> pictures;

    ControlSet controls;
    std::array<juce::Component*, 2> bodyResonance {}, muteDepth {};      // they share one place
    ChordArea chords;
    PatternArea patterns;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (TwStrumPanelV2)
};

}
