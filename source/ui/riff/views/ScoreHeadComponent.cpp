#include "ui/riff/views/ScoreHeadComponent.h"

#include "base/engine/ParameterIndex.h"
#include "ui/kit/Pictures.h"
#include "ui/riff/common/EditorImageSet.h"

namespace norx
{

void ScoreHeadComponent::paint (juce::Graphics& g)
{
    constexpr float leastZoomForIcons = 0.08f;
    const auto clip = g.getClipBounds();

    g.fillAll (Palette::darkGround);
    g.setColour (juce::Colour (0xff141414));
    g.fillRect (clip.withTop (loopRow.getStart()));

    paintLoop (g);
    paintMarks (g);

    if (context.zoom.get() >= leastZoomForIcons && clip.getY() < loopRow.getStart())
        paintIcons (g);
}

void ScoreHeadComponent::paintLoop (juce::Graphics& g) const
{
    const auto row = getLocalBounds().withY (loopRow.getStart()).withHeight (loopRow.getLength());

    if (isLoopRowHovered())
    {
        g.setColour (juce::Colour (0x0dffffff));
        g.fillRect (row.withLeft (RiffZoom::margin));
    }

    if (const auto loop = getLoop(); loop.getLength() > 0)
    {
        g.setColour (context.riff.loopMode ? Palette::deepAccent : Palette::hoverOverlay);
        g.fillRect (row.toFloat().withX (tickToX (loop.first)).withWidth (ticksToWidth (loop.getLength())));
    }
}

void ScoreHeadComponent::paintMarks (juce::Graphics& g) const
{
    constexpr int labelWidth = 36;              // holds "256-4"
    const auto marks = getTimeMarks (getTicksToPaint (g, labelWidth));
    const int bar = context.riffer.getTicksPerBar(), beat = context.riffer.getTicksPerBeat();

    g.setColour (juce::Colour (0xff787878));

    for (const int tick : marks.beats)
        g.fillRect ((int) tickToX (tick), preferredHeight - 10, 1, 10);

    g.setColour (juce::Colour (0xffb4b4b4));

    for (const int tick : marks.bars)
        g.fillRect ((int) tickToX (tick), loopRow.getStart(), 1, preferredHeight);

    const auto paintLabel = [&] (const juce::String& text, int x, int height, juce::Justification justification) {
        const juce::Rectangle area (x, loopRow.getEnd() - height, labelWidth, height);

        if (g.clipRegionIntersects (area.expanded (0, 3)))
            g.drawText (text, area, justification, false);
    };

    g.setColour (juce::Colour (0xffd2d2d2));
    g.setFont (font);

    for (const int tick : marks.bars)
        if (tick < context.riff.getLengthInTicks())
            paintLabel (juce::String (tick / bar + 1), (int) tickToX (tick) + 4, 15, juce::Justification::bottomLeft);

    if (marks.showBeatLabels)
        for (const int tick : marks.beats)
            paintLabel (juce::String (tick / bar + 1) + "-" + juce::String (tick % bar / beat + 1),
                        (int) tickToX (tick) - labelWidth / 2, 11, juce::Justification::centredBottom);
}

void ScoreHeadComponent::paintIcons (juce::Graphics& g) const
{
    constexpr int top = 15, legatoOffset = 12;
    const auto ticks = getTicksToPaint (g, 2 * legatoOffset);
    const auto& images = getEditorImageSet();
    const bool popIsPinch = context.parameters.parameterInt ("M-Acc Mode"_param) != 0;

    const auto paintPair = [&] (int tick, int articulation, int legato, int pinched) {
        const auto x = (int) tickToX (tick);

        if (articulation == RiffArticulation::pop && popIsPinch)
            articulation = pinched;

        if (articulation != RiffArticulation::sustain)
            drawImageAtHalfSize (g, x, top, images.getArticulationIcon (articulation));

        if (legato != RiffLegato::none)
            drawImageAtHalfSize (g, x + legatoOffset, top, images.getLegatoIcon (legato));
    };

    for (int lane = 0; lane < RiffLane::numPitches; ++lane)
        context.riff.getLane (lane).forEachNoteFrom (
            [&] (const NotePtr& note) {
            // A note that is reached by legato isn't picked, so its articulation says nothing.
                const auto& tone = *note->asToneNote();
                const bool tied =
                    tone.articulation != RiffArticulation::sustain && context.riff.isLegatoFromPrevious (tone);
                paintPair (tone.begin, tied ? RiffArticulation::sustain : tone.articulation, tone.legato,
                           RiffArticulation::pinchHarmonic);
            },
            ticks, false);

    for (const auto& block : context.riff.strumBlocksInRange (ticks))
        if (! block->isStroke())
            paintPair (block->begin, block->getArticulation(), block->getLegato(), RiffArticulation::sustain);
}

}
