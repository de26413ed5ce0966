#include "ui/kit/values/QvTextSlider.h"

#include "base/Utilities.h"
#include "ui/kit/Painting.h"
#include "ui/kit/ValueDrag.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/values/NumberEntry.h"

namespace norx
{

/** Of a mouse wheel, as the framework measures it: 0.195 under Linux, 0.23 under Windows. */
static constexpr float wheelNotch = 0.19f;

void QvTextSliderBase::setFont (const juce::Font& font)
{
    customFont = font;
    repaint();
}

void QvTextSliderBase::setTextColour (juce::Colour colour)
{
    customColour = colour;
    repaint();
}

juce::Font QvTextSliderBase::getFont() const
{
    return customFont ? *customFont : findLookAndFeelV1 (*this).getValueFont();
}

juce::Colour QvTextSliderBase::getTextColour() const
{
    return customColour ? *customColour : findLookAndFeelV1 (*this).getValueTextColour();
}

//==============================================================================
/** Lies over a text slider while its number is typed. */
class VLabel : public juce::Label
{
public:
    explicit VLabel (QvTextSlider& slider) : owner (slider)
    {
        setEditable (true, false, false);
        setAlwaysOnTop (true);
        setBorderSize ({});
        setJustificationType (juce::Justification::centred);
    }

    void open (const juce::String& text)
    {
        setText (text, juce::dontSendNotification);
        setVisible (true);
        showEditor();
    }

private:
    juce::TextEditor* createEditorComponent() override { return new NumberEditor(); }

    void editorShown (juce::TextEditor* entry) override
    {
        styleEntry (*entry, owner.getFont(), owner.getTextColour(), getJustificationType());
    }

    void editorAboutToBeHidden (juce::TextEditor*) override { setVisible (false); }

    // A tap opens the editor while the host's frame still has the focus. Its keys then come to the modal label.
    bool keyPressed (const juce::KeyPress& key) override
    {
        auto* entry = getCurrentTextEditor();

        if (entry == nullptr || entry->hasKeyboardFocus (false))
            return false;

        entry->grabKeyboardFocus();
        return entry->keyPressed (key);
    }

