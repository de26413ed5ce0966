#pragma once

#include "ui/kit/values/QvSliderAndKnob.h"

namespace norx
{

/** A knob, fader or wheel, dragged up and down. One frame for each position from minimum to maximum. */
class QvKnob : public QvSliderAndKnob
{
public:
    QvKnob (ControlContext, const ControlSpec&);
    ~QvKnob() override;

    /** These move by as much as the user turns this one, and it stops where the first of them meets an end. */
    void setLinkedKnobs (const std::vector<QvKnob*>&);

    /** For a selector that uses only a few positions of its picture: the frame for each value from the minimum on. */
    void setFramesForValues (std::vector<int> frames);

    void paint (juce::Graphics&) override;
    void enablementChanged() override;

protected:
    void pressed (const juce::MouseEvent&) override;
    void valueChanged() override;
    void valueShown() override;
    void stoppedDragging() override;

private:
    void moveLinkedKnobs();
    void letGoOfLinkedKnobs();

    std::vector<SafePointer<QvKnob>> linkedKnobs;
    std::vector<int> framesForValues;
    double lastValue = 0.0;
    bool movedByLink = false;
};

/** A wheel that springs back to the middle, within the gesture that moved it. */
class QvBender : public QvKnob
{
public:
    QvBender (ControlContext, const ControlSpec&);
    ~QvBender() override;

protected:
    void released (const juce::MouseEvent&) override;

private:
    void springBack();
};

/** A tuning peg, which only its visible pixels grip. */
class QvTuner : public QvKnob
{
public:
    QvTuner (ControlContext, const ControlSpec&);

    bool hitTest (int x, int y) override;
};

/** A bar that is dragged sideways. */
class QvSliderH : public QvKnob
{
public:
    QvSliderH (ControlContext, const ControlSpec&);

    void paint (juce::Graphics&) override;
};

}
