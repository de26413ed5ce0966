#pragma once

#include "ui/kit/ControlSet.h"
#include "ui/kit/ShowingWatcher.h"
#include "ui/kit/displays/Indicators.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** The column of MIDI tools: the generator with its dice, humanize, time-stretch and swing. The generator plays the
    chord under the play position, or else the one that is chosen here. It sizes itself. Message thread. */
class MidiWidgets final : public QvViewPortContentComponent, private juce::Timer
{
public:
    /** The first function follows an edit that may have removed elements or changed the riff's length. */
    MidiWidgets (RiffEditorContext&, std::function<void()> afterEdit, std::function<void (int amount)> swingQuantize);

    void paint (juce::Graphics&) override;

private:
    /** While it shows: follows play position, chord lane and key, and does nothing where all are as they were. */
    void refresh();
    void timerCallback() override { refresh(); }

    void addGeneratorControls();
    void showChord();
    void generate();
    void humanize();
    void timeStretch();

    RiffEditorContext& context;
    const std::function<void()> onEdited;

    ChordShape chord;
    bool following = false;
    int shownKey = -1;

    QvCircleV4 circle;
    ControlSet controls { *this };
    QvSimpleCustomComboBox &rootBox, &variationBox, &noteNumberBox, &styleBox, &chordTypeBox, &stretchBox;
    QvTextSlider &timeAmount, &velocityAmount, &swingAmount;
    ShowingWatcher screen;
};

}
