#pragma once

#include "ui/kit/displays/Indicators.h"

namespace norx
{

/** The pick of strum mode. It rests on a string or strokes across all six; the lowest is at the bottom. */
class QvPick : public juce::Component
{
public:
    QvPick();

    void setPosition (int string);

    /** The time is that of the whole stroke, in milliseconds. */
    void strokeUp (int totalTime) { stroke (0, 5, totalTime); }
    void strokeDown (int totalTime) { stroke (5, 0, totalTime); }

private:
    void stroke (int fromString, int toString, int totalTime);

    QvSimpleImageComponent picture;
    juce::ComponentAnimator animator;
};

}
