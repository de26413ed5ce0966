#include "RiffPage.h"

#include "base/SharedTables.h"

namespace norx
{

TEST_F (RiffPage, EveryEditIsOneNamedStep)
{
    struct Case
    {
        const char* name;
        std::function<void()> use;
        std::function<int()> read;
        int expected;
    };

    const auto onNote = [this] { select ({ note }); };
    const auto onStrum = [this] { select ({}, { strum }); };
    const auto onPoint = [this] { select ({}, {}, point); };
    const auto pitch = [this] { return riff.collectNotes (true, true).front()->getMidiNote(); };
    const auto changeKey = [this] (const char* answer) {
        choose ("__riffKey", "D");
        user.choose (TRANS (answer));
    };

    // clang-format off
    const Case cases[]
    {
        { "Change Note's Pitch", [&] { onNote(); choose ("RiffNotePitch", "F2"); }, pitch, 53 },
        { "Change Note's String", [&] { onNote(); choose ("RiffNoteString", "4"); }, [&] { return note->fret; }, 2 },
        { "Change Note Velocity", [&] { onNote(); type ("__RiffVel", "33"); }, [&] { return note->velocity; }, 33 },
        { "Change Note Off-Velocity", [&] { onNote(); type ("__RiffOffVel", "9"); },
          [&] { return note->offVelocity; }, 9 },
        { "Change Note Articulation", [&] { onNote(); choose ("RiffNoteArt", "__RiffPM"); },
          [&] { return note->articulation; }, RiffArticulation::palmMute },
        { "Change Note's Legato Type", [&] { onNote(); choose ("RiffNoteLeg", "__RiffLegatoHP"); },
          [&] { return note->legato; }, RiffLegato::hammerOnPullOff },
        { "Change Note's Articulation", [&] { select ({ noise }); choose ("RiffNoteArt", "__RiffFxRaking"); },
          [&] { return noise->propertyValue (RiffPropertyId::fxArticulation); }, 8 },
        { "Update Note", [&] { onNote(); clickFret (1, 9); }, pitch, 54 },
        { "Update Note", [&] { onNote(); clickFret (4, 2); }, pitch, 61 },

        { "Change Strum Type", [&] { onStrum(); choose ("RiffStrumType", "__strumUp"); },
          [&] { return strum->getStrumType(); }, StrumType::up },
        { "Update Selected Strum's Time", [&] { onStrum(); type ("RiffStrumTime", "90"); },
          [&] { return strum->getStrumTime(); }, 90 },
        { "Update Selected Strum's Velocity Gradient", [&] { onStrum(); type ("RiffStrumVelGradient", "-20"); },
          [&] { return strum->getVelocityVariance(); }, -20 },
        { "Change Strum Articulation", [&] { onStrum(); choose ("RiffNoteArt", "__RiffPM"); },
          [&] { return 10 * strum->getArticulation() + strum->getReleaseType(); }, 31 },
        { "Change Strum Release Type", [&] { onStrum(); click ("RiffStrumRelType"); },
          [&] { return strum->getReleaseType(); }, 1 },

        { "Move Notes & Strum & CC", [&] { select ({ note }, { strum }, point); position (0, "1.1.1.0"); },
          [&] { return strum->begin + point->tick; }, 1430 + 110 },
        { "Move Notes", [&] { select ({ note, slideOut }); position (0, "4.4.4.119"); },
          [&] { return slideOut->begin; }, 7679 },
        { "Change Note & Strum End", [&] { select ({ note }, { strum }); position (1, "1.1.1.0"); },
          [&] { return note->end; }, 491 },
        { "Change Note End", [&] { onNote(); position (1, "6.2.1.0"); }, [&] { return riff.getMeasures(); }, 6 },
        { "Move CC Points", [&] { onPoint(); position (0, "9.1.1.0"); }, [&] { return point->tick; }, 7679 },
        { "Change Bend CC Value", [&] { onPoint(); type ("ccValue", "-70"); },
          [&] { return (int) point->value; }, -70 },
        { "Change Bend CC Curve Type", [&] { onPoint(); choose ("ccCurve", "__riffCCStair"); },
          [&] { return point->curveType; }, ControlPoint::step },

        { "Change Notes' Velocity", [&] { onNote(); type ("RiffInsVel", "101"); click ("RiffQuanVel"); },
          [&] { return note->velocity; }, 101 },
        { "Change Notes' Velocity", [&] { onNote(); driver.pressKey ('V', Keys::shiftModifier); },
          [&] { return note->velocity; }, 101 },
        { nullptr, [&] { onNote(); click ("RiffQuanOn"); }, [&] { return note->begin; }, 480 },
        { nullptr, [&] { onNote(); click ("RiffQuanOffWin"); }, [&] { return note->end; }, 960 },

        { "Change Riffer's Tempo", [&] { const auto at = driver.centreOf (find ("RiffBpm"));
                                         driver.drag (at, at.translated (0, -200)); },
          [&] { return (int) riffer.getTempo(); }, 300 },
        { "Change Timesignature to 7/8", [&] { type ("RiffTS", "7/8"); },
          [&] { return riffer.getTicksPerBar(); }, 1680 },
        { "Change Number Of Bars", [&] { type ("Measures", "9"); }, [&] { return riff.getMeasures(); }, 9 },
        { "Change Sync State to true", [&] { click ("RiffSync"); },
          [&] { return (int) find ("RiffBpm").isEnabled(); }, 0 },
        { "Change Key", [&] { changeKey ("Cancel"); }, [&] { return 100 * riff.getKey() + pitch(); }, 252 },
        { "Transpose Key", [&] { putChord (0, 0, 0, 1920); changeKey ("OK"); },
          [&] { return 100 * riff.getKey() + pitch(); }, 254 },
        { "Move Notes & Strum", [&] { select ({ note }, { strum });
                                      view().selection.chordBlocks.add (riff.getChordBlocks().front());
                                      position (0, "2.1.1.0"); },
          [&] { return strum->begin + riff.getChordBlocks().front()->begin; }, 1920 + 1430 },
        { "New Riff", [&] { driver.pressKey ('N', Keys::ctrlModifier | Keys::shiftModifier); },
          [&] { return (int) riff.getStrumBlocks().size(); }, 0 }
    };
    // clang-format on

    for (const auto& [name, use, read, expected] : cases)
    {
        SCOPED_TRACE (name);
        const int before = read();

        use();
        EXPECT_EQ (read(), expected);
        ASSERT_EQ (commands.getHistoryPosition(), 1);
        EXPECT_TRUE (name == nullptr || commands.getTransactionName (0) == name) << commands.getTransactionName (0);

        driver.pressKey ('Z', Keys::ctrlModifier);
        play();
        EXPECT_EQ (read(), before);
        ASSERT_EQ (commands.getHistoryPosition(), 0);
    }
}

TEST_F (RiffPage, AChoiceSurvivesARefreshThatOvertakesIt)
{
    auto& grid = find<juce::ComboBox> ("RiffQuan");
    const int other = riff.quantize + 1;

    grid.setSelectedItemIndex (other);
    driver.find<QvRiffPanel>().editorUpdated (EditorUpdate::TempoChanged);
    pumpMessages();
    EXPECT_EQ (riff.quantize, other);
}

TEST_F (RiffPage, ThePianoRollGoesToTheNotesOfANewRiff)
{
    const auto& keyboard = driver.find<PianoRollViewLeftPane>();
    const auto high = putNote (5, 15, 0, 240);
    putNote (5, 17, 240, 480);

    const auto isInView = [&] {
        const auto rows = keyboard.getRows();
        return juce::isPositiveAndBelow (keyboard.getY() + rows.laneBounds (rows.laneOf (*high)).getStart(),
                                         keyboard.getParentHeight());
    };

    ASSERT_FALSE (isInView());
    driver.find<QvRiffPanel>().editorUpdated (EditorUpdate::RiffChanged);
    pumpMessages();
    EXPECT_TRUE (isInView());
}

TEST_F (RiffPage, TheInfoBarOffersWhatTheSelectionCanTake)
{
    EXPECT_TRUE (shows ("riffName") && ! shows ("__RiffVel") && ! find ("RiffQuanVel").isEnabled());

    select ({ slideOut }, { strum });
    EXPECT_TRUE (shows ("RiffNoteLeg") && ! shows ("RiffNotePitch"));
    EXPECT_FALSE (shows ("RiffStrumType") || shows ("riffName"));

    select ({}, { strum });
    choose ("RiffNoteArt", "__RiffPM");
    EXPECT_FALSE (find ("RiffStrumRelType").isEnabled());
    choose ("RiffNoteArt", "__RiffSI");
    EXPECT_TRUE (find ("RiffStrumRelType").isEnabled() && ! isOn ("RiffStrumRelType"));
    choose ("RiffStrumType", "__strumMute1");
    EXPECT_TRUE (shows ("__RiffVel") && ! shows ("RiffStrumTime") && ! shows ("RiffNoteArt"));

    select ({ note });
    choose ("RiffNoteArt", "__RiffNH");
    EXPECT_EQ (find<juce::ComboBox> ("RiffNotePitch").getNumItems(), 49);
    EXPECT_FALSE (find ("RiffNoteLeg").isEnabled());

    choose ("RiffNoteString", "6");             // its pitch lies on the two lowest strings
    EXPECT_FALSE (find<juce::ComboBox> ("RiffNoteString").isItemEnabled (4));
    EXPECT_EQ (std::pair (note->string, note->getMidiNote()), std::pair (0, 52));

    clickFret (2, 4);
    EXPECT_EQ (view().selection.notes.getFirst(), note);
    clickFret (2, 7);
    EXPECT_EQ (view().selection.notes.getFirst()->getMidiNote(), 57);
}

}