    QvTextSlider& owner;
};

//==============================================================================
QvTextSlider::QvTextSlider (ControlContext context, const ControlSpec& spec, Scale dragScale, bool withHoverFrame)
    : QvTextSliderBase (context, spec), entryLabel (std::make_unique<VLabel> (*this)),
      ground (getCachedImage (spec.picture)), scale (dragScale), hoverFrame (withHoverFrame)
{
    setSliderStyle (LinearVertical);
    setMouseCursor (juce::MouseCursor::UpDownResizeCursor);
    entryLabel->onTextChange = [this] { takeTypedText(); };
    addChildComponent (*entryLabel);
    resized();
}

QvTextSlider::~QvTextSlider() = default;

void QvTextSlider::setRange (double minimum, double maximum, double interval)
{
    Slider::setRange (minimum, maximum, interval);
    repaint();
}

void QvTextSlider::setTextValueSuffix (const juce::String& suffix)
{
    Slider::setTextValueSuffix (suffix);
    repaint();
}

void QvTextSlider::showValueWhenDisabled() { valueWhenDisabled = true; }

void QvTextSlider::dragToEveryValue()
{
    setMouseDragSensitivity (juce::roundToInt (getRange().getLength() / getInterval()));
}

bool QvTextSlider::isEditing() const noexcept { return entryLabel->isBeingEdited(); }
bool QvTextSlider::isDragging() const noexcept { return ownDrag.has_value(); }

juce::String QvTextSlider::getValueText() const
{
    const juce::String interval (wantedInterval > 0.0 ? wantedInterval : getInterval());
    const auto decimals = interval.fromFirstOccurrenceOf (".", false, false).length();
    return decimals > 0 ? formatNumber (getValue(), decimals) : juce::String ((int) getValue());
}

juce::String QvTextSlider::getTextWithSuffix() const
{
    return getTextValueSuffix().isEmpty() ? getValueText() : getValueText() + " " + getTextValueSuffix();
}

bool QvTextSlider::movesByFactors() const
{
    return scale == Scale::logarithmic && getMinimum() > 0.0 && lastChange != Change::typed;
}

double QvTextSlider::getDragDelta() const
{
    const auto interval = getInterval();
    return movesByFactors() || interval < 1.0e-14 ? dragChange : std::round (dragChange / interval) * interval;
}

//==============================================================================
void QvTextSlider::beginChange (Change kind)
{
    lastChange = kind;
    valueAtMouseDown = getValue();
    dragChange = movesByFactors() ? 1.0 : 0.0;
}

void QvTextSlider::valueChanged()
{
    if (lastChange == Change::stepped)
        dragChange = movesByFactors() ? getValue() / valueAtMouseDown : getValue() - valueAtMouseDown;

    QvTextSliderBase::valueChanged();
}

void QvTextSlider::startedDragging()
{
    if (! held && ! takingText)         // the wheel, a reset, a screen reader
        beginChange (Change::stepped);

    QvTextSliderBase::startedDragging();
}

void QvTextSlider::takeTypedText()
{
    const auto typed = toPlainNumber (entryLabel->getText(), getInterval(), getMaximum()).getDoubleValue();
    const juce::ScopedValueSetter taking (takingText, true);

    beginChange (Change::typed);
    dragChange = typed - valueAtMouseDown;
    setValueAsDrag (typed);
}

void QvTextSlider::pressed (const juce::MouseEvent&)
{
    held = isEnabled() && ! isEditing();

    if (held)
        beginChange (Change::dragged);
}

void QvTextSlider::dragged (const juce::MouseEvent& e)
{
    if (! held || ! e.mouseWasDraggedSinceMouseDown())
        return;

    if (! isDragging())
        ownDrag.emplace (*this);

    ValueDrag drag { valueAtMouseDown, getMinimum(),   getMaximum(), (double) getMouseDragSensitivity(),
                     movesByFactors(), getSkewFactor() };

    // A narrowed range doesn't change how many pixels an octave takes.
    if (drag.logarithmic && isBound() && getParameter()->minValue > 0.0f)
    {
        drag.minimum = getParameter()->minValue;
        drag.maximum = getParameter()->maxValue;
    }

    const auto distance = -e.getDistanceFromDragStartY();
    const auto valueBefore = getValue(), deltaBefore = getDragDelta();

    dragChange = drag.getChange (distance);
    setValue (drag.getValue (distance), juce::sendNotificationSync);

    if (getValue() == valueBefore && getDragDelta() != deltaBefore)
        juce::NullCheckedInvocation::invoke (onValueChange);        // what else the page moves may have room left
}

void QvTextSlider::released (const juce::MouseEvent&)
{
    if (! std::exchange (held, false))
        return;

    if (isDragging())
        ownDrag.reset();
    else if (isShowing())       // Escape may have closed the window since the press
        entryLabel->open (getTextWithSuffix());
}

void QvTextSlider::mouseWheelMove (const juce::MouseEvent& e, const juce::MouseWheelDetails& wheel)
{
    if (! isEnabled() || ! isScrollWheelEnabled())
        return Slider::mouseWheelMove (e, wheel);           // it is the page's

    if (held || isEditing())
        return;

    // Touchpads and fine wheels send a notch in pieces.
    const auto turned = (wheel.isReversed ? -1.0f : 1.0f)
                      * (std::abs (wheel.deltaX) > std::abs (wheel.deltaY) ? -wheel.deltaX : wheel.deltaY);
    wheelTravel = turned * wheelTravel < 0.0f ? turned : wheelTravel + turned;

    if (const auto notches = std::trunc (wheelTravel / wheelNotch); notches != 0.0f)
    {
        wheelTravel = 0.0f;

        // As after a press, the keys don't go any more to a position that was chosen beside it. What else has them keeps
        // them: the piano, digits that are being typed, another window.
        const auto* chosen = dynamic_cast<ChosenNumber*> (getCurrentlyFocusedComponent());
        if (chosen != nullptr && ! chosen->isBeingTyped() && getTopLevelComponent()->hasKeyboardFocus (true))
            grabKeyboardFocus();

        if (const auto next = getRange().clipValue (getValueAfterSteps (notches)); next != getValue())
            setValueAsDrag (next);
    }
}

/** Steps that a musician would make: a sixth of an octave, or the last digit that is shown. */
double QvTextSlider::getValueAfterSteps (double steps) const
{
    const auto interval = getInterval() > 0.0 ? getInterval() : 1.0;
    const auto value = getValue(), next = value + steps * interval;

    if (scale != Scale::logarithmic || getMinimum() <= 0.0)
        return next;

    const auto octaves = value * std::exp2 (steps / 6.0);
    return steps > 0.0 ? std::max (next, octaves) : std::min (next, octaves);
}

void QvTextSlider::enablementChanged()
{
    QvTextSliderBase::enablementChanged();

    if (! isEnabled())
    {
        held = false;
        entryLabel->hideEditor (true);
    }
}

//==============================================================================
void QvTextSlider::resized()
{
    Slider::resized();
    entryLabel->setBounds (getLocalBounds());
}

void QvTextSlider::drawGround (juce::Graphics& g) const
{
    const auto lit = hoverFrame && isEnabled() && (isEditing() || isMouseOverOrDragging());
    const auto numFrames = ground.getHeight() / std::max (1, getHeight());

    if (lit && ground.isNull())
        drawHoverOverlay (g, getLocalBounds());
    else if (lit || (hoverFrame && numFrames == 2))
        g.drawImageAt (ground, 0, lit && numFrames > 1 ? -getHeight() : 0);
}

void QvTextSlider::paint (juce::Graphics& g)
{
    drawGround (g);

    if (isEditing())
        return;

    g.setFont (getFont());
    g.setColour (getTextColour());

    if (! isEnabled() && ! valueWhenDisabled)
    {
        g.drawText ("--", getLocalBounds(), juce::Justification::centred);
        return;
    }

    g.setOpacity (isEnabled() ? 1.0f : Palette::disabledOpacity);
    g.drawText (getTextWithSuffix(), getLocalBounds(), juce::Justification::centred);
}

//==============================================================================
RowTextSlider::RowTextSlider (ControlContext context, const ControlSpec& spec, const juce::String& accessibleTitle)
    : QvTextSlider (context, spec)
{
    if (accessibleTitle.isNotEmpty())
        setTitle (accessibleTitle);
}

}
