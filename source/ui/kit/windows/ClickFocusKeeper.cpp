#include "ui/kit/windows/ClickFocusKeeper.h"

namespace norx
{

ClickFocusKeeper::ClickFocusKeeper (juce::Component& windowToWatch) : window (windowToWatch)
{
    window.addMouseListener (this, true);
}

ClickFocusKeeper::~ClickFocusKeeper() { window.removeMouseListener (this); }

void ClickFocusKeeper::mouseDown (const juce::MouseEvent& e)
{
    // Such a control means to leave the keys where they were, and so the window has to ask for them.
    if (auto* peer = window.getPeer(); peer != nullptr && ! e.eventComponent->getMouseClickGrabsKeyboardFocus())
        peer->grabFocus();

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
