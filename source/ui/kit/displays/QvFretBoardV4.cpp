#include "ui/kit/displays/QvFretBoardV4.h"

#include "ui/kit/FrameStrip.h"

namespace norx
{

QvFretBoardV4::QvFretBoardV4 (const ControlSpec& spec, const Geometry& tables,
                              std::function<void (const QvVoiceCommand&)> postCommand)
    : geometry (tables), boardImage (getCachedImage (spec.picture)), post (std::move (postCommand))
{
    applySpec (*this, spec);
}

QvFretBoardV4::~QvFretBoardV4() { releaseNote(); }

int QvFretBoardV4::columnAt (int x) const
{
    for (size_t column = 0; column < geometry.columnLeft.size(); ++column)
        if (geometry.columnLeft[column] <= getX() + x && getX() + x < geometry.columnRight[column])
            return (int) column;

    return -1;
}

int QvFretBoardV4::stringAt (int column, int y) const
{
    const auto index = (size_t) column;

    if (column >= 0 && index < geometry.columnLeft.size())
        for (size_t row = 0; row < numStrings; ++row)
            if (geometry.rowEdges[row][index] <= getY() + y && getY() + y < geometry.rowEdges[row + 1][index])
                return numStrings - 1 - (int) row;

    return -1;
}

QvFretBoardV4::Cell QvFretBoardV4::cellAt (int x, int y) const
{
    const auto column = columnAt (x);
    return { stringAt (column, y), column };
}

bool QvFretBoardV4::hitTest (int x, int y)
{
    // The neck is widest in its last column.
    return geometry.columnLeft.front() <= getX() + x && getX() + x <= geometry.columnRight.back()
        && geometry.rowEdges.front().back() <= getY() + y && getY() + y <= geometry.rowEdges.back().back();
}

void QvFretBoardV4::setFirstFretColumn (int column)
{
    firstFretColumn = column;
    repaint();
}

void QvFretBoardV4::drawLargeMarker (juce::Graphics& g, juce::Point<float> topLeft)
{
    g.setColour (juce::Colour (0x4cffffff));
    g.fillEllipse (topLeft.x, topLeft.y, 20.0f, 20.0f);
}

void QvFretBoardV4::drawSmallMarker (juce::Graphics& g, juce::Point<float> topLeft)
{
    g.setColour (juce::Colour (0x99ffffff));
    g.fillEllipse (topLeft.x, topLeft.y, 8.0f, 8.0f);
}

//==============================================================================
bool QvFretBoardV4::isPlayable (Cell cell) const noexcept { return cell.string >= 0 && cell.column >= firstFretColumn; }

void QvFretBoardV4::startNote()
{
    releaseNote();
    soundingNote = NoteRecord { .velocity = 80, .string = currentCell.string, .fret = getCurrentFret() };

    QvVoiceCommand start (VoiceCommandType::StartNote, *soundingNote);
    start.echoNoteOn = true;
    post (start);
}

void QvFretBoardV4::releaseNote()
{
    if (const auto note = std::exchange (soundingNote, std::nullopt))
        post ({ VoiceCommandType::ReleaseNote, *note });
}

void QvFretBoardV4::mouseDown (const juce::MouseEvent& e)
{
    currentCell = cellAt (e.x, e.y);

    if (isPlayable (currentCell))
    {
        startNote();
        sendActionMessage (juce::String (currentCell.string) + ":" + juce::String (getCurrentFret()));
    }
}

void QvFretBoardV4::mouseDrag (const juce::MouseEvent& e)
{
    if (const auto cell = cellAt (e.x, e.y); cell != currentCell && isPlayable (cell))
    {
        mouseUp (e);
        currentCell = cell;
        startNote();
    }
}

void QvFretBoardV4::mouseUp (const juce::MouseEvent&)
{
    releaseNote();
    currentCell = {};
}

//==============================================================================
QvString::QvString (const ControlSpec& spec) : QvImageControl (spec.picture)
{
    applySpec (*this, spec);
    setInterceptsMouseClicks (false, false);
}

void QvString::setVibrating (bool shouldVibrate)
{
    if (shouldVibrate == isVibrating())
        return;

    if (shouldVibrate)
    {
        startTimer (31);
    }
    else
    {
        stopTimer();
        frame = 0;
        repaint();
    }
}

void QvString::timerCallback()
{
    frame = (frame + 1) % numFrames;
    repaint();
}

void QvString::paint (juce::Graphics& g)
{
    // Scaling six strings thirty times a second would be most of what an open window costs.
    const auto area = getLocalBounds().toFloat();
    const auto pixels = (area * g.getInternalContext().getPhysicalPixelScaleFactor()).toNearestInt();
    auto& shown = shownFrames[(size_t) frame];

    if (shown.getBounds() != pixels)
        shown = FrameStrip (image, numFrames).getFrame (frame).rescaled (pixels.getWidth(), pixels.getHeight());

    g.drawImage (shown, area);
}

}
