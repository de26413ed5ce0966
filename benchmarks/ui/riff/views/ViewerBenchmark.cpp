#include "Stopwatch.h"
#include "ui/riff/DirtyAreas.h"
#include "ui/riff/views/ViewerBench.h"

#include <cstdio>

/** The processor time that the viewer takes while a riff of 256 bars and 20,000 notes plays: its timer, and painting
    what that asks for. */
namespace norx
{

namespace
{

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
        return processorMilliseconds ([&] {
            work();
            dirty->paintInto (screen, viewer);
        });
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

TEST_F (ViewerBenchmark, DragSteps)
{
    for (int i = 0; i < 20000; ++i)
        putPoint (ControllerLane::modulation, i * 24, (float) (i * 7 % 128));

    const auto timeDrag = [this] (juce::Point<int> from, juce::Point<int> by, Keys keys = {}) {
        constexpr int numSteps = 20;
        driver.press (from, keys);
        timeWithPainting ([&] { driver.dragTo (from + by, 1); });
        double total = 0.0;

        for (int step = 0; step < numSteps; ++step)
            total += timeWithPainting ([&] { driver.dragTo (from + by * (2 + step % 2), 1); });

        driver.release();
        EXPECT_TRUE (commands.undo());
        return total / numSteps;
    };

    for (const bool strings : { false, true })
    {
        for (const float zoom : { 0.0f, 0.25f, 1.0f })
        {
            change (settings.riffStringView, strings);
            auto& map = viewer.activeMap();
            auto& lane = driver.find<ControllerMap>();
            map.zoomAround (zoom, 0);
            map.setViewPositionY (map.getHeight());

            const auto note = riff.getStringLane (0).findNextNote (4800);
            const auto rows = map.getRows();
            const int y = getMapArea().getY() + map.getY() + rows.laneBounds (rows.laneOf (*note)).getStart() + 6;

            const auto timeInLane = [&] (int slot, int tick, float value) {
                riff.topSlot = slot;
                const LaneGeometry geometry (context, context.getCurrentLane(), lane.getHeight());
                return timeDrag (at (tick, lane.getViewport()->getY() + geometry.valueToY (value)), { 0, 8 });
            };

            const auto point = riff.getController (ControllerLane::modulation)->getPoints()[200];
            const auto ofNote = timeDrag (at (note->begin + 60, y), { 20, 0 }, Keys::altModifier);
            const auto ofPoint = timeInLane (1, point->tick, point->value);
            const auto ofVelocity = timeInLane (2, note->begin, (float) note->velocity);

            std::printf ("%s, zoom %.2f: a step with its painting takes %.1f ms for a note, %.1f for a point, "
                         "%.1f for a velocity\n",
                         strings ? "string view" : "piano roll ", context.zoom.get(), ofNote, ofPoint, ofVelocity);
        }
    }
}

}
