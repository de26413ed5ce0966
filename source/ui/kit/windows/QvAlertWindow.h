#pragma once

#include "ui/kit/windows/WindowFamily.h"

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

    /** Shows it and blocks its family until it has been answered. Who closes or hides it has refused. */
    void ask (std::function<void (int result)> whenAnswered);

    void paint (juce::Graphics&) override;
    void resized() override;
    bool keyPressed (const juce::KeyPress&) override;
    void lookAndFeelChanged() override;
    void visibilityChanged() override;
    void userTriedToCloseWindow() override { answer (refusal); }
    int getDesktopWindowStyleFlags() const override;
    bool canModalEventBeSentToComponent (const juce::Component*) override;

private:
    void addAnswer (juce::Button&, int result);
    void answer (int result);

    const int refusal;
    const bool coversModalWindow;       // a file chooser's, say
    const juce::String messageText;
    const juce::Image icon;
    juce::OwnedArray<juce::Button> answers;
    std::unique_ptr<juce::Button> closeButton;
    std::function<void (int)> onAnswer;
    std::optional<FamilyBlock> block;
};

}
