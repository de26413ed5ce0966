#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** Dragging it moves the target; without one, itself. */
class DraggableComponent : public juce::Component
{
public:
    explicit DraggableComponent (juce::Component* dragTarget = nullptr);

    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;

private:
    juce::Component& target;
    juce::ComponentDragger dragger;
};

/** The body of a white window: shadow, rounded sheet, title bar and perhaps a bar at the bottom. */
class WhiteComponent : public DraggableComponent
{
public:
    WhiteComponent (juce::Component* dragTarget, bool withBottomBar);

    void paint (juce::Graphics&) override;

    /** The parts that the alert window shares, for a window of these bounds. */
    static void drawSheet (juce::Graphics&, juce::Rectangle<int> bounds, juce::Colour, float cornerSize);
    static void drawTitleBar (juce::Graphics&, juce::Rectangle<int> bounds);

private:
    const bool hasBottomBar;
};

}
