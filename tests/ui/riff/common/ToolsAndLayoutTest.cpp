/*
 * Checks what the panes of the riff editor share: the choice of tool, zoom limits, grid marks,
 * painting, the marquee, gestures and icons. Most tests set a state and ask for the result
 * directly. The pane test instead sends pointer input through the driver into a small pane, which
 * draws the grid and the marquee and records the ticks it was asked to paint.
 */
#include "ui/riff/RiffBench.h"
#include "ui/riff/common/DragToSelectFeature.h"
#include "ui/riff/common/EditorImageSet.h"
#include "ui/riff/common/RiffHorizontalComponent.h"

namespace norx
{

namespace
{

/** The least that a pane is. */
struct Pane : QvViewPortContentComponent, RiffHorizontalComponent, DragToSelectFeature
{
    explicit Pane (RiffEditorContext& shared) : RiffHorizontalComponent (shared), DragToSelectFeature (this) {}

    void mouseEnter (const juce::MouseEvent& e) override { context.setModifierKeys (e.mods); }
    void mouseDrag (const juce::MouseEvent& e) override { dragMarquee (e.getMouseDownPosition(), e.getPosition()); }
    void mouseUp (const juce::MouseEvent&) override { clearMarquee(); }

    void paint (juce::Graphics& g) override
    {
        painted = getTicksToPaint (g);
        g.fillAll (context.getColours().ground);
        paintGridLines (g, context.getColours());
        drawMarquee (g);
    }

