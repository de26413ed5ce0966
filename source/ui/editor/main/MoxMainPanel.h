#pragma once

#include "ui/editor/PageContexts.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/EditorUpdateListener.h"
#include "ui/kit/ShowingWatcher.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/displays/QvMidiKeyboardV1.h"
#include "ui/kit/displays/QvPeakMeterV4.h"

namespace norx
{

/** The main page: what a player reaches for while playing. Articulations, levels, capo and play modes above; wheels,
    keyboard and pedal below. Message thread. */
class MoxMainPanel : public juce::Component,
                     public EditorUpdateListener,
                     private MultiParametersAutomationControl,
                     private juce::Timer
{
public:
    explicit MoxMainPanel (const MainPageContext&);

    void editorUpdated (EditorUpdate) override;
    void paint (juce::Graphics&) override;

private:
    void addArticulationButtons();
    void addModeBoxes();

    void updateArticulationButtons();
    void updateEnabledControls();

    void parameterChanged (int index) override;
    void timerCallback() override;          // meter and played keys

    const MainPageContext context;
    const juce::Image background, captions;
    ControlSet controls;
    std::vector<QvStateButton*> articulationButtons;
    QvMidiKeyboardComponentV1 keyboard;
    QvPeakMeterV4 meter;
    ShowingWatcher screen { *this, [this] (bool showing) { showing ? startTimer (20) : stopTimer(); } };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (MoxMainPanel)
};

}
