/*
 * Tests the pattern half of the strummer page: drawing steps, switching and copying patterns,
 * playback, saved songs and the transfer into the riff. Mouse input goes through the page, while
 * results are read from the stored pattern, the page's labels or the notes in the rendered MIDI
 * output. Several tests change the selected slot in the middle of a drag or an open question,
 * because an edit must stay with the pattern it began on.
 */
#include "StrummerPage.h"

namespace norx
{

TEST_F (StrummerPage, StepsAreDrawnDraggedAndRemoved)
{
    click (At::newPattern);
    EXPECT_EQ (text (At::patternName), "*Default1");

    enter (At::defaultVelocity, "99");
    driver->click (cell (upLane, 6));
    // The drag sets both values at once: three columns to the right make the step end at 3, and 10
    // pixels upwards raise the velocity from 99 to 109.
    driver->drag (cell (downLane, 0), cell (downLane, 3).translated (0, -10));
    EXPECT_TRUE ((steps() == StrumSteps { { up, 99, 6, 6 }, { down, 109, 0, 3 } }));

    // With shift held, 50 pixels downwards take off only 10, from 109 to 99. The step is also
    // grabbed and released in column 1, so its end moves from 3 to 1.
    driver->drag (cell (downLane, 1), cell (downLane, 1).translated (0, 50), juce::ModifierKeys::shiftModifier);
    driver->moveTo (cell (downLane, 1));
    EXPECT_EQ (text (At::velocity), "D.Stroke | Vel: 99");

    driver->doubleClick (cell (upLane, 6));
    EXPECT_TRUE ((steps() == StrumSteps { { down, 99, 0, 1 } }));

    // Value 1 is 3/4, which at sixteenths leaves 12 columns of 18 pixels, 216 in all. Column 11 is
    // therefore the last, and the click on column 12 adds nothing.
    set ("S-SEQ Time Sig"_param, 1);             // drawing leaves the grid as the user has set it
    driver->click (cell (upLane, 11));
    driver->click (cell (upLane, 12));
    EXPECT_EQ (steps().size(), 2u);
    EXPECT_EQ (driver->find<QvStrumSEQMap>().getWidth(), 216);
}

TEST_F (StrummerPage, ADragEndsWhenAnotherPatternComes)
{
    const auto second = steps (1);
    driver->press (cell (0, 15));
    const auto first = steps (0);

    // Set without settle(), so the drag goes on while the page still shows the old pattern.
    // Neither the old pattern nor the new one may take the rest of it.
    i.parameters.setParameterValue (Param::patternIndex, 1.0f, true);       // the page hasn't heard of it yet
    driver->dragTo (cell (3, 15));
    driver->release();
    EXPECT_TRUE (steps (0) == first);
    EXPECT_TRUE (steps (1) == second);

    driver->press (cell (0, 7));                 // nor does the page outlast every drag
    // The page is destroyed with the button still down, so what the press began must not reach for
    // it afterwards.
    page.reset();
    driver->dragTo (cell (0, 9));
}

TEST_F (StrummerPage, ARestoredSongShowsItsPatternInTheSameSlot)
{
    juce::MemoryBlock song;
    processor->getStateInformation (song);
    click (At::newPattern);
    const auto cleared = text (At::patternName);

    // The selected slot is the same before and after the restore, so the page can't rely on a
    // change of slot to refresh the name.
    processor->setStateInformation (song.getData(), (int) song.getSize());
    settle();
    EXPECT_NE (text (At::patternName), cleared);
}

TEST_F (StrummerPage, WhatIsDrawnWhileItPlaysIsHeardInTime)
{
    click (At::newPattern);
    driver->click (cell (8, 0));
    click (At::play);
    EXPECT_EQ (listen (0.05).size(), 1u);
    EXPECT_FALSE (at (At::newPattern).isEnabled());
    EXPECT_TRUE (at (At::lane (0)).isEnabled());

    // Sampled a little off the cell's centre; a step counts as lit when the green there is above
    // 128.
    const auto step = cell (8, 0).translated (-2, -2);
    const auto isLit = [&] { return driver->takePicture().getPixelAt (step.x, step.y).getGreen() > 128; };
    EXPECT_TRUE (isLit());

    driver->click (cell (9, 8));                 // a second from the start
    // 0.05 + 0.9 seconds end just short of the step at one second, and the next 0.1 passes it.
    EXPECT_EQ (listen (0.9).size(), 0u);
    EXPECT_FALSE (isLit());
    EXPECT_EQ (listen (0.1).size(), 1u);

    EXPECT_FALSE (at (At::tempo).isEnabled());
    click (At::sync);
    enter (At::tempo, "240");
    EXPECT_EQ (text (At::patternInfo), "4/4 | 1/16 | 240");
    // At 240 beats a minute the sixteen sixteenths last one second, so four seconds hold four
    // rounds of two steps.
    EXPECT_EQ (listen (4.0).size(), 8u);

    click (At::play);
    EXPECT_EQ (listen (1.0).size(), 0u);
    EXPECT_TRUE (at (At::newPattern).isEnabled());

    click (At::sync);
    i.parameters.setTempo (333.4, 4, 4);
    i.controller.postEditorUpdate (EditorUpdate::TempoChanged);
    settle();
    // Synced again, the page shows the host's tempo as a whole number, while the pattern keeps its
    // own 240.
    EXPECT_EQ (at<juce::Slider> (At::tempo).getValue(), 333.0);
    EXPECT_EQ (i.strumming.getPattern (0).tempo, 240);
}

TEST_F (StrummerPage, PatternsAreCopiedSteppedThroughAndDraggedOut)
{
    // Stored in slot index 2, which the copy menu offers as "3"; the copy goes into index 4, shown
    // as SEQ#5.
    auto waltz = i.strumming.getPattern (2);
    waltz.timeSignature = 1;
    waltz.steps = { { down, 70, 0, 3 } };
    i.strumming.setPattern (2, waltz);

    click (At::patternSlot (4));
    click (At::copyPattern);
    user.choose ("3");
    settle();
    EXPECT_TRUE (steps (4) == waltz.steps);
    EXPECT_EQ (text (At::sequenceNumber) + text (At::patternName), "SEQ#5Default3");
    EXPECT_EQ (at<juce::ComboBox> (At::timeSignatureBox).getText(), "3/4");

    driver->drag ({ At::exportPattern.centreX(), At::exportPattern.centreY() }, { 600, 200 });
    EXPECT_EQ (juce::File (user.last().choices[0]).getFileName(), "Default3.mid");

    click (At::nextPattern);
    EXPECT_EQ (text (At::patternName), "Default4");
    click (At::previousPattern);
    EXPECT_EQ (text (At::patternName), "Default3");

    driver->click (cell (0, 1));
    const auto edited = steps (4);
    // Each of these would replace the edited pattern, so each asks first, and dismissing the
    // question leaves the edit in place.
    for (const auto& button : { At::loadPattern, At::previousPattern, At::nextPattern, At::newPattern })
    {
        click (button);
        ASSERT_EQ (user.getNumOpen(), 1);
        EXPECT_EQ (user.last().message, TRANS ("PatternUnsavedWarning"));
        user.dismiss();
    }
    click (At::copyPattern);
    user.choose ("3");
    user.dismiss();
    EXPECT_TRUE (steps (4) == edited);

    // A key may choose another pattern before the user answers.
    const auto other = steps (0);
    for (const auto& button : { At::nextPattern, At::newPattern })
    {
        set (Param::patternIndex, 4);
        click (button);
        set (Param::patternIndex, 0);
        user.choose ("OK");
        EXPECT_TRUE (steps (0) == other);
    }
    // The answer applied to slot 4, where the question was asked, and not to slot 0, which was
    // selected when it came.
    EXPECT_TRUE (steps (4).empty());
}

TEST_F (StrummerPage, APatternKeepsTheGridThatWasSetForIt)
{
    at<juce::Slider> (At::patternKnob (2)).setValue (1.0);
    driver->select (at<juce::ComboBox> (At::quantizeBox), "1/8");
    EXPECT_TRUE (i.parameters.isModified());
    juce::MemoryBlock song;
    processor->getStateInformation (song);

    click (At::patternSlot (1));
    click (At::copyPattern);
    user.choose ("1");
    EXPECT_EQ (text (At::patternInfo), "3/4 | 1/8 | 100");
    set ("S-SEQ Time Sig"_param, 4);             // as a host's automation does
    click (At::patternSlot (0));
    EXPECT_EQ (text (At::patternInfo), "3/4 | 1/8 | 100");
    click (At::patternSlot (1));
    // The automated value 4 moved the parameter but never entered the pattern, so choosing the
    // slot again brings back its own 1.
    EXPECT_EQ (get ("S-SEQ Time Sig"_param), 1);

    processor->setStateInformation (song.getData(), (int) song.getSize());
    settle();
    EXPECT_EQ (text (At::patternInfo), "3/4 | 1/8 | 100");
}

TEST_F (StrummerPage, APatternSoundsInTheRiffAsItDidOnTheGrid)
{
    auto pattern = i.strumming.getPattern (0);
    pattern.quantize = 3;                        // sixteen eighths: two bars
    pattern.steps = { { down, 100, 0, 1 }, { up, 70, 2, 2 }, { 74, 40, 4, 5 }, { 71, 90, 12, 15 } };
    i.strumming.setPattern (0, pattern);
    i.riffer.loadRiff (nullptr, ".lumo");

    // The riff's grid is not yet in eighths, so the transfer is refused with a message and no bar
    // is shown.
    click (At::toRiff);
    EXPECT_EQ (user.last().message, TRANS ("IncompatibleTsAndQuantize"));
    user.dismiss();
    EXPECT_EQ (shownBar, -1);

    click (At::play);
    // Two bars last four seconds here; stopping at 3.9 keeps the next round's first stroke out of
    // the comparison.
    const auto onGrid = listen (3.9);
    click (At::play);
    listen (0.1);

    const auto& riff = i.riffer.getRiff();
    i.riffer.setQuantize (3);
    i.riffer.setNumberOfMeasures (1);
    click (At::toRiff);
    // The riff had one measure and grows to two to hold the pattern, which starts at bar 0.
    EXPECT_EQ (std::pair (shownBar, riff.getMeasures()), std::pair (0, 2));

    set (Param::riffPlay, 1);
    EXPECT_EQ (listen (3.9), onGrid);
    // Guards against two empty recordings that would compare equal.
    EXPECT_GT (onGrid.size(), 10u);

    // A second transfer stops the riff's playback and goes behind the first, at bar 2.
    click (At::toRiff);
    EXPECT_EQ (get (Param::riffPlay), 0);
    EXPECT_EQ (std::pair (shownBar, riff.getMeasures()), std::pair (2, 4));

    driver.reset();
    page.reset();                                // the history outlives the window
    i.riffer.getEditCommands().undo();
    // Undo takes back the second transfer alone. Three of the pattern's four steps are strum
    // blocks.
    EXPECT_EQ (std::pair (riff.getStrumBlocks().size(), riff.getMeasures()), std::pair (size_t { 3 }, 2));
}

TEST_F (StrummerPage, EverySoundTakesItsPatternsIntoItsRiff)
{
    auto& sounds = processor->getPresetLibraries().get (PresetKind::Global);
    for (const auto& sound : sounds.getRecords())
    {
        SCOPED_TRACE (sound.file.getFileName());
        ASSERT_TRUE (sounds.loadPresetFile (sound.file));
        settle();

        // A waltz has no place for a pattern of four beats, and says so.
        const auto& riff = i.riffer.getRiff();
        const auto time = i.riffer.getTimeSignature();
        const auto fits = time.numerator == 4 && time.denominator == 4;
        const auto bars = riff.getMeasures();
        const auto strokes = riff.getStrumBlocks().size();
        click (At::toRiff);
        EXPECT_EQ (user.getNumOpen(), fits ? 0 : 1);
        EXPECT_EQ (riff.getStrumBlocks().size() > strokes, fits);
        EXPECT_EQ (riff.getMeasures() > bars, fits);
        if (user.getNumOpen() > 0)
            user.dismiss();
    }
    // Makes sure that the loop had sounds to go through.
    EXPECT_GE (sounds.getRecords().size(), 22u);
}

}
