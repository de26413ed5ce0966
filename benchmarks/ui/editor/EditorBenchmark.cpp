#include "Installer.h"
#include "base/ConfigStore.h"
#include "base/QvAppInfo.h"
#include "core/Norx3AudioProcessor.h"
#include "support/CodedLibrary.h"
#include "support/ProcessUsage.h"
#include "ui/editor/Norx3AudioProcessorEditor.h"
#include "ui/kit/Screen.h"

#include <ctime>

namespace juce { bool dispatchNextMessageOnSystemQueue (bool returnIfNoPendingMessages); }

/** What the user waits for, and what an open window costs. Needs a display: see tools/host/with-display.sh. */
namespace norx
{

using Page = EditorState::Page;

constexpr std::pair<Page, const char*> pages[]
{
    { Page::riff, "riff" }, { Page::strum, "strummer" }, { Page::tab, "tab" }, { Page::amp, "amp" },
    { Page::fx, "effects" }, { Page::main, "main" }
};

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

/** The message thread's share of a core, in percent. */
static double measureLoad()
{
    constexpr int duration = 2000;
    runMessages (300);
    return milliseconds (CLOCK_THREAD_CPUTIME_ID, [] { runMessages (duration); }) * 100.0 / duration;
}

/** An audio thread that plays four chords a second on all strings. */
class Band : private juce::Thread
{
public:
    explicit Band (Norx3AudioProcessor& instrument) : Thread ("Band"), processor (instrument)      { startThread(); }
    ~Band() override                                                                                { stopThread (-1); }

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

static void measure (Norx3AudioProcessor& processor)
{
    std::printf ("without a window: %.2f %% of a core, %.0f MB\n", measureLoad(), ProcessUsage().allocatedMegabytes);

    std::optional<Norx3AudioProcessorEditor> editor;
    const auto paint = [&editor] { editor->getPeer()->performAnyPendingRepaintsNow(); };

    const auto report = [] (const juce::String& what, auto work)
    {
        double busy = 0.0;
        const auto timedWork = [&] { busy = milliseconds (CLOCK_THREAD_CPUTIME_ID, work); };
        const auto waited = milliseconds (CLOCK_MONOTONIC, timedWork);
        std::printf ("%s: %.0f ms, %.0f of them the message thread's work\n", what.toRawUTF8(), waited, busy);
    };

    report ("the first picture, at most 500 ms", [&]
    {
        editor.emplace (processor);
        editor->addToDesktop (0);
        editor->setVisible (true);
        paint();
    });

    runMessages (3000);

    for (const auto& [page, name] : pages)
    {
        report (juce::String ("to the ") + name + " page, at most 200 ms", [&, shown = page]
        {
            editor->showPage (shown);
            paint();
        });

        std::printf ("    at rest, under 1 %%: %.2f %%", measureLoad());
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
    std::printf ("closed again: %.2f %% of a core, %.0f MB\n", measureLoad(), ProcessUsage().allocatedMegabytes);
}

static int run()
{
    const auto folder = getAppInfo().getProductFolder().getChildFile ("Library");

    if (! hasDisplay())
        return std::printf ("There is no display\n"), 1;

    if (Installer().run().failed() || CodedLibrary::completeGuitar().write (folder).failed()
        || CodedLibrary::completeCommonSet().write (folder).failed())
        return std::printf ("Can't write the libraries\n"), 1;

    setConfigValue ("inst", "NORX", "InstDir", folder.getFullPathName());

    Norx3AudioProcessor processor;
    processor.prepareToPlay (44100.0, 441);
    processor.getInstrument().libraries.waitUntilLoaded();
    measure (processor);
    return 0;
}

}

int main()
{
    const auto home = juce::File::createTempFile ("benchmark");
    auto variable = ("HOME=" + home.getFullPathName()).toStdString();
    putenv (variable.data());

    const juce::ScopedJuceInitialiser_GUI framework;
    const auto result = norx::run();
    home.deleteRecursively();
    return result;
}
