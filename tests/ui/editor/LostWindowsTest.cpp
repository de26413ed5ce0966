/*
 * Plays a host that has set an X11 error handler of its own, then has JUCE speak of a window that
 * went away with its parent. The handler must still be in place afterwards and must not have been
 * called.
 */
#include "support/ui/OpenEditor.h"

#if JUCE_LINUX
namespace norx
{

TEST (LostWindowsOnScreen, TheHostHearsOfNoErrorWhenOneIsSpokenOf)
{
    using ErrorHandler = int (*) (void*, void*);
    static int errors = 0;

    juce::DynamicLibrary x11 ("libX11.so.6");
    const auto setHandler = reinterpret_cast<ErrorHandler (*) (ErrorHandler)> (x11.getFunction ("XSetErrorHandler"));
    const ErrorHandler hostsHandler = [] (void*, void*) { return ++errors; };
    const auto handlerBefore = setHandler (hostsHandler);
    {
        OpenEditor open;
        juce::Component frame, inside;
        frame.addToDesktop (0);
        inside.addToDesktop (0, frame.getWindowHandle());
        frame.removeFromDesktop();          // takes the inner window with it
        inside.setBounds (0, 0, 100, 100);
        inside.removeFromDesktop();         // waits for the display's answer
    }
    // XSetErrorHandler returns the handler it replaces, so this line both checks and restores.
    EXPECT_EQ (setHandler (handlerBefore), hostsHandler);
    EXPECT_EQ (errors, 0);
}

}
#endif
