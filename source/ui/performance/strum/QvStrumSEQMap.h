#pragma once

#include "ui/performance/StrummerContext.h"
#include "ui/performance/strum/StepEditing.h"

namespace norx
{

/** The grid on which the selected strum pattern is drawn: a lane for each stroke and string, a column for each step.
    A click adds a step, a drag sets its length and velocity, a double click removes it; the sequencer hears every edit
    at once. It sizes itself. Message thread. */
class QvStrumSEQMap : public juce::Component
{
public:
    static constexpr int columnWidth = 18, laneHeight = 16;

    /** The label is told the lane and the velocity under the mouse. It outlives the grid. */
    QvStrumSEQMap (const StrummerContext&, juce::Label& readOutLabel);

    /** Reads the selected pattern and the number of steps again. Other steps end a drag. */
    void fitToSteps();

    /** Lights the steps that the sequencer is playing. */
    void followSequencer();

    /** The steps were edited here, and the pattern is no longer as it was saved. */
    std::function<void()> onChange;

    void paint (juce::Graphics&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseDoubleClick (const juce::MouseEvent&) override;

private:
    struct Cell
    {
        int lane, column;
    };
    struct Drag
    {
        size_t step;
        int velocityAtStart;
    };

    void drawBeats (juce::Graphics&) const;
    std::optional<Cell> getCellAt (juce::Point<int>) const;
    juce::Rectangle<int> getStepBounds (const StrumStep&) const;       // empty for one that isn't on the grid
    void showReadOut (Cell);
    void commit (StrumSteps edited);

    const StrummerContext context;
    juce::Label& readOut;
    const juce::Image cells = getCachedImage (BinaryData::SEQGuitar01_png);

    int slot = 0, signature = 0, numColumns = 0, playedColumn = -1;
    StrumSteps steps;
    std::optional<Drag> drag;

    JUCE_DECLARE_NON_COPYABLE_WITH_LEAK_DETECTOR (QvStrumSEQMap)
};

}
