/*
 * Lets a tab button open and close a desktop window that the factory builds anew each time. A
 * click on the tab leads to open, to the window's own closing routine, or to fadeOut, which hands
 * the window from one pointer to the other until the animator is idle. A window that hides itself
 * is deleted by a later asynchronous update.
 */
#include "ui/editor/shell/SideWindow.h"

#include "ui/kit/Screen.h"
#include "ui/kit/windows/WindowFamily.h"

namespace norx
{

static constexpr int fadeMs = 250;

SideWindow::SideWindow (juce::Button& tabOfWindow, const UserSettings& userSettings, Manner ownManner, Factory factory)
    : tab (tabOfWindow), settings (userSettings), manner (ownManner), createWindow (std::move (factory))
{
    tab.onClick = [this] { tabClicked(); };
    animator.addChangeListener (this);
}

SideWindow::~SideWindow()
{
    close();
    // The callback captures this object and the tab isn't owned here, so the callback goes too.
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
        fadeOut();
    }

    // Read after the click, since a window that declined to close must keep its tab lit.
    tab.setToggleState (isOpen(), juce::dontSendNotification);
}

void SideWindow::open()
{
    // Removes a window that still fades or is hidden but not yet deleted.
    close();
    window = createWindow();
    joinWindowFamily (*window, tab);

    // On a small display the title bar, by which it is moved and closed, stays in reach.
    centreOnMainDisplay (*window);
    window->setTopLeftPosition (window->getX(), std::max (window->getY(), getMainDisplayArea().getY()));
    applyAlwaysOnTop();

    if (manner == Manner::fades && ! settings.animationDisabled)
        animator.fadeIn (window.get(), fadeMs);

    showOnDesktop (*window);
    // Listening begins once the window is visible, so opening it triggers no update.
    window->addComponentListener (this);
}

// The framework's own fade stacks a copy behind the window, which X11 refuses.
void SideWindow::fadeOut()
{
    fading = std::move (window);
    fading->setInterceptsMouseClicks (false, false);
    animator.animateComponent (fading.get(), fading->getBounds(), 0.0f, fadeMs, false, 1.0, 1.0);
}

void SideWindow::changeListenerCallback (juce::ChangeBroadcaster*)
{
    // The animator also reports the start of a fade, when the window is still needed.
    if (! animator.isAnimating())
        fading.reset();
}

void SideWindow::close()
{
    fading.reset();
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
    // Checked again because the window may have reappeared since the update was triggered.
    if (! isOpen())
        close();
}

}
