#include "base/Language.h"
#include "base/SharedTables.h"
#include "support/GivenTabs.h"
#include "support/InstalledInstrument.h"
#include "support/OwnTabs.h"
#include "support/ui/PageDriver.h"
#include "support/ui/ScriptedUser.h"
#include "ui/performance/tab/QvTabPanelV1.h"
#include "ui/performance/tab/TrackSelector.h"

namespace norx
{

namespace
{
/** The rest of the window, which notes what it is handed. */
struct Neighbours : DocumentValues, StrumAccess, PageNavigator, RiffPageAccess
{
    juce::File getTabFile() const override { return tabFile; }
    juce::String getTabFileName() const override { return tabFile.getFileName(); }
    void setTabFile (const juce::File& file) override { tabFile = file; }
    // Metronome, chords and chord bank answer with defaults and drop what they are given, as no
    // test here reads them.
    Metronome getMetronome() const override { return {}; }
    void setMetronome (Metronome) override {}
    ChordShape getChord (int) const override { return {}; }
    void setChord (int, const ChordShape&) override {}
    ChordBankRef getChordBank() const override { return {}; }
    // Slots run from 0 to 7. Any other, a negative one included, makes at() throw instead of
    // reaching past the array.
    QvSEQPattern getPattern (int slot) const override { return patterns.at ((size_t) slot); }
    void setPattern (int slot, const QvSEQPattern& p) override { patterns.at ((size_t) slot) = p; }
    void editPattern (int slot, const QvSEQPattern& p) override { setPattern (slot, p); }
    // Nothing is really shown: the wish is noted, and the tests read it from the page field.
    void showPage (EditorState::Page shown) override { page = shown; }
    void refreshRiffTitle() override {}
    void showRiffAtBar (int) override {}
    void openAsRiff (const juce::MidiFile& m, const juce::File& f, const Pegs& p) override
    {
        riff = m;
        riffFile = f;
        pegs = p;
    }

    juce::File tabFile, riffFile;
    std::array<QvSEQPattern, 8> patterns;
    EditorState::Page page = EditorState::Page::tab;
    juce::MidiFile riff;
    Pegs pegs {};
};

ScoreWriter makeScore (int numBars, int numTracks = 1)
{
    const auto* marker = "<Section><Text>A</Text></Section>";
    ScoreWriter score;
    score.numTracks = numTracks;
    // Bars 5, 15, 25 and so on get a marker, which gives the marker buttons known places to jump
    // to.
    for (int bar = 0; bar < numBars; ++bar)
        score.bars.push_back (ScoreWriter::quarters (bar % 12, bar % 10 == 5 ? marker : ""));
    return score;
}

/** The instrument starts without a song while its start-up tab is empty: setup keeps what the user has changed. */
struct NoStartUpTab
{
    // Deleting first makes sure that the file is empty even if an earlier one was there, as
    // create() leaves an existing file alone.
    NoStartUpTab()
    {
        file.deleteFile();
        file.create();
    }
    ~NoStartUpTab() { file.deleteFile(); }

    // The constructor's body can already use this, because members are initialised before the body
    // runs.
    const juce::File file = getAppInfo().getTabFolder().getChildFile ("Welcome to Guitar Tab Player.gp");
};

class TabPage : public testing::Test
{
protected:
    TabPage()
    {
        instrument.parameters.setEditorOpen (true);
        // News that comes while no page is open is dropped; a new page has to read the state for
        // itself.
        instrument.controller.setEditorListener ([this] (EditorUpdate u) {
            if (page)
                page->editorUpdated (u);
        });
        openPage();
    }

    // The listener holds this fixture and its page, so it is taken away while both still exist.
    ~TabPage() override { instrument.controller.setEditorListener ({}); }

    void closePage()
    {
        // The driver refers to the page and has to go first.
        driver.reset();
        page.reset();
    }

