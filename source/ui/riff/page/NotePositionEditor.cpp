#include "ui/riff/page/NotePositionEditor.h"

#include "ui/kit/Painting.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

static constexpr const char* fieldKeys[3][4] {
    { "NoteOnDetailMeasure", "NoteOnDetailBeat", "NoteOnDetail16thNote", "NoteOnDetailTick" },
    { "NoteOffDetailMeasure", "NoteOffDetailBeat", "NoteOffDetail16thNote", "NoteOffDetailTick" },
    { "CCPosDetailMeasure", "CCPosDetailBeat", "CCPosDetail16thNote", "CCPosDetailTick" }
};

static constexpr int maxDigits[] { 3, 2, 2, 3 };

/** One of the four numbers. The mouse and the keys are the editor's; a screen reader can set it. */
class NotePositionEditor::NoteDetailComponent final : public juce::Component
{
public:
    NoteDetailComponent (NotePositionEditor& owner, Kind kind, int fieldIndex) : editor (owner), index (fieldIndex)
    {
        setTitle (juce::translate (fieldKeys[(int) kind][index]));
        setHelpText (juce::translate ("__riffNotePosDetailOp"));
        setInterceptsMouseClicks (false, false);
    }

    void show (int newValue, bool newHighlight)
    {
        const bool valueChanged = std::exchange (value, newValue) != newValue;

        if (valueChanged || getWidth() == 0)
            setSize (std::max (20, (int) std::ceil (font.getStringWidthFloat (getText()))), 26);

        if (std::exchange (highlighted, newHighlight) != newHighlight || valueChanged)
            repaint();

        // Not while the handler is at work: it would be deleted under its own call.
        if (valueChanged && ! changing)
            invalidateAccessibilityHandler();
    }

    void paint (juce::Graphics& g) override
    {
        if (highlighted)
            g.fillAll (juce::Colours::white);

        g.setColour (highlighted ? juce::Colours::black : juce::Colours::white);
        g.setFont (font);
        g.drawText (getText(), getLocalBounds(), juce::Justification::centredLeft);
    }

    std::unique_ptr<juce::AccessibilityHandler> createAccessibilityHandler() override
    {
        return std::make_unique<juce::AccessibilityHandler> (
            *this, juce::AccessibilityRole::label, juce::AccessibilityActions(),
            juce::AccessibilityHandler::Interfaces { std::make_unique<Value> (*this) });
    }

private:
    struct Value final : juce::AccessibilityNumericValueInterface
    {
        explicit Value (NoteDetailComponent& owner) : field (owner) {}

        bool isReadOnly() const override { return false; }
        double getCurrentValue() const override { return field.value; }

        void setValue (double wanted) override
        {
            const juce::ScopedValueSetter busy (field.changing, true);

            if (const int delta = (int) juce::jlimit (-999.0, 999.0, wanted) - field.value; delta != 0)
                field.editor.changeField (field.index, delta);
        }

        NoteDetailComponent& field;
    };

    juce::String getText() const { return (index == 0 ? " " : ". ") + juce::String (value); }

    NotePositionEditor& editor;
    const int index;
    const juce::Font font = bodyFontSpecEnglish.createFont();
    int value = 0;
    bool highlighted = false, changing = false;
};

//==============================================================================
NotePositionEditor::NotePositionEditor (const RiffContext& timing, Kind kind) : riffer (timing)
{
    for (int field = 0; field < numFields; ++field)
        addAndMakeVisible (fields.add (new NoteDetailComponent (*this, kind, field)));

    detailEditor.setScrollbarsShown (false);
    detailEditor.setIndents (0, 0);
    detailEditor.setBorder ({});
    detailEditor.setFont (bodyFontSpecEnglish.createFont());
    detailEditor.setJustification (juce::Justification::centred);
    detailEditor.setColour (juce::TextEditor::textColourId, juce::Colours::white);
    detailEditor.setColour (juce::CaretComponent::caretColourId, juce::Colours::white);
    detailEditor.onReturnKey = [this] { commitDetailEditor(); };
    detailEditor.onEscapeKey = [this] { showDetailEditor (false); };

    // Inside a host's window a click into the text takes the focus away for a moment.
    detailEditor.onFocusLost = [this] {
        if (! detailEditor.hasKeyboardFocus (false))
            showDetailEditor (false);
    };

    addChildComponent (detailEditor);

    setWantsKeyboardFocus (true);
    setRepaintsOnMouseActivity (true);
    setSize (120, 26);
    refreshFieldTexts();
}

NotePositionEditor::~NotePositionEditor() = default;

void NotePositionEditor::setPosition (int tick)
{
    const auto position = riffer.getGrid().tickToPosition (tick);

    if (std::exchange (shown, position) == position)
        return;

    detailEditor.setText (getText(), false);
    refreshFieldTexts();
}

void NotePositionEditor::request (int tick)
{
    if (onEdit != nullptr)
        setPosition (onEdit (tick));
}

void NotePositionEditor::requestTyped (int tick)
{
    juce::NullCheckedInvocation::invoke (onSeparateEdit);
    request (tick);
    juce::NullCheckedInvocation::invoke (onSeparateEdit);
}

int NotePositionEditor::getTickWith (const NotePosition& position, int field, int delta) const
{
    auto wanted = position;
    wanted.add (field, delta);
    return riffer.getGrid().positionToTick (wanted);
}

void NotePositionEditor::changeField (int field, int delta)
{
    selectField (selectedField);
    request (getTickWith (shown, field, delta));
}

void NotePositionEditor::selectField (int field)
{
    selectedField = field;
    typedDigits.reset();
    refreshFieldTexts();
}

