#include "Stopwatch.h"
#include "support/ScoreWriter.h"
#include "tab/readers/TabFile.h"
#include "ui/kit/Pictures.h"
#include "ui/performance/tab/QvTab.h"
#include "ui/performance/tab/SheetDrawing.h"
#include "ui/performance/tab/SheetGeometry.h"

#include <cstdio>

/** The processor time that following a song takes: for each beat the cursor's two boxes are painted over the page's
    background, or the whole view when it jumps. */
namespace norx
{

static void follow (int numBars)
{
    const ScoreWriter::Beat chord { { { 1, 10 }, { 2, 12 }, { 3, 12 } }, "16th" };
    ScoreWriter score;
    score.bars.assign ((size_t) numBars, { std::vector (16, chord) });

    const juce::TemporaryFile file (".gp");
    TabPlace place { readTabFile (score.write (file)), 0, {} };

    const auto background = getCachedImage (BinaryData::TabBG01_png);
    juce::Image screen (juce::Image::RGB, 1188, 147, true);
    QvTab sheet;
    sheet.setSize (0, screen.getHeight());
    sheet.show (place);
    int viewX = 0;

    const auto paint = [&] (const juce::RectangleList<int>& dirty) {
        return processorMilliseconds ([&] {
            juce::Graphics g (screen);
            g.setOrigin (-viewX, 0);
            g.reduceClipRegion (dirty);
            drawImageAtHalfSize (g, viewX - 42, -61, background);
            sheet.paint (g);
        });
    };

    constexpr int numBeats = 3200;
    double stepTime = 0.0, jumpTime = 0.0;
    int numJumps = 0;

    for (int beat = 1; beat <= numBeats; ++beat)
    {
        juce::RectangleList<int> dirty (getCursorBox (sheet.getCursorX()));
        place.position = { beat / 16 % numBars, beat % 16 };
        sheet.show (place);
        dirty.add (getCursorBox (sheet.getCursorX()));

        const juce::Range view (viewX, viewX + screen.getWidth());
        const auto wanted = getViewXFollowing (sheet.getCursorX(), view, sheet.getWidth());
        const auto next = juce::jlimit (0, std::max (0, sheet.getWidth() - screen.getWidth()), wanted);

        if (std::exchange (viewX, next) == next)
        {
            stepTime += paint (dirty);
        }
        else
        {
            jumpTime += paint (screen.getBounds().withX (viewX));
            ++numJumps;
        }
    }

    std::printf ("%4d bars: %.3f ms a step, %.2f ms a jump; %.2f %% of a core for sixteenths at 120\n", numBars,
                 stepTime / (numBeats - numJumps), jumpTime / std::max (1, numJumps),
                 (stepTime + jumpTime) / numBeats * 8.0 / 10.0);
}

}

int main()
{
    const juce::ScopedJuceInitialiser_GUI framework;

    for (const auto numBars : { 4, 200, 1000 })
        norx::follow (numBars);
}
