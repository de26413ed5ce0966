#pragma once

#include "ui/kit/ControlSet.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/riff/page/NotePositionEditor.h"
#include "ui/riff/views/RiffViewer.h"

namespace norx
{

/** Shows and edits what is selected: a note, a strum block or a controller point stands for all of them. With nothing
    selected it shows the riff's name. Message thread. */
class RiffInfoBar final : public juce::Component
{
public:
    explicit RiffInfoBar (RiffViewer&);

    /** Cheap enough for every step of a drag. */
    void refreshNoteDetails();
    void refreshTitle();

    void resized() override { title.setBounds (getLocalBounds()); }

private:
    struct Place
    {
        juce::Component& control;
        int x, width;
    };
    using Places = std::vector<Place>;

    void fillBoxes();
    void connectPositions();
    void connectBoxes();
    void connectSliders();

    Places showNote (const QvRiffNote&);
    Places showStrumBlock (const QvRiffStrumBlock&);
    Places showPoint (const ControlPoint&);
    void showPitch (const QvRiffToneNote&);
    void showArticulation (int articulation, bool withHarmonic, bool enabled);

    void changeArticulation (int articulation);
    void auditionStrumBlock();
    void edited();

    RiffViewer& viewer;
    RiffEditorContext& context;

    QvSimpleLabel title;
    NotePositionEditor beginEditor, endEditor, pointEditor;

    ControlSet controls { *this };
    juce::Component &noteOnIcon, &noteOffIcon, &pitchIcon, &velocityIcon, &offVelocityIcon, &stringIcon, &gradientIcon,
        &strumTimeIcon;
    QvSimpleCustomComboBox &pitchBox, &strumTypeBox, &articulationBox, &fxBox, &legatoBox, &legatoNoteBox, &curveBox;
    QvSimpleComboBox &stringBox, &laneBox;
    QvTextSlider &velocity, &offVelocity, &gradient, &strumTime, &pointValue;
    juce::Button& releaseButton;

    std::pair<int, int> listedPitches;      // the first one and how many
};

}
