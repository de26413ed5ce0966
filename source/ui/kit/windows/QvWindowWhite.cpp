#include "ui/kit/windows/QvWindowWhite.h"

#include "ui/kit/Screen.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"

namespace norx
{

QvWindowWhite::QvWindowWhite (const juce::String& title)
    : DocumentWindow (title, juce::Colours::transparentWhite, maximiseButton | closeButton, false)
{
    setColour (backgroundColourId, juce::Colours::transparentWhite);    // on Linux the framework makes it opaque
    setOpaque (false);
    setDropShadowEnabled (false);
    setResizable (true, false);
    setLookAndFeel (&getLookAndFeelWhite());

    for (auto* child : juce::Array (getChildren()))         // the content covers the whole window, edges included
        if (dynamic_cast<juce::ResizableBorderComponent*> (child) != nullptr)
            child->setAlwaysOnTop (true);

    if (hasDisplay())
        addToDesktop();
}

void QvWindowWhite::setLeastSize (int width, int height)
{
    const auto display = getMainDisplayArea();
    setResizeLimits (std::min (width, display.getWidth()), std::min (height, display.getHeight()), display.getWidth(),
                     display.getHeight());
}

void QvWindowWhite::closeButtonPressed()
{
    if (isCurrentlyModal())
        exitModalState (0);

    setVisible (false);
}

bool QvWindowWhite::keyPressed (const juce::KeyPress& key)
{
    if (! key.isKeyCode (juce::KeyPress::escapeKey))
        return false;

    closeButtonPressed();
    return true;
}

juce::BorderSize<int> QvWindowWhite::getBorderThickness() { return { 0, 0, 11, 11 }; }
juce::BorderSize<int> QvWindowWhite::getContentComponentBorder() { return {}; }

}
