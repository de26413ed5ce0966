#pragma once

#include "ui/kit/ControlSet.h"
#include "ui/kit/buttons/StateButtons.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/performance/strum/QvStrumSEQMap.h"
#include "ui/presets/PresetWindows.h"

namespace norx
{

/** The right of the strummer page: the grid, the eight patterns with their settings and files, and the sequencer's
    buttons. Puts its controls on the page, which outlives it. Message thread. */
class PatternArea
{
public:
    PatternArea (juce::Component& pageToFill, const StrummerContext&);

    /** The lanes can be tried out only in strum mode, where their keys are strokes. */
    void updateLaneButtons();

    /** Labels, tempo and grid, from the selected pattern. */
    void showPattern();
    void followSequencer() { grid.followSequencer(); }

private:
    FXLabel& addLabel (Bounds);
    void addLaneButtons();
    void addSlotsAndSettings();
    void addGridControls();
    void addTransport();
    void addFileButtons();

    int getSlot() const;
    void updateEditButtons();
    void edit (int slot, const std::function<void (QvSEQPattern&)>& change);
    void copyPattern (int from, int to);
    void sendToRiff();

    juce::Component& page;
    const StrummerContext context;

    QvRadioGroup slotGroup;
    ControlSet controls;
    FXLabel& numberLabel;
    FXLabel& velocityLabel;
    FXLabel& nameLabel;
    FXLabel& infoLabel;
    QvTextSlider& tempoSlider;
    std::vector<juce::Component*> laneButtons, whileStopped;
    QvStrumSEQMap grid { context, velocityLabel };

    PresetWindows patternWindows;

    JUCE_DECLARE_NON_COPYABLE (PatternArea)
};

}
