#pragma once

#include <cstddef>

namespace norx
{

/** A file that the build put inside the binary: picture, typeface, impulse response or document. */
struct EmbeddedFile
{
    const char* name;            // file name without its folder
    const unsigned char* data;
    std::size_t size;
};

}