void NotePositionEditor::refreshFieldTexts()
{
    for (int field = 0; field < numFields; ++field)
    {
        const bool selected = field == selectedField;
        fields[field]->show (selected && typedDigits ? typedDigits->getIntValue() : shown.getShownValue (field),
                             selected);
    }

    resized();
}

//==============================================================================
void NotePositionEditor::resized()
{
    int x = getWidth();

    for (const auto* field : fields)
        x -= field->getWidth();

    x /= 2;

    for (auto* field : fields)
        field->setTopLeftPosition (std::exchange (x, x + field->getWidth()), 0);

    detailEditor.setBounds (getLocalBounds());
}

void NotePositionEditor::paint (juce::Graphics& g)
{
    if (isMouseOverOrDragging() || detailEditor.isVisible())
        drawHoverOverlay (g, getLocalBounds());
}

int NotePositionEditor::fieldIndexAt (int x) const
{
    int field = 0;

    while (field < numFields - 1 && x >= fields[field]->getRight())
        ++field;

    return field;
}

//==============================================================================
void NotePositionEditor::mouseEnter (const juce::MouseEvent&) { juce::NullCheckedInvocation::invoke (onSeparateEdit); }

void NotePositionEditor::mouseDown (const juce::MouseEvent& e)
{
    juce::NullCheckedInvocation::invoke (onSeparateEdit);
    pressed = shown;
    stepsDragged = 0;

    if (e.getNumberOfClicks() == 2)
        showDetailEditor (true);
    else if (! detailEditor.isVisible())
        selectField (fieldIndexAt (e.x));
}

void NotePositionEditor::mouseDrag (const juce::MouseEvent& e)
{
    // A little more than ten pixels each.
    const int up = -e.getDistanceFromDragStartY(), steps = (up - (up > 0 ? 1 : -1)) / 10;

    if (selectedField != none && std::exchange (stepsDragged, steps) != steps)
        request (getTickWith (pressed, selectedField, steps));
}

void NotePositionEditor::mouseUp (const juce::MouseEvent&) { juce::NullCheckedInvocation::invoke (onSeparateEdit); }

void NotePositionEditor::mouseWheelMove (const juce::MouseEvent& e, const juce::MouseWheelDetails& wheel)
{
    if (wheel.deltaY != 0.0f && ! detailEditor.isVisible())
        changeField (fieldIndexAt (e.x), wheel.deltaY > 0.0f ? 1 : -1);
}

bool NotePositionEditor::keyPressed (const juce::KeyPress& key)
{
    using Key = juce::KeyPress;

    if (key.isKeyCode (Key::tabKey))
        return leaveField (key.getModifiers().isShiftDown() ? -1 : 1);

    if (selectedField == none || key.getModifiers().isAnyModifierKeyDown())
        return false;

    const int code = key.getKeyCode();

    // clang-format off
    if (code >= '0' && code <= '9')                                 typeDigit (code - '0');
    else if (code >= Key::numberPad0 && code <= Key::numberPad9)    typeDigit (code - Key::numberPad0);
    else if (code == Key::returnKey || code == Key::escapeKey)      finishTyping (code == Key::returnKey);
    else if (code == Key::upKey)                                    changeField (selectedField, 1);
    else if (code == Key::downKey)                                  changeField (selectedField, -1);
    else if (code == Key::leftKey)                                  selectField (std::max (selectedField - 1, 0));
    else if (code == Key::rightKey)                                 selectField (std::min (selectedField + 1, 3));
    // clang-format on
    else if (code == Key::backspaceKey || code == Key::deleteKey)
    {
        typedDigits = typedDigits.value_or (juce::String (shown.getShownValue (selectedField))).dropLastCharacters (1);
        refreshFieldTexts();
    }
    else
    {
        return false;
    }

    return true;
}

void NotePositionEditor::typeDigit (int digit)
{
    const auto digits = typedDigits.value_or (juce::String());

    if (digits.length() < maxDigits[selectedField])
        typedDigits = (digits == "0" ? juce::String() : digits) + juce::String (digit);
    else if (selectedField < numFields - 1)
        selectField (selectedField + 1);

    refreshFieldTexts();
}

void NotePositionEditor::applyTypedDigits()
{
    if (typedDigits)
        requestTyped (
            getTickWith (shown, selectedField, typedDigits->getIntValue() - shown.getShownValue (selectedField)));
}

void NotePositionEditor::finishTyping (bool apply)
{
    if (apply)
        applyTypedDigits();

    selectField (none);
}

/** What was typed is taken over. Beyond the first and the last field the page moves on, to the next control. */
bool NotePositionEditor::leaveField (int step)
{
    if (detailEditor.isVisible())
        commitDetailEditor();

    if (selectedField == none)
        return false;

    const int next = selectedField + step;
    applyTypedDigits();
    selectField (juce::isPositiveAndBelow (next, numFields) ? next : none);
    return selectedField != none;
}

void NotePositionEditor::focusGained (FocusChangeType cause)
{
    if (cause == focusChangedByTabKey)
        selectField (juce::ModifierKeys::currentModifiers.isShiftDown() ? numFields - 1 : 0);
}

//==============================================================================
void NotePositionEditor::showDetailEditor (bool open)
{
    selectField (none);

    for (auto* field : fields)
        field->setVisible (! open);

    detailEditor.setVisible (open);
    repaint();

    if (open)
    {
        detailEditor.setText (getText(), false);
        detailEditor.selectAll();
        detailEditor.grabKeyboardFocus();
    }
}

void NotePositionEditor::commitDetailEditor()
{
    const auto tick = riffer.getGrid().parsePosition (detailEditor.getText());
    showDetailEditor (false);

    if (tick)
        requestTyped (*tick);
}

}
