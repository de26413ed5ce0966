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
    if (auto* taker = e.eventComponent; ! taker->getMouseClickGrabsKeyboardFocus())
    {
        while (taker != &window && ! (taker->getWantsKeyboardFocus() && taker->getMouseClickGrabsKeyboardFocus()))
            taker = taker->getParentComponent();

        taker->grabKeyboardFocus();
    }

    // The news is waiting among the system's events already, and those are handled before the next message.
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
