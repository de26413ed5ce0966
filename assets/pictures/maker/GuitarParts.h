#pragma once

#include "Relief.h"
#include "Scenes.h"

#include "ui/guitar/InstrumentBounds.h"

/** What the guitar and its parts have in common. Positions are shown pixels of the instrument view. */
namespace GuitarParts
{

constexpr float axis = 206.0f;                                           // of the neck
constexpr float nut = 237.0f, saddle = 1107.0f, tailpiece = 1164.0f;

/** Outlines are written in shown pixels; pictures have two for each. */
juce::Path enlarged (juce::Path);
juce::Path roundedBox (float x, float y, float w, float h, float corner);

/** Where string s (0 is the lowest) runs. It goes on beyond the last fret as straight as it came. */
float stringY (int s, float x);
float gauge (int s);
void drawWire (juce::Graphics&, juce::Line<float>, float width, bool wound);

void drawScrew (juce::Image&, float x, float y, float radius);

/** A slanted pearl blade, the house's own inlay. */
juce::Path inlay (int fret, float middle, float height);

}
