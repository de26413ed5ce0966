#pragma once

#include "ui/kit/looks/Palette.h"

namespace norx
{

/** What differs between the note maps' two looks. The panes around them are always dark. */
struct RiffColourScheme
{
    Palette::Argb ground, separator;
    Palette::Argb stepLine, beatLine, barLine;
    Palette::Argb stringLine, blackKeyRow;
    Palette::Argb ink;                  // of the strums' arrows
    bool notesGlow;                     // while selected or playing
};

// clang-format off
inline constexpr RiffColourScheme darkRiffColours {
    .ground { 0xff282828 },     .separator { 0xff646464 },
    .stepLine { 0xff373737 },   .beatLine { 0xff3c3c3c },       .barLine { 0xff484848 },
    .stringLine { 0xffb4b4b4 }, .blackKeyRow { 0xff202020 },
    .ink { 0xffffffff },        .notesGlow = true };

inline constexpr RiffColourScheme lightRiffColours {
    .ground { 0xffc8cdd0 },     .separator { 0xff1c2224 },
    .stepLine { 0xffb8bec0 },   .beatLine { 0xffa6abae },       .barLine { 0xff898f91 },
    .stringLine { 0xff000000 }, .blackKeyRow { 0xffbec4c6 },
    .ink { 0xff000000 },        .notesGlow = false };
// clang-format on

/** Lowest string first. */
inline constexpr Palette::Argb riffStringColours[] = { { 0xff4256b0 }, { 0xff4c7eb0 }, { 0xff6ab04c },
                                                       { 0xffb09c4c }, { 0xffa66a4c }, { 0xffec4c42 } };

/** From blue to red. */
inline juce::Colour getVelocityColour (int velocity)
{
    const auto red = 2 * juce::jlimit (0, 127, velocity);
    return { (juce::uint8) red, (juce::uint8) 0x17, (juce::uint8) (255 - red) };
}

}
