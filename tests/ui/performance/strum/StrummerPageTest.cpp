#include "base/Language.h"
#include "base/NoteNames.h"
#include "support/InstalledInstrument.h"
#include "support/ui/PageDriver.h"
#include "support/ui/ScriptedUser.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/performance/StrummerBounds.h"
#include "ui/performance/strum/ChordSlotControls.h"
#include "ui/performance/strum/TwStrumPanelV2.h"
#include "ui/presets/PresetSaveDialog.h"
#include "ui/presets/browser/QvPresetLoadingWindow.h"

namespace norx
{

namespace At = StrummerBounds;
using Frets = std::array<int, 6>;
using Notes = std::vector<int>;

/** The page alone, on an instrument that plays. */
struct StrummerPage : testing::Test, InstalledInstrument, RiffPageAccess
{
    static constexpr int downLane = 7, upLane = 5, down = 72, up = 76;

    StrummerPage()
    {
        i.sendsMidi = true;
        i.parameters.setEditorOpen (true);
        i.controller.setEditorListener ([this] (auto update) { page->editorUpdated (update); });
        open();
    }

    ~StrummerPage() override                                                { i.controller.setEditorListener ({}); }

    void refreshRiffTitle() override                                        {}
    void openAsRiff (const juce::MidiFile&, const juce::File&) override     {}
    void showRiffAtBar (int bar) override                                   { shownBar = bar; }

    void open()
    {
        const PresetContext presets { i.parameters, processor->getPresetLibraries(), i.libraries,
                                      i.engine.getDatabase(), i.editorState, i.riffer, *this };
        driver.reset();
        page.emplace (StrummerContext { i.parameters, { &i.parameters }, i.controller, i.strumAccess, i.sequencer,
                                        i.sequencer, i.editorState, presets, i.riffer, *this });
        page->setLookAndFeel (&getLookAndFeelV1());
        driver.emplace (*page);
    }

    void settle()
    {
        i.parameters.deliverPendingChanges();
        i.controller.deliverUpdates();
        pumpMessages();
    }

    int get (int parameter)                  { return i.parameters.parameterInt (parameter); }

    void set (int parameter, int value)
    {
        i.parameters.setParameterValue (parameter, (float) value, true);
        settle();
    }

    void click (Bounds bounds)
    {
        driver->click ({ bounds.centreX(), bounds.centreY() });
        settle();
    }

    void enter (Bounds field, const juce::String& number)
    {
        click (field);
        driver->type (number);
        driver->pressKey (juce::KeyPress::returnKey);
    }

    template <typename Control = juce::Component>
    Control& at (Bounds bounds)
    {
        for (auto* control : driver->findAll<Control>())
            if (control->getBounds() == bounds)
                return *control;
        throw std::runtime_error ("Nothing shows there");
    }

    juce::String text (Bounds bounds)        { return at<juce::Label> (bounds).getText(); }
    StrumSteps steps (int slot = 0)          { return i.strumAccess.getPattern (slot).steps; }

    static juce::Point<int> cell (int lane, int column)
    {
        return { At::grid.x + 18 * column + 9, At::grid.y + 16 * lane + 8 };
    }

    void finger (int string, int fret)
    {
        driver->click (QvChordMap::getMarkerBounds ({ string, fret }).getCentre()
                           .translated (At::chordMap.x, At::chordMap.y));
        settle();
    }

    /** The strings' notes, read off the dots that are painted. */
    Notes shownNotes()
    {
        auto& map = driver->find<QvChordMap>();
        const auto picture = map.createComponentSnapshot (map.getLocalBounds());

        Notes notes;
        for (int string = 0; string < 6; ++string)
            for (int fret = 0; fret <= 24; ++fret)
            {
                const auto dot = QvChordMap::getMarkerBounds ({ string, fret }).getCentre().translated (0, -2);
                if (const auto c = picture.getPixelAt (dot.x, dot.y); c.getAlpha() > 220 && c.getBrightness() > 0.88f)
                    notes.push_back (openStringNotes[string] + fret);
            }
        return notes;
    }

    /** The strings' notes that begin within this time. */
    Notes listen (double seconds, juce::MidiBuffer midi = {})
    {
        Notes notes;
        for (int block = 0; block < (int) (seconds * 100.0); ++block)
        {
            render (441, std::exchange (midi, {}));
            for (const auto event : midiOut)
                if (const auto note = event.data[1]; event.getMessage().isNoteOn() && note >= 38 && note < 89)
                    notes.push_back (note);
        }
        settle();
        return notes;
    }

