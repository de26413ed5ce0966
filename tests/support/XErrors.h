#pragma once

#include <juce_core/juce_core.h>

namespace norx
{

/** Asking about a window that has just gone is an error to X, whose library then ends the process. Hosts go on, and so
    does a program that makes one of these before the framework. */
class IgnoredXErrors
{
public:
    IgnoredXErrors()
    {
        using ErrorHandler = int (*) (void*, void*);
        if (auto* setHandler = x11.getFunction ("XSetErrorHandler"))
            reinterpret_cast<ErrorHandler (*) (ErrorHandler)> (setHandler) ([] (void*, void*) { return 0; });
    }

private:
    juce::DynamicLibrary x11 { "libX11.so.6" };
};

}
