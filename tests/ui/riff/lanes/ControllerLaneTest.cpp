#include "LaneBench.h"

#include "ui/riff/lanes/CCPresetComponent.h"
#include "ui/riff/lanes/ControllerLeftPane.h"
#include "ui/riff/lanes/ControllerMap.h"

namespace norx
{
namespace
{

using Keys = juce::ModifierKeys;

/** So high that a pixel is one step of a controller. */
struct Strip : RiffBench
{
    Strip() : RiffBench (1000, 139) { show (map); }

    juce::Point<int> on (int tick, int value) const { return at (tick, 133 - value); }
    void use (EditTool tool) { context.setForcedTool (tool); }

    ControllerMap& map = add<ControllerMap>();
};

struct PointBench : Strip
{
    PointBench() { riff.topSlot = 1; }

    void selectTwo() { selection.pointsOfLane (modulation).addAll ({ { a, b } }); }
    void selectNote() { selection.notes.add (note); }

    /** "tick:value", with a tilde where a curve begins. */
    juce::String describe() const
    {
        juce::String text;

        for (const int lane : { modulation, ControllerLane::bend })
            for (const auto& p : riff.getController (lane)->getPoints())
                text << (lane == modulation ? "" : "b") << p->tick << ":" << juce::roundToInt (p->value)
                     << (p->curveType == ControlPoint::curve ? "~" : "") << (p->selected ? "* " : " ");

        for (const auto& n : riff.collectNotes (true, true))
            text << "n" << n->begin << " ";

        return text;
    }

