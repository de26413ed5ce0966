#include "ui/kit/windows/ClickFocusKeeper.h"

namespace norx
{

ClickFocusKeeper::ClickFocusKeeper (juce::Component& windowToWatch) : window (windowToWatch)
{
    window.addMouseListener (this, true);
}

ClickFocusKeeper::~ClickFocusKeeper() { window.removeMouseListener (this); }

/** From a button or a list to the part of the window around it. */
static void passKeysOn (const juce::Component& clicked)
{
    auto* taker = juce::Component::getCurrentlyFocusedComponent();

    if (taker == nullptr || ! (taker == &clicked || taker->isParentOf (&clicked))
        || (dynamic_cast<juce::Button*> (taker) == nullptr && dynamic_cast<juce::ComboBox*> (taker) == nullptr))
        return;

    do
        taker = taker->getParentComponent();
    while (taker != nullptr && ! taker->getWantsKeyboardFocus());

    if (taker != nullptr)
        taker->grabKeyboardFocus();
}

void ClickFocusKeeper::mouseDown (const juce::MouseEvent& e)
{
    // Such a control means to leave the keys where they were, and so the window has to ask for them.
    if (auto* peer = window.getPeer(); peer != nullptr && ! e.eventComponent->getMouseClickGrabsKeyboardFocus())
        peer->grabFocus();

    rememberFocus();
}

/** Not at the press: a button that loses the keys then may take itself for released. */
void ClickFocusKeeper::mouseUp (const juce::MouseEvent& e)
{
    passKeysOn (*e.eventComponent);
    rememberFocus();
}

/** The news is waiting among the system's events already, and those are handled before the next message. */
void ClickFocusKeeper::rememberFocus()
{
    chosen = juce::Component::getCurrentlyFocusedComponent();
    triggerAsyncUpdate();
}

void ClickFocusKeeper::handleAsyncUpdate()
{
    if (auto* peer = window.getPeer(); peer != nullptr && window.isParentOf (chosen) && chosen->isShowing()
                                       && peer->getLastFocusedSubcomponent()->hasKeyboardFocus (false))
        chosen->grabKeyboardFocus();
}

}
