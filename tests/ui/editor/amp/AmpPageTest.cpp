#include "support/InstalledInstrument.h"
#include "support/ui/PageDriver.h"
#include "ui/editor/amp/AmpHead.h"
#include "ui/editor/amp/QvAmpPanel.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/Labels.h"

namespace norx
{

namespace
{

namespace at = CabinetBounds;

constexpr int model = "AMP-Type-Index"_param, cabinet = "AMP-Cabinet Type Index"_param;
constexpr juce::Point<int> leftArrow { 66, 319 }, nextAmp { 1214, 319 }, nextCabinet { 883, 319 };

juce::Point<int> centre (Bounds bounds) { return { bounds.centreX(), bounds.centreY() }; }

struct AmpPage : testing::Test, InstalledInstrument
{
    AmpPage() : InstalledInstrument (endlessGuitar())
    {
        // Whatever sound the instrument starts with, the tests begin at the parameters' own defaults.
        for (const auto& row : parameterTable)
            if (const std::string_view name (row.name); name.starts_with ("AMP-") || name.starts_with ("FX-"))
                parameters().setParameterValue (row.index, row.defaultValue, false);

        parameters().setEditorOpen (true);
        parameters().settings.animationDisabled = true;
        open();
    }

    void open()
    {
        driver.reset();
        page.reset();

        const AmpPageContext context {
            parameters(), { &parameters(), nullptr }, { amp, amp.mic1, amp.mic2, amp.room, amp.direct }, editorState
        };
        page.emplace (context, std::make_unique<juce::Component>());
        driver.emplace (*page);
    }

    float value (int index) { return parameters()[index].getValue(); }
    void showCabinet() { driver->click ({ 1247, 24 }); }
    void dragUp (juce::Point<int> from, int distance) { driver->drag (from, from.translated (0, -distance)); }

    void setFromOutside (int index, float newValue)
    {
        parameters().setParameterValue (index, newValue, true);
        parameters().deliverPendingChanges();
        pumpMessages();
    }

    void type (const juce::String& text)
    {
        driver->click (driver->find<ValueLabel>());
        driver->type (text);
        driver->pressKey (juce::KeyPress::returnKey);
    }

    juce::String getShownHeads()
    {
        juce::StringArray names;
        for (auto* head : driver->findAll<AmpHead>())
            names.add (head->getName());
        return names.joinIntoString ("+");
    }

    bool showsText (const juce::String& text)
    {
        const auto labels = driver->findAll<QvSimpleLabel>();
        return std::any_of (labels.begin(), labels.end(), [&] (auto* label) { return label->getText() == text; });
    }

