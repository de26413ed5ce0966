#pragma once

#include "Picture.h"

#include "ui/kit/Bounds.h"

/** What the pages are built from, in shown pixels. */

inline juce::Rectangle<float> area (const norx::Bounds& b, float margin = 0)
{
    return juce::Rectangle<int> (b).toFloat().expanded (margin);
}

/** Opaque: the guitar behind it would show through labels and meters. */
void drawPanel (juce::Graphics&, juce::Rectangle<float>);

/** A field let into the panel: for values, meters and displays. */
void drawWell (juce::Graphics&, juce::Rectangle<float>, float corner = 3, float depth = 0.34f);

/** Between two groups of controls. */
void drawGroove (juce::Graphics&, float x, float y, float height);

/** A word round its centre; a right-justified one ends there. */
void drawLabel (juce::Graphics&, const juce::String&, float centre, float y, float height = 11.5f,
                juce::Colour = Palette::dim, juce::Justification = juce::Justification::centred);
