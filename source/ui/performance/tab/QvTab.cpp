/*
 * Shows one track's sheet and turns a click into the beat nearest to it. A move within the track
 * costs two small repaints.
 */
#include "ui/performance/tab/QvTab.h"

#include "ui/performance/tab/SheetDrawing.h"
#include "ui/performance/tab/SheetGeometry.h"

namespace norx
{

void QvTab::show (TabPlace next)
{
    // Both are read before place is overwritten: they describe the sheet as it is now on screen.
    const auto isSameTrack = showsTrackOf (next);
    const auto oldX = getCursorX();
    place = std::move (next);

    if (! isSameTrack)
    {
        setSize (place ? place.getTrack().layoutWidth : 0, getHeight());
        repaint();
    }
    else if (getCursorX() != oldX)
    {
        // The old box wipes the cursor away, the new one draws it.
        repaint (getCursorBox (oldX));
        repaint (getCursorBox (getCursorX()));
    }
}

bool QvTab::showsTrackOf (const TabPlace& other) const noexcept
{
    return other.song == place.song && other.trackIndex == place.trackIndex;
}

void QvTab::paint (juce::Graphics& g)
{
    if (place)
        drawSheet (g, place.getTrack(), getCursorX());
}

void QvTab::mouseDown (const juce::MouseEvent& e)
{
    if (const auto beat = place ? findBeatNear (place.getTrack(), e.x) : std::nullopt)
        juce::NullCheckedInvocation::invoke (onBeatClicked, *beat);
}

}
