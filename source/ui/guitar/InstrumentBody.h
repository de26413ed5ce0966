#pragma once

#include "ui/guitar/GuitarViewContext.h"
#include "ui/guitar/MoxFretBoard.h"
#include "ui/guitar/NoteLabel.h"
#include "ui/guitar/QvPick.h"
#include "ui/kit/EditorUpdateListener.h"
#include "ui/kit/ShowingWatcher.h"
#include "ui/kit/buttons/IndexButtons.h"

namespace norx
{

/** The guitar: pegs that retune it, the knobs of the pick's attack, the neck, the pickup switch and the pick.

    It sizes itself, and follows capo, strum mode and tuning on its own; its owner passes the updates on. While it is
    off the screen it costs nothing. Message thread. */
class InstrumentBody : public juce::Component, public EditorUpdateListener, private MultiParametersAutomationControl
{
public:
    /** On the main page it brings the window's background; elsewhere it is wider, and transparent around the guitar. */
    InstrumentBody (const GuitarViewContext&, bool onMainPage);

    /** Hears "string:fret" for every press on the neck. Strings count from 0, the lowest; frets from the capo. */
    void addFretBoardListener (juce::ActionListener* listener) { fretBoard.addActionListener (listener); }

    /** The user has pressed or turned a peg. */
    std::function<void()> onTunerUsed;

    void editorUpdated (EditorUpdate) override;

private:
    /** Strings and pick move over it many times a second, so it is kept at the size at which it is shown. */
    class Backdrop : public juce::Component
    {
    public:
        explicit Backdrop (bool withBackground);
        void paint (juce::Graphics&) override;

    private:
        const juce::Image background, body;
    };

    void addTuner (int string);
    void retune (int string, int semitones);

    void updateAll();
    void updateNeck();
    void updateForcedStringMarker();
    void updateLibraryIndicator();
    void movePick (EditorUpdate);
    void parameterChanged (int) override { updateAll(); }

    const GuitarViewContext context;
    Backdrop backdrop;
    QvIndexButton libraryIndicator;
    QvSimpleImageComponent forcedStringMarker, headstock;
    MoxFretBoard fretBoard;
    QvPick pick;
    NoteLabel noteLabel;
    ControlSet controls;
    int tuningAtPress = 0;
    ShowingWatcher screen { *this, [this] (bool) { updateAll(); } };

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (InstrumentBody)
};

}
