/*
 * Holds the vertical scale of the piano roll's rows and stacks the keyboard above the lane icons.
 * A change of scale lays out both children, then updates the pane's height and the scroll bar;
 * only after that is the view scrolled, because the target is computed from the new height.
 */
#include "ui/riff/maps/panes/PianoRollViewLeftPane.h"

namespace norx
{

PianoRollViewLeftPane::PianoRollViewLeftPane (RiffEditorContext& context) : keyboard (context)
{
    // Clicks on the bare pane pass through it, while the keyboard still receives its own.
    setInterceptsMouseClicks (false, true);
    addAndMakeVisible (rowStrip);
    addAndMakeVisible (keyboard);
    updateSize();
}

PianoRollViewLeftPane::~PianoRollViewLeftPane() = default;

int PianoRollViewLeftPane::getViewHeight() const { return getViewport() != nullptr ? getParentHeight() : 0; }

void PianoRollViewLeftPane::updateSize()
{
    setSize (keyboard.getWidth(), std::max (getViewHeight(), keyboard.getHeight() + rowStrip.getHeight()));
    // Called by hand because setSize does so only when the size changes, and the strip may have a
    // new height while the pane keeps its own.
    resized();

    if (auto* viewport = getViewport())
        if (auto* bar = viewport->getVerticalScrollBar())
        {
            // The limits come first, as the bar confines its current range to them.
            bar->setRangeLimits (0.0, getHeight(), juce::sendNotificationSync);
            bar->setCurrentRange (bar->getCurrentRange().withLength (getViewHeight()), juce::sendNotificationSync);
        }
}

/** True if it is another one. */
bool PianoRollViewLeftPane::setScale (float newScale)
{
    if (std::exchange (scale, newScale) == newScale)
        return false;

    keyboard.layoutKeys (scale);
    rowStrip.setScale (scale);
    updateSize();
    return true;
}

void PianoRollViewLeftPane::zoomToVerticalSpan (juce::Range<double> stretch, bool alignTop)
{
    constexpr double heightAtUnity = 641.0;
    // The lower bound avoids a division by zero. A view of 400 and a stretch of 0.5 ask for a
    // height of 800, thus a scale of about 1.25.
    const auto height = std::ceil (getViewHeight() / std::max (stretch.getLength(), 0.001));

    // When the clamped scale is the one already in use, the view does not scroll either.
    if (setScale (std::clamp ((float) (height / heightAtUnity), 0.714f, 1.43f)))
        setViewPositionY (juce::roundToInt (alignTop ? stretch.getStart() * getHeight()
                                                     : stretch.getEnd() * getHeight() - getViewHeight()));
}

void PianoRollViewLeftPane::resetVerticalScale()
{
    const int half = getViewHeight() / 2;
    // The fraction of the height at the view's centre: with a view of 400, y at -100 and a height
    // of 800 it is 0.375. At a new height of 640 that lies at 240, so the view starts at 40.
    const auto middle = (double) (half - getY()) / getHeight();

    if (setScale (1.0f))
        setViewPositionY (juce::roundToInt (middle * getHeight()) - half);
}

void PianoRollViewLeftPane::bringIntoView (const QvRiff& riff)
{
    const auto rows = getRows();
    const auto view = juce::Range<int>::withStartAndLength (-getY(), getViewHeight());
    std::vector<int> places;

    for (const auto& note : riff.collectNotes (true, false))
        places.push_back (rows.laneBounds (rows.laneOf (*note)).getStart());

    // Half of the notes in view are enough. An empty riff also returns here, so there is a middle
    // element below.
    if (2 * std::ranges::count_if (places, [&] (int y) { return view.contains (y); }) >= std::ssize (places))
        return;

    // The median, so that a few very high or low notes do not pull the view away from the rest.
    const auto middle = places.begin() + std::ssize (places) / 2;
    std::ranges::nth_element (places, middle);
    setViewPositionY (*middle - view.getLength() / 2);
}

MapRows PianoRollViewLeftPane::getRows() const { return { keyboard.getLayout(), rowStrip.getLayout(), getHeight() }; }

void PianoRollViewLeftPane::paint (juce::Graphics& g) { g.fillAll (Palette::darkGround); }

// Keeps the strip at the foot; in a tall viewport the gap lies between it and the keyboard.
void PianoRollViewLeftPane::resized() { rowStrip.setTopRightPosition (getWidth(), getHeight() - rowStrip.getHeight()); }

}
