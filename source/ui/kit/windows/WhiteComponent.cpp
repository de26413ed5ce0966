#include "ui/kit/windows/WhiteComponent.h"

#include "ui/kit/Screen.h"
#include "ui/kit/looks/Palette.h"

namespace norx
{

namespace
{

/** A bar across the sheet. Its corners are cut at the outer edge; `inwards` is 1 at the top and -1 at the bottom. */
void drawBar (juce::Graphics& g, float width, float outerEdge, float innerEdge, float inwards, float gradientTop,
              float gradientBottom)
{
    juce::Path bar;
    bar.startNewSubPath (11.0f, innerEdge);
    bar.lineTo (11.0f, outerEdge + 3.0f * inwards);
    bar.quadraticTo (inwards > 0.0f ? 13.0f : 14.0f, outerEdge + 2.0f * inwards, 14.0f, outerEdge);
    bar.lineTo (width - 14.0f, outerEdge);
    bar.quadraticTo (width - 13.0f, outerEdge + 2.0f * inwards, width - 11.0f, outerEdge + 3.0f * inwards);
    bar.lineTo (width - 11.0f, innerEdge);
    bar.closeSubPath();

    g.setGradientFill (juce::ColourGradient::vertical (juce::Colour (0xffe8e8e8), gradientTop,
                                                       juce::Colour (0xffd0d0d0), gradientBottom));
    g.fillPath (bar);
}

}

DraggableComponent::DraggableComponent (juce::Component* dragTarget)
    : target (dragTarget != nullptr ? *dragTarget : *this)
{
}

void DraggableComponent::mouseDown (const juce::MouseEvent& e) { dragger.startDraggingComponent (&target, e); }
void DraggableComponent::mouseDrag (const juce::MouseEvent& e) { dragger.dragComponent (&target, e, nullptr); }

//==============================================================================
WhiteComponent::WhiteComponent (juce::Component* dragTarget, bool withBottomBar)
    : DraggableComponent (dragTarget), hasBottomBar (withBottomBar)
{
}

void WhiteComponent::drawSheet (juce::Graphics& g, juce::Rectangle<int> bounds, juce::Colour colour, float cornerSize)
{
    const auto sheet = bounds.reduced (10);

    if (showsTransparencyAsBlack())     // a frame in the shadow's place
    {
        g.setColour (juce::Colour (0xffdcdcdc));
        g.fillRect (bounds);
        g.setColour (Palette::strongOutline);
        g.drawRect (bounds);
    }
    else
    {
        juce::DropShadow (juce::Colours::black, 10, {}).drawForRectangle (g, sheet);
    }

    g.setColour (colour);
    g.fillRoundedRectangle (sheet.toFloat(), cornerSize);
}

void WhiteComponent::drawTitleBar (juce::Graphics& g, juce::Rectangle<int> bounds)
{
    drawBar (g, (float) bounds.getWidth(), 11.0f, 59.0f, 1.0f, 1.0f, 49.0f);
}

void WhiteComponent::paint (juce::Graphics& g)
{
    const auto area = getLocalBounds().toFloat();
    drawSheet (g, getLocalBounds(), juce::Colours::white, 8.0f);

    if (getName() == "settings")
    {
        g.setColour (juce::Colour (0xfff6f4f0));
        g.fillRoundedRectangle (area.reduced (14.0f), 4.0f);
    }

    drawTitleBar (g, getLocalBounds());

    if (const auto bottom = area.getBottom(); hasBottomBar)
        drawBar (g, area.getWidth(), bottom - 11.0f, bottom - 60.0f, -1.0f, bottom - 50.0f, bottom - 1.0f);
}

}
