#pragma once

#include "base/engine/QvMidiEvent.h"
#include "performance/generators/QvFileExporter.h"
#include "ui/kit/buttons/PictureButton.h"

namespace norx
{

/** A push button. Frames: at rest, pressed. */
class QvClickButton : public PictureButton
{
public:
    explicit QvClickButton (const ControlSpec& = {});

    bool hoverOverlay = true;           // false: the picture fades under the mouse instead

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
};

/** Opens a menu: of the items, whose ids count from 1, or one that the page builds. It fades while it is disabled. */
class QvPopUpClickButtonV1 : public QvClickButton
{
public:
    explicit QvPopUpClickButtonV1 (const ControlSpec&, juce::StringArray items = {});

    /** Gets the chosen id, or 0 when the menu was dismissed. */
    void setPopupCallback (std::function<void (int)>);

    /** Asked at every click; takes the place of the items. */
    std::function<juce::PopupMenu()> createMenu;

    /** "1", "2", ... */
    static juce::StringArray numberedItems (int count);

protected:
    void clicked() override;
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;

private:
    const juce::StringArray itemTexts;
    std::function<void (int)> popupCallback;
};

/** Dragging it takes a MIDI file out of the window. It never clicks. */
class QvExportClickButton : public QvClickButton
{
public:
    QvExportClickButton (const ControlSpec&, QvFileExporter&);

protected:
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void internalClickCallback (const juce::ModifierKeys&) override {}

private:
    QvFileExporter& exporter;
    bool dragStarted = false;
};

/** Plays a note while it is held. A note that began always ends, also when the button is disabled or deleted. */
class QvMIDIClickButton : public QvClickButton
{
public:
    QvMIDIClickButton (const ControlSpec&, int note, std::function<void (const QvMidiEvent&)> postMidiEvent);
    ~QvMIDIClickButton() override;

protected:
    void mouseDown (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void enablementChanged() override;

private:
    void setSounding (bool);

    const int noteNumber;
    const std::function<void (const QvMidiEvent&)> post;
    bool sounding = false;
};

}
