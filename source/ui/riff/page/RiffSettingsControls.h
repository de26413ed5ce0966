#pragma once

#include "ui/kit/ControlSet.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/riff/RiffPageContext.h"
#include "ui/riff/views/RiffViewer.h"

namespace norx
{

/** Sync, tempo, time signature, grid, length and key: all but the grid are steps of the history, which outlives the
    page and so is given nothing of it. The controls are children of the page. Message thread. */
class RiffSettingsControls
{
public:
    RiffSettingsControls (juce::Component& page, const RiffPageContext&, RiffViewer&);

    void refresh();

    /** Takes the top left of the toolbar's row. */
    void layOut (juce::Point<int> origin);

    /** Around the key. */
    void paintFrame (juce::Graphics&) const;

private:
    void changeSync (bool on);
    void changeTimeSignature (TimeSignature);
    void askAboutKey (int key);
    void changeRiffKey (int key, bool transpose);

    juce::Component& page;
    MoxParameterList& parameters;
    RiffViewer& viewer;
    QvRiffer& riffer;
    RiffEditCommands& commands;

    ControlSet controls;
    FXStateButton& syncButton;
    QvTextSlider &tempo, &bars;
    juce::Label& timeSignature;
    juce::ComboBox &gridBox, &keyBox;
};

}
