#pragma once

#include "amp/fx/EqBand.h"
#include "base/parameters/ParameterTable.h"
#include "ui/kit/Bounds.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The parameters of the first band; those of the others follow each of them. */
namespace BandParameter
{
inline constexpr int type = "FX-EQ-FilterType1"_param, frequency = "FX-EQ-Freq1"_param, q = "FX-EQ-Q1"_param,
                     gain = "FX-EQ-Gain1"_param, order = "FX-EQ-Order1"_param, activated = "FX-EQ-Activated1"_param,
                     enabled = "FX-EQ-Enabled1"_param, upperFrequency = "FX-EQ-Freq-Ex1"_param;
}

/** Frequencies and gains as places in the equaliser's curve area, and what the mouse does to a band there. */
namespace EqGeometry
{
/** On the page: what is framed, and the curve area, which leaves room for half a point all round. */
inline constexpr Bounds frame { 130, 44, 1032, 211 }, curveArea { 121, 35, 1050, 228 };

/** In the curve area: where the centre of a point can be. */
inline constexpr Bounds pointArea { 9, 9, 1032, 210 };

float frequencyToX (float hz);
float xToFrequency (int x);
float gainToY (float decibels);
float yToGain (int y);

/** Peaks and shelves have one; the other types have a slope. */
bool hasGain (FilterType);

juce::Point<int> getPointOf (const EqBand&);
juce::Rectangle<int> getSoloRange (const EqBand&);

/** A point under the mouse. Ctrl changes its Q, Shift only its gain; a soloed band keeps its gain. */
struct Drag
{
    EqBand atPress;

    /** The band as it is now, changed by a mouse that is so far below the press. */
    EqBand apply (EqBand, juce::Point<int> mouse, int distanceDown, juce::ModifierKeys, bool isSolo) const;
};
}

}
