#ifndef _WIN32
 #define JUCE_GUI_BASICS_INCLUDE_XHEADERS 1
#endif
#include <juce_gui_basics/juce_gui_basics.h>

#include "ui/kit/windows/LostWindows.h"

namespace norx
{

void ignoreErrorsAboutLostWindows()
{
   #if JUCE_LINUX
    // An error handler would be the whole process's. A filter belongs to the connection, and goes with it.
    using Filter = int (*) (::Display*, XErrorEvent*, void*);
    using SetFilter = Filter (*) (::Display*, int, Filter);

    juce::DynamicLibrary x11 ("libX11.so.6");
    const auto setFilter = reinterpret_cast<SetFilter> (x11.getFunction ("XESetWireToError"));
    auto* display = juce::XWindowSystem::getInstance()->getDisplay();

    if (setFilter != nullptr && display != nullptr)
        for (const int error : { BadWindow, BadDrawable, BadMatch })        // the last: it was hidden, not destroyed
            setFilter (display, error, [] (::Display*, XErrorEvent*, void*) { return 0; });
   #endif
}

}