    void openPage()
    {
        closePage();
        // The same neighbours are passed four times, once for each interface they implement.
        page.emplace (TabContext { instrument.parameters,
                                   { &instrument.parameters },
                                   instrument.controller,
                                   instrument.tabPlayer,
                                   others,
                                   others,
                                   others,
                                   others });
        driver.emplace (*page);
    }

    /** Lets the audio thread work, and the page hear of it. */
    void run (int numBlocks = 2)
    {
        // Rendering comes first, since it brings about the changes delivered below; the messages
        // come last, so that what the updates have posted is handled too.
        for (int block = 0; block < numBlocks; ++block)
            installed.render (512);

        instrument.parameters.deliverPendingChanges();
        instrument.controller.deliverUpdates();
        pumpMessages();
    }

    // Finds a control by its key's text in the current language, so the page must have been built
    // in that language.
    juce::Component& control (const char* key) { return driver->find (TRANS (key)); }
    void click (const char* key)
    {
        driver->click (control (key));
        run();
    }
    // Goes the user's way: the click asks for a file, and the scripted user answers. The second
    // run lets the player and the page take up the song.
    void open (const juce::File& chosen)
    {
        click ("TabLoad");
        user.chooseFile (chosen);
        run();
    }
    // Writes to the fixture's one temporary file, so opening another score replaces the last one
    // on disk.
    void open (const ScoreWriter& score) { open (score.write (file)); }
    bool shows (const juce::String& text)
    {
        // A label counts if its whole text is equal, not if it merely contains the words.
        return std::ranges::any_of (driver->findAll<juce::Label>(), [&] (auto* l) { return l->getText() == text; });
    }

    // Lists the disabled controls in the order below, without their first three letters: TabLoad
    // becomes Load. An empty string means that all eight are enabled.
    juce::String getDisabled()
    {
        juce::StringArray keys;
        for (const auto* key : { "TabSelectTrack", "TabLoad", "TabReload", "TabPlayToggle", "TabSync",
                                 "TabConvert2Riff", "TabConvert2Strum", "TabStrumTimeProp" })
            if (! control (key).isEnabled())
                keys.add (key + 3);
        return keys.joinIntoString (" ");
    }

    TabPlace place() { return instrument.tabPlayer.getPlace(); }
    QvTab& sheet() { return driver->find<QvTab>(); }
    // Turns an x on the scrolled sheet into a point on the page, which is what the driver clicks
    // on. The y of 70 lies within the sheet's strings.
    juce::Point<int> onSheet (int x) { return page->getLocalPoint (&sheet(), juce::Point (x, 70)); }

    // Needs a loaded song. The cursor has to stand at the player's beat, and that spot has to lie
    // inside the viewer; a cursor that is scrolled away maps to a point outside it.
    bool isCursorInSight()
    {
        return sheet().getCursorX() == place().getBeat().layoutX
            && driver->find<QvTabViewer>().getBounds().contains (onSheet (sheet().getCursorX()));
    }

    void showInEveryLanguage (const juce::File& song, const juce::String& picture)
    {
        open (song);
        // Language 0 comes last, so it is the one left set for the tests that follow.
        for (const auto language : { 2, 1, 0 })
        {
            setLanguage (language);
            // The page is built anew in each language and must find the song, its track and the
            // cursor from the player's state.
            openPage();
            EXPECT_TRUE (place() && sheet().showsTrackOf (place()) && isCursorInSight());

            for (auto* part : page->getChildren())
                if (auto* client = dynamic_cast<juce::TooltipClient*> (part))
                {
                    // TRANS gives back the key itself if it has no translation, so a tooltip
                    // beginning with Tab shows a missing text.
                    EXPECT_FALSE (client->getTooltip().isEmpty() || client->getTooltip().startsWith ("Tab"));
                }

            for (const auto percent : { 100, 150 })
                driver->savePicture (picture + "-" + languages[language].name + "-" + juce::String (percent),
                                     (float) percent / 100.0f);
        }
    }

