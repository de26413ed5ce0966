#include "ui/kit/buttons/ClickButtons.h"

#include "ui/kit/Painting.h"
#include "ui/kit/Questions.h"

namespace norx
{

QvClickButton::QvClickButton (const ControlSpec& spec) : PictureButton (spec) {}

void QvClickButton::paintButton (juce::Graphics& g, bool highlighted, bool down)
{
    g.setOpacity (highlighted && ! hoverOverlay ? Palette::hoverOpacity : 1.0f);
    drawHalf (g, down);
    drawText (g, getButtonText());

    if (highlighted && hoverOverlay)
        drawHoverOverlay (g, getLocalBounds());
}

//==============================================================================
QvPopUpClickButtonV1::QvPopUpClickButtonV1 (const ControlSpec& spec, juce::StringArray items)
    : QvClickButton (spec), itemTexts (std::move (items))
{
}

void QvPopUpClickButtonV1::setPopupCallback (std::function<void (int)> callback)
{
    popupCallback = std::move (callback);
}

juce::StringArray QvPopUpClickButtonV1::numberedItems (int count)
{
    juce::StringArray numbers;
    for (int number = 1; number <= count; ++number)
        numbers.add (juce::String (number));
    return numbers;
}

void QvPopUpClickButtonV1::clicked()
{
    juce::PopupMenu menu;
    for (int i = 0; i < itemTexts.size(); ++i)
        menu.addItem (i + 1, itemTexts[i]);

    showMenu (createMenu != nullptr ? createMenu() : menu, popupCallback);
}

void QvPopUpClickButtonV1::paintButton (juce::Graphics& g, bool highlighted, bool down)
{
    g.setOpacity (isEnabled() ? 1.0f : Palette::disabledOpacity);
    drawHalf (g, down);
    drawText (g, getButtonText());

    if (highlighted)
        drawHoverOverlay (g, getLocalBounds());
}

//==============================================================================
QvExportClickButton::QvExportClickButton (const ControlSpec& spec, QvFileExporter& source)
    : QvClickButton (spec), exporter (source)
{
}

void QvExportClickButton::mouseDown (const juce::MouseEvent& e)
{
    dragStarted = false;        // here, because the system's drag may keep the release to itself
    QvClickButton::mouseDown (e);
}

void QvExportClickButton::mouseDrag (const juce::MouseEvent& e)
{
    // The system's drag ends with the left button: begun with another, it would keep the mouse.
    if (! isEnabled() || ! e.mods.isLeftButtonDown() || ! e.mouseWasDraggedSinceMouseDown()
        || std::exchange (dragStarted, true))
        return;

    constexpr int midiFile = 0;

    if (const auto path = exporter.exportToFile (midiFile); path.isNotEmpty())
        Questions::dragFilesOut (*this, juce::StringArray (path));
}

//==============================================================================
QvMIDIClickButton::QvMIDIClickButton (const ControlSpec& spec, int note,
                                      std::function<void (const QvMidiEvent&)> postMidiEvent)
    : QvClickButton (spec), noteNumber (note), post (std::move (postMidiEvent))
{
}

QvMIDIClickButton::~QvMIDIClickButton() { setSounding (false); }

void QvMIDIClickButton::mouseDown (const juce::MouseEvent& e)
{
    QvClickButton::mouseDown (e);
    setSounding (isEnabled());
}

void QvMIDIClickButton::mouseUp (const juce::MouseEvent& e)
{
    setSounding (false);
    QvClickButton::mouseUp (e);
}

void QvMIDIClickButton::enablementChanged()
{
    QvClickButton::enablementChanged();

    if (! isEnabled())
        setSounding (false);
}

void QvMIDIClickButton::setSounding (bool shouldSound)
{
    if (std::exchange (sounding, shouldSound) == shouldSound)
        return;

    constexpr int velocity = 80;
    auto event = sounding ? QvMidiEvent::noteOn (noteNumber, velocity) : QvMidiEvent::noteOff (noteNumber, velocity);
    event.samplePosition = -1;
    event.generated = false;        // it counts as a key of the player's keyboard
    juce::NullCheckedInvocation::invoke (post, event);
}

}
