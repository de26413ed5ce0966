#pragma once

#include "ui/kit/looks/Typefaces.h"
#include "ui/riff/views/MapHeadComponent.h"

namespace norx
{

/** The time ruler as it shows: the icons of articulations and legato, the loop, bars and beats. */
class ScoreHeadComponent final : public MapHeadComponent
{
public:
    ScoreHeadComponent (RiffEditorContext& contextToUse, PlayFollower& positionToSet)
        : MapHeadComponent (contextToUse, positionToSet)
    {
    }

    void paint (juce::Graphics&) override;

private:
    void paintLoop (juce::Graphics&) const;
    void paintMarks (juce::Graphics&) const;
    void paintIcons (juce::Graphics&) const;

    const juce::Font font = mediumFontSpec.createFont().withHeight (14.0f);
};

}
