#pragma once

#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/windows/WhiteComponent.h"
#include "ui/performance/strum/QvChordMap.h"
#include "ui/riff/common/RiffEditorContext.h"
#include "ui/riff/lanes/chords/ChordChoices.h"
#include "ui/riff/lanes/chords/SelectorButtons.h"

namespace norx
{

/** Chooses a chord for a chord block. It works on a copy and changes nothing in the riff; it sizes itself, and hides
    itself when it is done. */
class ChordSelector final : public DraggableComponent
{
public:
    ChordSelector (RiffEditorContext&, const ChordBlockPtr&);

    void setChordBlock (const ChordBlockPtr&);
    const ChordBlockPtr& getChordBlock() const { return block; }
    void refreshFromBlock();

    const ChordShape& getChord() const { return chord; }
    bool chordChanged() const { return ! chord.sameFingering (block->chord); }

    std::function<void()> onConfirm;                // only if the chord has changed
    std::function<void()> onTranspose;

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;
    bool hitTest (int x, int y) override;
    bool keyPressed (const juce::KeyPress&) override;

private:
    struct Choice
    {
        ChordPart part;
        int index;
        std::unique_ptr<SelectorButton> button;
    };

    void addChoice (ChordPart, int index, const juce::String& caption, juce::Rectangle<int>);
    void addTextButton (FXClickTextButton&, int place, const char* key, std::function<void()> action);
    void choose (ChordPart, int index);
    void showChord();
    juce::String getSoundingNotes() const;

    QvRiffer& riffer;
    ChordBlockPtr block;
    ChordShape chord;
    bool bassSwitchedOff = false;                   // the root is the bass then, but no button says so
    juce::String placeUnderMouse;

    QvChordMap chordMap;
    ChordMapScrollBar chordMapScrollBar;
    QvViewport chordMapViewport { chordMap, &chordMapScrollBar, nullptr };

    std::vector<Choice> choices;
    PlayButton playButton;
    FXClickTextButton transposeButton, okButton, cancelButton;
};

}
