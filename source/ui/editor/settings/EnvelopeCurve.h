#pragma once

#include "ui/editor/settings/EnvelopeShape.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/values/QvTextSlider.h"

namespace norx
{

class ADSRPoint;

/** An envelope of five parameters, 515 x 140, shaped by dragging its points. Below it stand name and value of the
    stage that the mouse was over last. Ctrl-click resets that stage, or all of them beside the points. */
class EnvelopeCurve : public juce::Component
{
public:
    struct Description
    {
        struct Stage
        {
            EnvelopeShape::Kind kind;
            int parameter;
        };

        std::array<Stage, EnvelopeShape::numStages> stages;
        EnvelopeShape::Scale scale;
        int fieldX;
        bool fieldsOpenAssignment;
    };

    EnvelopeCurve (ControlContext, const Description&);

    void paint (juce::Graphics&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseEnter (const juce::MouseEvent& e) override { mouseMove (e); }
    void mouseExit (const juce::MouseEvent&) override { setHovered ({}); }
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;

private:
    void layoutPoints();
    void setHovered (std::optional<int> stage);
    void showField (int stage);

    EnvelopeShape shape;
    ControlSet controls;
    juce::Label& stageName;
    std::vector<ADSRPoint*> points;
    std::vector<QvTextSlider*> fields;
    std::optional<int> hovered;
    std::optional<juce::Point<float>> grabOffset;           // while a point is held
};

/** How the automatic vibrato comes and goes. */
class QvAHDSCurve : public EnvelopeCurve
{
public:
    explicit QvAHDSCurve (ControlContext);
};

/** The envelope of all samples. */
class QvADSRCurve : public EnvelopeCurve
{
public:
    explicit QvADSRCurve (ControlContext);
};

}
