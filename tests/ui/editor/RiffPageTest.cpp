#include "RiffPage.h"

#include "base/Language.h"
#include "base/SharedTables.h"
#include "base/engine/SampleGroups.h"
#include "support/ui/OffscreenPeer.h"
#include "ui/kit/Screen.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/kit/windows/WindowFamily.h"
#include "ui/presets/PresetSaveDialog.h"
#include "ui/riff/maps/NoteAudition.h"

namespace norx
{

using RiffPageOnScreen = RiffPage;

TEST_F (RiffPage, SwitchesActAndAreNoStepsOfTheHistory)
{
    for (const auto tool : { EditTool::Mute, EditTool::Draw, EditTool::Erase, EditTool::Split, EditTool::Glue,
                             EditTool::Strum, EditTool::Select, EditTool::Select })
    {
        click (toolKeys[(int) tool]);
        EXPECT_EQ (view().noteTools.getForcedTool(), tool);
        EXPECT_TRUE (isOn (toolKeys[(int) tool]));
        EXPECT_EQ (isOn ("__RiffMute"), tool == EditTool::Mute);
    }

    driver.pressKey (Key::numberPad6);
    EXPECT_TRUE (isOn ("__RiffDraw") && isOn ("autoScrollBtn")) << "the page takes it for a letter";

    const auto parameter = [this] (int index) { return [this, index] { return parameters().parameterOn (index); }; };

    // clang-format off
    const std::tuple<const char*, int, std::function<bool()>> switches[]
    {
        { "snap2grid", 'J', [this] { return riffer.snapToGrid; } },
        { "autoScrollBtn", 'F', [this] { return view().isFollowingPlayback(); } },
        { "RiffPlay", Key::spaceKey, [this] { return view().playing; } },
        { "RiffLoop", 0, [this] { return riff.loopMode && riff.loopEnd == 7680; } },
        { "RiffFeedback", 0, parameter ("R-Feedback"_param) },
        { "RiffMetro", 0, parameter ("R-Metronome"_param) },
        { "RiffSyncHostPlayback", 0, [this] { return ! find ("RiffSync").isEnabled(); } },
        { "themeBtn", 0, [] { return ! UserSettings::load().riffInDark; } },
        { "riffViewMode", 0, [this] { return settings.riffStringView; } },
        { "showRightPaneBtn", 0, [this] { return shows ("Dice"); } },
        { "showTopPaneBtn", 0, [this] { return shows ("tuner6"); } }
    };
    // clang-format on

    for (const auto& [name, key, read] : switches)
    {
        SCOPED_TRACE (name);
        const bool before = read();

        click (name);
        EXPECT_EQ (read(), ! before);
        key != 0 ? (void) driver.pressKey (key) : click (name);
        EXPECT_EQ (read(), before);
        EXPECT_EQ (isOn (name), before);
    }

    choose ("RiffQuan", "1/8Tri");
    EXPECT_EQ (riffer.getGridTicks(), 160);

    riffer.locate (2000);
    play();
    click ("Go2FirstBarWin");
    play();
    EXPECT_EQ (riffer.currentTick(), 0);

    set ("R-Sync Toggle"_param, 0);

    for (const auto* refused : { "4/3", "0/4", "4/1", "4/4096", "999/4", "4/4" })
    {
        type ("RiffTS", refused);
        EXPECT_EQ (find<juce::Label> ("RiffTS").getText(), "4/4");
    }

    EXPECT_EQ (commands.getNumTransactions(), 0);
}

TEST_F (RiffPage, ATimeSignatureIsTypedOverAsAWhole)
{
    set ("R-Sync Toggle"_param, 0);
    const auto& field = find<juce::Label> ("RiffTS");

    for (const int x : { -8, 8 })
    {
        driver.doubleClick (driver.centreOf (field).translated (x, 0));
        enter (x < 0 ? "6/8" : "3/4");
        EXPECT_EQ (field.getText(), x < 0 ? "6/8" : "3/4");
    }
}

TEST_F (RiffPage, TheKeysWorkWhateverWasUsedLastInTheWindow)
{
    auto& window = *editor;
    const auto digitWorks = [this, &tools = view().noteTools] {
        tools.setForcedTool (EditTool::Select);
        driver.pressKey ('5');
        return tools.getForcedTool() == EditTool::Erase;
    };

    const auto turnAfterPosition = [this] (const char* number) {
        driver.click (driver.find<NotePositionEditor>());
        driver.wheel (driver.centreOf (find<QvTextSlider> (number)), 0.2f);
    };

    // clang-format off
    const std::pair<const char*, std::function<void()>> uses[]
    {
        { "the bar at the top", [this] { click ("RiffPlay"); click ("RiffPlay"); driver.click ({ 470, 24 }); } },
        { "the page's own tab", [this] { click ("Riffer"); } },
        { "a number beside the position", [this]
          {
              select ({ note });
              driver.click (driver.find<NotePositionEditor>());
              const auto velocity = driver.centreOf (find ("__RiffVel"));
              driver.drag (velocity, velocity.translated (0, -20));
          } },
        { "the wheel, over that number", [&] { turnAfterPosition ("__RiffVel"); } },
        { "the wheel, over one in the right pane", [&] { turnAfterPosition ("__riffTimeSwing"); } },
        { "a library was loaded", [&] { window.setEnabled (false); window.setEnabled (true); } },
        { "an unchanged time signature", [this] { type ("RiffTS", riffer.getTimeSignatureText().toRawUTF8()); } },
        { "a control that went", [&]
          {
              juce::TextEditor lost;
              window.addAndMakeVisible (lost);
              lost.grabKeyboardFocus();
          } }
    };
    // clang-format on

    set ("R-Sync Toggle"_param, 0);
    click ("showRightPaneBtn");

    for (const auto& [name, use] : uses)
    {
        use();
        EXPECT_TRUE (digitWorks()) << name;
    }

    driver.click (driver.find<NotePositionEditor>());
    driver.pressKey ('1');
    driver.wheel (driver.centreOf (find<QvTextSlider> ("__RiffVel")), 0.2f);
    EXPECT_FALSE (digitWorks()) << "a position is typed";
    driver.pressKey (Key::returnKey);
    EXPECT_TRUE (digitWorks());

    driver.click (find ("RiffTS"));
    driver.pressKey ('D', Keys::ctrlModifier);
    EXPECT_FALSE (digitWorks()) << "it is typed";
    driver.pressKey (Key::escapeKey);
    EXPECT_TRUE (digitWorks());

    struct Browser : juce::Component
    {
        juce::ComponentPeer* createNewPeer (int style, void*) override { return new OffscreenPeer (*this, style); }
    };

    Browser browser;
    joinWindowFamily (browser, window);
    browser.setVisible (true);
    browser.addToDesktop (0);
    click ("Riffer");
    EXPECT_FALSE (digitWorks()) << "the browser lies open";
    driver.click (driver.centreOf (driver.find<RiffViewer>()));
    EXPECT_TRUE (digitWorks()) << "the page was clicked again";
    click ("Main");
    EXPECT_FALSE (digitWorks());
}

TEST_F (RiffPage, ANoteThatIsClickedSoundsAsItIsWrittenAndLeavesTheKeyboardAsItWas)
{
    set ("R-Feedback"_param, 1);
    note->articulation = RiffArticulation::palmMute;
    auto& instrument = processor->getInstrument();
    for (const int strumMode : { 0, 1 })
    {
        set (Param::strumToggle, (float) strumMode);
        play();
        instrument.engine.resetVoices();
        NoteAudition audition (view());
        audition.hold (note);
        render (512);

        const auto& voices = instrument.engine.getActiveVoices();
        ASSERT_FALSE (voices.empty()) << strumMode;
        EXPECT_EQ (voices.back()->getZone()->config.groupId, Group::palmMute - note->string) << strumMode;
        EXPECT_EQ (parameters().performance.articulationMode, ArticulationMode::Sustain) << strumMode;
    }
}

TEST_F (RiffPage, OptionsTakeEffectAndAreStored)
{
    click ("showRightPaneBtn");
    click ("__riffOptBtn");

    const auto stored = [] {
        const auto s = UserSettings::load();
        return std::tuple (s.riffExportMode, s.riffNoteDisplay, s.riffStayAtCurrent, s.riffInfoBarFeedback);
    };

    choose ("Export", "__RiffChannel");
    choose ("NoteDisp", "__RiffVel");
    choose ("CursorMode", "riffStayAtCurrent");
    choose ("FeedbackOfInfoBar", "Yes");
    type ("MetronomeVel", "55");
    EXPECT_EQ (stored(), std::tuple (2, 3, true, true));
    EXPECT_EQ (riffer.endMode, QvRiffer::stayAtEnd);
    EXPECT_EQ (processor->getDocumentValues().getMetronome().velocity, 55);

    choose ("Export", "__RiffStrAss");
    choose ("NoteDisp", "__RiffPitch");
    choose ("CursorMode", "riffMoveToStart");
    choose ("FeedbackOfInfoBar", "No");
    EXPECT_EQ (stored(), std::tuple (1, 1, false, false));
}

TEST_F (RiffPage, TheWindowMakesRoomForThePanes)
{
    click ("showCCBtn");
    EXPECT_EQ (editor->getHeight(), 912);

    click ("showRightPaneBtn");
    click ("fullsizeBtn");
    EXPECT_EQ (editor->getBounds().withZeroOrigin(), static_cast<RiffPageWindow&> (*editor).getMaximumWindowSize());
    EXPECT_TRUE (settings.riffFullSize);

    click ("fullsizeBtn");
    EXPECT_EQ (editor->getLocalBounds(), juce::Rectangle (1280, 748));
    EXPECT_FALSE (settings.riffFullSize || isOn ("showCCBtn") || shows ("Dice"));

    click ("fullsizeBtn");
    editor->setSize (1400, 800);
    EXPECT_FALSE (isOn ("fullsizeBtn"));
}

TEST_F (RiffPageOnScreen, OnALowDisplayGuitarAndLaneTakeTurns)
{
    // A layout from a larger display, and a scale that makes this one low.
    closeEditor();
    settings.riffTopPanelVisible = settings.riffControllerLaneVisible = true;
    settings.riffPanelHeight = 912;
    setPreference ("ScalingFactor", "125");
    openEditor();
    setPreference ("ScalingFactor", "100");

    PageDriver hand (*editor);
    const auto panes = [this] {
        return std::tuple (settings.riffTopPanelVisible, settings.riffControllerLaneVisible, editor->getHeight());
    };

    EXPECT_LT (getLargestDisplaySize().getHeight(), 912);
    EXPECT_EQ (panes(), std::tuple (false, true, 720));     // a host's own bars need room too

    hand.click (hand.find (TRANS ("showTopPaneBtn")));
    EXPECT_EQ (panes(), std::tuple (true, false, 720));
    hand.savePicture ("riff-low-display-guitar");

    hand.click (hand.find (TRANS ("showCCBtn")));
    EXPECT_EQ (panes(), std::tuple (false, true, 720));
    EXPECT_FALSE (hand.find<juce::Button> (TRANS ("showTopPaneBtn")).getToggleState());
    hand.savePicture ("riff-low-display");

    juce::Desktop::getInstance().setGlobalScaleFactor (1.0f);
}

TEST_F (RiffPage, ExportsAndImportsAndAsksBeforeAnythingIsLost)
{
    const juce::TemporaryFile midi (".mid"), sound (".wav");

    fileMenu (RiffFileCommands::exportMidiItem);
    user.chooseFile (midi.getFile());
    fileMenu (RiffFileCommands::exportAudioItem);
    user.chooseFile (sound.getFile());
    ASSERT_TRUE (waitUntil ([this] { return driver.findAll<QvSpinner>().empty(); }));
    EXPECT_GT (sound.getFile().getSize(), 8 * 44100 * 6);
    EXPECT_EQ (user.getNumOpen(), 0);

    fileMenu (RiffFileCommands::exportMidiItem);
    user.chooseFile (midi.getFile().getSiblingFile ("missing folder").getChildFile ("riff.mid"));
    EXPECT_EQ (user.last().message, TRANS ("Failed2SavePreset"));
    user.dismiss();

    const auto handle = driver.centreOf (find ("RiffExport"));
    driver.drag (handle, handle.translated (40, -40));
    EXPECT_TRUE (juce::File (user.last().choices[0]).existsAsFile());

    type ("Measures", "5");
    EXPECT_EQ (title(), "Untitled*");

    for (const int item : { RiffFileCommands::newItem, RiffFileCommands::importItem })
    {
        fileMenu (item);
        user.choose (TRANS ("Cancel"));
        EXPECT_EQ (user.getNumOpen() + commands.getNumTransactions(), 1);
    }

    fileMenu (RiffFileCommands::importItem);
    user.choose (TRANS ("OK"));
    user.chooseFile (midi.getFile());
    EXPECT_EQ (title(), midi.getFile().getFileNameWithoutExtension() + "*");
    EXPECT_EQ (commands.getTransactionName (1), "Load New Riff From Midi");
    EXPECT_FALSE (riff.isLaneEmpty (52 - lowestRiffNote));

    EXPECT_TRUE (commands.undo() && commands.undo());
    EXPECT_EQ (riff.getMeasures(), 4);
}

TEST_F (RiffPage, NobodyIsAskedAboutARiffThatHasJustBegun)
{
    parameters().clearModifiedFlags();
    for (int i = 0; i < 2; ++i)
    {
        fileMenu (RiffFileCommands::newItem);
        EXPECT_EQ (user.getNumOpen(), 0);
        EXPECT_EQ (commands.getNumTransactions(), i + 1);
        EXPECT_EQ (title(), "Untitled");
        EXPECT_TRUE (parameters().isModified()) << "the sound's file holds another riff";
    }
}

TEST_F (RiffPage, AnAudioExportStopsAtEscapeAndWithTheWindow)
{
    const auto folder = juce::File::createTempFile ({});
    const auto sound = folder.getChildFile ("riff.wav");
    folder.createDirectory();
    sound.replaceWithText ("last year's");
    type ("Measures", "256");                                // would take a minute

    const auto begin = [&] {
        fileMenu (RiffFileCommands::exportAudioItem);
        user.chooseFile (sound);
        ASSERT_TRUE (waitUntil ([&] { return folder.getNumberOfChildFiles (juce::File::findFiles) == 2; }));
    };
    const auto expectNothingWritten = [&] {
        EXPECT_EQ (sound.loadFileAsString(), "last year's");
        EXPECT_EQ (folder.getNumberOfChildFiles (juce::File::findFiles), 1);
    };

    begin();
    juce::Component browser;
    joinWindowFamily (browser, *editor);
    EXPECT_TRUE (browser.isCurrentlyBlockedByAnotherModalComponent()) << "it could load another sound into the file";
    const auto numNotes = riff.collectNotes (true, true).size();
    driver.find<QvRiffPanel>().grabKeyboardFocus();     // as when the window has its keys back from the file dialog
    driver.pressKey ('A', Keys::ctrlModifier);
    driver.pressKey (Key::deleteKey);
    EXPECT_EQ (riff.collectNotes (true, true).size(), numNotes);
    driver.pressKey (Key::escapeKey);
    ASSERT_TRUE (waitUntil ([this] { return driver.findAll<QvSpinner>().empty(); }));
    EXPECT_EQ (user.getNumOpen(), 0) << "nothing has failed";
    expectNothingWritten();

    begin();
    closeEditor();
    expectNothingWritten();
    folder.deleteRecursively();
}

TEST_F (RiffPageOnScreen, AnAudioExportThatEndsLeavesTheKeysToWhoeverHasThemByThen)
{
    const juce::TemporaryFile sound (".wav");
    type ("Measures", "256");
    fileMenu (RiffFileCommands::exportAudioItem);
    user.chooseFile (sound.getFile());
    auto& sign = *driver.find<QvSpinner>().getParentComponent();
    EXPECT_TRUE (waitUntil ([&] { return sign.hasKeyboardFocus (false); }));
    letTimersFire (100);        // it has noticed

    juce::Component another;
    another.setBounds (0, 0, 100, 100);
    another.setWantsKeyboardFocus (true);
    showOnDesktop (another);
    EXPECT_TRUE (waitUntil ([&] { return another.hasKeyboardFocus (false); }));
    sign.keyPressed (Key (Key::escapeKey));
    ASSERT_TRUE (waitUntil ([this] { return driver.findAll<QvSpinner>().empty(); }));
    letTimersFire (100);
    EXPECT_TRUE (another.hasKeyboardFocus (false));
}

TEST_F (RiffPage, HearsFromTheGuitarAndTheOtherPages)
{
    select ({ note });
    find<BoundSlider> ("tuner5").setValueAsDrag (-2);
    play();
    EXPECT_EQ (find<juce::ComboBox> ("RiffNotePitch").getText(), "D2") << "a retuned note stays selected";
    commands.setNoteMuted (note, true);

    juce::MidiMessageSequence track;
    track.addEvent (juce::MidiMessage::noteOn (1, 60, 0.5f));
    track.addEvent (juce::MidiMessage::noteOff (1, 60), 480);
    juce::MidiFile events;
    events.setTicksPerQuarterNote (480);
    events.addTrack (track);

    RiffPageAccess& access = *editor;
    const auto openTab = [&] (const char* answer) {
        click ("Main");
        access.openAsRiff (events, juce::File::getCurrentWorkingDirectory().getChildFile ("Solo.mid"),
                           { -2, 0, 0, 0, 0, 0 });
        user.choose (TRANS (answer));
    };

    const auto pegs = [&] {
        return std::pair (parameters().parameterInt (Param::tuner), parameters().parameterInt (Param::tuner + 1));
    };

    riffer.getEditCommands().setNoteVelocity (note, 50);
    set (Param::riffPlay, 1);
    set (Param::strumToggle, 1);
    openTab ("Cancel");
    EXPECT_TRUE (parameters().parameterOn (Param::strumToggle));
    EXPECT_TRUE (parameters().parameterOn (Param::riffPlay));
    EXPECT_EQ (pegs(), std::pair (0, -2));

    openTab ("OK");
    EXPECT_EQ (title(), "Solo*");
    EXPECT_FALSE (parameters().parameterOn (Param::riffPlay));
    EXPECT_FALSE (parameters().parameterOn (Param::strumToggle));
    EXPECT_EQ (pegs(), std::pair (-2, 0));

    riffer.getEditCommands().undo();
    EXPECT_EQ (pegs(), std::pair (0, -2)) << "one step for riff and tuning";
    riffer.getEditCommands().redo();
    EXPECT_EQ (title(), "Solo*");

    click ("Main");
    riffer.setNumberOfMeasures (12);
    access.showRiffAtBar (8);
    EXPECT_EQ (find<juce::Slider> ("Measures").getValue(), 12);
}

TEST_F (RiffPageOnScreen, StepsThroughTheLibraryAndSavesInPlace)
{
    auto& library = processor->getPresetLibraries().get (PresetKind::Riff);
    const auto file = [&] (const char* name) { return library.getLibraryFolder().getChildFile (name); };

    for (const auto* name : { "zz1.lumo", "zz2.lumo" })
    {
        auto record = processor->getPresetLibraries().getContents().describe (PresetKind::Riff);
        record.file = file (name);
        ASSERT_TRUE (library.save (record));
    }

    click ("__prevRiff");
    EXPECT_EQ (title(), "zz1");

    type ("Measures", "7");
    click ("__nextRiff");
    user.choose (TRANS ("Cancel"));
    EXPECT_EQ (title(), "zz1*");

    driver.pressKey ('S', Keys::ctrlModifier);
    EXPECT_EQ (title(), "zz1");

    click ("__nextRiff");
    EXPECT_EQ (find<juce::Slider> ("Measures").getValue(), 4);

    driver.dropFiles ({ 600, 500 }, { file ("zz1.lumo").getFullPathName() });
    EXPECT_EQ (find<juce::Slider> ("Measures").getValue(), 7);

    // Dropped MIDI of the same name isn't that file's riff, and mustn't be saved over it unasked.
    fileMenu (RiffFileCommands::exportMidiItem);
    user.chooseFile (file ("zz1.mid"));
    driver.dropFiles ({ 600, 500 }, { file ("zz1.mid").getFullPathName() });
    EXPECT_EQ (title(), "zz1*");
    EXPECT_EQ (library.getCurrentIndex(), -1);

    file ("zz1.mid").replaceWithText ("no music");
    driver.dropFiles ({ 600, 500 }, { file ("zz1.mid").getFullPathName() });
    user.choose (TRANS ("OK"));
    EXPECT_EQ (user.last().message, TRANS ("Failed2OpenRiff"));
    user.dismiss();

    const auto& desktop = juce::Desktop::getInstance();
    const int windows = desktop.getNumComponents();
    driver.pressKey ('O', Keys::ctrlModifier);
    EXPECT_EQ (desktop.getNumComponents(), windows + 1);
    fileMenu (RiffFileCommands::saveAsItem);
    EXPECT_EQ (desktop.getNumComponents(), windows + 2);

    file ("zz1.mid").deleteFile();
    file ("zz1.lumo").deleteFile();
    file ("zz2.lumo").deleteFile();
}

TEST_F (RiffPageOnScreen, TheRiffIsSavedWithTheSoundOnlyWhenItHasChangedAndAfterIt)
{
    const auto openDialog = []() -> PresetSaveDialog* {
        PresetSaveDialog* found = nullptr;
        const auto& desktop = juce::Desktop::getInstance();
        for (int index = 0; index < desktop.getNumComponents(); ++index)
            if (auto* dialog = dynamic_cast<PresetSaveDialog*> (desktop.getComponent (index));
                dialog != nullptr && dialog->isVisible())
            {
                EXPECT_EQ (found, nullptr) << "one on top of the other";
                found = dialog;
            }
        return found;
    };
    const auto titleOf = [] (PresetKind kind) { return getPresetLibraryTitle (kind); };

    for (const bool changed : { false, true })
    {
        if (changed)
            type ("Measures", "7");

        driver.pressKey ('S', Keys::ctrlModifier | Keys::shiftModifier);
        ASSERT_NE (openDialog(), nullptr);
        EXPECT_EQ (openDialog()->getName(), titleOf (PresetKind::Global));
        openDialog()->userTriedToCloseWindow();

        ASSERT_EQ (openDialog() != nullptr, changed);
        if (changed)
        {
            EXPECT_EQ (openDialog()->getName(), titleOf (PresetKind::Riff));
            openDialog()->userTriedToCloseWindow();
        }
    }
}

TEST_F (RiffPage, PaintsEveryPaneInEveryLanguage)
{
    putChord (0, 0, 0, 3840);
    settings.riffRightPanelVisible = settings.riffControllerLaneVisible = true;

    for (const auto language : { 1, 2, 0 })
    {
        closeEditor();
        setLanguage (language);
        openEditor();

        PageDriver hand (*editor);
        auto& selection = hand.find<RiffViewer>().getContext().selection;

        for (const auto* tab : { "__riffMidiBtn", "__riffOptBtn", "__riffHistBtn" })
        {
            hand.click (hand.find (juce::translate (tab)));
            selection.clear();

            if (settings.riffRightPanelIndex == 1)
            {
                hand.click (hand.find ("Dice"));
                selection.notes.add (riff.collectNotes (true, true).front());
            }
            else if (settings.riffRightPanelIndex == 2)
            {
                selection.strumBlocks.add (strum);
            }
            else if (language != 0)
            {
                riff.topSlot = 0;
                selection.pointsOfLane (ControllerLane::bend).add (putPoint (ControllerLane::bend, 2000, -40.0f));
            }

            selection.sendSynchronousChangeMessage();

            const auto picture = hand.savePicture (juce::String ("riff-") + languages[language].name + tab);
            EXPECT_EQ (picture.getBounds(), juce::Rectangle (1440, 912));
            EXPECT_EQ (picture.getPixelAt (5, 902), juce::Colour (0xff0f0f0f));
        }
    }
}

}
