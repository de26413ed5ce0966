/*
 * These tests draw the display controls into pictures and count or compare pixels, so they check
 * what a user would see and not how a control stores its values. Mouse input goes through
 * PageDriver, in coordinates of the component the driver was given. Where a result comes by
 * message or animation, the test pumps messages or waits for it before looking. The final sheet
 * puts the parts side by side, takes a picture at rest and holds later pictures against it.
 */
#include "support/ui/PageDriver.h"
#include "ui/kit/displays/Indicators.h"
#include "ui/kit/displays/Meters.h"
#include "ui/kit/displays/QvFretBoardV4.h"
#include "ui/kit/displays/QvPeakMeterV4.h"
#include "ui/kit/displays/QvSpinner.h"

#include <gtest/gtest.h>

namespace norx
{

namespace
{

// Renders only the given rectangle and counts the pixels that are not fully transparent. With a
// rectangle one pixel wide or high this is the length of the bar that crosses it, provided the
// component paints no background there.
int countPainted (juce::Component& component, juce::Rectangle<int> line)
{
    const auto picture = component.createComponentSnapshot (line);
    int count = 0;

    for (int y = 0; y < picture.getHeight(); ++y)
        for (int x = 0; x < picture.getWidth(); ++x)
            count += picture.getPixelAt (x, y).getAlpha() > 0 ? 1 : 0;

    return count;
}

}

TEST (Meters, BarsAreAsLongAsTheirLevels)
{
    FXMeter upright ({ BinaryData::Meter02_png, { 0, 0, 24, 225 } });
    FXMeterH lying ({ BinaryData::AmpMeter01_png, { 0, 0, 153, 26 } });

    // A level of -30 lights half of either meter, 113 of 225 rows and 76 of 153 columns. Levels at
    // or below -60 light nothing, 6 fills the bar without running past it, and NAN must count as
    // silence.
    for (const auto& [level, height, length] :
         { std::tuple (-70.0f, 0, 0), { -60.0f, 0, 0 }, { -30.0f, 113, 76 }, { 6.0f, 225, 153 }, { NAN, 0, 0 } })
    {
        // The two meters get their arguments in opposite order, so one test covers both channels:
        // the upright bar under test is the second one at x 19, the lying bar is the first one at
        // y 6. The other channel stays at -60 and must remain empty.
        upright.setValues (-60.0f, level);
        lying.setValues (level, -60.0f);
        EXPECT_EQ (countPainted (upright, { 19, 0, 1, 225 }), height) << level;
        EXPECT_EQ (countPainted (upright, { 5, 0, 1, 225 }), 0);
        EXPECT_EQ (countPainted (lying, { 0, 6, 153, 1 }), length) << level;
        EXPECT_EQ (countPainted (lying, { 0, 20, 153, 1 }), 0);
    }

    // Without litImage the picture covers the part that is not lit. At -30 the lower 113 rows are
    // lit and stay bare, which leaves 225 - 113 = 112 painted rows at the top. The second channel
    // is at 0 and adds nothing to the lower area.
    upright.litImage = false;
    upright.setValues (-30.0f, 0.0f);
    EXPECT_EQ (countPainted (upright, { 5, 0, 1, 112 }), 112);
    EXPECT_EQ (countPainted (upright, { 5, 112, 19, 113 }), 0);
}

TEST (Meters, ThePeakMeterLightsFromGreenToRed)
{
    float level = 0.0f;
    QvPeakMeterV4 meter ([&] (int channel) { return channel == 1 ? level : 0.0f; }, {});
    EXPECT_EQ (meter.getBounds(), juce::Rectangle (30, 97));

    // Each lamp colour becomes a letter, so that a whole column reads as a string. The lookup uses
    // at(), which throws for a colour not listed here and so fails the test.
    const std::map<juce::uint32, char> letters {
        { 0xff585b5c, '.' }, { 0xff039a50, 'g' }, { 0xffdaa503, 'a' }, { 0xffd93a03, 'r' }
    };

    // The gains are linear and count by their size, not their sign: -0.0317 is about -30 dB and
    // lights 7 of 13 lamps. 0.001 is -60 dB and lights none, 2.0 lights them all. As 0.001 follows
    // directly on 2.0, the meter has to drop in one step, with no slow fall.
    for (const auto& [gain, expected] : { std::pair (2.0f, "gggggggggaaar"),
                                          { 0.001f, "............." },
                                          { -0.0317f, "ggggggg......" },
                                          { 0.9f, "gggggggggaaa." } })
    {
        level = gain;
        // Calling the timer's function by hand makes the meter fetch the level now, so the test
        // doesn't depend on elapsed time.
        meter.timerCallback();
        const auto picture = meter.createComponentSnapshot (meter.getLocalBounds());
        std::string shown;

        // Samples one pixel in each 8 pixel step from y 96 up to y 0, 13 in all, so the string
        // starts with the lowest lamp.
        for (int y = 96; y >= 0; y -= 8)
            shown += letters.at (picture.getPixelAt (20, y).getARGB());

        EXPECT_EQ (shown, expected);
        // The lamps at x 5 belong to the channel whose level is always 0 here, so even the lowest
        // stays dark.
        EXPECT_EQ (letters.at (picture.getPixelAt (5, 96).getARGB()), '.');
    }
}

TEST (Indicators, StarsTellOnlyWhatTheUserChanged)
{
    struct Counter : juce::ChangeListener
    {
        void changeListenerCallback (juce::ChangeBroadcaster*) override { ++count; }
        int count = 0;
    } changes;

    QvStarsV4 stars;
    stars.addChangeListener (&changes);
    PageDriver driver (stars);

    // Neither a right click before there is a rating nor a rating set by code may notify the
    // listeners. The 9 also shows that ratings are held to at most 5.
    driver.rightClick ({ 10, 10 });
    stars.setRating (9);
    EXPECT_EQ (stars.getRating(), 5);
    // Change messages can arrive through the message loop. Without pumping it, a wrongly sent one
    // would still be waiting and the count of 0 would prove nothing.
    pumpMessages();
    EXPECT_EQ (changes.count, 0);

    // The rating follows the mouse while it is dragged, so the place of the release decides: x 30
    // lies on the third star.
    driver.drag ({ 60, 10 }, { 30, 10 });
    EXPECT_EQ (stars.getRating(), 3);
    EXPECT_GT (changes.count, 0);

    driver.drag ({ 60, 10 }, { 62, 10 }, juce::ModifierKeys::altModifier);      // an unsteady hand still clears
    EXPECT_EQ (stars.getRating(), 0);

    for (const auto& [x, rating] : { std::pair (2, 1), { 50, 4 }, { 72, 5 }, { 31, 3 } })
    {
        driver.click ({ x, 10 });
        EXPECT_EQ (stars.getRating(), rating);
    }
    driver.rightClick ({ 50, 10 });
    EXPECT_EQ (stars.getRating(), 0);

    driver.drag ({ 47, 10 }, { 52, 10 }); // the framework calls neither this nor a slow press a click
    EXPECT_EQ (stars.getRating(), 4);
}

TEST (Indicators, APointHandsTheMouseToItsParent)
{
    struct Graph : juce::Component
    {
        // The position is read as relative to the graph. An event that kept the point's own
        // coordinates would move the point somewhere else than to 150, 30.
        void mouseDrag (const juce::MouseEvent& e) override { point.setCentrePosition (e.getPosition()); }
        FXRoundPoint point { getFxEditorImages()[0] };
    } graph;

    graph.setSize (200, 100);
    graph.addAndMakeVisible (graph.point);
    graph.point.setCentrePosition (50, 50);

    PageDriver (graph).drag ({ 50, 50 }, { 150, 30 });
    EXPECT_EQ (graph.point.getBounds().getCentre(), juce::Point (150, 30));
}

TEST (IndicatorsOnScreen, TheSpinnerLeavesATrailAndMayGoInTheMiddleOfIt)
{
    juce::Component page;
    auto spinner = std::make_unique<QvSpinner> (false);
    page.setSize (80, 80);
    spinner->setSize (80, 80);
    page.addAndMakeVisible (*spinner);
    const PageDriver driver (page);

    // Deleting the spinner only makes sense as a test once more than one child exists, because
    // then the trail is under way.
    EXPECT_TRUE (waitUntil ([&] { return spinner->getNumChildComponents() > 1; }));
    driver.savePicture ("spinner", 2.0f);
    // The desktop's animator may still be busy with the trail at this moment. It must come to rest
    // by itself after the components are gone.
    spinner.reset();
    EXPECT_TRUE (waitUntil ([] { return ! juce::Desktop::getInstance().getAnimator().isAnimating(); }));
}

TEST (FretBoard, ReleasesExactlyWhatItStarted)
{
    // Column i reaches from left[i] to right[i] in the page's coordinates, not the board's.
    // Columns 0 and 1 touch at 120, while 140 to 145 belongs to no column.
    static constexpr int left[] { 100, 120, 145 }, right[] { 120, 140, 165 };
    // Seven edges enclose six strings, which are numbered from the bottom. A press at y 85 falls
    // between the edges 80 and 90, the fourth row from the top, and so plays string 2.
    static constexpr int edges[7][3] { { 50, 50, 50 }, { 60, 60, 60 },    { 70, 70, 70 },   { 80, 80, 80 },
                                       { 90, 90, 90 }, { 100, 100, 100 }, { 110, 110, 110 } };
    juce::StringArray log;

    struct Listener : juce::ActionListener
    {
        void actionListenerCallback (const juce::String& message) override { heard.add (message); }
        juce::StringArray heard;
    } listener;

    juce::Component page;
    page.setSize (200, 150);
    auto board = std::make_unique<QvFretBoardV4> (
        ControlSpec { .bounds = { 90, 40, 100, 100 } },
        QvFretBoardV4::Geometry {
            left, right, { edges[0], edges[1], edges[2], edges[3], edges[4], edges[5], edges[6] } },
        [&] (const QvVoiceCommand& command) {
            log.add ((command.type == VoiceCommandType::StartNote ? "+" : "-") + juce::String (command.string) + ":"
                     + juce::String (command.fret));
        });
    page.addAndMakeVisible (*board);
    board->addActionListener (&listener);
    // Frets are counted from this column: with 1, a press in column 1 is fret 0 and column 0 is
    // out of play.
    board->setFirstFretColumn (1);
    PageDriver driver (page);

    driver.click ({ 110, 55 });         // behind the capo
    driver.click ({ 142, 55 });         // between two columns
    EXPECT_TRUE (log.isEmpty());

    driver.press ({ 125, 85 });
    // This move stays within the same string and column, so it must add nothing to the log.
    driver.dragTo ({ 130, 88 });
    driver.dragTo ({ 150, 75 }, 1);
    // Column 2 was fret 1 when its note began and would now be fret 2. The stop must still name
    // 3:1, or the note that was started would go on sounding.
    board->setFirstFretColumn (0);      // the capo moves under the finger
    driver.release();
    driver.press ({ 110, 105 });
    // The mouse is still down here, so deleting the board has to stop the note itself.
    board.reset();

    EXPECT_EQ (log.joinIntoString (" "), "+2:0 -2:0 +3:1 -3:1 +0:0 -0:0");
    // Action listeners hear of the two presses only. The note reached by dragging, 3:1, goes to
    // the command callback alone.
    EXPECT_EQ (listener.heard.joinIntoString (" "), "2:0 0:0");
}

TEST (Displays, Sheet)
{
    using namespace BinaryData;

    struct Sheet : juce::Component
    {
        void paint (juce::Graphics& g) override
        {
            g.fillAll (juce::Colour (0xff282828));
            g.setColour (juce::Colours::white);
            g.fillRect (420, 0, 280, 180);
            QvFretBoardV4::drawLargeMarker (g, { 220.0f, 150.0f });
            QvFretBoardV4::drawSmallMarker (g, { 250.0f, 156.0f });
        }

        juce::OwnedArray<juce::Component> parts;
    } sheet;

    // The sheet takes ownership of the part, and the reference keeps the part's own type so that
    // the caller can go on to set it up. Only the position is set here; parts without a size of
    // their own need a setSize() afterwards.
    const auto add = [&] (auto* part, int x, int y) -> auto& {
        sheet.addAndMakeVisible (sheet.parts.add (part));
        part->setTopLeftPosition (x, y);
        return *part;
    };

    for (int x = 10; const auto picture : { Meter02_png, Meter03_png, Meter04_png })
        add (new FXMeter ({ picture, { 0, 0, 22, 225 } }), std::exchange (x, x + 30), 10).setValues (0.0f, -20.0f);

    add (new FXMeterHOpaque ({ AmpMeter01_png, { 0, 0, 153, 26 } }, getCachedImage (AMPNavigationBG01_png)), 160, 10)
        .setValues (0.0f, -20.0f);
    // The timer's function is called once so that the meter has read its levels before the picture
    // is taken.
    add (new QvPeakMeterV4 ([] (int channel) { return channel == 0 ? 1.0f : 0.1f; }, {}), 110, 10).timerCallback();
    add (new QvSpinner (false), 160, 50).setSize (80, 80);
    add (new QvSpinner (true), 260, 50).setSize (80, 80);
    add (new FXRoundPoint (getFxEditorImages()[0]), 160, 150);
    add (new FXRoundPoint (getFxEditorImages()[0]), 185, 150).setSelected (true);
    add (new QvSimpleImageComponent ({ RiffIconVel_png }), 280, 147);

    for (int rating = 0; rating <= 5; ++rating)
        add (new QvStarsV4(), 430, 10 + 26 * rating).setRating (rating);

    auto& circle = add (new QvCircleV4 (RiffDiceChordBG_png, RiffDiceNote_png, 12), 530, 10);
    auto& string = add (new QvString ({ NORXStr1_png, { 0, 0, 862, 23 } }), 110, 200);
    sheet.setSize (700, 245);
    const PageDriver driver (sheet);
    // The reference for hasChanged(). It has to be taken before a segment is lit or the string
    // vibrates.
    const auto still = driver.takePicture();

    const auto hasChanged = [&] (const juce::Component& part) {
        const auto now = driver.takePicture();
        // The string is 862 wide and starts at x 110, so it runs past the sheet's 700. Clipping
        // the area keeps the comparison inside the picture.
        const auto area = part.getBounds().getIntersection (sheet.getLocalBounds());

        for (int y = area.getY(); y < area.getBottom(); ++y)
            for (int x = area.getX(); x < area.getRight(); ++x)
                if (now.getPixelAt (x, y) != still.getPixelAt (x, y))
                    return true;

        return false;
    };

    for (const auto segment : { 0, 4, 7 })
        circle.lightSegment (segment);

    string.setVibrating (true);
    // The vibration needs time to show, so this waits for it. The segments lit above are then
    // expected in the same state of the sheet.
    EXPECT_TRUE (waitUntil ([&] { return hasChanged (string); }));
    EXPECT_TRUE (hasChanged (circle));
    driver.savePicture ("displays");
    driver.savePicture ("displays-200", 2.0f);

    string.setVibrating (false);
    circle.clearSegments();
    // No waiting here: both parts must look exactly as in the first picture as soon as they are
    // switched off.
    EXPECT_FALSE (hasChanged (string));
    EXPECT_FALSE (hasChanged (circle));
}

}
