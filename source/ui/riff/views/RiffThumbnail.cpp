/*
 * Draws a miniature of the whole riff: the span of pitches is found first, then each note becomes
 * a filled bar, scaled from ticks and semitones to pixels. Lane notes and strum block notes share
 * one painting lambda. A change reported by the edit commands leads to a repaint.
 */
#include "ui/riff/views/RiffThumbnail.h"

#include "ui/kit/looks/Palette.h"

namespace norx
{

namespace
{

/** Whole octaves, cut to the instrument's range where there are several. Empty without notes. */
juce::Range<int> findPitchesToShow (const QvRiff& riff)
{
    // Both start beyond the opposite end, so the first lane included replaces them; highest stays
    // -1 without notes.
    int lowest = RiffLane::numPitches, highest = -1;

    const auto include = [&] (int lane) {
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

    // MIDI notes 45 to 64 give 36 up to, but not including, 72. A single octave stays whole even
    // where it passes the instrument's range.
    const juce::Range octaves ((lowest + lowestRiffNote) / 12 * 12, (highest + lowestRiffNote) / 12 * 12 + 12);
    return octaves.getLength() == 12 ? octaves : octaves.getIntersectionWith ({ lowestRiffNote, highestRiffNote + 1 });
}

}

RiffThumbnail::RiffThumbnail (RiffEditCommands& commandsToFollow) : commands (commandsToFollow)
{
    setInterceptsMouseClicks (false, false);
    setBufferedToImage (true);
    commands.addChangeListener (this);
}

RiffThumbnail::~RiffThumbnail() { commands.removeChangeListener (this); }

void RiffThumbnail::paint (juce::Graphics& g)
{
    const auto& riff = commands.getRiff();
    const auto pitches = findPitchesToShow (riff);

    if (pitches.isEmpty())
        return;

    const TickRange all { 0, riff.getLengthInTicks() };
    const auto pixelsPerTick = getWidth() / (double) all.last;
    const auto semitone = (float) (getHeight() - 2) / (float) pitches.getLength();
    // At a height of 26 with 24 semitones, a bar is 2 thick and bottom is 22. The highest semitone
    // rises by 23, which would give -1, so paintNote limits it to 0.
    const int thickness = std::max (2, juce::roundToInt (semitone)), bottom = std::max (0, getHeight() - 2 - thickness);

    const auto paintNote = [&] (const auto& note) {
        const int left = (int) (note->begin * pixelsPerTick);
        const int right = juce::roundToInt (std::min (note->end, all.last) * pixelsPerTick);
        const auto rise = juce::roundToInt ((float) (note->getMidiNote() - pitches.getStart()) * semitone);
        g.fillRect (left, juce::jlimit (0, bottom, bottom - rise) + 1, std::max (1, right - left + 1), thickness);
    };

    g.setColour (Palette::accent);

    for (int lane = 0; lane < RiffLane::numPitches; ++lane)
        riff.getLane (lane).forEachNoteFrom (paintNote, all, true);

    for (const auto& block : riff.getStrumBlocks())
        if (block->overlaps (all))
            std::ranges::for_each (block->getNotes(), paintNote);
}

}
