#include "ScratchInstallation.h"
#include "core/Norx3AudioProcessor.h"
#include "support/ProcessUsage.h"
#include "ui/editor/Norx3AudioProcessorEditor.h"
#include "ui/kit/Screen.h"

#include <ctime>

namespace juce
{
bool dispatchNextMessageOnSystemQueue (bool returnIfNoPendingMessages);
}

/** What the user waits for, and what an open window costs. Needs a display: see tools/host/with-display.sh. */
namespace norx
{

using Page = EditorState::Page;

// clang-format off
constexpr std::pair<Page, const char*> pages[]
{
    { Page::riff, "riff" }, { Page::strum, "strummer" }, { Page::tab, "tab" }, { Page::amp, "amp" },
    { Page::fx, "effects" }, { Page::main, "main" }
};
// clang-format on

template <typename Work>
static double milliseconds (clockid_t clock, Work&& work)
{
    timespec start {}, end {};
    clock_gettime (clock, &start);
    work();
    clock_gettime (clock, &end);
    return (double) (end.tv_sec - start.tv_sec) * 1.0e3 + (double) (end.tv_nsec - start.tv_nsec) * 1.0e-6;
}

/** Sleeps between messages, as a host does. The framework's loop with a time limit polls, at 5 % of a core. */
static void runMessages (int ms)
{
    bool isOver = false;
    juce::Timer::callAfterDelay (ms, [&isOver] { isOver = true; });

    while (! isOver)
        juce::dispatchNextMessageOnSystemQueue (false);
}

/** The share of a core, in percent, that the message thread takes, or by the other clock the whole process. */
static double measureLoad (clockid_t clock = CLOCK_THREAD_CPUTIME_ID)
{
    constexpr int duration = 2000;
    runMessages (300);
    return milliseconds (clock, [] { runMessages (duration); }) * 100.0 / duration;
}

/** Asking X11 to paint at once does nothing while an earlier picture is under way: only the window knows. */
class WatchedEditor : public Norx3AudioProcessorEditor
{
public:
    using Norx3AudioProcessorEditor::Norx3AudioProcessorEditor;

    void waitUntilPainted()
    {
        for (isPainted = false; ! isPainted;)
            juce::dispatchNextMessageOnSystemQueue (false);
    }

    void paintOverChildren (juce::Graphics& g) override
    {
        Norx3AudioProcessorEditor::paintOverChildren (g);
        isPainted = isPainted || g.getClipBounds().contains (getLocalBounds());
    }

private:
    bool isPainted = false;
};

/** An audio thread that plays four chords a second on all strings. */
class Band : private juce::Thread
{
public:
    explicit Band (Norx3AudioProcessor& instrument) : Thread ("Band"), processor (instrument) { startThread(); }
    ~Band() override { stopThread (-1); }

private:
    void run() override
    {
        constexpr int blocksOfChord = 25, chords[2][6] { { 40, 47, 52, 56, 59, 64 }, { 45, 52, 57, 61, 64, 69 } };
        juce::AudioBuffer<float> audio (2, 441);

        for (int block = 0; ! threadShouldExit() || block % blocksOfChord != 0; ++block)
        {
            juce::MidiBuffer midi;

            for (const auto note : chords[block / blocksOfChord % 2])
            {
                if (block % blocksOfChord == 0)
                    midi.addEvent (juce::MidiMessage::noteOn (1, note, 0.8f), 0);
                else if (block % blocksOfChord == blocksOfChord - 1)
                    midi.addEvent (juce::MidiMessage::noteOff (1, note), 0);
            }

            processor.processBlock (audio, midi);
            sleep (10);
        }
    }

    Norx3AudioProcessor& processor;
};

/** No window costs less than this: the framework's timer for repainting. */
static void reportEmptyWindow()
{
    juce::Component window;
    window.setSize (100, 100);
    window.addToDesktop (0);
    window.setVisible (true);

    std::printf ("an empty window of the framework: %.2f %%", measureLoad());
    std::printf (" (all threads: %.2f %%)\n", measureLoad (CLOCK_PROCESS_CPUTIME_ID));
}

static void measure (Norx3AudioProcessor& processor)
{
    const auto reportClosed = [] (const char* when) {
        const auto load = measureLoad (CLOCK_PROCESS_CPUTIME_ID);
        std::printf ("%s: %.2f %% of a core in all threads, %.0f MB\n", when, load, ProcessUsage().allocatedMegabytes);
    };

    reportClosed ("without a window");
    const ProcessUsage closed;
    std::optional<WatchedEditor> editor;

    const auto report = [] (const juce::String& what, auto work) {
        double busy = 0.0;
        const auto timedWork = [&] { busy = milliseconds (CLOCK_THREAD_CPUTIME_ID, work); };
        const auto waited = milliseconds (CLOCK_MONOTONIC, timedWork);
        std::printf ("%s: %.0f ms, %.0f of them the message thread's work\n", what.toRawUTF8(), waited, busy);
    };

    const auto busy = milliseconds (CLOCK_PROCESS_CPUTIME_ID, [&] {
        report ("the first picture, at most 500 ms", [&] {
            editor.emplace (processor);
            editor->addToDesktop (0);
            editor->setVisible (true);
            editor->waitUntilPainted();
        });

        runMessages (3000);
    });

    std::printf ("the first window adds %.0f MB and takes %.0f ms of all threads in its first seconds\n",
                 ProcessUsage().residentMegabytes - closed.residentMegabytes, busy);

    for (const auto& [page, name] : pages)
    {
        report (juce::String ("to the ") + name + " page, at most 200 ms", [&, shown = page] {
            editor->showPage (shown);
            editor->waitUntilPainted();
        });

        std::printf ("    at rest, under 1 %%: %.2f %%", measureLoad());
        std::printf (" (all threads: %.2f %%)", measureLoad (CLOCK_PROCESS_CPUTIME_ID));
        const Band band (processor);
        std::printf ("; while music plays, under 5 %%: %.2f %%\n", measureLoad());

        if (page == Page::strum)
        {
            auto& parameters = processor.getInstrument().parameters;
            parameters.setParameterValue (Param::sequencerPlay, 1.0f, false);
            std::printf ("    while a pattern plays too: %.2f %%\n", measureLoad());
            parameters.setParameterValue (Param::sequencerPlay, 0.0f, false);
            parameters.setParameterValue (Param::strumToggle, 0.0f, false);
        }
    }

    std::printf ("with the window: %.0f MB\n", ProcessUsage().allocatedMegabytes);
    editor.reset();
    reportClosed ("closed again");
    reportEmptyWindow();
}

static int run()
{
    if (! hasDisplay())
        return std::printf ("There is no display\n"), 1;

    Norx3AudioProcessor processor;
    processor.prepareToPlay (44100.0, 441);
    processor.getInstrument().libraries.waitUntilLoaded();
    measure (processor);
    return 0;
}

}

int main() { return norx::runInScratchInstallation (norx::run); }
