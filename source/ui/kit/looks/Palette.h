#pragma once

#include <juce_graphics/juce_graphics.h>

/** The colours that many controls and pages draw with. One that a single class uses stays there. */
namespace norx::Palette
{

/** A colour that can stand in a constant table. */
struct Argb
{
    juce::uint32 value;

    operator juce::Colour() const noexcept { return juce::Colour (value); }
    juce::Colour withAlpha (float alpha) const { return juce::Colour (value).withAlpha (alpha); }
};

inline constexpr Argb accent { 0xff00b0ec }, deepAccent { 0xff006088 }, amber { 0xffecb000 }, red { 0xffec0038 },

    // the dark pages
    text { 0xffdcdcdc }, hoverOverlay { 0x1affffff }, darkGround { 0xff282828 }, darkPanel { 0xff3c3c3c },

    // the white windows
    field { 0xfff6f6f6 }, paleAccent { 0xffd0f0fa }, outline { 0xffacacac }, strongOutline { 0xff787878 },
    menuHighlight { 0xffaae2f7 };

inline constexpr float hoverOpacity = 0.75f, disabledOpacity = 0.5f, cornerSize = 3.0f;

}
