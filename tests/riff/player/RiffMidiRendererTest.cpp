#include "riff/TestRiff.h"
#include "riff/player/RiffMidiRenderer.h"

#include <gtest/gtest.h>

namespace norx
{

/** "tick:key" of every key in a range that is pressed. */
static std::string pressed (const TestRiff& t, int lowest = 0, int highest = 127)
{
    juce::StringArray texts;
    for (const auto& event : RiffMidiRenderer (t.riff).renderNotes().events.events)
        if (const int key = event.message.getNoteNumber(); event.message.isNoteOn() && key >= lowest && key <= highest)
            texts.add (juce::String ((int) event.tick()) + ":" + juce::String (key));
    return texts.joinIntoString (" ").toStdString();
}

TEST (RiffMidiRenderer, KeySwitchesComeBeforeTheirNotesAndOnlyWhenNeeded)
{
    TestRiff t;
    t.putNote (4, 0, 0, 960);
    t.putNote (2, 2, 960, 1440)->articulation = RiffArticulation::palmMute;
    t.putNote (3, 2, 960, 1440)->articulation = RiffArticulation::palmMute;
    t.putNote (1, 0, 1500, 1600)->muted = true;
    EXPECT_EQ (pressed (t), "0:24 1:35 2:59 958:26 959:33 960:52 961:34 962:57");

    t.putNote (1, 0, 1920, 2000)->articulation = RiffArticulation::palmMute;
    EXPECT_EQ (pressed (t, 26, 26), "958:26");
    t.riff.addNote (t.makeLegatoNote (0, 80, 1200, 1300));
    EXPECT_EQ (pressed (t, 26, 26), "958:26 1918:26") << "a slide-out leaves another articulation behind";
}

TEST (RiffMidiRenderer, ALegatoPhraseNamesItsKindOnlyWhereItChanges)
{
    TestRiff t;
    t.putNote (2, 2, 480, 1000)->legato = RiffLegato::hammerOnPullOff;
    t.putNote (2, 4, 960, 1480)->legato = RiffLegato::hammerOnPullOff;
    t.putNote (2, 5, 1440, 1960)->legato = RiffLegato::slide;
    t.putNote (2, 7, 1920, 2400);
    t.putNote (2, 0, 2400, 2500);
    EXPECT_EQ (pressed (t, 23, 30), "477:24 478:29 1910:28 2398:24");
}

TEST (RiffMidiRenderer, StrumsBringTheirNoisesInTurn)
{
    TestRiff t;
    for (int i = 0; i < 5; ++i)
        t.putStrum (StrumType::up, i * 480, i * 480 + 400);
    t.putStrum (StrumType::down, 2400, 2800);
    t.putStrum (StrumType::down, 2880, 3300, 300);
    t.putStrum (StrumType::strokeNoise, 3400, 3500);
    t.putStrum (StrumType::strokeNoise, 3600, 3700);
    EXPECT_EQ (pressed (t, 89), "2:94 482:94 962:94 1442:94 1922:96 2402:95 3401:91 3403:93 3601:91 3603:94");
}

TEST (RiffMidiRenderer, AStrumIsMarkedFromItsFirstStringToItsLast)
{
    TestRiff t;
    t.putChord (0, 4, 0, 1920);
    t.putStrum (StrumType::up, 0, 400, 0);
    t.putStrum (StrumType::down, 480, 900)->setStringRange (0, 2);
    EXPECT_EQ (pressed (t, 31, 36), "1:36 3:35 5:34 7:33 9:32 11:31 481:32");

    juce::StringArray marks;
    for (const auto& event : RiffMidiRenderer (t.riff).renderNotes().noteControl.events)
        marks.add (juce::String ((int) event.tick()) + ":" + juce::String (event.message.getControllerValue()));
    EXPECT_EQ (marks.joinIntoString (" "), "1:100 14:0 481:100 484:0") << "or the notes after it are muted";
}

TEST (RiffMidiRenderer, NotesFollowPegsThatTheRiffHasNotHeardOf)
{
    TestRiff t;
    t.putNote (4, 0, 0, 960);
    t.openPitches[4] = 57;
    EXPECT_EQ (pressed (t, 40), "2:57");
}

TEST (RiffMidiRenderer, NoKeyIsReleasedBeforeItIsPressed)
{
    TestRiff t;
    for (int string = 0; string < numRiffStrings; ++string)
        t.putNote (string, 0, 480, 481);
    t.putStrum (StrumType::silentStroke, 600, 601);
    for (const auto& event : RiffMidiRenderer (t.riff).renderNotes().events.events)
        EXPECT_TRUE (event.message.isNoteOn() || event.tick() > event.noteOnTick);

    t.riff.addNote (t.makeFXNote (80, 0, 0, 1000));
    t.riff.addNote (t.makeFXNote (80, 1, 100, 200));
    EXPECT_TRUE (std::ranges::is_sorted (RiffMidiRenderer (t.riff).renderFxLane().events, {}, &TrackEvent::tick));
}

}
