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
    auto* taker = e.eventComponent;

    if (taker->getMouseClickGrabsKeyboardFocus())
        return;

    while (taker != &window && ! (taker->getWantsKeyboardFocus() && taker->getMouseClickGrabsKeyboardFocus()))
        taker = taker->getParentComponent();

    taker->grabKeyboardFocus();
}

}
