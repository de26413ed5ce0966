#include "ui/riff/views/RiffThumbnail.h"

#include "ui/kit/looks/Palette.h"

namespace norx
{

namespace
{

/** Whole octaves, cut to the instrument's range where there are several. */
juce::Range<int> findPitchesToShow (const QvRiff& riff)
{
    int lowest = RiffLane::numPitches, highest = -1;

    const auto include = [&] (int lane)
    {
        lowest = std::min (lowest, lane);
        highest = std::max (highest, lane);
    };

    for (int lane = 0; lane < RiffLane::numPitches; ++lane)
        if (! riff.isLaneEmpty (lane))
            include (lane);

    for (const auto& block : riff.getStrumBlocks())
        for (const auto& note : block->getNotes())
            include (note->pitchLane);

    if (highest < 0)
        return {};

    const juce::Range octaves ((lowest + lowestRiffNote) / 12 * 12, (highest + lowestRiffNote) / 12 * 12 + 12);
    return octaves.getLength() == 12 ? octaves : octaves.getIntersectionWith ({ lowestRiffNote, highestRiffNote + 1 });
}

}

RiffThumbnail::RiffThumbnail (const QvRiff& riffToShow) : riff (riffToShow), shownPitches (findPitchesToShow (riff))
{
    setInterceptsMouseClicks (false, false);
    setBufferedToImage (true);
}

void RiffThumbnail::invalidateTickRange (TickRange range)
{
    stale.unite (range);
    triggerAsyncUpdate();
}

void RiffThumbnail::handleAsyncUpdate()
{
    const auto range = std::exchange (stale, {});

    if (const auto pitches = findPitchesToShow (riff); std::exchange (shownPitches, pitches) != pitches)
        return repaint();

    const auto blockWidth = getPixelsPerTick() * ticksPerWholeNote;
    const auto left = (int) (range.first / ticksPerWholeNote * blockWidth);
    const auto right = (int) ((range.last / ticksPerWholeNote + 1) * blockWidth) + 2;
    repaint (left, 0, right - left, getHeight());
}

void RiffThumbnail::paint (juce::Graphics& g)
{
    if (shownPitches.isEmpty())
        return;

    const auto scale = getPixelsPerTick();
    const auto clip = g.getClipBounds().expanded (2, 0);
    const TickRange ticks { (int) (clip.getX() / scale), (int) (clip.getRight() / scale) };

    const auto semitone = (float) (getHeight() - 2) / (float) shownPitches.getLength();
    const int thickness = std::max (2, juce::roundToInt (semitone)), bottom = std::max (0, getHeight() - 2 - thickness);

    const auto paintNote = [&] (const auto& note)
    {
        const auto left = (int) (note->begin * scale), right = juce::roundToInt (note->end * scale);
        const auto rise = juce::roundToInt ((float) (note->getMidiNote() - shownPitches.getStart()) * semitone);
        g.fillRect (left, juce::jlimit (0, bottom, bottom - rise) + 1, std::max (1, right - left + 1), thickness);
    };

    g.setColour (Palette::accent);

    for (int lane = 0; lane < RiffLane::numPitches; ++lane)
        riff.getLane (lane).forEachNoteFrom (paintNote, ticks, true);

    for (const auto& block : riff.getStrumBlocks())
        if (block->overlaps (ticks))
            std::ranges::for_each (block->getNotes(), paintNote);
}

}
