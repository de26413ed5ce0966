#include "ui/kit/windows/HostWindowWatcher.h"

#include "ui/kit/windows/WindowFamily.h"
#include "ui/kit/windows/X11Connection.h"

namespace norx
{

HostWindowWatcher::HostWindowWatcher (juce::Component& windowOfInstrument) : window (windowOfInstrument)
{
#if JUCE_LINUX
    startTimer (500);
#endif
}

void HostWindowWatcher::timerCallback()
{
    const auto opened = findWindowsOpenedFrom (window);

    if (const auto* peer = window.getPeer(); peer != nullptr && ! opened.empty() && ! X11Connection::isInUse (*peer))
        for (auto* other : opened)
            other->setVisible (false);
}

}