    TickRange painted;
};

}

struct RiffEditorBasics : testing::Test, RiffBench
{
};

// A forced Select still gives way to keys and hover: Alt draws on empty ground but copies on a
// chord block, and Ctrl with Shift drags the length at a note's last edge. A forced Erase stays
// Erase under Alt and Ctrl.
TEST_F (RiffEditorBasics, KeysHoverAndForceChooseTheTool)
{
    using enum EditTool;
    const NotePtr note = putNote (0, 0, 0, 480);
    const auto strum = putStrum (StrumType::down, 0, 480), noise = putStrum (StrumType::strokeNoise, 960, 1200);

    // clang-format off
    const struct { EditTool forced; int keys; NoteEditToolManager::Hover hover; EditTool expected; } cases[] = {
        { Select, alt, {}, Draw },
        { Select, alt, { .chordBlock = putChord (0, 0, 0, 480) }, CopyMove },
        { Select, alt | ctrl, {}, Split },
        { Select, alt | shift, { note }, Select },
        { Select, 0, { note }, Select },
        { Select, shift, { note, Edge::last }, Select },
        { Select, ctrl | shift, { note, Edge::last }, LengthDrag },
        { Select, 0, { nullptr, Edge::none, strum, Edge::first, Edge::last }, StringRangeDrag },
        { Select, 0, { nullptr, Edge::none, noise, Edge::first, Edge::last }, LengthDrag },
        { Draw, 0, { note }, LengthDrag },
        { Erase, alt | ctrl, { note, Edge::first }, Erase },
        { Move, 0, {}, Select } };
    // clang-format on

    for (const auto& row : cases)
    {
        // All three are set for each row, since the rows share one context and would otherwise
        // inherit from the row before.
        context.setForcedTool (row.forced);
        context.setModifierKeys (row.keys);
        context.noteTools.setHover (row.hover);
        EXPECT_EQ (context.noteTools.getCurrentTool(), row.expected) << "row " << &row - cases;
    }

    // The edges of a short note leave its middle half free.
    const std::tuple<float, float, Edge> edges[] = { { 10, 50, Edge::first }, { 11, 50, Edge::none },
                                                     { 40, 50, Edge::last },  { -10, 50, Edge::first },
                                                     { 3, 12, Edge::first },  { 4, 12, Edge::none },
                                                     { 6, 12, Edge::none },   { 9, 12, Edge::last },
                                                     { 0, 0, Edge::last } };

    // The rows fit an edge of a quarter of the width, 10 pixels at most: a width of 12 gives 3, so
    // 3 is on the edge and 4 is not, while 50 would give 12.5 and stops at 10. A width of 0 gives
    // the last edge.
    for (const auto& [position, width, edge] : edges)
        EXPECT_EQ (findNearEdge (position, 0, width), edge) << position << " of " << width;
}

TEST_F (RiffEditorBasics, AMoveIsFinishedBeforeItsToolGoes)
{
    auto& tools = context.controllerTools;
    std::string log;
    // Runs while the old tool is still the current one, hence leave0 before to3.
    tools.onLeaveTool = [&] { log += "leave" + std::to_string ((int) tools.getCurrentTool()) + " "; };
    tools.onToolChanged = [&] { log += "to" + std::to_string ((int) tools.getCurrentTool()) + " "; };

    tools.setModifierKeys (Keys::altModifier);
    tools.hoveredPoint = putPoint (2, 0, 1.0f);
    // The same keys now give tool 5, because a point is hovered. The next call changes nothing and
    // logs nothing.
    tools.setModifierKeys (Keys::altModifier);
    tools.setModifierKeys (Keys::altModifier);
    tools.setForcedTool (EditTool::Erase);
    EXPECT_EQ (log, "leave0 to3 to5 leave5 to4 ");
    EXPECT_NE (tools.getCursor(), juce::MouseCursor());
}

TEST_F (RiffEditorBasics, AtTheLeastZoomTheRiffJustFits)
{
    const Pane pane (context);

    for (const int bars : { 1, 4, 7, 256 })
    {
        riffer.setNumberOfMeasures (bars);
        context.zoom.updateMinimum (riff.getLengthInTicks(), 1155);
        // Zero lies below the minimum and is raised to it. The 1155 pixels include a margin of 10
        // on either side, which leaves 1135 for the ticks.
        context.zoom.set (0.0f);
        EXPECT_EQ (pane.getContentWidth(), 1155) << bars;
    }

    context.zoom.set (18.0f);
    EXPECT_EQ (context.zoom.steppedIn(), 20.0f);

    // Fitting 240 ticks to 1135 pixels takes about 4.7 pixels per tick, so the next step lands far
    // above the 20 of before, with no call to set in between.
    context.zoom.updateMinimum (240, 1155);         // one bar of 1/8
    EXPECT_NEAR (context.zoom.steppedIn(), 40.5f, 0.1f);
}

TEST (RiffTimeMarks, ThinOutAsTheyCrowd)
{
    using Ticks = std::vector<int>;
    // At 0.125 a sixteenth of 120 ticks is 15 pixels wide and gets its own step. Tick 1920 counts
    // as a bar and not as a beat, yet the steps keep it.
    const auto wide = findTimeMarks ({}, 4, 0.125f, { 1700, 2400 });
    EXPECT_EQ (wide.bars, Ticks { 1920 });
    EXPECT_EQ (wide.beats, Ticks { 2400 });
    EXPECT_EQ (wide.steps, (Ticks { 1800, 1920, 2040, 2160, 2280, 2400 }));
    EXPECT_TRUE (wide.showBeatLabels);

    const auto narrow = findTimeMarks ({}, 4, 0.02f, { 0, 2000 });
    EXPECT_EQ (narrow.steps, (Ticks { 0, 960, 1920 }));
    EXPECT_FALSE (narrow.showBeatLabels);

    // A bar is only 9.6 pixels wide here, so every fourth is marked, 38.4 pixels apart. The riff's
    // end after bar 9 is marked too, although it is off that spacing, and the range beyond it adds
    // nothing.
    const auto tiny = findTimeMarks ({}, 9, 0.005f, { 0, 99999 });
    EXPECT_EQ (tiny.bars, (Ticks { 0, 4 * 1920, 8 * 1920, 9 * 1920 }));
    EXPECT_TRUE (tiny.steps.empty() && tiny.beats.empty());
}

TEST_F (RiffEditorBasics, APaneIsDrivenAndPaintsOnlyWhatIsInView)
{
    riffer.setNumberOfMeasures (256);
    auto& pane = add<Pane>();
    show (pane);
    // Bar 100 starts at tick 192000, which is pixel 48000 plus the margin, so it shows at x 10 of
    // the page. The scrolling has to come before the calls of at, which use the current position.
    pane.setViewPositionX (48000);

    driver.press (at (192000 + 720, 200), Keys::altModifier);
    driver.dragTo (at (192000 + 240, -50));
    EXPECT_TRUE (context.isGestureRunning());
    EXPECT_EQ (context.noteTools.getCurrentTool(), EditTool::Draw);
    // In the pane's coordinates, tick 192240 lies at 48060 + 10, the 480 ticks up to the press
    // take 120 pixels, and the y of -50 is held at 0.
    EXPECT_EQ (pane.getMarquee(), juce::Rectangle<int> (48070, 0, 120, 200));

    const auto picture = driver.savePicture ("riff-pane");
    EXPECT_EQ (picture.getPixelAt (10, 250), juce::Colour (darkRiffColours.barLine));
    // 30 pixels after the bar line is one sixteenth, and both samples lie left of the marquee.
    EXPECT_EQ (picture.getPixelAt (40, 250), juce::Colour (darkRiffColours.stepLine));
    // 1000 pixels in view are 4000 ticks, out of 491520 in the riff.
    EXPECT_NEAR (pane.painted.getLength(), 4000, 2);

    driver.release();
    EXPECT_FALSE (context.isGestureRunning());
}

TEST (RiffEditorGestures, EndWithTheirWindow)
{
    auto page = std::make_unique<juce::Component>();
    page->setSize (100, 100);
    PageDriver driver (*page);
    driver.press ({ 50, 50 });
    EXPECT_TRUE (RiffEditorContext::isGestureRunning());
    // The button is still down, so only the end of the pressed component can end the gesture.
    page.reset();
    EXPECT_FALSE (RiffEditorContext::isGestureRunning());
}

TEST (RiffEditorImages, AValueWithoutAnIconGivesNone)
{
    const auto& images = getEditorImageSet();
    EXPECT_EQ (images.getMenuIcon (MenuIcon::restrictTool).getBounds(), juce::Rectangle<int> (52, 52));
    EXPECT_TRUE (images.getLegatoIcon (RiffLegato::hammerOnPullOff).isValid());
    EXPECT_TRUE (images.getLegatoIcon (RiffLegato::none).isNull());
    EXPECT_TRUE (images.getArticulationIcon (99).isNull());
}

}
