#include "Stopwatch.h"
#include "riff/edit/EditedRiff.h"

#include <cstdio>

/** Processor time of commands over a whole riff and of their undo. Four times the notes should cost about four times
    as much. MIDI files that are named on the command line are imported too. */
namespace norx
{

static void fill (EditedRiff& edited, int numNotes)
{
    juce::Random random (1);
    edited.riff.setMeasures (maxRiffMeasures);
    const int length = edited.riff.getLengthInTicks();

    for (int i = 0; i < numNotes; ++i)
    {
        const int tick = (int) ((juce::int64) i * length / numNotes) + random.nextInt (4);
        edited.putNote (i % numRiffStrings, random.nextInt (15), tick, tick + 600, 1 + random.nextInt (127));
        edited.putPoint (ControllerLane::modulation, tick, (float) random.nextInt (128));

        if (i % 20 == 0)
            edited.putStrum (StrumType::down, tick, tick + 240);
        if (i % 100 == 0)
            edited.putChord (0, random.nextInt (12), tick, tick + 960);
    }
}

static void timeCommands()
{
    // clang-format off
    const std::pair<const char*, void (*) (EditedRiff&)> commands[]
    {
        { "move",       [] (auto& e) { e.commands.moveNotesInPitchToStrings (e.allNotes(), {}, 1, 7); } },
        { "delete",     [] (auto& e) { e.commands.deleteNotes (e.allNotes()); } },
        { "quantize",   [] (auto& e) { e.commands.quantizeNotes (e.allNotes(), true, {}); } },
        { "points",     [] (auto& e) { e.commands.quantizeCCPoints (e.pointsOf (ControllerLane::modulation), {}); } },
        { "humanize",   [] (auto& e) { e.commands.humanizeNotePositions (e.allNotes(), 40); } },
        { "round",      [] (auto& e) { e.commands.roundAllNoteOns(); } },
        { "velocities", [] (auto& e) { e.commands.fixAllVelocities(); } },
        { "deoverlap",  [] (auto& e) { e.commands.deoverlapAll(); } },
        { "expand",     [] (auto& e) { e.commands.expandNotes (e.allNotes()); } },
        { "restrict",   [] (auto& e) { e.commands.restrictNotes (e.allNotes()); } },
        { "glue",       [] (auto& e) { e.commands.glueNotes (e.allNotes()); } },
        { "stretch",    [] (auto& e) { e.commands.timeStretch (3, 4); } },
        { "transpose",  [] (auto& e) { e.transposeTo (21); } },
        { "tune",       [] (auto& e) { e.tune (0, -2); } },
        { "new riff",   [] (auto& e) { e.commands.newRiff ([] {}); } }
    };
    // clang-format on

    std::printf ("%-12s%18s%18s%18s\n", "ms: do, undo", "5,000 notes", "20,000", "80,000");

    for (const auto& [name, command] : commands)
    {
        std::printf ("%-12s", name);
        for (const int numNotes : { 5000, 20000, 80000 })
        {
            EditedRiff edited;
            fill (edited, numNotes);
            std::printf ("%11.1f", processorMilliseconds ([&, run = command] { run (edited); }));
            std::printf ("%7.1f", processorMilliseconds ([&] { edited.commands.undo(); }));
        }
        std::printf ("\n");
    }
}

static void timeImport (const juce::File& file)
{
    EditedRiff edited;
    bool loaded = false;
    const auto time = processorMilliseconds ([&] { loaded = edited.commands.loadRiffFromMidiFile (file); });

    std::printf ("%-32s %s%5d notes, %3d bars of %s at %5.1f, %5.1f ms\n", file.getFileName().toRawUTF8(),
                 loaded ? "" : "REFUSED", (int) edited.allNotes().size(), edited.riff.getMeasures(),
                 edited.riff.getTimeSignatureText().toRawUTF8(), (double) edited.riff.tempo, time);
}

}

int main (int argc, char** argv)
{
    const juce::ScopedJuceInitialiser_GUI framework;

    if (argc < 2)
        norx::timeCommands();
    for (int i = 1; i < argc; ++i)
        norx::timeImport (juce::File::getCurrentWorkingDirectory().getChildFile (juce::CharPointer_UTF8 (argv[i])));
}
