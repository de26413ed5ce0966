#pragma once

#include <juce_core/juce_core.h>

#include <ctime>
#include <functional>

namespace norx
{

/** A text that begins and ends as told, and holds one piece over and over in between. */
inline juce::String fillXml (const std::string& head, const std::function<std::string (int)>& piece,
                             const std::string& tail, size_t numBytes)
{
    auto text = head;
    text.reserve (numBytes + 100);
    for (int i = 0; text.size() < numBytes; ++i)
        text += piece (i);
    return juce::String::fromUTF8 ((text + tail).c_str());
}

/** What a call costs this process. The worst texts took minutes; a busy machine or a sanitizer needs some seconds. */
inline double secondsOf (const std::function<void()>& call)
{
    const auto start = std::clock();
    call();
    return (double) (std::clock() - start) / CLOCKS_PER_SEC;
}
inline constexpr double bearableSeconds = 12.0;

}