    ControlPointPtr a = putPoint (modulation, 480, 20, ControlPoint::step),
                    b = putPoint (modulation, 960, 100, ControlPoint::step),
                    c = putPoint (modulation, 1920, 60, ControlPoint::step);
    NotePtr note = putNote (0, 3, 480, 1440);
};

TEST (ControllerLane, ACurveIsCopiedBehindItselfOrReplaced)
{
    for (const auto& [tick, value, result] : { std::tuple (960, 20, "480:20~ 959:100 960:20~* 1440:100* 1920:60 n480 "),
                                               std::tuple (480, 30, "480:30~* 960:110* 1920:60 n480 ") })
    {
        PointBench t;
        t.a->curveType = ControlPoint::curve;
        t.selectTwo();
        t.driver.drag (t.on (480, 20), t.on (tick, value), alt);
        EXPECT_EQ (t.describe(), result);
    }
}

TEST (ControllerLane, PointGestures)
{
    // clang-format off
    checkGestures<PointBench> ({
        { "a click selects one", [] (auto& t) { t.selectTwo(); t.driver.click (t.on (1920, 60)); },
          "", "480:20 960:100 1920:60* n480" },
        { "Ctrl adds", [] (auto& t) { t.driver.click (t.on (480, 20)); t.driver.click (t.on (1920, 60), ctrl); },
          "", "480:20* 960:100 1920:60* n480" },
        { "marquee", [] (auto& t) { t.selectTwo(); t.driver.drag (t.on (2400, 120), t.on (800, 40)); },
          "", "480:20 960:100* 1920:60* n480" },
        { "no slot", [] (auto& t) { t.selectTwo(); t.riff.topSlot = -1; t.driver.drag (t.on (480, 20), t.on (0, 90)); },
          "", "480:20 960:100 1920:60 n480" },
        { "double click adds", [] (auto& t) { t.driver.doubleClick (t.on (2500, 7)); },
          "Add 1.Mod CC", "480:20 960:100 1920:60 2500:7* n480" },
        { "double click resets", [] (auto& t) { t.driver.doubleClick (t.on (960, 100)); },
          "Move 1.Mod CC Point", "480:20 960:0* 1920:60 n480" },
        { "and all selected", [] (auto& t) { t.selectTwo(); t.driver.doubleClick (t.on (960, 100)); },
          "Move 1.Mod CC Points", "480:0* 960:0* 1920:60 n480" },
        { "one stops at its neighbour", [] (auto& t) { t.driver.drag (t.on (480, 20), t.on (1500, 50)); },
          "Move 1.Mod CC Point", "960:50* 960:100 1920:60 n480" },
        { "Shift snaps values", [] (auto& t) { t.driver.drag (t.on (480, 20), t.on (620, 35), shift); },
          "Move 1.Mod CC Point", "600:32* 960:100 1920:60 n480" },
        { "a group stops at the edges", [] (auto& t) { t.selectTwo(); t.driver.drag (t.on (960, 100), t.on (0, 5)); },
          "Move 1.Mod CC Points", "0:0* 480:80* 1920:60 n480" },
        { "a group replaces", [] (auto& t) { t.selectTwo(); t.driver.drag (t.on (960, 100), t.on (1920, 100)); },
          "Move 1.Mod CC Points", "1440:20* 1920:100* n480" },
        { "Alt copies", [] (auto& t) { t.driver.drag (t.on (480, 20), t.on (2400, 30), alt); },
          "Copy-Move 1.Mod CC Points", "480:20 960:100 1920:60 2400:30* n480" },
        { "notes go along",
          [] (auto& t) { t.selectTwo(); t.selectNote(); t.driver.drag (t.on (480, 20), t.on (720, 20)); },
          "Move Notes & CC Points", "720:20* 1200:100* 1920:60 n720" },
        { "a phrase's copy replaces its stretch",
          [] (auto& t) { t.selectTwo(); t.selectNote(); t.driver.drag (t.on (480, 20), t.on (1680, 20), alt); },
          "Copy-Move Notes & CC Points", "480:20 960:100 1680:20* 2160:100* n480 n1680" },
        { "another tool ends the drag", [] (auto& t)
          {
              t.selectTwo();
              t.driver.press (t.on (480, 20));
              t.driver.dragTo (t.on (600, 20));
              t.use (EditTool::Erase);
              t.driver.dragTo (t.on (1200, 20));
              t.driver.release();
          }, "Move 1.Mod CC Points", "600:20* 1080:100* 1920:60 n480" },
        { "a drag that is cut off loses nothing", [] (auto& t)
          {
              t.selectTwo();
              t.driver.press (t.on (480, 20));
              t.driver.dragTo (t.on (1200, 40));
              t.driver.savePicture ("lane-group-drag");
              t.map.cancelGesture();
              t.driver.release();
          }, "", "480:20* 960:100* 1920:60 n480" },
        { "a handle bends a step", [] (auto& t)
          {
              t.driver.drag (t.on (720, 20), t.on (600, 127));
              EXPECT_EQ (t.a->getHandle(), (ControlValue { 600, 100.0f }));
          }, "Change 1.Mod CC Curve", "480:20~ 960:100 1920:60 n480" },
        { "the eraser", [] (auto& t) { t.use (EditTool::Erase); t.driver.doubleClick (t.on (960, 100)); },
          "Delete CC", "480:20 1920:60 n480" },
        { "and all selected",
          [] (auto& t) { t.selectTwo(); t.use (EditTool::Erase); t.driver.click (t.on (960, 100)); },
          "Delete CC", "1920:60 n480" },
        { "the pencil's dot", [] (auto& t) { t.driver.click (t.on (2500, 7), alt); },
          "Add 1.Mod CC Point", "480:20 960:100 1920:60 2400:7~ n480" },
        { "not in the margin", [] (auto& t) { t.driver.click (t.on (-20, 7), alt); },
          "", "480:20 960:100 1920:60 n480" },
        { "on the grid", [] (auto& t) { t.driver.drag (t.on (848, 40), t.on (1168, 60), alt); },
          "Draw 1.Mod CC Curve", "480:20 840:45~ 960:50~ 1080:60~ 1920:60 n480" },
        { "freehand keeps the turns, and drawing back replaces", [] (auto& t)
          {
              t.riffer.snapToGrid = false;
              t.driver.press (t.on (800, 10), alt);
              t.driver.dragTo (t.on (1600, 10));
              t.driver.dragTo (t.on (2400, 110));
              t.driver.savePicture ("lane-stroke");
              t.driver.dragTo (t.on (1640, 110), 1);
              t.driver.release();
          }, "Draw 1.Mod CC Curve", "480:20 800:10~ 1600:10~ 1640:110~ 2400:110~ n480" },

        { "hold", [] (auto& t) { t.map.applyCurvePreset (1); }, "CC - Hold", "481:80 1440:0 1920:60 n480" },
        { "swell", [] (auto& t)
          {
              t.map.applyCurvePreset (2);
              const auto handle = t.riff.getController (modulation)->getPoints()[1]->getHandle();
              EXPECT_EQ (handle.tick, 1233);
              EXPECT_NEAR (handle.value, 74.0f, 0.01f);
          }, "CC - Exp1", "480:0~ 960:100~ 1440:0 1920:60 n480" },
        { "plateau", [] (auto& t) { t.map.applyCurvePreset (3); },
          "CC - Exp2", "480:0~ 720:100~ 1200:100~ 1440:0 1920:60 n480" },
        { "bend", [] (auto& t) { t.riff.topSlot = 0; t.map.applyCurvePreset (4); },
          "CC - Bend", "480:20 960:100 1920:60 b480:100~ b600:100~ b720:0 n480" },
        { "release", [] (auto& t) { t.map.applyCurvePreset (5); },
          "CC - Release", "480:0~ 600:127~ 720:127~ 840:0 1920:60 n480" } });
    // clang-format on
}

TEST (ControllerLane, OtherSlotsFollowTheNotesAndTouchingNotesShareACurve)
{
    PointBench t;
    t.selectTwo();
    t.selectNote();
    t.selection.pointsOfLane (ControllerLane::bend).add (t.putPoint (ControllerLane::bend, 600, 50));
    t.driver.drag (t.on (480, 20), t.on (720, 20));
    EXPECT_EQ (t.describe(), "720:20* 1200:100* 1920:60 b840:50~* n720 ");

    t.selection.clear();
    t.putNote (1, 0, 1680, 2400);
    t.putNote (1, 0, 3000, 3003);
    t.map.applyCurvePreset (1);
    EXPECT_EQ (t.describe(), "721:80 2400:0 b840:50~ n720 n1680 n3000 ");

    t.riff.topSlot = 0;
    t.map.applyCurvePreset (0);
    EXPECT_EQ (t.getHistory().back(), "CC - Auto Mod");
    EXPECT_EQ (t.riff.topSlot, 1);
}

TEST (ControllerLane, TheWheelStepsByOneAndTheMiddleButtonScrolls)
{
    PointBench t;
    t.selectTwo();
    t.selectNote();
    t.map.stepSelectedValue (-3.0f);
    EXPECT_TRUE (t.host.heard ("setSelectedControllerValue 19"));

    t.driver.drag (t.on (1920, 60), t.on (1120, 20), Keys::middleButtonModifier);
    EXPECT_EQ (t.map.getX(), -200);
    EXPECT_TRUE (t.getHistory().empty());

    t.riff.topSlot = 2;
    t.map.stepSelectedValue (0.01f);
    EXPECT_TRUE (t.host.heard ("setSelectedVelocity 81"));
}

//==============================================================================
struct VelocityBench : Strip
{
    /** The velocities, with "!" for a pop. */
    juce::String describe() const
    {
        juce::String text;

        for (auto* e : riff.getVelocityLane().getElements())
        {
            const auto note = asNote (*e);
            const int articulation = note ? note->asToneNote()->articulation : asStrumBlock (*e)->getArticulation();
            text << e->velocity << (articulation == RiffArticulation::pop ? "!" : "") << (e->selected ? "* " : " ");
        }

        return text;
    }

