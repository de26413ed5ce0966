#pragma once

#include "ui/kit/windows/X11Connection.h"

namespace norx
{

/** Takes the keys back after one of its own windows has closed, and after the window was moved, restored, or fetched from
    behind another or from another desktop.

    Under X11 they go to the host's window then, and few hosts pass them on. What the user clicks in the host's own part
    of that window keeps them, and so does a host that insists. Elsewhere there is nothing to do. Message thread. */
class FocusReturner final : private juce::FocusChangeListener,
                            private X11Connection::HostFocusListener,
                            private juce::Timer
{
public:
    /** The function says whether the window has a use for keys now. */
    FocusReturner (juce::Component& windowInHosts, std::function<bool()> wantsKeys);
    ~FocusReturner() override;

    /** Gives a window the keys of one that it had opened. There they stay, also if it has no use for them. */
    static void giveBack (juce::ComponentPeer&);

private:
    void globalFocusChanged (juce::Component*) override;
    void hostGotFocus (juce::pointer_sized_uint) override;
    void timerCallback() override;
    void noticeHostsUser();

    juce::Component& window;
    const std::function<bool()> wantsKeys;
    juce::pointer_sized_uint hostWindow = 0;
    bool hadKeys = false;                       // rather than a control of the host's
    juce::uint32 timeOfReturn = 0;
};

}
