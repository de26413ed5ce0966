#include "support/ui/OpenEditor.h"
#include "ui/editor/samples/QvSampleEditorWindowV1.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/values/QvTextSlider.h"

namespace norx
{

namespace
{

using Column = SampleMap::Column;
using Keys = juce::ModifierKeys;

/** A few takes of each kind, and of one that can't be tuned. */
std::shared_ptr<SampleSet> loadSmallSet (QvSampleDatabase& database, const juce::File& folder, const char* name)
{
    CodedLibrary library;
    library.name = name;
    library.groups = {
        { 87, "Sus2", { 59, 60 }, 1, 2 }, { 14, "Harm2", { 78 } }, { 18, "Harm6", { 40 } }, { 1, "Other", { 59 } }
    };
    folder.createDirectory();
    EXPECT_TRUE (library.write (folder).wasOk());
    return database.loadSampleSet (folder.getChildFile (library.name + "_DBConfig.cf"), 8192).set;
}

juce::String describeRows (const SampleMap& map)
{
    juce::StringArray rows;

    for (int row = 0; row < map.getNumRows(); ++row)
        rows.add (juce::String (map.getZone (row).config.rootNote) + "/" + map.getCellText (row, Column::cycle));

    return rows.joinIntoString (" ");
}

/** The sample map, opened by its tab. */
struct OpenSampleMap : OpenEditor
{
    OpenSampleMap() : OpenEditor (endlessGuitar())
    {
        // Nothing but the take is heard.
        for (const auto index :
             { "AMP-Enabled"_param, "FX-Bypassed"_param, "M-Fret Sound"_param, "S-Auto Mod Toggle"_param })
            set (index, 0.0);

        prepare (44100.0, 512);
        driver.click (tab);
        auto* found = findWindow();

        if (found == nullptr)
            throw std::runtime_error ("The tab opened no sample map");

        window = found;
        hand.emplace (*found);
    }

    static QvSampleEditorWindowV1* findWindow()
    {
        for (int index = 0; index < juce::TopLevelWindow::getNumTopLevelWindows(); ++index)
            if (auto* found = dynamic_cast<QvSampleEditorWindowV1*> (juce::TopLevelWindow::getTopLevelWindow (index)))
                return found;

        return nullptr;
    }

    /** The window may lie over it. */
    void clickTab()
    {
        tab.triggerClick();
        pumpMessages();
    }

    SampleTable& table() { return hand->find<SampleTable>(); }
    juce::String shownName() { return hand->find<SamplesComponent>().getShownName(); }
    void filter (const char* key, const char* text) { hand->select (find<juce::ComboBox> (key), text); }

    template <typename Type = juce::Button>
    Type& find (const char* key)
    {
        return hand->find<Type> (juce::translate (key));
    }

    juce::Component& cell (int row, Column column)
    {
        return *table().getComponentForRowNumber (row)->getChildComponent ((int) column - 1);
    }

    RowTextSlider& number (int row, Column column = Column::tune)
    {
        return dynamic_cast<RowTextSlider&> (*cell (row, column).getChildComponent (0));
    }

    void enter (int row, const char* text, Column column = Column::tune)
    {
        hand->click (number (row, column));
        hand->type (text);
        hand->pressKey (juce::KeyPress::returnKey);
    }

    std::vector<int> firstTunes()
    {
        return { (int) number (0).getValue(), (int) number (1).getValue(), (int) number (2).getValue() };
    }

    SampleCode hearLowE()
    {
        render (512, noteOn (40));
        const auto code = readSampleCode (render (1024));
        juce::MidiBuffer off;
        off.addEvent (juce::MidiMessage::noteOff (1, 40), 0);
        render (88200, off);
        return code.value();
    }

