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

    double getValueAtMouseDown() const noexcept;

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
    double valueAtMouseDown = 0.0, lastValue = 0.0;
    bool movedByLink = false;
};

/** A wheel that springs back to the middle, within the gesture that moved it. */
class QvBender : public QvKnob
{
public:
    using QvKnob::QvKnob;
    ~QvBender() override;

    bool isSpringingBack() const noexcept       { return springingBack; }

protected:
    void released (const juce::MouseEvent&) override;

private:
    void springBack();

    bool springingBack = false;
};

/** A tuning peg, which only its visible pixels grip. */
class QvTuner : public QvKnob
{
public:
    QvTuner (ControlContext, const ControlSpec&);

    /** A component that is visible while the peg is held. */
    void addCompanion (juce::Component&);

    bool hitTest (int x, int y) override;

protected:
    void pressed (const juce::MouseEvent&) override;
    void released (const juce::MouseEvent&) override;

private:
    void showCompanions (bool);

    std::vector<SafePointer<juce::Component>> companions;
};

/** A bar that is dragged sideways. */
class QvSliderH : public QvKnob
{
public:
    QvSliderH (ControlContext, const ControlSpec&);

    /** Shows these frames in place of the bar. */
    void setFrameStrip (const juce::Image&, int numFrames);

    void paint (juce::Graphics&) override;

private:
    int numStripFrames = 0;
};

}
