#pragma once

#include "ui/kit/looks/Palette.h"

#include <juce_gui_basics/juce_gui_basics.h>

#include <span>

namespace norx
{

/** One row of a look's table of colours. */
struct LookColour
{
    int id;
    Palette::Argb colour;
};

/** For a look or a component. */
template <typename Target>
void applyColours (Target& target, std::span<const LookColour> colours)
{
    for (const auto& row : colours)
        target.setColour (row.id, row.colour);
}

}
