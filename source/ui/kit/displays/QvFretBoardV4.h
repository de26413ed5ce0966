#pragma once

#include "base/engine/QvVoiceCommand.h"
#include "ui/kit/ControlSpec.h"

#include <optional>
#include <span>

namespace norx
{

/** The neck as something to play with the mouse; a subclass draws it. A press also sends the action message
    "string:fret". Exactly the notes that were started are released, at the latest when the board is deleted. */
class QvFretBoardV4 : public juce::Component, public juce::ActionBroadcaster
{
public:
    static constexpr int numStrings = 6;

    /** Constant tables in the parent's coordinates, each with an entry for every column. */
    struct Geometry
    {
        std::span<const int> columnLeft, columnRight;
        std::array<std::span<const int>, numStrings + 1> rowEdges;      // top first
    };

    struct Cell
    {
        int string = -1, column = -1;                   // string 0 is the bottom row; -1: none
        bool operator== (const Cell&) const = default;
    };

    QvFretBoardV4 (const ControlSpec&, const Geometry&, std::function<void (const QvVoiceCommand&)> postCommand);
    ~QvFretBoardV4() override;

    int columnAt (int x) const;
    int stringAt (int column, int y) const;
    Cell cellAt (int x, int y) const;

    int getCurrentFret() const noexcept { return currentCell.column - firstFretColumn; }

    /** The column that plays the open strings; those before it are silent. */
    void setFirstFretColumn (int);

    /** The dots that mark a position on the neck. */
    static void drawLargeMarker (juce::Graphics&, juce::Point<float> topLeft);
    static void drawSmallMarker (juce::Graphics&, juce::Point<float> topLeft);

    bool hitTest (int x, int y) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent& e) override { mouseUp (e); }

protected:
    const Geometry geometry;
    const juce::Image boardImage;

private:
    bool isPlayable (Cell) const noexcept;
    void startNote();
    void releaseNote();

    const std::function<void (const QvVoiceCommand&)> post;
    Cell currentCell;
    std::optional<NoteRecord> soundingNote;
    int firstFretColumn = 0;
};

/** A string of the guitar, which the mouse passes through. Frames: still, and two of it swinging. */
class QvString : public juce::Component, public QvImageControl, private juce::Timer
{
public:
    explicit QvString (const ControlSpec&);

    void setVibrating (bool);           // a still string runs no timer
    bool isVibrating() const noexcept { return isTimerRunning(); }

    void paint (juce::Graphics&) override;

private:
    static constexpr int numFrames = 3;

    void timerCallback() override;

    int frame = 0;
    std::array<juce::Image, numFrames> shownFrames;     // in the screen's pixels
};

}
