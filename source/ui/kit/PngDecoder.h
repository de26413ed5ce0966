#pragma once

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** The picture that the framework would make of a PNG file, but in memory that goes straight back to the system. The C
    library would keep a closed window's pictures in the heap of each thread that ever decoded them. Any thread; a null
    image for anything else than a PNG file. */
juce::Image decodePng (const void* file, size_t size);

}
