#include "Stopwatch.h"
#include "ui/riff/maps/MapBench.h"

#include <cstdio>

/** 256 bars and 20,000 notes, at every zoom: a whole map is to be painted within 30 ms, and a hover or a step of a drag
    to take no more than 5 ms. Processor time. */
namespace norx
{

static double millisecondsOf (const std::function<void (int run)>& work)
{
    constexpr int runs = 8;
    return processorMilliseconds ([&] {
               for (int run = 0; run < runs; ++run)
                   work (run);
           })
         / runs;
}

static void measure (MapBench& bench, const NoteList& notes, float zoom)
{
    bench.map.zoomAround (zoom, 0);
    bench.selection.clear();

    juce::Image image (juce::Image::RGB, bench.page.getWidth(), bench.page.getHeight(), true);
    const auto paint = [&] (int) {
        juce::Graphics g (image);
        bench.page.paintEntireComponent (g, false);
    };
    paint (0);
    const auto plain = millisecondsOf (paint);

    const auto place = bench.on (notes[6], notes[6]->begin + 60);
    const auto hover = millisecondsOf ([&] (int run) { bench.driver.moveTo (place.translated (run, 20 * (run % 2))); });

    bench.driver.press (place, juce::ModifierKeys::altModifier);
    const auto step = [&] (int run) { bench.driver.dragTo (place.translated (300 + run % 2 * 300, 0), 1); };
    const auto drag = millisecondsOf (step);
    const auto dragShown = millisecondsOf ([&] (int run) {
        step (run);
        paint (run);
    });
    bench.driver.release();
    EXPECT_TRUE (bench.commands.undo());

    bench.selection.notes.replaceBy (notes);
    const auto selected = millisecondsOf (paint);

    std::printf ("%s, zoom %6.3f: paint %5.1f ms, all selected %5.1f ms, hover %4.2f ms, drag step %4.2f ms, "
                 "with its paint %5.1f ms\n",
                 bench.piano ? "piano roll " : "string view", bench.context.zoom.get(), plain, selected, hover, drag,
                 dragShown);
    EXPECT_LT (std::max ({ plain, selected, dragShown }), 30.0);
    EXPECT_LT (std::max (hover, drag), 5.0);
}

TEST (NoteMaps, StayQuick)
{
    for (const bool piano : { false, true })
    {
        MapBench bench (piano, 1160);
        bench.riffer.setNumberOfMeasures (maxRiffMeasures);
        bench.context.zoom.updateMinimum (bench.riff.getLengthInTicks(), bench.page.getWidth());

        NoteList notes;

        for (int i = 0; i < 20000; ++i)
        {
            notes.push_back (bench.riffer.makeToneNoteOnString (i * 24, 40 + i % 80, i % 6, i % 13));
            notes.back()->setLength (120);
        }

        bench.riff.addNotes (notes);

        for (const float zoom : { 0.0f, 0.1f, 0.25f, 0.5f, 1.2f, 3.0f, 20.0f })
            measure (bench, notes, zoom);
    }
}

}
