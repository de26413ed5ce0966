/*
 * Plays the strummer page by pressing, clicking and setting parameters, then checks the notes that
 * sound, the text on the controls and the windows that open. The tests share the fixture's page,
 * driver and scripted user. Those that need browsers or save dialogs build on
 * StrummerPageOnScreen, which adds the steps for filling in a save dialog.
 */
#include "StrummerPage.h"

#include "base/Language.h"
#include "ui/presets/PresetSaveDialog.h"
#include "ui/presets/browser/QvPresetLoadingWindow.h"

namespace norx
{

TEST_F (StrummerPage, ALaneButtonPlaysItsStrokeInStrumMode)
{
    const juce::Point<int> lane (At::lane (downLane).centreX(), At::lane (downLane).centreY());
    // The same press has to stay silent with the toggle off, so the four events counted with it on
    // come from strum mode.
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
            // One control serves both states, so its name has to change with the switches set
            // above. The name is compared in English in all three languages.
            EXPECT_EQ (at<QvTextSlider> (At::strumValue (1)).getName(), other ? "Mute Depth" : "Body Resonance");

            for (auto* control : driver->findAll<ParameterBinding>())
            {
                const auto tooltip = dynamic_cast<juce::TooltipClient&> (*control).getTooltip();
                EXPECT_TRUE (tooltip.isNotEmpty() && ! tooltip.endsWith ("C")) << control->getParameterIndex();
            }

            const auto name = juce::String ("strummer-") + languages[index].name + (other ? "-detect" : "-select");
            driver->savePicture (name);
            driver->savePicture (name + "-150", 1.5f);
        }
    }

    // The language outlives the test, so the one found at the start is put back, with a negative
    // value raised to 0.
    setLanguage (std::max (0, language));
}

//==== browsers and save dialogs
struct StrummerPageOnScreen : StrummerPage
{
    void saveAs (Bounds button, const juce::String& name, const juce::String& key = {})
    {
        click (button);
        auto* dialog = findWindow<PresetSaveDialog>();
        // A missing dialog ends this helper but not the test that called it, which goes on to its
        // own checks.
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
    // D lies two semitones above C, hence +2, while the notes shown must stay those fingered
    // before saving.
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
    // The tempo of 97.6 is shown cut to 97, not rounded to 98.
    EXPECT_EQ (text (At::patternName) + " " + text (At::patternInfo), "Jig 6/8 | 1/8 | 97");

    click (At::loadPattern);
    EXPECT_NE (findWindow<QvPresetLoadingWindow>(), nullptr);
    // The browser may not outlive the page that opened it.
    page.reset();
    EXPECT_EQ (findWindow<QvPresetLoadingWindow>(), nullptr);
}

}
