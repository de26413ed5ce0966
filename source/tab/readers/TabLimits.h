#pragma once

#include "tab/song/QvTabSong.h"

#include <stdexcept>

/** Tab files come from anywhere: what the readers believe of them, and how they give up. */
namespace norx
{

using TabBytes = std::span<const std::uint8_t>;

inline constexpr size_t maxTabBytes = 64 << 20;      // of a file, and of what it unpacks to
inline constexpr int maxBeatsInVoice = 500;
inline constexpr int maxTabFret = 99;

struct TabReadFailure : std::runtime_error
{
    TabReadFailure() : std::runtime_error ("load tab failed") {}
};

inline void requireOfTab (bool condition)
{
    if (! condition)
        throw TabReadFailure();
}

/** A few bytes can describe a bar, and refer to it a million times: counts the bars, beats and notes of one song.
    A long song for a large band has a hundred thousand. */
class TabBudget
{
public:
    void spend (size_t count)
    {
        requireOfTab (count <= left);
        left -= count;
    }

private:
    size_t left = 500'000;
};

/** Adds a bar to the song: it gets its number, and starts where the last one ends. */
inline void appendMeasureHeader (QvTabSong& song, QvTabMeasureHeader header)
{
    auto& headers = song.measureHeaders;
    const auto& signature = header.timeSignature;
    header.number = (int) headers.size() + 1;
    header.start = headers.empty() ? tabFirstTick : headers.back().start + headers.back().lengthInTicks();

    requireOfTab (signature.numerator >= 1 && signature.numerator <= 255 && signature.denominator.value >= 1
                  && signature.denominator.value <= 256 && header.start < 1 << 30);
    headers.push_back (std::move (header));
}

}
