/*
 * Works three preset bars with a simulated mouse and checks the names they show, the questions
 * they ask and, for the global one, what it draws. A test declares a PresetBench, then a bar on
 * the bench's context, then a PageDriver on the bar; they are destroyed in reverse, so the library
 * outlasts the bar. Saving through add() makes a file the current one, and stepping starts from
 * there.
 */
#include "base/parameters/ParameterTable.h"
#include "ui/presets/GlobalPresetComponent.h"
#include "ui/presets/PresetBench.h"
#include "ui/presets/PresetComponent.h"
#include "ui/presets/SamplesComponent.h"

namespace norx
{

static void press (PageDriver& driver, const char* tooltip)
{
    driver.click (driver.find<juce::Button> (juce::translate (tooltip)));
}

TEST (PresetBarsOnScreen, StepRoundTheLibraryAndPastWhatCannotBeRead)
{
    PresetBench bench (PresetKind::AmpPreset);
    PresetComponent bar (bench.context, bench.kind);
    PageDriver driver (bar);

    press (driver, "PresetNext");
    EXPECT_EQ (bar.getShownName(), "Preset");

    bench.fileOf ("b").replaceWithText ("damaged");
    bench.add ("a");
    bench.add ("c");
    bench.add ("d");

    // From d, the last one added, next wraps round to a and then passes the damaged b to reach c.
    // Back from c passes b again to a, and once more wraps to d.
    for (const auto& [button, name] :
         { std::pair ("PresetNext", "a"), { "PresetNext", "c" }, { "PresetPrev", "a" }, { "PresetPrev", "d" } })
    {
        press (driver, button);
        EXPECT_EQ (bar.getShownName(), name);
    }

    driver.savePicture ("bar-amp", 2.0f);
    press (driver, "PresetSave");
    EXPECT_NE (bar.getWindows().getSaveDialog(), nullptr);
    press (driver, "PresetNext");
    EXPECT_EQ (bar.getShownName(), "d") << "it would be saved under the name of the one before";
    PageDriver (*bar.getWindows().getSaveDialog()).pressKey (juce::KeyPress::escapeKey);
    press (driver, "AmpLoad");
    EXPECT_NE (bar.getWindows().getBrowser(), nullptr);
}

TEST (PresetBars, TheGlobalOneMarksUnsavedWorkAndAsksBeforeItGoes)
{
    PresetBench bench (PresetKind::Global);
    bench.add ("a");
    bench.add ("b");

    {
        GlobalPresetComponent bar (bench.context);
        PageDriver driver (bar);
        // Polls, so a name that follows an edit or a load with some delay still counts.
        const auto shows = [&bar] (const char* name) { return waitUntil ([&] { return bar.getShownName() == name; }); };

        bench.edit();
        EXPECT_TRUE (shows ("b*"));
        press (driver, "PresetNext");
        EXPECT_EQ (bench.user.last().middleOf, bar.getScreenBounds()) << "the question belongs over its window";
        bench.user.dismiss();
        EXPECT_EQ (bar.getShownName(), "b*");
        press (driver, "PresetNext");
        bench.user.choose ("OK");
        EXPECT_TRUE (shows ("a"));

        bench.edit();
        bar.saveShortcutPressed (false, {});
        EXPECT_TRUE (shows ("a"));
        EXPECT_EQ (bench.numRiffTitles, 1);

        // This question stays unanswered: the bar goes while it is open and has to take it along,
        // which the count after the scope checks.
        bench.edit();
        press (driver, "PresetPrev");
    }

    EXPECT_EQ (bench.user.getNumOpen(), 0);
}

TEST (PresetBars, TheGlobalOnePlaysTheRiffAndShowsHowFarItIs)
{
    PresetBench bench (PresetKind::Global);
    bench.add ("A name that is much too long for the button");
    GlobalPresetComponent bar (bench.context);
    PageDriver driver (bar);

    auto& riffer = bench.instrument.riffer;
    riffer.loadRiff (juce::parseXML (R"(<Riff Ver="2.1" Measures="1" Tempo="120" Time-Signature="4/4">
        <String ID="6"><Note Velocity="90" Begin="0" End="1900" Fret="3"/></String></Riff>)")
                         .get(),
                     ".lumo");
    bench.edit();
    bench.parameters().setParameterValue ("R-Sync Host Playback Toggle"_param, 0.0f, false);
    press (driver, "RiffPlay");
    // The cap of 5000 blocks ends the loop if the riff never gets to six tenths of its length.
    for (int block = 0; block < 5000 && riffer.currentTick() < riffer.getLengthInTicks() * 6 / 10; ++block)
        bench.render (512);
    ASSERT_GT (riffer.currentTick(), 0);

    // The points read below fit a line that runs clockwise round the button from the top middle:
    // at six tenths the top right and the bottom are lit, the bottom left and the top left not
    // yet.
    const auto isLit = [&] (int x, int y) {
        return driver.takePicture().getPixelAt (56 + x, y).getARGB() == Palette::deepAccent.value;
    };
    EXPECT_TRUE (waitUntil ([&] { return isLit (80, 25); }));
    EXPECT_TRUE (isLit (150, 0));
    EXPECT_FALSE (isLit (30, 25));
    EXPECT_FALSE (isLit (50, 0));
    driver.savePicture ("bar-global", 2.0f);
}

TEST (PresetBars, TuningsCountAsSavedOnlyAfterALoadOrSaveThatWorked)
{
    PresetBench bench (PresetKind::SampleTuning);
    SamplesComponent bar (bench.context);
    PageDriver driver (bar);
    bar.onLoaded = [&] { ++bench.numLoaded; };

    const auto choose = [&] (const char* button, const juce::File& file, bool isAsked = false) {
        press (driver, button);
        if (isAsked)
            bench.user.choose ("OK");
        bench.user.chooseFile (file);
    };

    EXPECT_EQ (bar.getShownName(), "Default");
    choose ("PresetSave", bench.fileOf ("a"));
    choose ("PresetSave", bench.fileOf ("b"));
    // Setting the flag tells the bar nothing, so its label is refreshed by hand.
    bench.instrument.editorState.tuningSaved = false;
    bar.refreshLabel();
    driver.savePicture ("bar-tuning", 2.0f);

    press (driver, "PresetNext");
    EXPECT_EQ (bench.user.last().message, TRANS ("EditUnsavedWarning"));
    bench.user.dismiss();

    bench.fileOf ("damaged").replaceWithText ("damaged");
    choose ("TuneLoad", bench.fileOf ("damaged"), true);
    // The target lies below "damaged", which is a file and not a folder, so it can't be written.
    choose ("PresetSave", bench.fileOf ("damaged").getChildFile (bench.fileOf ("c").getFileName()));
    EXPECT_EQ (bench.user.last().message, TRANS ("Failed2SavePreset"));
    bench.user.dismiss();
    EXPECT_EQ (bar.getShownName(), "*b");

    press (driver, "PresetNext");
    bench.user.choose ("OK");
    EXPECT_EQ (bar.getShownName(), "a");
    choose ("TuneLoad", bench.fileOf ("b"));
    EXPECT_EQ (bar.getShownName(), "b");
    // The step to a and the load of b count; the damaged file, though it was agreed to, doesn't.
    EXPECT_EQ (bench.numLoaded, 2);
}

}