    QvGuitarAmpModule& amp = processor->getInstrument().ampSection;
    EditorState editorState;
    std::optional<QvAmpPanel> page;
    std::optional<PageDriver> driver;
};

}

TEST_F (AmpPage, EveryControlOfEveryFaceplateMovesItsOwnParameterAndNoOther)
{
    constexpr int firstHidden = "AMP-57D-PreODType"_param;      // the router sets these along with the others
    std::set<int> reached;

    for (int index = 0; index < 7; ++index, driver->click (nextAmp))
    {
        driver->savePicture ("amp-head-" + juce::String (index), 1.5f);

        for (auto* control : driver->find<AmpHead>().getChildren())
        {
            const auto* binding = dynamic_cast<ParameterBinding*> (control);
            const auto* channel = dynamic_cast<QvRadioButton*> (control);

            if (binding == nullptr || (channel != nullptr && channel->getToggleState()))
                continue;

            std::vector<float> before;
            for (int i = 0; i < firstHidden; ++i)
                before.push_back (value (i));

            const auto own = binding->getParameterIndex();
            EXPECT_TRUE (dynamic_cast<juce::SettableTooltipClient&> (*control).getTooltip().isNotEmpty())
                << parameters()[own].name;

            if (dynamic_cast<QvKnob*> (control) != nullptr)
                dragUp (driver->centreOf (*control), value (own) < parameters()[own].maxValue ? 60 : -60);
            else
                driver->click (*control);

            for (int i = 0; i < firstHidden; ++i)
                EXPECT_EQ (value (i) != before[(size_t) i], i == own) << parameters()[own].name << " and " << i;

            reached.insert (own);
        }
    }

    for (int index = "AMP-57D-Tone"_param; index <= "AMP-Double-Ch1-Mode"_param; ++index)
        EXPECT_TRUE (reached.contains (index)) << parameters()[index].name;
}

TEST_F (AmpPage, AChosenAmplifierBringsItsCabinetAndOneFromAPresetDoesNot)
{
    driver->click (leftArrow);
    EXPECT_EQ (getShownHeads(), "Metal Double");
    EXPECT_EQ (std::pair (value (model), value (cabinet)), std::pair (6.0f, 7.0f));
    EXPECT_TRUE (driver->find<QvRadioButton> ("Metal Double").getToggleState());

    driver->click (nextAmp);
    EXPECT_EQ (std::pair (value (model), value (cabinet)), std::pair (0.0f, 0.0f));

    setFromOutside (model, 5);
    EXPECT_EQ (getShownHeads(), "Metal Treble");
    EXPECT_EQ (value (cabinet), 0.0f);

    driver->click (driver->find<QvRadioButton> ("Metal Treble"));
    EXPECT_EQ (value (cabinet), 6.0f);
    showCabinet();
    EXPECT_TRUE (showsText ("Ro"));
}

TEST_F (AmpPage, ASlideEndsWithOneFaceplateInItsPlaceWhateverInterruptsIt)
{
    const auto restsOn = [this] (const juce::String& name) {
        return waitUntil ([&] { return getShownHeads() == name && driver->find<AmpHead>().getX() == 106; });
    };

    parameters().settings.animationDisabled = false;
    driver->find<QvRadioButton> ("Jazz 120").setToggleState (true, juce::sendNotificationSync);
    EXPECT_EQ (driver->find<AmpHead> ("Jazz 120").getX(), 1280);

    driver->click (nextAmp);
    driver->click (leftArrow);
    EXPECT_TRUE (restsOn ("Jazz 120"));

    driver->click (nextAmp);
    setFromOutside (model, 3);
    EXPECT_TRUE (restsOn ("Jazz 120"));

    driver->click (nextAmp);        // the page goes while it slides
}

TEST_F (AmpPage, KeepsOnlyThePicturesThatAreShownOrLieNextToThem)
{
    const auto holds = [] (const std::vector<int>& expected) {
        return waitUntil ([&] {
            std::vector<int> held;
            for (const auto& table : getAmpHeadTables())
                if (getCachedImage (table.faceplate).getReferenceCount() > 2)       // the cache's and this one
                    held.push_back ((int) (&table - getAmpHeadTables().data()));
            return held == expected;
        });
    };

    EXPECT_TRUE (holds ({ 0, 1, 6 }));
    setFromOutside (model, 3);
    EXPECT_TRUE (holds ({ 2, 3, 4 }));
    driver->takePicture();
    driver->click (nextAmp);
    driver->takePicture();
    EXPECT_TRUE (holds ({ 3, 4, 5 }));

    page->setVisible (false);
    EXPECT_TRUE (holds ({ 4 }));
    driver.reset();
    page.reset();
    EXPECT_TRUE (holds ({}));
}

TEST_F (AmpPage, LampsFollowPowerAndChannel)
{
    const auto getLitLamps = [this] {
        std::vector<int> places;
        for (auto* lamp : driver->findAll<QvStateIndicator>())
            if (lamp->isOn())
                places.push_back (lamp->getX());
        return places;
    };

    setFromOutside (model, 5);
    EXPECT_EQ (getLitLamps(), (std::vector { 122, 517 }));

    driver->click ({ 106 + 942, 111 + 314 });
    driver->click ({ 408, 615 });
    EXPECT_EQ (value ("AMP-Triple-ChannelIndex"_param), 0.0f);
    EXPECT_EQ (getLitLamps(), (std::vector { 935 }));
}

TEST_F (AmpPage, TheValueLabelShowsAndSetsTheKnobTouchedLast)
{
    auto& label = driver->find<ValueLabel>();
    EXPECT_EQ (label.getText(), "VALUE");

    driver->click (*driver->findAll<QvKnob>()[1]);
    EXPECT_EQ (label.getText(), "3.5");
    type ("7.2");
    type ("13");
    EXPECT_FLOAT_EQ (value ("AMP-57D-Gain"_param), 7.2f);

    driver->click (nextAmp);
    EXPECT_EQ (label.getText(), "VALUE") << "the knob belongs to the amplifier before";
    driver->click (label);
    EXPECT_FALSE (label.isBeingEdited());
    driver->click (*driver->findAll<QvKnob>()[0]);
    EXPECT_NE (label.getText(), "VALUE");

    showCabinet();
    EXPECT_EQ (label.getText(), "VALUE");
    const auto delayKnob = centre (at::knob (CabinetMixer::direct));
    driver->press (delayKnob);
    driver->dragTo (delayKnob.translated (0, -40));
    EXPECT_EQ (label.getText(), "2.0ms");
    EXPECT_EQ (value ("AMP-Cabinet DI Delay"_param), 0.0f);
    driver->release();
    EXPECT_FLOAT_EQ (value ("AMP-Cabinet DI Delay"_param), 2.0f);

    type ("0.7");
    EXPECT_FLOAT_EQ (value ("AMP-Cabinet DI Delay"_param), 0.7f);
    driver->click (label);
    driver->savePicture ("amp-typing");
}

TEST_F (AmpPage, CabinetAndMicrophonesAreChosenAndTheViewIsRemembered)
{
    showCabinet();
    open();

    driver->click (leftArrow);
    EXPECT_EQ (value (cabinet), 7.0f);
    EXPECT_TRUE (showsText ("Ri"));
    driver->click (nextCabinet);
    EXPECT_EQ (value (cabinet), 0.0f);

    const auto selectors = driver->findAll<QvComboBoxV1>();
    EXPECT_EQ (selectors[0]->getItemText (2), "Dyn609");
    driver->select (*selectors[0], "Con87");
    driver->select (*selectors[2], "4x12-Ro");
    setFromOutside ("AMP-Cabinet Mic2 Index"_param, 5);

    EXPECT_EQ (std::pair (value ("AMP-Cabinet Mic1 Index"_param), value (cabinet)), std::pair (2.0f, 6.0f));
    EXPECT_TRUE (showsText ("Con87") && showsText ("Dyn609") && showsText ("Ro"));

    const auto microphones = driver->findAll<juce::ImageComponent>();
    EXPECT_EQ (microphones[0]->getImage(), getCachedImage (BinaryData::MicU87La_png));
    EXPECT_EQ (microphones[1]->getImage(), getCachedImage (BinaryData::Mic609Ra_png));

    for (int index = 0; index < 8; ++index)
    {
        setFromOutside (cabinet, (float) index);
        setFromOutside ("AMP-Cabinet Mic1 Index"_param, (float) index);
        setFromOutside ("AMP-Cabinet Mic2 Index"_param, (float) (7 - index));
        driver->savePicture ("amp-cabinet-" + juce::String (index));
    }
}

TEST_F (AmpPage, LinkedFadersMoveTogether)
{
    const auto getGains = [this] {
        std::vector<int> percents;
        for (int channel = 0; channel < at::numChannels; ++channel)
            percents.push_back (juce::roundToInt (100 * value ("AMP-Cabinet Mic1 Gain"_param + channel)));
        return percents;
    };

    showCabinet();
    driver->click (centre (at::link (0)));
    driver->click (centre (at::link (2)));

    // clang-format off
    const struct { Bounds dragged; std::vector<int> gains; } steps[] =
    {
        { at::fader (0), { 120, 100, 95, 50, 100 } },
        { at::fader (2), { 140, 100, 115, 50, 100 } },
        { at::fader (1), { 140, 120, 115, 50, 100 } },
        { at::fader (4), { 140, 120, 115, 50, 120 } },
        { at::knob (0),  { 140, 120, 115, 50, 120 } }
    };
    // clang-format on

    for (const auto& step : steps)
    {
        dragUp (centre (step.dragged), 10);
        EXPECT_EQ (getGains(), step.gains);
    }

    driver->click (centre (at::fader (0)));
    driver->click (driver->find<ValueLabel>());
    setFromOutside ("AMP-Cabinet Mic1 Gain"_param, value ("AMP-Cabinet Mic1 Gain"_param)); // doesn't end the typing
    driver->type ("0.1");
    driver->pressKey (juce::KeyPress::returnKey);
    EXPECT_EQ (getGains(), (std::vector { 10, 120, 115, 50, 120 }));
}

TEST_F (AmpPage, OnlyWhatIsOnTheScreenIsMeasured)
{
    const auto isMeasured = [this] { return std::pair (amp.isMetering(), amp.direct.isMetering()); };

    EXPECT_EQ (isMeasured(), std::pair (true, false));
    showCabinet();
    EXPECT_EQ (isMeasured(), std::pair (true, true));

    page->setVisible (false);
    EXPECT_EQ (isMeasured(), std::pair (false, false));
    page->setVisible (true);

    setFromOutside ("AMP-Enabled"_param, -1);
    EXPECT_EQ (isMeasured(), std::pair (false, false));
    driver->click ({ 408, 615 });
    EXPECT_EQ (isMeasured(), std::pair (true, true));

    driver.reset();
    page.reset();
    EXPECT_EQ (isMeasured(), std::pair (false, false));
}

TEST_F (AmpPage, MetersShowTheLevelsOfTheirOwnChannels)
{
    showCabinet();

    const std::vector<float> quiet (2000, 0.01f), loud (2000, 0.1f);
    const float* const sides[] = { loud.data(), quiet.data() };
    const auto meters = driver->findAll<FXMeter>(); // five strips, input, output

    const auto getLitLength = [] (FXMeter& meter, int x) {
        const auto picture = meter.createComponentSnapshot (meter.getLocalBounds());
        int lit = 0;
        for (int y = 0; y < picture.getHeight(); ++y)
            lit += picture.getPixelAt (x, y).isTransparent() ? 0 : 1;
        return lit;
    };

    AmpHistory* const histories[] = { &amp.mic1, &amp.mic2, &amp.room, &amp.direct, &amp };

    for (size_t channel = 0; channel < std::size (histories); ++channel)
    {
        EXPECT_EQ (getLitLength (*meters[channel], 1), 0);
        histories[channel]->measureStereo (AmpHistory::Set::output, 2000, sides);
        ASSERT_TRUE (waitUntil ([&] { return getLitLength (*meters[channel], 1) > 0; }));

        // -20 and -40 dB on a scale of 60.
        EXPECT_NEAR (getLitLength (*meters[channel], 1), 129 * 2 / 3, 2);
        EXPECT_NEAR (getLitLength (*meters[channel], 41), 129 / 3, 2);
    }

    // The output is then the section's own.
    setFromOutside ("FX-Reverb-Toggle"_param, -1);
    setFromOutside ("M-Master Vol"_param, 1);

    // A channel that is muted, or the side that one is panned away from, keeps no old level.
    driver->click (centre (at::mute (CabinetMixer::room)));
    driver->click (centre (at::mute (CabinetMixer::direct)));
    dragUp (centre (at::knob (CabinetMixer::mic1)), -100);

    render (44100, noteOn (52));
    float heard = 0.0f, shown = AmpHistory::restingDb;

    for (int block = 0; block < 40; ++block)
    {
        for (const auto sample : render (441))
            heard = std::max (heard, std::abs (sample));

        shown = std::max (shown, amp.getLevel (AmpHistory::Set::output, 0));
    }

    EXPECT_NEAR (shown, juce::Decibels::gainToDecibels (heard), 0.5f);
    ASSERT_TRUE (waitUntil ([&] { return getLitLength (*meters[CabinetMixer::room], 1) == 0; }));
    EXPECT_EQ (getLitLength (*meters[CabinetMixer::direct], 1), 0);
    EXPECT_EQ (getLitLength (*meters[CabinetMixer::mic1], 41), 0);
    EXPECT_GT (getLitLength (*meters[CabinetMixer::mic1], 1), 0);
    driver->savePicture ("amp-playing", 1.5f);

    driver->click ({ 408, 615 });
    EXPECT_EQ (getLitLength (*meters[0], 1), 0);
}

}
