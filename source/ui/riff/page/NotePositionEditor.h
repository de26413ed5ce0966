#pragma once

#include "riff/model/RiffContext.h"
#include "ui/kit/values/NumberEntry.h"

namespace norx
{

/** A tick as bar, beat, sixteenth and tick. Each field is dragged, turned with the wheel, stepped with the arrow keys
    or typed, where Tab goes on to the next; after a double click, all four are typed as one text. It changes nothing
    itself. Message thread. */
class NotePositionEditor final : public juce::Component, public juce::SettableTooltipClient, public ChosenNumber
{
public:
    /** What screen readers call the fields. */
    enum class Kind { noteStart, noteEnd, controllerPoint };

    NotePositionEditor (const RiffContext&, Kind);
    ~NotePositionEditor() override;

    /** Gets the tick that the user asks for, which may be any number, and returns the one that was applied. */
    std::function<int (int tick)> onEdit;

    /** Between edits that have nothing to do with each other: a drag, a typed number, a visit of the wheel. */
    std::function<void()> onSeparateEdit;

    /** Also after a change of the time signature. */
    void setPosition (int tick);
    juce::String getText() const { return shown.toText(); }
    bool isBeingTyped() const override { return typedDigits.has_value(); }

    void paint (juce::Graphics&) override;
    void resized() override;
    void mouseEnter (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseWheelMove (const juce::MouseEvent&, const juce::MouseWheelDetails&) override;
    bool keyPressed (const juce::KeyPress&) override;
    void focusGained (FocusChangeType) override;
    void focusLost (FocusChangeType) override { selectField (none); }

private:
    class NoteDetailComponent;
    static constexpr int none = -1, numFields = 4;

    void request (int tick);
    void requestTyped (int tick);
    void changeField (int field, int delta);
    int getTickWith (const NotePosition&, int field, int delta) const;
    void selectField (int field);
    int fieldIndexAt (int x) const;
    void typeDigit (int digit);
    void applyTypedDigits();
    void finishTyping (bool apply);
    bool leaveField (int step);
    void refreshFieldTexts();
    void showDetailEditor (bool);
    void commitDetailEditor();

    const RiffContext& riffer;
    NotePosition shown;
    int selectedField = none;
    NotePosition pressed;
    int stepsDragged = 0;
    std::optional<juce::String> typedDigits;        // they belong to the selected field, and go with the selection

    juce::OwnedArray<NoteDetailComponent> fields;
    NumberEditor detailEditor { "0123456789." };
};

}
