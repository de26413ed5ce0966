#pragma once

#include <juce_events/juce_events.h>

namespace norx
{

/** The one object of its type that all instruments in a host share: a look, or the typefaces. It is made on first use
    and goes when the framework shuts down, that is with the last instrument, so no component has to hold on to it and
    nothing is left when the plug-in is unloaded. Never keep the reference in a static. Message thread. */
template <typename Type>
class Shared : private juce::DeletedAtShutdown
{
public:
    static Type& get()
    {
        if (instance == nullptr)
            instance = new Shared();
        return instance->object;
    }

private:
    Shared() = default;
    ~Shared() override { instance = nullptr; }

    Type object;
    static inline Shared* instance = nullptr;
};

}
