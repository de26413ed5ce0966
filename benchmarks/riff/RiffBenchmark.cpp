#include "Stopwatch.h"
#include "base/files/PresetDocument.h"
#include "riff/TestRiff.h"
#include "riff/files/RiffXmlReader.h"
#include "riff/files/RiffXmlWriter.h"
#include "riff/player/RiffMidiRenderer.h"

#include <cstdio>

/** Saves, loads and renders 256 bars. Ten times the notes should take about ten times as long, and nothing a quarter
    of a second; rendering is also what an edit waits for before it is heard. */
namespace norx
{

static double bestOfThree (const std::function<void()>& work)
{
    double best = 1.0e9;
    for (int run = 0; run < 3; ++run)
        best = std::min (best, processorMilliseconds (work));
    return best;
}

static bool measure (int numNotes, const juce::File& folder)
{
    TestRiff written, read;
    written.riff.setMeasures (maxRiffMeasures);

    NoteList notes;
    const int step = written.riff.getLengthInTicks() / numNotes;
    for (int i = 0; i < numNotes; ++i)
    {
        const auto note = written.makeToneNoteOnString (i * step, 80, i % 6, i % 13);
        note->setLength (7 * step);
        note->legato = i % 3;
        notes.push_back (note);
    }
    written.riff.addNotes (notes);

    const auto file = folder.getChildFile ("large.lumo");
    bool saved = true;
    const auto saving = bestOfThree ([&] { saved = saved && writePresetDocument (*writeRiffXml (written.riff), file); });
    if (! saved)
        return false;

    const auto loading = bestOfThree ([&] { readRiffXml (read.riff, *parseRiffFile (file), ".lumo"); });
    const auto rendering = bestOfThree ([&] { RiffMidiRenderer (read.riff).renderNotes(); });
    std::printf ("%5d notes: saving %.1f, loading %.1f, rendering %.1f ms\n", numNotes, saving, loading, rendering);
    return true;
}

}

int main()
{
    const auto folder = juce::File::createTempFile ("benchmark");
    const bool measured = folder.createDirectory() && norx::measure (2000, folder) && norx::measure (20000, folder);
    folder.deleteRecursively();
    return measured ? 0 : 1;
}