    // Declared before the instrument, so that the empty file is there when the instrument starts
    // and is removed after it has gone.
    NoStartUpTab noStartUpTab;
    InstalledInstrument installed;
    // Refers into the installed processor, so it has to be declared after it.
    Instrument& instrument = installed.processor->getInstrument();
    Neighbours others;
    juce::TemporaryFile file { ".gp" };
    ScriptedUser user;
    // Page and driver come after all that they refer to, and so are destroyed before it.
    std::optional<QvTabPanelV1> page;
    std::optional<PageDriver> driver;
};
}

TEST_F (TabPage, OffersOnlyWhatCanBeDoneNow)
{
    EXPECT_EQ (getDisabled(), "SelectTrack PlayToggle Convert2Riff Convert2Strum");

    // Set by a key while there was nothing to play.
    instrument.parameters.setParameterValue (Param::tabPlay, 1.0f, true);
    run();
    // The play parameter is on but no song plays, so loading may not be locked as it is during
    // playback.
    EXPECT_TRUE (control ("TabLoad").isEnabled());
    instrument.parameters.setParameterValue (Param::tabPlay, 0.0f, true);

    open (makeScore (1));
    EXPECT_EQ (getDisabled(), "");

    click ("TabPlayToggle");
    EXPECT_TRUE (instrument.tabPlayer.isPlaying());
    EXPECT_EQ (getDisabled(), "SelectTrack Load Reload Convert2Strum");

    // At 120 beats a minute a bar of four quarters lasts 2 seconds. 200 blocks of 512 are 102400
    // samples, longer than that at sample rates up to 51.2 kHz.
    run (200);
    EXPECT_EQ (getDisabled(), "") << "the song is over";

    click ("TabSyncHostPlayback");
    click ("TabStrumTimeFixed");
    // Following the host's playback takes over from Sync, and a fixed strum time leaves the
    // proportional one without effect, so each click disables one control.
    EXPECT_EQ (getDisabled(), "Sync StrumTimeProp");
    // A page opened later saw none of the clicks and must come to the same result from the
    // parameters.
    openPage();
    EXPECT_EQ (getDisabled(), "Sync StrumTimeProp");
}

// The order of the settings matters: TabStrumTimeFixed disables TabStrumTimeProp, and
// TabSyncHostPlayback disables TabSync, so in both pairs the control that gets disabled is tried
// first.
TEST_F (TabPage, EachSettingReachesItsParameter)
{
    // clang-format off
    constexpr struct { const char* key; int parameter, dragY; } settings[] =
    {
        { "TabSwing", "T-Swing"_param, -30 },       { "TabVelHum", "T-Vel Hum"_param, -30 },
        { "TabVelProp", "T-Vel Prop"_param, 30 },   { "TabStrumTimeProp", "T-Strum T Prop"_param, 30 },
        { "TabLoop", "T-Loop Toggle"_param, 0 },    { "TabStrumTimeFixed", "T-Fixed by Strum"_param, 0 },
        { "TabSync", "T-Sync Toggle"_param, 0 },    { "TabSyncHostPlayback", "T-Playback Toggle"_param, 0 }
    };
    // clang-format on

    for (const auto& setting : settings)
    {
        const auto before = instrument.parameters[setting.parameter].getValue();
        const auto centre = driver->centreOf (control (setting.key));
        // A drag by 0 is a press and release in place, which flips a toggle. The others move 30
        // pixels in a direction where their starting value has room to change.
        driver->drag (centre, centre.translated (0, setting.dragY));
        EXPECT_NE (instrument.parameters[setting.parameter].getValue(), before) << setting.key;
    }
}

TEST_F (TabPage, OpensReloadsAndRefusesFiles)
{
    // Without a remembered path the chooser has to start in the tab folder; after a file was
    // opened it starts in that file's folder.
    setConfigValue ("info", "NORX", "TabPath", {});
    auto score = makeScore (40);
    score.capo = 2;
    open (score);
    EXPECT_EQ (user.last().chooser.start, getAppInfo().getTabFolder());
    EXPECT_EQ (others.tabFile, file.getFile());
    EXPECT_TRUE (shows (file.getFile().getFileNameWithoutExtension()) && shows ("Tempo = 120") && shows ("Capo = 2"));

    // Kept to show that a refused file leaves the very same song in the player.
    const auto song = place().song;
    const juce::TemporaryFile damaged (".gp5");
    damaged.getFile().replaceWithText ("no tab");
    open (damaged.getFile());
    // The first question was the chooser for the good file, so number 1 is the one for the damaged
    // file; the error message is a further question after it.
    EXPECT_EQ (user.asked[1].chooser.start, file.getFile().getParentDirectory());
    EXPECT_EQ (user.last().message, TRANS ("Failed2OpenTab"));
    user.dismiss();
    // Dropping the damaged file raises no message, and the song and the noted path stay as they
    // were.
    driver->dropFiles (onSheet (100), { damaged.getFile().getFullPathName() });
    EXPECT_EQ (user.getNumOpen(), 0);
    EXPECT_EQ (place().song, song);
    EXPECT_EQ (others.tabFile, file.getFile());

    // The place is moved away from the start, so that the reload can be seen to keep it: the last
    // of 40 bars is number 39, counted from 0.
    click ("TabLastBar");
    score.capo = 0;
    score.tempo = 90;
    score.write (file);
    click ("TabReload");
    EXPECT_TRUE (shows ("Tempo = 90") && ! shows ("Capo = 2") && isCursorInSight());
    EXPECT_EQ (place().position.measure, 39);

    file.getFile().deleteFile();
    click ("TabReload");
    EXPECT_EQ (user.last().title, "Open Tab Failed");
    user.dismiss();

    // As when a song is opened whose tab is away.
    instrument.tabPlayer.forgetSong();
    page->editorUpdated (EditorUpdate::TabChanged);
    EXPECT_TRUE (shows (file.getFile().getFileName()) && shows (TRANS ("Failed2OpenTab")) && ! shows ("Tempo = 90"));
    EXPECT_EQ (getDisabled(), "SelectTrack PlayToggle Convert2Riff Convert2Strum");

    const juce::TemporaryFile dropped (".gpx");
    auto& viewer = driver->find<QvTabViewer>();
    // The drop goes to the viewer, as no song is loaded at this point whose sheet could take it.
    driver->dropFiles (driver->centreOf (viewer), { makeScore (2).write (dropped).getFullPathName() });
    EXPECT_EQ (others.tabFile, dropped.getFile());
    EXPECT_TRUE (shows ("Tempo = 120") && isCursorInSight());

    EXPECT_FALSE (viewer.isInterestedInFileDrag ({ "song.GP5" }) || viewer.isInterestedInFileDrag ({ "song.gp" }));
    click ("TabPlayToggle");
    EXPECT_FALSE (viewer.isInterestedInFileDrag ({ "song.gp5" }));
}

TEST_F (TabPage, MovesThroughTheSongAndFollowsIt)
{
    open (makeScore (60));

    // Markers stand at 5, 15, 25 and on to 55. Going back from the last bar, 59, therefore reaches
    // 55.
    for (const auto& [key, bar] : { std::pair ("TabNextMarker", 5),
                                    { "TabNextMarker", 15 },
                                    { "TabLastBar", 59 },
                                    { "TabPrevMarker", 55 },
                                    { "Tab1stBar", 0 } })
    {
        click (key);
        EXPECT_EQ (place().position.measure, bar) << key;
        EXPECT_TRUE (isCursorInSight()) << key;
    }

    const auto x = place().getTrack().measures[8].beats[2].layoutX;
    // The miss comes first, while the position is still the start, so that it can be told from a
    // hit. Clicking 8 pixels right of the beat misses it, 7 pixels hits it.
    driver->click (onSheet (x + 8));
    run();
    EXPECT_EQ (place().position, TabPosition());
    driver->click (onSheet (x + 7));
    run();
    EXPECT_EQ (place().position, (TabPosition { 8, 2 }));

    // Neither the start nor a page that opens goes back to the bar's first beat.
    click ("TabPlayToggle");
    // The runs since the click on play make up 2048 samples, far less than a quarter at this
    // tempo, so playback is still on the beat it started from.
    openPage();
    run();
    EXPECT_EQ (place().position, (TabPosition { 8, 2 }));

    // 43 blocks are 22016 samples, about half a second or one quarter at 44.1 or 48 kHz. Thirty
    // rounds make nearly seven bars or more, from the middle of bar 8 into bar 15, and the cursor
    // has to stay in sight after each.
    for (int beat = 0; beat < 30; ++beat)
    {
        run (43);
        ASSERT_TRUE (isCursorInSight());
    }
    EXPECT_GE (place().position.measure, 15);
}

TEST_F (TabPage, ListsEveryTrackAndShowsTheOneThatPlays)
{
    auto xml = makeScore (2, 20).toXml();
    // Replacing the first tuning alone makes track 0 a four-string bass and leaves the other 19 as
    // guitars.
    const auto bytes = ScoreWriter::zip (xml.replaceFirstOccurrenceOf ("40 45 50 55 59 64", "28 33 38 43"));
    file.getFile().replaceWithData (bytes.getData(), bytes.getSize());
    open (file.getFile());

    auto& list = driver->find<TrackSelector>();
    EXPECT_EQ (list.getNumItems(), 20);
    // Item ids are one above the track index: id 1 is the bass, which can't be chosen, and id 2
    // the first track that can be played.
    EXPECT_FALSE (list.isItemEnabled (1));
    EXPECT_EQ (list.getSelectedId(), 2);

    driver->select (list, "19");
    EXPECT_EQ (place().trackIndex, 18);
    EXPECT_TRUE (sheet().showsTrackOf (place()));

    // Chosen from outside: the player refuses the bass.
    for (const auto& [wanted, shown] : { std::pair (0, 18), { 3, 3 } })
    {
        instrument.parameters.setParameterValue ("T-Track Index"_param, (float) wanted, true);
        run();
        // After the refused wish for track 0 the list must stay at the track that plays, 18, and
        // not follow the parameter.
        EXPECT_EQ (list.getSelectedId(), shown + 1);
        EXPECT_TRUE (sheet().showsTrackOf (place()));
    }
}

TEST_F (TabPage, TurnsTheTrackIntoAFileARiffOrAPattern)
{
    auto score = makeScore (3);
    // The lowest string is tuned to 38 instead of 40, which must come out as -2 at the first peg,
    // with the others at 0.
    score.tuning = "38 45 50 55 59 64";
    open (score);

    const auto handle = driver->centreOf (control ("TabExport"));
    // The export starts by dragging the handle, and the scripted user notes the path of the file
    // that was dragged out.
    driver->drag (handle, handle.translated (0, -40));
    EXPECT_TRUE (juce::File (user.last().choices[0]).existsAsFile());

    click ("TabConvert2Riff");
    ASSERT_EQ (others.riff.getNumTracks(), 1);
    // Three bars of four quarters are 12 notes, each with an on and an off event, so 24 is the
    // least there can be.
    EXPECT_GE (others.riff.getTrack (0)->getNumEvents(), 24);
    EXPECT_EQ (others.riffFile.getFileNameWithoutExtension(), file.getFile().getFileNameWithoutExtension());
    EXPECT_EQ (others.pegs, (RiffPageAccess::Pegs { -2, 0, 0, 0, 0, 0 }));

    click ("TabConvert2Strum");
    // Leaving the question unanswered must not change the page.
    user.dismiss();
    EXPECT_EQ (others.page, EditorState::Page::tab);

    others.patterns[2].name = "Kept";
    // A clean pattern may be replaced without a warning. The conversion keeps its name but marks
    // it as changed, which is why the second conversion into the same slot below has to warn.
    others.patterns[2].clean = true;
    click ("TabConvert2Strum");
    // Slots are offered counting from 1, so choice 3 is pattern 2.
    user.choose ("3");
    EXPECT_EQ (others.patterns[2].steps.size(), 4u);
    EXPECT_TRUE (others.patterns[2].name == "Kept" && ! others.patterns[2].clean);
    EXPECT_EQ (instrument.parameters.parameterInt (Param::patternIndex), 2);
    EXPECT_EQ (others.page, EditorState::Page::strum);

    click ("TabConvert2Strum");
    user.choose ("3");
    EXPECT_EQ (user.last().message, TRANS ("PatternUnsavedWarning"));
    user.dismiss();
}

TEST_F (TabPage, GivesThePatternTheGridOfItsBar)
{
    // A time signature of 5/4 has no grid of its own here and falls back to 4/4.
    const std::pair<const char*, const char*> cases[] { { "4/4", "4/4" }, { "6/8", "6/8" }, { "5/4", "4/4" } };

    for (const auto& [time, expected] : cases)
    {
        auto score = makeScore (1);
        score.bars[0].time = time;
        open (score);

        auto& pattern = others.patterns[7];
        // Set again in each round, because the conversion before has left the pattern changed and
        // the next one would stop at the warning.
        pattern.clean = true;
        // The pattern starts with a grid that none of the cases expects, so both values have to
        // come from the conversion.
        pattern.timeSignature = toStringArray (timeSignatures).indexOf ("4/4Tri");
        pattern.quantize = toStringArray (noteValues).indexOf ("1/8");
        click ("TabConvert2Strum");
        user.choose ("8");

        EXPECT_EQ (toStringArray (timeSignatures)[pattern.timeSignature], expected) << time;
        EXPECT_EQ (toStringArray (noteValues)[pattern.quantize], "1/16") << time;
    }
}

TEST_F (TabPage, OutlivesItsSongAndMayGoWithAQuestionOpen)
{
    open (makeScore (60));
    click ("TabLastBar");

    // As a host's state does it: the position arrives before the news of the song.
    ASSERT_TRUE (instrument.tabPlayer.loadTabFile (makeScore (1).write (file)));
    // Painted while the page still holds the 60-bar song and the player already has one of a
    // single bar; the old sheet must still be there to draw.
    driver->takePicture();
    page->editorUpdated (EditorUpdate::TabPositionChanged);
    EXPECT_TRUE (sheet().showsTrackOf (place()) && isCursorInSight());

    for (const auto* key : { "TabLoad", "TabConvert2Strum" })
    {
        click (key);
        EXPECT_EQ (user.getNumOpen(), 1);
        // Closing the page has to withdraw its open question, whose answer would otherwise reach a
        // page that is gone.
        openPage();
        EXPECT_EQ (user.getNumOpen(), 0);
    }
}

TEST_F (TabPage, ShowsASongInEveryLanguage)
{
    // Taken before a song is opened, to show the page without one.
    driver->savePicture ("tab-empty");
    showInEveryLanguage (makeOwnTabs().back().writeTo (file.getFile()), "tab-own");
}

TEST_F (TabPage, ShowsARealSongInEveryLanguage)
{
    const auto folder = getGivenTabs();
    if (! folder.isDirectory())
        GTEST_SKIP() << "No tabs were given";
    // Besides the folder itself, this needs that one file in it, unlike the sheet's test of real
    // tabs, which takes what it finds.
    showInEveryLanguage (folder.getChildFile ("gp5/demo-v5.gp5"), "tab");
}

}
