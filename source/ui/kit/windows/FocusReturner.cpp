#include "ui/kit/windows/FocusReturner.h"

#include "ui/kit/windows/WindowFamily.h"

namespace norx
{

/** Hosts pass the keys on within their window at once, and would do so after us. */
static constexpr int timeForHostMs = 100;

static constexpr int timeForGnomeMs = 1000;
static juce::uint32 timeOfGift = 0;

FocusReturner::FocusReturner (juce::Component& windowInHosts, std::function<bool()> wantsKeysNow)
    : window (windowInHosts), wantsKeys (std::move (wantsKeysNow))
{
    juce::Desktop::getInstance().addFocusChangeListener (this);
    X11Connection::hostFocusListeners.add (this);
}

FocusReturner::~FocusReturner()
{
    X11Connection::hostFocusListeners.remove (this);
    juce::Desktop::getInstance().removeFocusChangeListener (this);
}

/** After a click GNOME doesn't notice this, and gives the keys to the host as soon as the other window has gone. */
void FocusReturner::giveBack (juce::ComponentPeer& peer)
{
    timeOfGift = juce::Time::getMillisecondCounter();
    peer.grabFocus();
}

void FocusReturner::globalFocusChanged (juce::Component* focused)
{
    const auto* peer = focused != nullptr ? focused->getPeer() : nullptr;

    if (peer == nullptr)
    {
        noticeHostsUser();
    }
    else if (const auto host = X11Connection::watchHostWindow (*peer); window.hasKeyboardFocus (true))
    {
        hostWindow = host;
        hadKeys = true;
    }
    else if (host == hostWindow)
    {
        hadKeys = false;                        // another instance in the same window has them
    }
}

void FocusReturner::hostGotFocus (juce::pointer_sized_uint gotFocus)
{
    if (gotFocus != hostWindow || ! hadKeys)
        return;

    if (juce::Time::getMillisecondCounter() - timeOfReturn < timeForHostMs)
        hadKeys = false;                        // the host insists
    else
        startTimer (timeForHostMs);
}

void FocusReturner::timerCallback()
{
    stopTimer();
    noticeHostsUser();

    const auto wasGiven = juce::Time::getMillisecondCounter() - timeOfGift < timeForGnomeMs;
    const auto isFree = ! window.isCurrentlyBlockedByAnotherModalComponent()
                         && std::ranges::none_of (findWindowsOpenedFrom (window),
                                                  [] (auto* opened) { return opened->getPeer()->isFocused(); });

    if (auto* peer = window.getPeer();
        peer != nullptr && hadKeys && ! peer->isFocused() && isFree && (wasGiven || wantsKeys()))
    {
        timeOfReturn = juce::Time::getMillisecondCounter();
        peer->grabFocus();
    }
}

void FocusReturner::noticeHostsUser()
{
    if (const auto* peer = window.getPeer(); peer != nullptr && hostWindow != 0)
        hadKeys = hadKeys && ! X11Connection::isPointerOnHost (*peer, hostWindow);
}

}