    void selectAll() { driver.drag (on (100, 125), on (3000, 5)); }

    NotePtr first = putNote (0, 3, 480, 900, 40), second = putNote (1, 3, 960, 1400, 83);
    StrumBlockPtr strum = putStrum (StrumType::down, 1920, 2400, 30, 100);
};

TEST (ControllerLane, VelocityGestures)
{
    // clang-format off
    checkGestures<VelocityBench> ({
        { "marquee", [] (auto& t) { t.driver.drag (t.on (100, 100), t.on (3000, 50)); }, "", "40 83* 100*" },
        { "Ctrl toggles", [] (auto& t) { t.selectAll(); t.driver.click (t.on (960, 83), ctrl); }, "", "40* 83 100*" },
        { "Shift keeps", [] (auto& t) { t.selectAll(); t.driver.click (t.on (1500, 9), shift); }, "", "40* 83* 100*" },
        { "a click clears", [] (auto& t) { t.selectAll(); t.driver.click (t.on (1500, 9)); }, "", "40 83 100" },
        { "one", [] (auto& t) { t.driver.drag (t.on (480, 42), t.on (480, 129)); },
          "Change Note Velocity", "127!* 83 100" },
        { "all", [] (auto& t) { t.selectAll(); t.driver.drag (t.on (480, 40), t.on (480, 70)); },
          "Change Note & Strum Velocity", "70* 113* 127!*" },
        { "in tens", [] (auto& t) { t.selectAll(); t.driver.drag (t.on (480, 40), t.on (480, 23), shift); },
          "Change Note & Strum Velocity", "20* 70* 80*" },
        { "a ramp backwards", [] (auto& t) { t.driver.drag (t.on (1280, 100), t.on (0, 20), alt); },
          "Change Note Velocity", "50 80 100" },
        { "on levels", [] (auto& t) { t.driver.drag (t.on (1500, 50), t.on (2500, 50), alt | shift); },
          "Change Strum Velocity", "40 83 60" },
        { "erase a note", [] (auto& t) { t.selectAll(); t.use (EditTool::Erase); t.driver.click (t.on (488, 120)); },
          "Delete Note", "83* 100*" },
        { "erase a strum", [] (auto& t) { t.use (EditTool::Erase); t.driver.click (t.on (1920, 3)); },
          "Delete Strum", "40 83" },
        { "erase nothing", [] (auto& t) { t.use (EditTool::Erase); t.driver.click (t.on (1500, 3)); },
          "", "40 83 100" } });
    // clang-format on
}

//==============================================================================
TEST (ControllerLane, TheLeftPaneChoosesSlotsAndLanes)
{
    RiffBench t (90, 160);
    auto& pane = t.add<ControllerLeftPane>();
    pane.setBounds (t.page.getLocalBounds());
    t.page.addAndMakeVisible (pane);
    const auto point = t.putPoint (modulation, 0, 10);

    t.driver.doubleClick ({ 50, 50 });
    EXPECT_EQ (t.riff.topSlot, 1);
    EXPECT_TRUE (point->selected);
    EXPECT_TRUE (t.host.heard ("controllerSlotChanged"));

    t.driver.click ({ 10, 50 });
    t.driver.click ({ 50, 50 });
    EXPECT_EQ (t.riff.topSlot, -1);
    EXPECT_FALSE (point->selected);

    t.driver.rightClick ({ 50, 20 });
    t.user.choose ("* 1.Mod");
    EXPECT_EQ (t.riff.controllerSlots[0].controller, modulation);
    EXPECT_EQ (t.riff.controllerSlots[1].controller, ControllerLane::bend);

    t.selection.pointsOfLane (modulation).add (point);
    t.driver.rightClick ({ 50, 20 });
    t.user.choose (getControllerLaneName (12));
    EXPECT_FALSE (point->selected);         // no slot shows it now
}

TEST (ControllerLane, AStripIsPaintedAsInTheWhole)
{
    RiffBench t (1000, 160);
    auto& map = t.add<ControllerMap>();
    t.show (map);

    auto& pane = t.add<ControllerLeftPane>();
    pane.setBounds (910, 0, 90, 160);
    CCPresetComponent presets ([&] (int preset) { map.applyCurvePreset (preset); });
    presets.setTopLeftPosition (730, 4);
    t.page.addAndMakeVisible (pane);
    t.page.addAndMakeVisible (presets);

    for (int i = 0; i < 5; ++i)
    {
        t.selection.notes.selectOnly (t.putNote (i, 2, 700 * i, 700 * i + 660, 30 + 22 * i));
        t.riff.topSlot = i < 3 ? 1 : 0;
        t.driver.click ({ 730 + 16 + 28 * (i + 1), 20 });
    }

    EXPECT_EQ (t.getHistory().size(), 5u);
    t.selection.pointsOfLane (modulation).addAll (t.riff.getController (modulation)->pointsInRange (0, 1400));

    for (const int slot : { 0, 1, 2 })
    {
        t.riff.topSlot = slot;
        t.driver.moveTo (t.at (900, 90 + slot));
        t.driver.savePicture ("lane-slot-" + juce::String (slot));
        const auto whole = map.createComponentSnapshot ({ 1000, 160 });
        int differing = 0;

        // The area under the held value reaches down to zero.
        EXPECT_GT (whole.getPixelAt (85, 140).getBlue(), whole.getPixelAt (85, 20).getBlue());

        for (int left = 0; left < 1000; left += 50)
        {
            const auto strip = map.createComponentSnapshot ({ left, 0, 50, 160 });

            for (int i = 0; i < 50 * 160; ++i)
                differing += std::abs (strip.getPixelAt (i % 50, i / 50).getBrightness()
                                       - whole.getPixelAt (left + i % 50, i / 50).getBrightness())
                           > 0.1f;
        }

        EXPECT_EQ (differing, 0) << slot;
    }
}

}
}
