#pragma once

#include <juce_graphics/juce_graphics.h>
#include <functional>

/** One row of pictures.txt. */
struct Row
{
    juce::String group, name;
    int width = 0, height = 0, frames = 1;
    juce::StringArray recipe;                       // the routine and what it is given

    int frameHeight() const { return height / frames; }
    juce::String argument (int i) const { return recipe[i + 1]; }
};

/** Draws the whole picture of a row. */
using Recipe = std::function<juce::Image (const Row&)>;
Recipe findRecipe (const juce::String& name);       // empty when there is none

/** Draws frame after frame, each in its own shown pixels: half the picture's, counted from the frame's top left. */
juce::Image drawFrames (const Row&, const std::function<void (juce::Graphics&, int frame)>&);

/** Puts ready frames below each other. */
juce::Image stackFrames (const Row&, const std::function<juce::Image (int frame)>&);

/** The colours that the windows themselves draw with. */
namespace Palette
{
const juce::Colour accent { 0xff00b0ec }, deepAccent { 0xff006088 }, amber { 0xffecb000 }, red { 0xffec0038 },
    text { 0xffdcdcdc }, dim { 0xffa4a8ab }, ground { 0xff282828 }, raised { 0xff3c3c3c }, ink { 0xff4a4a4a };
}

enum class Face { regular, medium, bold, condensed, chinese, script };
juce::Font getFace (Face, float height);

void drawSign (juce::Graphics&, const juce::String& name, juce::Rectangle<float> area, juce::Colour, float pen = 1.5f);

/** One frame's room in shown pixels. */
inline juce::Rectangle<float> frameOf (const Row& row)
{
    return { (float) row.width * 0.5f, (float) row.frameHeight() * 0.5f };
}

/** A rounded box that darkens or brightens from top to bottom. */
void fillSlope (juce::Graphics&, juce::Rectangle<float>, float corner, juce::Colour top, juce::Colour bottom);

/** An outline that shines a little into its surroundings. */
void drawGlowing (juce::Graphics&, const juce::Path&, juce::Colour);

inline juce::Colour fade (juce::Colour from, juce::Colour to, float amount)
{
    return from.interpolatedWith (to, amount);
}
