/*
 * Plays the chord half of the strummer page as a user would and checks that the dots painted on
 * the chord map, the notes a stroke sends out and the stored chord agree. Clicks and keys change
 * the page, shownNotes() reads the picture, and strum() renders audio blocks. The fingering and
 * loading tests also cover what a saved song or a loaded bank puts back.
 */
#include "StrummerPage.h"

#include "base/engine/KeySwitches.h"
#include "ui/performance/strum/ChordSlotControls.h"

namespace norx
{

TEST_F (StrummerPage, TheFretsThatShowAreTheFretsThatSound)
{
    click (At::strumMode);
    const auto expectChord = [this] (const Notes& notes) {
        EXPECT_EQ (shownNotes(), notes);
        EXPECT_EQ (strum(), notes);
    };

    click (At::chordSelect (2));
    click (At::chordRoot (2));
    user.choose ("E");
    click (At::chordType (2));
    user.choose ("min");
    // Open E minor, frets 0 2 2 0 0 0 over the open strings 40 45 50 55 59 64.
    expectChord ({ 40, 47, 52, 55, 59, 64 });

    finger (5, 3);                               // still E minor, in no stored voicing
    expectChord ({ 40, 47, 52, 55, 59, 67 });
    EXPECT_EQ (at<ChordPopupIndexButton> (At::chordPosition (2)).getIndex(), ChordShape::customPosition);
    click (At::chordRoot (2));                   // what it has already
    user.choose ("E");
    click (At::chordType (2));
    user.choose ("min");
    expectChord ({ 40, 47, 52, 55, 59, 67 });

    // Transposing moves the dots as well as the sound: each note rises by 2, so the fingered 67
    // becomes 69.
    driver->select (at<juce::ComboBox> (At::transpose), "+2");
    settle();
    expectChord ({ 42, 49, 54, 57, 61, 69 });

    juce::MemoryBlock song;
    processor->getStateInformation (song);

    click (At::chordRoot (2));                   // another root drops the fingering
    user.choose ("A");
    EXPECT_EQ (get (ChordBank::positionParameter (2)), 0);
    EXPECT_EQ (shownNotes(), strum());
    EXPECT_EQ (i.strumming.getChord (2).frets, ChordShape (9, 1).frets);

    // The song was saved before the root changed to A, so restoring it must bring back both the
    // fingering and the +2.
    processor->setStateInformation (song.getData(), (int) song.getSize());
    settle();
    click (At::chordType (2));
    user.choose ("User");
    expectChord ({ 42, 49, 54, 57, 61, 69 });

    playKeys ({ StrumKey::firstChord + 14 });    // a key chooses a chord of the other page
    EXPECT_TRUE (at<ChordSelectButton> (At::chordSelect (14)).getToggleState());
    EXPECT_EQ (shownNotes(), strum());
}

TEST_F (StrummerPage, TheDetectedChordShowsWithTheNotesThatKeysHavePlaced)
{
    click (At::strumMode);
    click (At::chordMode);
    EXPECT_TRUE (driver->findAll<ChordSelectButton>().empty());
    EXPECT_EQ (shownNotes(), strum());

    // D, F sharp and A give root index 2, since 38 % 12 = 2. The later keys add to this chord: 42
    // sets the bass to 6 and 55 the treble to 7.
    playKeys ({ 38, 42, 45 });
    const auto plain = shownNotes();
    EXPECT_EQ (at<ChordPopupIndexButton> (At::detectedRoot).getIndex(), 2);
    EXPECT_EQ (plain, strum());

    for (const auto& [key, field] : { std::pair { 42, At::detectedBass }, { 55, At::detectedTreble } })
    {
        playKeys ({ key });
        EXPECT_EQ (at<ChordPopupIndexButton> (field).getIndex(), key % 12);
        EXPECT_NE (shownNotes(), plain);
        EXPECT_EQ (shownNotes(), strum());
    }

    const auto placed = shownNotes();
    // While chords are detected from keys, a click on the map must change nothing.
    finger (3, 9);
    EXPECT_EQ (shownNotes(), placed);

    click (At::chordMode);
    EXPECT_EQ (driver->findAll<ChordSelectButton>().size(), 12u);
}

TEST_F (StrummerPage, EveryFingeringIsKeptAsItWasSet)
{
    juce::Random random (1);
    for (int round = 0; round < 3000; ++round)
    {
        // Each third round starts from a fresh chord; the two after it alter one string of the
        // chord just stored, with frets from -1 (muted) to 6. The fixed seed makes a failure
        // repeatable.
        auto chord = round % 3 == 0 ? ChordShape() : i.strumming.getChord (5);
        if (round % 3 == 0)
            chord.setAll (random.nextInt (12), random.nextInt (41), random.nextInt (3), -1);
        else
            chord.frets[(size_t) random.nextInt (6)] = random.nextInt (8) - 1;

        chord.recogniseFromFrets();
        i.strumming.setChord (5, chord);
        ASSERT_EQ (i.strumming.getChord (5).frets, chord.frets) << chord.getName();
    }
}

TEST_F (StrummerPage, ALoadedBankReplacesFingeringsAndTransposition)
{
    const auto before = shownNotes();
    finger (5, 7);
    const auto fingered = shownNotes();

    click (At::chordLoad);
    EXPECT_EQ (user.last().message, TRANS ("ChordUnsavedWarning"));
    user.dismiss();

    driver->select (at<juce::ComboBox> (At::transpose), "+3");
    auto& banks = processor->getPresetLibraries().get (PresetKind::ChordBank);
    ASSERT_TRUE (banks.loadPresetFile (banks.getLibraryFolder().getChildFile ("Default.chords")));
    settle();
    // Without this check the next one would also pass if the click had never changed the
    // fingering.
    EXPECT_NE (fingered, before);
    EXPECT_EQ (shownNotes(), before);
    EXPECT_EQ (at<juce::ComboBox> (At::transpose).getText(), "+0");
}

}