    void playKeys (const Notes& keys)
    {
        juce::MidiBuffer midi;
        for (const auto key : keys)
        {
            midi.addEvent (juce::MidiMessage::noteOn (1, key, 0.3f), 0);
            midi.addEvent (juce::MidiMessage::noteOff (1, key), 400);
        }
        listen (0.1, midi);
    }

    /** A stroke over all strings. */
    Notes strum()
    {
        const auto notes = listen (0.3, noteOn (down, 120));
        juce::MidiBuffer release;
        release.addEvent (juce::MidiMessage::noteOff (1, down), 0);
        listen (0.05, release);
        return notes;
    }

    Instrument& i = processor->getInstrument();
    ScriptedUser user;
    std::optional<TwStrumPanelV2> page;
    std::optional<PageDriver> driver;
    int shownBar = -1;
};

//==== chords
TEST_F (StrummerPage, TheFretsThatShowAreTheFretsThatSound)
{
    click (At::strumMode);
    const auto expectChord = [this] (const Notes& notes)
    {
        EXPECT_EQ (shownNotes(), notes);
        EXPECT_EQ (strum(), notes);
    };

    click (At::chordSelect (2));
    click (At::chordRoot (2));
    user.choose ("E");
    click (At::chordType (2));
    user.choose ("min");
    expectChord ({ 40, 47, 52, 55, 59, 64 });

    finger (5, 3);                               // still E minor, in no stored voicing
    expectChord ({ 40, 47, 52, 55, 59, 67 });
    EXPECT_EQ (at<ChordPopupIndexButton> (At::chordPosition (2)).getIndex(), ChordShape::customPosition);

    driver->select (at<juce::ComboBox> (At::transpose), "+2");
    settle();
    expectChord ({ 42, 49, 54, 57, 61, 69 });

    juce::MemoryBlock song;
    processor->getStateInformation (song);

    click (At::chordRoot (2));                   // another root drops the fingering
    user.choose ("A");
    EXPECT_EQ (get (ChordBank::positionParameter (2)), 0);
    EXPECT_EQ (shownNotes(), strum());
    EXPECT_EQ (i.strumAccess.getChord (2).frets, ChordShape (9, 1).frets);

    processor->setStateInformation (song.getData(), (int) song.getSize());
    settle();
    expectChord ({ 42, 49, 54, 57, 61, 69 });

    playKeys ({ 36 + 14 });                      // a key chooses a chord of the other page
    EXPECT_TRUE (at<ChordSelectButton> (At::chordSelect (14)).getToggleState());
    EXPECT_EQ (shownNotes(), strum());
}

TEST_F (StrummerPage, TheDetectedChordShowsWithTheNotesThatKeysHavePlaced)
{
    click (At::strumMode);
    click (At::chordMode);
    EXPECT_TRUE (driver->findAll<ChordSelectButton>().empty());
    EXPECT_EQ (shownNotes(), strum());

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
        auto chord = round % 3 == 0 ? ChordShape() : i.strumAccess.getChord (5);
        if (round % 3 == 0)
            chord.setAll (random.nextInt (12), random.nextInt (41), random.nextInt (3), -1);
        else
            chord.frets[(size_t) random.nextInt (6)] = random.nextInt (8) - 1;

        chord.recogniseFromFrets();
        i.strumAccess.setChord (5, chord);
        ASSERT_EQ (i.strumAccess.getChord (5).frets, chord.frets) << chord.getName();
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
    EXPECT_NE (fingered, before);
    EXPECT_EQ (shownNotes(), before);
    EXPECT_EQ (at<juce::ComboBox> (At::transpose).getText(), "+0");
}

//==== patterns
TEST_F (StrummerPage, StepsAreDrawnDraggedAndRemoved)
{
    click (At::newPattern);
    EXPECT_EQ (text (At::patternName), "*Default1");

    enter (At::defaultVelocity, "99");
    driver->click (cell (upLane, 6));
    driver->drag (cell (downLane, 0), cell (downLane, 3).translated (0, -10));
    EXPECT_TRUE ((steps() == StrumSteps { { up, 99, 6, 6 }, { down, 109, 0, 3 } }));

    driver->drag (cell (downLane, 1), cell (downLane, 1).translated (0, 50), juce::ModifierKeys::shiftModifier);
    driver->moveTo (cell (downLane, 1));
    EXPECT_EQ (text (At::velocity), "D.Stroke | Vel: 99");

    driver->doubleClick (cell (upLane, 6));
    EXPECT_TRUE ((steps() == StrumSteps { { down, 99, 0, 1 } }));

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

    i.parameters.setParameterValue (Param::patternIndex, 1.0f, true);       // the page hasn't heard of it yet
    driver->dragTo (cell (3, 15));
    driver->release();
    EXPECT_TRUE (steps (0) == first);
    EXPECT_TRUE (steps (1) == second);

    driver->press (cell (0, 7));                 // nor does the page outlast every drag
    page.reset();
    driver->dragTo (cell (0, 9));
}

TEST_F (StrummerPage, WhatIsDrawnWhileItPlaysIsHeardInTime)
{
    click (At::newPattern);
    driver->click (cell (8, 0));
    click (At::play);
    EXPECT_EQ (listen (0.05).size(), 1u);
    EXPECT_FALSE (at (At::newPattern).isEnabled());
    EXPECT_TRUE (at (At::lane (0)).isEnabled());

    const auto step = cell (8, 0).translated (-2, -2);
    const auto isLit = [&] { return driver->takePicture().getPixelAt (step.x, step.y).getGreen() > 128; };
    EXPECT_TRUE (isLit());

    driver->click (cell (9, 8));                 // a second from the start
    EXPECT_EQ (listen (0.9).size(), 0u);
    EXPECT_FALSE (isLit());
    EXPECT_EQ (listen (0.1).size(), 1u);

    EXPECT_FALSE (at (At::tempo).isEnabled());
    click (At::sync);
    enter (At::tempo, "240");
    EXPECT_EQ (text (At::patternInfo), "4/4 | 1/16 | 240");
    EXPECT_EQ (listen (4.0).size(), 8u);

    click (At::play);
    EXPECT_EQ (listen (1.0).size(), 0u);
    EXPECT_TRUE (at (At::newPattern).isEnabled());

    click (At::sync);
    i.parameters.setTempo (333.4, 4, 4);
    i.controller.postEditorUpdate (EditorUpdate::TempoChanged);
    settle();
    EXPECT_EQ (at<juce::Slider> (At::tempo).getValue(), 333.0);
    EXPECT_EQ (i.strumAccess.getPattern (0).tempo, 240);
}

TEST_F (StrummerPage, PatternsAreCopiedSteppedThroughAndDraggedOut)
{
    auto waltz = i.strumAccess.getPattern (2);
    waltz.timeSignature = 1;
    waltz.steps = { { down, 70, 0, 3 } };
    i.strumAccess.setPattern (2, waltz);

    click (At::patternSlot (4));
    click (At::copyPattern);
    user.choose ("3");
    settle();
    EXPECT_TRUE (steps (4) == waltz.steps);
    EXPECT_EQ (text (At::sequenceNumber) + text (At::patternName), "SEQ#5Default3");
    EXPECT_EQ (at<juce::ComboBox> (At::timeSignatureBox).getText(), "3/4");

    driver->drag ({ At::exportPattern.centreX(), At::exportPattern.centreY() }, { 600, 200 });
    EXPECT_EQ (juce::File (user.last().choices[0]).getFileName(), "Default3.mid");
    user.dismiss();

    const auto next = processor->getPresetLibraries().get (PresetKind::StrumPattern).getNextRecord().name;
    click (At::nextPattern);
    EXPECT_EQ (text (At::patternName), next);
    click (At::previousPattern);
    EXPECT_EQ (text (At::patternName), "Default1");

    driver->click (cell (0, 1));
    click (At::loadPattern);
    EXPECT_EQ (user.last().message, TRANS ("PatternUnsavedWarning"));
}

TEST_F (StrummerPage, APatternSoundsInTheRiffAsItDidOnTheGrid)
{
    auto pattern = i.strumAccess.getPattern (0);
    pattern.quantize = 3;                        // sixteen eighths: two bars
    pattern.steps = { { down, 100, 0, 1 }, { up, 70, 2, 2 }, { 74, 40, 4, 5 }, { 71, 90, 12, 15 } };
    i.strumAccess.setPattern (0, pattern);

    click (At::toRiff);
    EXPECT_EQ (user.last().message, TRANS ("IncompatibleTsAndQuantize"));
    user.dismiss();
    EXPECT_EQ (shownBar, -1);

    click (At::play);
    const auto onGrid = listen (3.9);
    click (At::play);
    listen (0.1);

    const auto& riff = i.riffer.getRiff();
    i.riffer.setQuantize (3);
    i.riffer.setNumberOfMeasures (1);
    click (At::toRiff);
    EXPECT_EQ (std::pair (shownBar, riff.getMeasures()), std::pair (0, 2));

    set (Param::riffPlay, 1);
    EXPECT_EQ (listen (3.9), onGrid);
    EXPECT_GT (onGrid.size(), 10u);

    click (At::toRiff);
    EXPECT_EQ (get (Param::riffPlay), 0);
    EXPECT_EQ (std::pair (shownBar, riff.getMeasures()), std::pair (2, 4));

    driver.reset();
    page.reset();                                // the history outlives the window
    i.riffer.getEditCommands().undo();
    EXPECT_EQ (std::pair (riff.getStrumBlocks().size(), riff.getMeasures()), std::pair (size_t { 3 }, 2));
}

//==== the page as a whole
TEST_F (StrummerPage, ALaneButtonPlaysItsStrokeInStrumMode)
{
    const juce::Point<int> lane (At::lane (downLane).centreX(), At::lane (downLane).centreY());
    for (const auto strums : { false, true })
    {
        set (Param::strumToggle, strums);
        listen (0.01);
        driver->press (lane);
        EXPECT_EQ (listen (0.2).size(), strums ? 4u : 0u);
        driver->release();
    }
}

TEST_F (StrummerPage, EveryControlHasItsTextInEveryLanguage)
{
    const auto language = getLanguage();

    for (int index = 0; index < 3; ++index)
    {
        setLanguage (index);
        open();

        for (const auto other : { 0, 1 })
        {
            for (const auto parameter : { Param::chordMode, Param::strumToggle, "S-ADSR Switch"_param })
                set (parameter, other);
            set (Param::sequencerSync, 1 - other);
            set ("S-SEQ Time Sig"_param, 2 + 2 * other);
            set (ChordBank::typeParameter (3), 16);
            EXPECT_EQ (at<QvTextSlider> (At::strumValue (1)).getName(), other ? "Mute Depth" : "Body Resonance");

            for (auto* control : driver->findAll<ParameterBinding>())
            {
                const auto tooltip = dynamic_cast<juce::TooltipClient&> (*control).getTooltip();
                EXPECT_TRUE (tooltip.isNotEmpty() && ! tooltip.endsWith ("C")) << control->getParameterIndex();
            }

            const auto name = juce::String ("strummer-") + languageNames[index] + (other ? "-detect" : "-select");
            driver->savePicture (name);
            driver->savePicture (name + "-150", 1.5f);
        }
    }

    setLanguage (std::max (0, language));
}

//==== browsers and save dialogs
struct StrummerPageOnScreen : StrummerPage
{
    template <typename Window>
    static Window* findWindow()
    {
        auto& desktop = juce::Desktop::getInstance();
        for (int index = 0; index < desktop.getNumComponents(); ++index)
            if (auto* window = dynamic_cast<Window*> (desktop.getComponent (index)); window && window->isVisible())
                return window;
        return nullptr;
    }