    juce::Button& tab = driver.find<juce::Button> (juce::translate ("Editor"));
    juce::Component::SafePointer<juce::Component> window;
    std::optional<PageDriver> hand;
};

}

TEST (SampleMap, KnowsTheFrets)
{
    // clang-format off
    for (const auto& [group, note, fret] : { std::tuple (86, 64, 0), { 91, 52, 12 }, { 25, 67, 3 }, { 30, 41, 1 },
                                             { 13, 64, 12 }, { 14, 66, 7 }, { 15, 67, 5 }, { 16, 66, 9 },
                                             { 18, 59, 3 }, { 18, 45, -1 }, { 85, 64, -1 }, { 92, 40, -1 } })
    // clang-format on
        EXPECT_EQ (getSampleZoneFret (group, note), fret) << group << " " << note;
}

TEST (SampleMap, FiltersSortsAndEditsCompanionsToo)
{
    const auto database = QvSampleDatabase::getInstance();
    const auto folder = getAppInfo().getProductFolder().getChildFile ("Small");
    auto set = loadSmallSet (*database, folder, "Small");
    const auto companion = loadSmallSet (*database, folder, "SmallCom1");
    SampleMap map (database->collectSamples ({ "Small" }), database->collectSamples ({ "SmallCom1" }));
    set.reset();        // the instrument lets go of it

    EXPECT_EQ (map.collectArticulationClasses(), (std::vector { 0, 1 }));
    EXPECT_EQ (describeRows (map), "59/1 59/2 60/1 60/2 40/1 78/1");
    map.sortRows (Column::articulation, true);
    EXPECT_EQ (describeRows (map), "78/1 40/1 59/1 59/2 60/1 60/2");
    map.sortRows (Column::pitch, false);
    EXPECT_EQ (describeRows (map), "78/1 60/1 60/2 59/1 59/2 40/1");

    map.rebuildRows ({ .string = 2, .articulation = 1 });
    EXPECT_EQ (describeRows (map), "78/1");
    map.rebuildRows ({ .articulation = 2 });
    EXPECT_EQ (describeRows (map), "");
    map.rebuildRows ({ .string = 2, .articulation = 0 });
    EXPECT_EQ (describeRows (map), "60/1 60/2 59/1 59/2");

    map.setCellValue (130.0, 1, Column::tune);
    map.setCellValue (0.5, 1, Column::gain);
    companion->forEachZone ([] (const SampleZone& zone) {
        const auto isTheTake = zone.config.rootNote == 60 && zone.config.cycleIndex == 1;
        EXPECT_EQ (zone.tune, isTheTake ? 100 : 0);
        EXPECT_EQ (zone.getGain(), isTheTake ? 0.5f : 1.0f);
    });
}

TEST (SampleMapOnScreen, ATunedTakeIsHeardSavedAndLoadedAgain)
{
    OpenSampleMap open;
    const auto plain = open.hearLowE();
    const auto untunedName = open.shownName();

    open.filter ("TableArtFilter", "Sustain");
    open.filter ("TablePitchFilter", "E1(40)");
    open.filter ("TableStrFilter", "6");
    ASSERT_EQ (open.table().getNumRows(), 1);

    const auto expectHeard = [&] (double cents, double gain) {
        const auto heard = open.hearLowE();
        EXPECT_NEAR (1200.0 * std::log2 (heard.speed / plain.speed), cents, 5.0);
        EXPECT_NEAR (heard.gain / plain.gain, gain, 0.03);
    };

    open.enter (0, "80");
    open.enter (0, "0.5", Column::gain);
    expectHeard (80.0, 0.5);
    EXPECT_EQ (open.shownName(), "*" + untunedName);

    const auto file = getAppInfo().getTuneFolder().getChildFile ("Mine.NORXBt");
    open.hand->click (open.find ("PresetSave"));
    open.user.chooseFile (file);
    EXPECT_EQ (open.shownName(), "Mine");

    open.enter (0, "-40");
    expectHeard (-40.0, 0.5);

    open.hand->click (open.find ("TuneLoad"));
    open.user.choose (open.user.last().choices[0]);
    open.user.chooseFile (file);
    expectHeard (80.0, 0.5);
    EXPECT_EQ (open.number (0).getValue(), 80.0);
    EXPECT_EQ (open.find<juce::ComboBox> ("TableArtFilter").getText(), "All");
    EXPECT_GT (open.table().getNumRows(), 1);

    open.clickTab();        // nothing to ask
    EXPECT_EQ (open.window, nullptr);
    file.deleteFile();
}

TEST (SampleMapOnScreen, SelectedRowsMoveTogether)
{
    OpenSampleMap open;
    auto& hand = *open.hand;
    open.enter (0, "4");
    open.enter (1, "90");

    hand.click (hand.centreOf (open.cell (0, Column::pitch)));
    hand.click (hand.centreOf (open.cell (1, Column::fret)), Keys::shiftModifier);
    open.enter (2, "-7");
    EXPECT_EQ (open.firstTunes(), (std::vector { 4, 90, -7 })) << "a row that isn't selected moves alone";

    open.enter (0, "10");
    EXPECT_EQ (open.firstTunes(), (std::vector { 10, 96, -7 }));

    const auto start = hand.centreOf (open.number (0));
    hand.press (start);
    hand.dragTo (start.translated (0, -20));
    EXPECT_EQ (open.firstTunes(), (std::vector { 50, 100, -7 }));
    hand.dragTo (start.translated (0, 10));
    hand.release();
    EXPECT_EQ (open.firstTunes(), (std::vector { -10, 76, -7 })) << "each from where it began, not from the limit";

    open.table().getHeader().setSortColumnId ((int) Column::tune, true);
    pumpMessages();
    open.enter (0, "-9");
    EXPECT_EQ (open.firstTunes(), (std::vector { -9, -7, 0 })) << "sorted, the same takes are selected";

    hand.click (open.find ("SelAll"));
    open.enter (1, "1.3", Column::gain);
    open.table().scrollToEnsureRowIsOnscreen (open.table().getNumRows() - 1);
    EXPECT_NEAR (open.number (open.table().getNumRows() - 1, Column::gain).getValue(), 1.3, 1e-6);

    hand.click (open.find ("DeselAll"));
    EXPECT_EQ (open.table().getNumSelectedRows(), 0);
}

TEST (SampleMapOnScreen, APlayedNoteSelectsItsTakeUnlessOneIsBeingTuned)
{
    OpenSampleMap open;
    auto& table = open.table();
    const auto selectedPitch = [&] {
        const auto row = table.getSelectedRow();
        const auto isInSight = row >= 0 && table.getLocalBounds().contains (table.getRowPosition (row, true));
        if (! isInSight || table.getNumSelectedRows() != 1)
            return juce::String();

        auto& label = dynamic_cast<ReadonlyLabelAccessible&> (open.cell (row, Column::pitch));
        const auto spoken = label.createAccessibilityHandler();
        return spoken->getValueInterface()->getCurrentValueAsString().fromLastOccurrenceOf (":", false, false);
    };

    open.hand->click (open.find ("SelAll"));
    open.play (open.noteOn (40));
    EXPECT_EQ (selectedPitch(), "E1(40)");

    auto& number = open.number (table.getSelectedRow());
    const auto start = open.hand->centreOf (number);
    open.hand->press (start);
    open.hand->dragTo (start.translated (0, -10));
    open.play (open.noteOn (76));
    EXPECT_EQ (selectedPitch(), "E1(40)");
    open.hand->release();

    open.play (open.noteOn (57));
    EXPECT_EQ (selectedPitch(), "A2(57)");

    open.filter ("TablePitchFilter", "E1(40)");
    open.play (open.noteOn (52));
    EXPECT_EQ (table.getNumSelectedRows(), 0);
}

TEST (SampleMapOnScreen, ScrollingTunesNothing)
{
    OpenSampleMap open;
    auto& viewport = *open.table().getViewport();

    open.hand->wheel (open.hand->centreOf (open.number (3)), -0.2f);
    EXPECT_GT (viewport.getViewPositionY(), 0);

    open.hand->click (open.number (5));
    open.hand->type ("33");
    viewport.setViewPosition (0, 2000);
    open.hand->pressKey (juce::KeyPress::returnKey);
    EXPECT_TRUE (open.processor->getInstrument().editorState.tuningSaved);
}

TEST (SampleMapOnScreen, AsksBeforeItClosesOnEdits)
{
    OpenSampleMap open;
    open.enter (0, "12");

    open.clickTab();
    EXPECT_EQ (open.user.last().message, juce::translate ("EditUnsavedWarning"));
    open.user.dismiss();
    ASSERT_NE (open.window, nullptr);
    EXPECT_TRUE (open.tab.getToggleState());

    auto& pickups = open.driver.find<QvPopupImageIndexButton>();
    const auto pickup = pickups.getSelectedIndex();
    pickups.menuItemChosen (pickup + 1);
    EXPECT_EQ (open.user.last().message, juce::translate ("EditUnsavedWarning"));
    open.user.dismiss();
    ASSERT_NE (open.window, nullptr);
    EXPECT_EQ (pickups.getSelectedIndex(), pickup);

    open.cell (1, Column::pitch).grabKeyboardFocus();     // it goes with the focus in a cell
    open.hand->click (open.find ("__close"));
    open.user.choose (open.user.last().choices[0]);
    EXPECT_EQ (open.window, nullptr);
    EXPECT_TRUE (open.processor->getInstrument().editorState.tuningSaved);
}

TEST (SampleMapOnScreen, TheLibraryMayGoInMidDrag)
{
    OpenSampleMap open;
    open.hand->click (open.find ("SelAll"));
    auto& number = open.number (0);
    const auto start = open.hand->centreOf (number);
    open.hand->press (start);
    open.hand->dragTo (start.translated (0, -10));
    open.window->userTriedToCloseWindow();

    // The window hears of it only with the next message.
    auto& libraries = open.processor->getInstrument().libraries;
    libraries.select (getAppInfo().getLibraryName (0));
    libraries.waitUntilLoaded();
    open.render (44100);
    number.setValue (30.0, juce::sendNotificationSync);

    EXPECT_TRUE (waitUntil ([&] {
        open.play();
        return open.window == nullptr;
    }));
    EXPECT_EQ (open.user.getNumOpen(), 0);
    open.hand->release();
}

}
