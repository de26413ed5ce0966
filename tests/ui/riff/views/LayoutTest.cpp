#include "ViewerBench.h"

namespace norx
{

namespace
{

using Area = juce::Rectangle<int>;

struct RiffViewerLayoutTest : testing::Test, ViewerBench
{
    bool thumbnailShowsANoteAt (int tick)
    {
        pumpMessages();
        const auto picture = driver.takePicture();

        for (int y = 627; y < 653; ++y)
            if (picture.getPixelAt (at (tick, 0).x, y) == juce::Colour (Palette::accent))
                return true;

        return false;
    }
};

}

TEST_F (RiffViewerLayoutTest, PanesComeAndGo)
{
    EXPECT_EQ (getMapArea(), Area (94, 80, 1155, 538));
    EXPECT_EQ (viewer.activeMap().getBottom(), 538) << "the piano roll begins at its lowest notes";
    EXPECT_EQ (driver.findAll<juce::Button>().size(), 2u);

    driver.click ({ 25, 55 });
    driver.click ({ 60, 55 });
    EXPECT_FALSE (settings.riffConnectNotes);
    EXPECT_TRUE (settings.riffNoteInStringColour);

    viewer.setSize (1279, 700);
    EXPECT_EQ (getMapArea(), Area (94, 80, 1155, 538));

    juce::Component pane;
    viewer.setSize (1440, 658);
    viewer.setRightPane (&pane);
    EXPECT_FALSE (pane.isVisible());
    change (settings.riffRightPanelVisible, true);
    change (settings.riffTopPanelVisible, true);
    EXPECT_TRUE (pane.isVisible());
    EXPECT_EQ (pane.getBounds(), Area (1280, 4, 156, 650));
    EXPECT_EQ (getMapArea(), Area (94, 346, 1155, 272));

    change (settings.riffControllerLaneVisible, true);
    EXPECT_EQ (getMapArea().getHeight(), 222);
    viewer.setSize (1440, 800);
    EXPECT_EQ (driver.find<ControllerMap>().getViewport()->getBounds(), Area (94, 600, 1155, 160));
    viewer.setRightPane (nullptr);
}

TEST_F (RiffViewerLayoutTest, TheSplitterLeavesBothPanesTheirLeastHeight)
{
    change (settings.riffControllerLaneVisible, true);
    driver.press ({ 600, 455 });

    for (const auto& [y, laneHeight] : { std::pair (405, 210), { 100, 312 }, { 355, 260 }, { 600, 160 } })
    {
        driver.dragTo ({ 600, y });
        EXPECT_EQ (settings.riffControllerLaneHeight, laneHeight);
        EXPECT_EQ (driver.find<ControllerMap>().getHeight(), laneHeight);
        EXPECT_EQ (getMapArea().getHeight(), 534 - laneHeight);
    }

    driver.release();
}

TEST_F (RiffViewerLayoutTest, TheWheel)
{
    change (settings.riffControllerLaneVisible, true);
    auto& map = viewer.activeMap();
    const auto pointer = at (3840, mapRow);
    const auto fit = context.zoom.get();

    viewer.setPlaying (true);
    driver.wheel (pointer, -0.2f, Keys::ctrlModifier);
    EXPECT_TRUE (context.isFollowingPlayback()) << "nothing has changed";
    driver.wheel (pointer, 0.2f, Keys::ctrlModifier);
    driver.wheel (pointer.withY (500), 0.2f, Keys::ctrlModifier);
    EXPECT_FLOAT_EQ (context.zoom.get(), fit * 1.44f);
    EXPECT_NEAR (at (3840, 0).x, pointer.x, 1);
    EXPECT_FALSE (context.isFollowingPlayback());

    const auto start = map.getPosition();
    driver.wheel (pointer, 0.2f);
    driver.wheel (pointer, -0.2f, Keys::shiftModifier);
    driver.wheel ({ 600, barRow }, -0.2f);

    for (const auto keys : { 0, (int) Keys::shiftModifier, (int) Keys::ctrlModifier })
        driver.wheel (pointer, 0.0f, keys, 0.2f);

    EXPECT_EQ (map.getPosition(), start.translated (-100, 50)) << "sideways is no step";

    const auto point = putPoint (ControllerLane::modulation, 0, 10.0f);
    riff.topSlot = 1;
    viewer.handleCommand (RiffCommand::selectAll);
    driver.wheel (pointer.withY (500), 0.2f);
    EXPECT_EQ (point->value, 11.0f);

    change (settings.riffStringView, true);
    driver.wheel (pointer, 0.2f);
    EXPECT_EQ (viewer.activeMap().getPosition(), juce::Point (start.x - 100, 0));

    for (auto* pane : driver.findAll<QvViewPortContentComponent>())
        EXPECT_EQ (pane->getBounds().getHorizontalRange(), viewer.activeMap().getBounds().getHorizontalRange());
}

TEST_F (RiffViewerLayoutTest, TheHorizontalBarScrollsAndZooms)
{
    const auto fit = context.zoom.get();
    driver.drag ({ 1247, barRow }, { 1247 - 866, barRow });
    EXPECT_NEAR (viewer.activeMap().getWidth(), 4 * 1155, 5);
    EXPECT_EQ (getScroll(), 0);

    driver.click ({ 1000, barRow });
    EXPECT_EQ (getScroll(), 1155);
    driver.drag ({ 500, barRow }, { 600, barRow });
    EXPECT_NEAR (getScroll(), 1555, 1);
    driver.click ({ 150, barRow });
    EXPECT_NEAR (getScroll(), 400, 1);

    driver.find<RiffThumbnailScrollBar>().grabKeyboardFocus();
    driver.pressKey (Key::upKey);
    EXPECT_NEAR (getScroll(), 400 + 1150, 3);
    viewer.scrollToBar (2);
    EXPECT_NEAR (getScroll(), 2310, 3);

    driver.drag ({ 94 + 578, barRow }, { 94 + 289, barRow });       // the start, while the end stays
    EXPECT_NEAR (viewer.activeMap().getWidth(), 2 * 1155, 8);
    EXPECT_NEAR (getScroll(), 578, 8);

    driver.doubleClick ({ 700, barRow });
    EXPECT_EQ (context.zoom.get(), fit) << "as near to 1 as four bars allow";

    setBars (64);
    viewer.riffLoaded();
    EXPECT_EQ (viewer.activeMap().getWidth(), 1155);
    driver.doubleClick ({ 700, barRow });
    EXPECT_EQ (context.zoom.get(), 1.0f);
}

TEST_F (RiffViewerLayoutTest, TheVerticalBarZoomsKeyboardAndRollTogether)
{
    const auto& map = viewer.activeMap();
    const auto& keyboard = driver.find<PianoRollViewLeftPane>();
    const int height = map.getHeight(), thumbTop = 80 - map.getY() * 538 / height;

    driver.drag ({ 1262, thumbTop }, { 1262, thumbTop + 100 });
    EXPECT_GT (map.getHeight(), height);
    EXPECT_EQ (map.getBounds().getVerticalRange(), keyboard.getBounds().getVerticalRange());

    driver.doubleClick ({ 1262, 450 });
    EXPECT_EQ (map.getHeight(), height);
    EXPECT_EQ (map.getBounds().getVerticalRange(), keyboard.getBounds().getVerticalRange());
}

TEST_F (RiffViewerLayoutTest, TheThumbnailFollowsEdits)
{
    const auto add = [this] (int fret, int tick) {
        auto note = riffer.makeToneNoteOnString (tick, 80, 0, fret);
        note->setLength (400);
        commands.beginTransaction ("Add", true);
        commands.addNote (note);
    };

    EXPECT_FALSE (thumbnailShowsANoteAt (200));
    add (0, 0);
    EXPECT_TRUE (thumbnailShowsANoteAt (200));
    add (2, 3700);
    EXPECT_TRUE (thumbnailShowsANoteAt (3750) && thumbnailShowsANoteAt (4000));
    commands.undo();
    EXPECT_FALSE (thumbnailShowsANoteAt (3750) || thumbnailShowsANoteAt (4000));

    juce::Component otherGuitar;
    std::make_unique<RiffViewer> (services, otherGuitar).reset();
    EXPECT_TRUE (commands.redo());
}

TEST_F (RiffViewerLayoutTest, Pictures)
{
    putChord (0, 0, 0, 1920);
    putChord (0, 7, 1920, 3840);
    putNote (0, 0, 0, 480, 80)->articulation = RiffArticulation::palmMute;
    putNote (3, 2, 480, 960, 40)->legato = RiffLegato::slide;
    putNote (5, 0, 1920, 3840, 100);
    putStrum (StrumType::down, 3840, 4320);
    riff.addNote (riffer.makeLegatoNote (0, 80, 960, 1200));
    riff.addNote (riffer.makeFXNote (80, 4, 1440, 1680));
    riffer.setLoopRange ({ 4800, 6720 });
    riffer.setLoopEnabled (true);
    viewer.setSize (1280, 608);
    viewer.riffLoaded();
    driver.wheel ({ 1200, mapRow }, -0.2f);

    for (const bool strings : { false, true })
    {
        for (const bool dark : { true, false })
        {
            change (settings.riffStringView, strings);
            change (settings.riffInDark, dark);
            const auto picture = driver.savePicture (juce::String ("viewer-") + (strings ? "strings" : "piano")
                                                     + (dark ? "-dark" : "-light"));

            EXPECT_EQ (picture.getPixelAt (165, strings ? 360 : 481), juce::Colour (0xffa0175f));
            EXPECT_EQ (picture.getPixelAt (300, 70), juce::Colour (0xff323232));
            EXPECT_EQ (picture.getPixelAt (850, loopRow), juce::Colour (Palette::deepAccent));
            EXPECT_EQ (picture.getPixelAt (1, 300), juce::Colours::black);
        }
    }

    juce::Component pane;
    riff.topSlot = 1;
    putPoint (ControllerLane::modulation, 0, 10.0f);
    putPoint (ControllerLane::modulation, 1920, 100.0f);
    settings.riffRightPanelVisible = settings.riffTopPanelVisible = settings.riffControllerLaneVisible = true;
    settings.riffInDark = true;
    viewer.setSize (1440, 820);
    viewer.setRightPane (&pane);
    change (settings.riffStringView, false);
    driver.wheel (at (0, 400), 0.2f, Keys::ctrlModifier);
    driver.savePicture ("viewer-all-panes");
    viewer.setRightPane (nullptr);
}

}