    void saveAs (Bounds button, const juce::String& name, const juce::String& key = {})
    {
        click (button);
        auto* dialog = findWindow<PresetSaveDialog>();
        ASSERT_NE (dialog, nullptr);

        PageDriver form (*dialog);
        form.find<juce::Label> (TRANS ("PresetNameLbl")).setText (name, juce::dontSendNotification);
        if (key.isNotEmpty())
            form.select (form.find<juce::ComboBox> (TRANS ("PSKeyBox")), key);
        form.click (form.find<juce::Button> (TRANS ("__save")));
        settle();
    }
};

TEST_F (StrummerPageOnScreen, ASavedBankShowsItsKeyAndKeepsItsChords)
{
    finger (5, 3);
    const auto chord = shownNotes();
    saveAs (At::chordSave, "In D", "D");
    EXPECT_EQ (at<juce::ComboBox> (At::transpose).getText(), "+2");
    EXPECT_EQ (shownNotes(), chord);

    click (At::chordLoad);
    EXPECT_TRUE (user.asked.empty());
    EXPECT_NE (findWindow<QvPresetLoadingWindow>(), nullptr);

    set (Param::chordMode, 1);
    EXPECT_EQ (findWindow<QvPresetLoadingWindow>(), nullptr);
}

TEST_F (StrummerPageOnScreen, APatternIsSavedAsItPlays)
{
    set ("S-SEQ Time Sig"_param, 3);
    set ("S-SEQ Quantize"_param, 3);
    i.parameters.setTempo (97.6, 4, 4);
    driver->click (cell (0, 1));

    saveAs (At::savePattern, "Jig");
    EXPECT_EQ (text (At::patternName) + " " + text (At::patternInfo), "Jig 6/8 | 1/8 | 97");

    click (At::loadPattern);
    EXPECT_NE (findWindow<QvPresetLoadingWindow>(), nullptr);
    page.reset();
    EXPECT_EQ (findWindow<QvPresetLoadingWindow>(), nullptr);
}

}
