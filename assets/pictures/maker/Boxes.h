#pragma once

#include "Picture.h"
#include "Relief.h"

/** The carpentry that amplifiers and cabinets share. Positions are shown pixels. */

inline juce::Path boxPath (juce::Rectangle<float> r, float corner)
{
    juce::Path path;
    path.addRoundedRectangle (r.getX() * 2, r.getY() * 2, r.getWidth() * 2, r.getHeight() * 2, corner * 2);
    return path;
}

/** A line of piping or a metal strip round a frame. */
template <typename Texture>
void paintFrame (juce::Image& image, juce::Rectangle<float> r, float corner, float width, const Texture& texture)
{
    juce::Path ring;
    juce::PathStrokeType (width * 2).createStrokedPath (ring, boxPath (r, corner), {}, 2.0f);
    paintRelief (image, ring, width * 0.9f, width * 0.8f, texture);
}

/** The shade that falls into a recess from its upper edge. */
void shadeRecess (juce::Image&, juce::Rectangle<float>, float corner, float depth);

/** Lettering of cast metal or plastic, standing on what lies below. */
void paintBadge (juce::Image&, const juce::String& text, const juce::Font&, juce::Rectangle<float>, unsigned rgb,
                 float metal, float slant = 0.0f, float rise = 0.0f);

void paintScrew (juce::Image&, float x, float y, float radius, unsigned rgb = 0xc4cad0);
