#include "ui/kit/ReadOnlyHandler.h"

namespace norx
{

namespace
{

struct ReadOnlyText : juce::AccessibilityTextValueInterface
{
    explicit ReadOnlyText (std::function<juce::String()> source) : getText (std::move (source)) {}

    bool isReadOnly() const override { return true; }
    juce::String getCurrentValueAsString() const override { return getText(); }
    void setValueAsString (const juce::String&) override {}

    const std::function<juce::String()> getText;
};

}

std::unique_ptr<juce::AccessibilityValueInterface> createReadOnlyValue (std::function<juce::String()> getText)
{
    return std::make_unique<ReadOnlyText> (std::move (getText));
}

std::unique_ptr<juce::AccessibilityHandler> createReadOnlyHandler (juce::Component& component,
                                                                   std::function<juce::String()> getText)
{
    return std::make_unique<juce::AccessibilityHandler> (
        component, juce::AccessibilityRole::label, juce::AccessibilityActions(),
        juce::AccessibilityHandler::Interfaces (createReadOnlyValue (std::move (getText))));
}

}
