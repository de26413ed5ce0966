#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** A message or question with one to three buttons. The looks make it; pages ask through Questions.h.

    The buttons give 1; 1, 0; or 1, 2, 0. Return is the first. Where there is a choice, the close cross and Escape
    give 0, so that closing a question never agrees to anything. */
class QvAlertWindow : public juce::AlertWindow
{
public:
    QvAlertWindow (const juce::String& title, const juce::String& message, const juce::StringArray& buttonTexts,
                   juce::MessageBoxIconType, juce::Component* associated);
    ~QvAlertWindow() override;

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;
    void lookAndFeelChanged() override;
    int getDesktopWindowStyleFlags() const override;
    bool canModalEventBeSentToComponent (const juce::Component*) override;

private:
    void addAnswer (juce::Button&, int result);

    const bool coversModalWindow = getCurrentlyModalComponent() != nullptr;
    const juce::String messageText;
    const juce::Image icon;
    juce::OwnedArray<juce::Button> answers;
    std::unique_ptr<juce::Button> closeButton;
};

}
