#include "ui/editor/shell/SideWindow.h"

#include "ui/kit/Screen.h"

namespace norx
{

static constexpr int fadeMs = 250;

SideWindow::SideWindow (juce::Button& tabOfWindow, const UserSettings& userSettings, Manner ownManner, Factory factory)
    : tab (tabOfWindow), settings (userSettings), manner (ownManner), createWindow (std::move (factory))
{
    tab.onClick = [this] { tabClicked(); };
}

SideWindow::~SideWindow()
{
    close();
    tab.onClick = nullptr;
}

void SideWindow::tabClicked()
{
    if (! isOpen())
    {
        open();
    }
    else if (manner == Manner::mayRefuseToClose)
    {
        window->userTriedToCloseWindow();
    }
    else
    {
        animator.fadeOut (window.get(), fadeMs);
        close();
    }

    tab.setToggleState (isOpen(), juce::dontSendNotification);
}

void SideWindow::open()
{
    close();
    window = createWindow();

    if (window == nullptr)
        return;

    // On a small display the title bar, by which it is moved and closed, stays in reach.
    centreOnMainDisplay (*window);
    window->setTopLeftPosition (window->getX(), std::max (window->getY(), getMainDisplayArea().getY()));
    applyAlwaysOnTop();

    if (hasDisplay() && ! window->isOnDesktop())
        window->addToDesktop (juce::ComponentPeer::windowHasCloseButton);

    if (manner == Manner::fades && ! settings.animationDisabled)
        animator.fadeIn (window.get(), fadeMs);

    window->setVisible (true);
    window->toFront (true);
    window->addComponentListener (this);
}

void SideWindow::close()
{
    window.reset();
    tab.setToggleState (false, juce::dontSendNotification);
}

void SideWindow::applyAlwaysOnTop()
{
    if (window != nullptr)
        window->setAlwaysOnTop (settings.alwaysOnTop);
}

void SideWindow::handleAsyncUpdate()
{
    if (! isOpen())
        close();
}

}
