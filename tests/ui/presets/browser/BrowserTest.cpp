/*
 * Opens the preset browser on small libraries and checks which rows it lists, what a click loads,
 * moves or rates, and when it asks first. OpenBrowser does the clicking at computed rows of table
 * and tree, so the expected order of the rows is part of each test. The last file added is the
 * current one, and the browser opens at its folder with its row selected. Loads are judged by
 * current() and numLoaded, questions by the scripted user.
 */
#include "ui/kit/displays/Indicators.h"
#include "ui/presets/PresetBench.h"

namespace norx
{

using enum PresetKind;

TEST (PresetBrowserOnScreen, EveryKindOpensAtItsCurrentFileAndLoadsAnother)
{
    for (const auto kind : { Global, FxCompressor, FxEcho, FxEq, FxReverb, AmpPreset, ChordBank, StrumPattern, Riff })
    {
        SCOPED_TRACE ((int) kind);
        PresetBench bench (kind);
        bench.add ("top");
        bench.add ("deep/er/first");
        // The text breaks off inside its first tag and can't be parsed, but the file is still
        // listed.
        bench.fileOf ("deep/er/broken").replaceWithText ("<Riff Name=");
        const auto gone = bench.add ("deep/er/gone");
        bench.add ("deep/er/second");

        OpenBrowser browser (bench.windows);
        EXPECT_EQ (browser.listed(), "broken first gone second");
        EXPECT_EQ (browser.table().getSelectedRow(), 3);
        // Row 0 of the tree is the library itself, 1 is "deep" and 2 is "er".
        EXPECT_TRUE (browser.tree().getItemOnRow (2)->isSelected());

        gone.deleteFile();
        // The broken file, the one deleted since the table was filled, and a place below the last
        // row: none of them may replace what is loaded.
        for (const auto row : { 0, 2, 5 })
            browser.doubleClick (browser.rowAt (row));
        EXPECT_EQ (bench.current(), "second");

        browser.doubleClick (browser.rowAt (1));
        EXPECT_EQ (bench.current(), "first");
        browser.click (browser.rowAt (3));
        browser.pressKey (juce::KeyPress::returnKey);
        EXPECT_EQ (bench.current(), "second");
        // The double click and the Return; the three failed attempts aren't counted.
        EXPECT_EQ (bench.numLoaded, 2);
        EXPECT_TRUE (bench.user.asked.empty());

        // The table keeps the deleted file until a refresh reads the folder again.
        browser.click (browser.find<juce::Button> (TRANS ("__refresh")));
        EXPECT_EQ (browser.listed(), "broken first second");
        browser.pressKey (juce::KeyPress::escapeKey);
        EXPECT_EQ (bench.windows.getBrowser(), nullptr);
    }
}

TEST (PresetBrowserOnScreen, UnsavedSoundsAndRiffsGoOnlyAfterAYes)
{
    // The two questions have different buttons, so the answer belongs to the kind.
    for (const auto& [kind, yes] : { std::pair (Global, "OK"), { Riff, "Yes" } })
    {
        PresetBench bench (kind);
        bench.add ("a");
        bench.add ("b");
        bench.edit();

        OpenBrowser browser (bench.windows);
        browser.doubleClick (browser.rowAt (0));
        bench.user.dismiss();
        EXPECT_EQ (bench.current(), "b");
        EXPECT_TRUE (bench.isUnsaved());

        browser.doubleClick (browser.rowAt (0));
        bench.user.choose (yes);
        EXPECT_EQ (bench.current(), "a");
        EXPECT_FALSE (bench.isUnsaved());
    }
}

TEST (PresetBrowserOnScreen, AYesHoldsForThePatternForWhichItWasGiven)
{
    PresetBench bench (StrumPattern);
    auto& strumming = bench.instrument.strumming;
    // Makes the slot the current one and gives it a single step, whose velocity later tells which
    // pattern is there. Clearing clean marks it as unsaved.
    const auto draw = [&] (int slot, int velocity) {
        bench.parameters().setParameterFromControl (Param::patternIndex, (float) slot, nullptr);
        auto pattern = strumming.getPattern (slot);
        pattern.steps = { { 72, velocity, 0, 1 } };
        pattern.clean = false;
        strumming.setPattern (slot, pattern);
    };
    const auto velocity = [&] { return strumming.currentPattern().steps.at (0).velocity; };

    draw (0, 33);
    bench.add ("kept");

    // Opening the browser counts as a yes for the pattern as it is then. In the first round
    // nothing is drawn afterwards, and the load goes through unasked: 55 becomes the saved 33.
    // Drawing 66 in the same slot, or 77 in another, after the opening makes that yes void: a
    // question comes, and the new drawing stays.
    for (const auto& [slot, drawnSince] : { std::pair (0, 0), { 0, 66 }, { 1, 77 } })
    {
        SCOPED_TRACE (drawnSince);
        draw (0, 55);
        OpenBrowser browser (bench.windows);        // as the page opens it, after a yes
        if (drawnSince != 0)
            draw (slot, drawnSince);

        browser.doubleClick (browser.rowAt (0));
        EXPECT_EQ (bench.user.getNumOpen(), drawnSince != 0 ? 1 : 0);
        EXPECT_EQ (velocity(), drawnSince != 0 ? drawnSince : 33);
        if (drawnSince != 0)
            bench.user.dismiss();
    }
}

TEST (PresetBrowserOnScreen, ASearchBeginsAtItsFirstHit)
{
    PresetBench bench (FxEcho);
    // Forty rows of 26 pixels make 1040, enough for the table to scroll.
    for (int i = 10; i < 50; ++i)
        bench.add ("a" + juce::String (i));
    bench.add ("b/last");

    OpenBrowser browser (bench.windows);
    browser.click (browser.folderAt (0));
    EXPECT_EQ (browser.table().getViewport()->getViewPositionY(), 0);

    for (const auto* current : { "a49", "b/last" })
    {
        SCOPED_TRACE (current);
        bench.library.loadPresetFile (bench.fileOf (current));
        pumpMessages();
        // The view starts well down, and the current file is a hit far from the top. The search
        // must still show its first hit and not follow the selected row.
        browser.table().getViewport()->setViewPosition (0, 600);
        browser.click (browser.find<juce::Label> (TRANS ("SearchLbl")));
        browser.type ("a");
        EXPECT_EQ (browser.table().getViewport()->getViewPositionY(), 0);
        browser.pressKey (juce::KeyPress::escapeKey);
    }
}

TEST (PresetBrowserOnScreen, FoldersSearchFiltersAndHeadersChooseTheRows)
{
    PresetBench bench (FxEcho);
    bench.add ("sub/slap", "Blues");
    bench.add ("sub/slow", "Jazz");
    bench.add ("long");
    bench.add ("sly", "Jazz");

    OpenBrowser browser (bench.windows);
    browser.click (browser.folderAt (1));
    EXPECT_EQ (browser.listed(), "slap slow");
    browser.click (browser.folderAt (0, 13));       // the arrow closes the folder, and leaves the table
    EXPECT_EQ (browser.tree().getNumRowsInTree(), 1);
    EXPECT_EQ (browser.listed(), "slap slow");

    browser.click (browser.find<juce::Label> (TRANS ("SearchLbl")));
    // A search covers the whole library and not just the open folder: "sly" lies at the top, the
    // other two in "sub". "long" has no s.
    browser.type ("s");
    EXPECT_EQ (browser.listed(), "sly slap slow");
    // This adds to the text, which is now "sLO". Case doesn't matter, and only "slow" contains it.
    browser.type ("LO");
    EXPECT_EQ (browser.listed(), "slow");
    browser.pressKey (juce::KeyPress::escapeKey);
    EXPECT_EQ (browser.listed(), "slap slow");

    browser.click (browser.find<juce::Label> (TRANS ("SearchLbl")));
    // The star isn't looked for as a letter, or nothing would be found; the category alone then
    // narrows the rows.
    browser.type ("*");
    browser.pressKey (juce::KeyPress::returnKey);
    browser.select (browser.find<juce::ComboBox>(), "Jazz");
    EXPECT_EQ (browser.listed(), "sly slow");
    // Row -1 is the header. The click orders by name across folders, and the selection follows
    // "sly" to its new row.
    browser.click (browser.rowAt (-1));
    EXPECT_EQ (browser.listed(), "slow sly");
    EXPECT_EQ (browser.table().getSelectedRow(), 1);

    // The divider stops at a tree width of 490 although the mouse goes on to 900. The table begins
    // 12 pixels further on.
    browser.drag (browser.folderAt (4, 190), browser.folderAt (4, 900));
    EXPECT_EQ (browser.tree().getWidth(), 490);
    EXPECT_EQ (browser.table().getX(), 502);
    EXPECT_LE (browser.table().getHeader().getTotalWidth(), browser.table().getWidth()) << "no column is out of reach";

    browser.click (browser.find<juce::Button> ("url"));
    bench.user.chooseFile (bench.folder.getChildFile ("sub"));
    // The category chosen before still holds in the new library folder, so "slap", which is Blues,
    // stays out.
    EXPECT_EQ (browser.listed(), "slow");
    EXPECT_EQ (bench.library.getLibraryFolder().getFileName(), "sub");
}

TEST (PresetBrowserOnScreen, ASearchKeepsItsHitsUntilItWouldHideWhatIsSaved)
{
    PresetBench bench (FxEcho);
    bench.add ("a/slap", "Blues");
    bench.add ("b/slow", "Blues");

    OpenBrowser browser (bench.windows);
    const auto search = [&] {
        browser.click (browser.find<juce::Label> (TRANS ("SearchLbl")));
        browser.type ("sl");
        browser.select (browser.find<juce::ComboBox>(), "Blues");
    };

    search();
    // The hits lie in different folders. Loading one must neither end the search nor move the
    // table to that file's folder.
    for (const auto row : { 0, 1, 0 })
    {
        browser.doubleClick (browser.rowAt (row));
        pumpMessages();
        EXPECT_EQ (browser.listed(), "slap slow");
        EXPECT_EQ (browser.table().getSelectedRow(), row);
    }

    // The new file has neither the text nor the category searched for. It would be hidden, so the
    // search ends and its folder is shown.
    bench.add ("c/new");
    EXPECT_EQ (browser.listed(), "new");

    search();
    EXPECT_EQ (browser.listed(), "slap slow");
    // Asking for a browser that is already open ends the search as well and goes back to the
    // current file.
    bench.windows.showBrowser();
    EXPECT_EQ (browser.listed(), "new");
}

TEST (PresetBrowserOnScreen, ARatingReachesFileAndLibraryOrIsTakenBack)
{
    PresetBench bench (Global);
    const auto good = bench.add ("a"), damaged = bench.add ("b");
    const auto half = damaged.loadFileAsString().substring (0, 3000);
    // With no line ending given the text is written unchanged, so the file can be compared with
    // half afterwards.
    damaged.replaceWithText (half, false, false, nullptr);

    OpenBrowser browser (bench.windows);
    for (auto* stars : browser.findAll<QvStarsV4>())
        browser.click (browser.centreOf (*stars).translated (35, 0));

    // A multiset, because the order in which the stars are found doesn't matter. The good file has
    // 5; the damaged one couldn't be written and is back at 0.
    std::multiset<int> shown;
    for (auto* stars : browser.findAll<QvStarsV4>())
        shown.insert (stars->getRating());

    EXPECT_EQ (shown, (std::multiset { 0, 5 }));
    EXPECT_EQ (bench.library.getRecords()[0].rating, 5.0f);
    EXPECT_EQ (damaged.loadFileAsString(), half);
    EXPECT_TRUE (bench.library.loadPresetFile (good));
}

TEST (PresetBrowserOnScreen, DroppedFilesAreMovedAndReplaceNothingUnasked)
{
    PresetBench bench (AmpPreset);
    const auto old = bench.add ("sub/twin", "Jazz"), twin = bench.add ("twin"), single = bench.add ("single");

    OpenBrowser browser (bench.windows);
    browser.dropFiles (browser.folderAt (1), { twin.getFullPathName(), single.getFullPathName() });
    // The question is about "twin" only, whose name is taken in "sub". "single" is moved all the
    // same, and refusing leaves both twins where they were.
    bench.user.dismiss();
    EXPECT_EQ (browser.listed(), "twin");
    EXPECT_EQ (PresetRecord::fromFile (old).category, "Jazz");

    browser.dropFiles (browser.folderAt (1), { twin.getFullPathName() });
    bench.user.choose ("OK");
    EXPECT_EQ (browser.listed(), "");
    // The one from the top, which has the default category, has replaced the Jazz one.
    EXPECT_EQ (PresetRecord::fromFile (old).category, "Rock");

    // A drop below the last row counts as one on the library folder itself.
    browser.dropFiles (browser.folderAt (6), { old.getFullPathName() });        // below the last row
    EXPECT_EQ (browser.listed(), "twin");

    // The folder that is shown goes, and another comes.
    browser.click (browser.folderAt (1));
    old.getParentDirectory().deleteRecursively();
    browser.click (browser.find<juce::Button> (TRANS ("__refresh")));
    // With its folder gone, the browser falls back on the top of the library.
    EXPECT_EQ (browser.tree().getCurrentFolder(), bench.folder);
    bench.add ("new/born");
    EXPECT_EQ (browser.listed(), "born");
}

TEST (PresetWindowsOnScreen, AreShownInEveryLanguageAndCloseWithTheirPage)
{
    for (const auto kind : { Global, AmpPreset, ChordBank, StrumPattern, Riff })
    {
        PresetBench bench (kind);
        bench.add ("Clean/Glass");
        bench.add ("Heavy/Old/Wall");
        bench.add (juce::String::fromUTF8 ("Heavy/夜曲"), "Classical", juce::String::fromUTF8 ("Zoé"));
        bench.add (juce::String::fromUTF8 ("Heavy/Гроза"), "Metal");
        bench.add ("Heavy/A name that is much too long for the column in which it stands", "Alternative");
        bench.add ("Heavy/Crunch", "Blues");

        for (const auto& translation : languages)
        {
            const juce::String language = translation.name;
            // The language is set before the windows are made, so their texts are in it. The next
            // bench sets English again.
            setLanguageByName (language);
            PresetWindows windows (bench.page, bench.context, kind);
            const auto name = juce::String ((int) kind) + "-" + language;

            OpenBrowser browser (windows);
            EXPECT_TRUE (windows.getBrowser()->isOnDesktop());
            EXPECT_LE (browser.table().getHeader().getTotalWidth(), browser.table().getWidth());
            browser.savePicture ("browser-" + name);

            OpenSaveDialog dialog (windows);
            dialog.savePicture ("save-" + name, 1.5f);
            EXPECT_TRUE (bench.page.isCurrentlyBlockedByAnotherModalComponent());
            EXPECT_FALSE (juce::Component().isCurrentlyBlockedByAnotherModalComponent());
            // The dialog still has the name of the current file, so saving raises the question
            // whether to replace it. It is left open: the windows go at the end of the round and
            // must take it along, which is why the count is 1 in each round and 0 after the last.
            dialog.save();
            EXPECT_EQ (bench.user.getNumOpen(), 1);
        }

        EXPECT_EQ (bench.user.getNumOpen(), 0);
        EXPECT_FALSE (bench.page.isCurrentlyBlockedByAnotherModalComponent());
    }
}

}
