#include "ui/riff/views/ViewerBench.h"

#include <cstdio>
#include <ctime>

/** The processor time that the viewer takes while a riff of 256 bars and 20,000 notes plays: its timer, and painting
    what that asks for. */
namespace norx
{

namespace
{

/** Collects the repaints, as a window does. */
struct DirtyAreas : juce::CachedComponentImage
{
    bool invalidate (const juce::Rectangle<int>& area) override     { list.add (area); return true; }
    bool invalidateAll() override                                   { return invalidate ({ 4000, 4000 }); }
    void paint (juce::Graphics&) override                           {}
    void releaseResources() override                                {}

    juce::RectangleList<int> list;
};

struct ViewerBenchmark : testing::Test, ViewerBench
{
    ViewerBenchmark()
    {
        constexpr int numNotes = 20000, length = 256 * ticksPerWholeNote;
        NoteList notes;

        for (int i = 0; i < numNotes; ++i)
        {
            notes.push_back (riffer.makeToneNoteOnString (i * (length / 256) / 79, 40 + i % 80, i % 6, i * 7 % 13));
            notes.back()->setLength (120);
        }

        riffer.setNumberOfMeasures (256);
        riff.addNotes (notes);
        settings.riffControllerLaneVisible = true;
        viewer.riffLoaded();
        viewer.setCachedComponentImage (dirty);
    }

    /** Milliseconds. */
    double timeWithPainting (const std::function<void()>& work)
    {
        const auto start = std::clock();
        work();

        juce::Graphics g (screen);
        g.reduceClipRegion (std::exchange (dirty->list, {}));

        if (! g.isClipEmpty())
            viewer.paintEntireComponent (g, true);

        return 1000.0 * (double) (std::clock() - start) / CLOCKS_PER_SEC;
    }

    DirtyAreas* const dirty = new DirtyAreas;   // the viewer's
    juce::Image screen { juce::Image::RGB, viewer.getWidth(), viewer.getHeight(), true };
};

}

TEST_F (ViewerBenchmark, PlayCursor)
{
    constexpr int numFrames = 150, frameMs = 20;
    const auto hasFollowed = [this] { return context.playPosition == riffer.currentTick(); };
    startPlaying();

    for (const bool strings : { false, true })
    {
        for (const float zoom : { 0.0f, 1.0f, 5.0f })
        {
            change (settings.riffStringView, strings);
            viewer.activeMap().zoomAround (zoom, 0);
            timeWithPainting (pumpMessages);
            const auto whole = timeWithPainting ([this] { viewer.repaint(); });
            double total = 0.0;

            for (int frame = 0; frame < numFrames; ++frame)
            {
                runPlayer (44100 * frameMs / 1000);
                juce::Thread::sleep (frameMs + 3);      // until the timer is due: waiting in the loop would count
                total += timeWithPainting ([&] { EXPECT_TRUE (waitUntil (hasFollowed)); });
            }

            std::printf ("%s, zoom %.2f: the cursor takes %.2f %% of a core (now at tick %d); all the view %.1f ms\n",
                         strings ? "string view" : "piano roll ", context.zoom.get(),
                         100.0 * total / (numFrames * frameMs), context.playPosition, whole);
        }
    }
}

}
