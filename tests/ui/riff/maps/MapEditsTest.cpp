#include "MapBench.h"

#include "base/engine/ParameterIndex.h"
#include "ui/riff/maps/NewElements.h"
#include "ui/riff/maps/NextToneNoteGetter.h"
#include "ui/riff/maps/NoteLabels.h"

namespace norx
{
namespace
{

using Keys = juce::ModifierKeys;
using Key = juce::KeyPress;
using Tool = EditTool;

/** Two notes on one string, a noise and a strum. A pixel is four ticks. */
struct Scene : MapBench
{
    explicit Scene (bool showsPianoRoll) : MapBench (showsPianoRoll) { riff.addNote (noise); }

    /** "string/fret begin-end velocity", with an x if muted; a strum tells its type and its strings. */
    std::set<std::string> describe() const
    {
        std::set<std::string> all;

        const auto list = [&] (const juce::String& what, const QvRiffElementBase& element) {
            auto text = what;
            text << " " << element.begin << "-" << element.end << " " << element.velocity << (element.muted ? "x" : "");
            all.insert (text.toStdString());
        };

        for (const auto& note : riff.collectNotes (true, true, { RiffLane::legato, RiffLane::fx }))
            list (note->isToneNote() ? juce::String (note->string) + "/" + juce::String (note->asToneNote()->fret)
                                     : "fx" + juce::String (note->propertyValue (RiffPropertyId::fxArticulation)),
                  *note);

        for (const auto& block : riff.getStrumBlocks())
            list ("s" + juce::String (block->getStrumType()) + ":" + juce::String (block->getStringSpan().getStart())
                      + juce::String (block->getStringSpan().getEnd() - 1),
                  *block);

        return all;
    }

    void dragBy (juce::Point<int> from, int dx, int dy, int keys = 0)
    {
        driver.drag (from, from.translated (dx, dy), keys);
    }

    juce::Point<int> onA (int tick = 720) const { return on (a, tick); }
    RowSpan strumRows() const { return map.getRows().boundsOf (*strum); }
    juce::Point<int> onStrum (int tick = 2160) const { return at (tick, strumRows().getStart() + 30); }

    Scene& with (Tool tool)
    {
        context.setForcedTool (tool);
        return *this;
    }
    Scene& withA()
    {
        driver.click (onA());
        return *this;
    }
    Scene& withBoth()
    {
        withA().driver.click (on (b, 1320), ctrl);
        return *this;
    }
    Scene& withStrum()
    {
        driver.click (onStrum());
        return *this;
    }
    bool key (int code, int keys = 0) { return map.keyPressed ({ code, keys, 0 }); }
    void menu (const char* entry)
    {
        driver.rightClick (onA (3600));
        user.choose (entry);
    }

    NotePtr a = putNote (2, 2, 480, 960), b = putNote (2, 2, 1200, 1440, 72);
    NotePtr noise = riffer.makeFXNote (80, 4, 480, 960);
    StrumBlockPtr strum = putStrum (StrumType::down, 1920, 2400);
};

struct Case
{
    const char* step;                       // the one entry in the history, or null for none
    void (*act) (Scene&);
    const char* result = "";                // all that is there afterwards and wasn't before
    const char* inPianoRoll = nullptr;      // where it differs
};

// clang-format off
const Case cases[] = {
    // moving
    { "Move Notes", [] (Scene& s) { s.dragBy (s.onA(), 35, 0); }, "2/2 600-1080 80" },
    { "Move Notes", [] (Scene& s) { s.riffer.snapToGrid = false; s.dragBy (s.onA(), 35, 0); }, "2/2 620-1100 80" },
    { "Move Notes", [] (Scene& s) { s.dragBy (s.onA(), -170, 0); }, "2/2 0-480 80" },
    { "Move Notes", [] (Scene& s) { s.dragBy (s.onA(), 0, -42); }, "2/4 480-960 80", "2/5 480-960 80" },
    { "Move Notes", [] (Scene& s) { s.dragBy (s.onA(), 0, 62); }, "2/0 480-960 80", "1/2 480-960 80" },
    { "Move Notes", [] (Scene& s) { s.dragBy (s.onA(), 0, -14, ctrl); }, "2/5 480-960 80", "2/3 480-960 80" },
    { "Move Notes", [] (Scene& s) { s.withA().dragBy (s.onA(), 0, 22, shift); }, "1/7 480-960 80" },
    { "Move Notes", [] (Scene& s) { s.withA().dragBy (s.onA(), 60, 22, shift); }, "2/2 720-1200 80" },
    { "Move Notes", [] (Scene& s) { s.dragBy (s.on (s.noise, 720), 0, -22); }, "fx3 480-960 80" },
    { "Move Notes", [] (Scene& s) { const auto at = s.on (s.noise, 720); s.driver.click (at); s.dragBy (at, 0, -22, shift); },
      "fx3 480-960 80" },
    { "Copy-Move Notes", [] (Scene& s) { s.dragBy (s.onA(), 600, 0, alt); EXPECT_EQ (s.a->begin, 480); },
      "2/2 2880-3360 80" },
    { nullptr, [] (Scene& s) { s.dragBy (s.onA(), 8, 0, alt); } },
    { "Move Strum", [] (Scene& s) { s.dragBy (s.onStrum(), 60, 0); }, "s0:15 2160-2640 100" },
    { "Copy-Move Strum", [] (Scene& s) { s.dragBy (s.onStrum(), 120, 0, alt); }, "s0:15 2400-2880 100" },
    { "Move Notes & Strum", [] (Scene& s) { s.withA().driver.click (s.onStrum(), ctrl); s.dragBy (s.onA(), -30, 0); },
      "2/2 360-840 80, s0:15 1800-2280 100" },

    { nullptr, [] (Scene& s)        // a muted note may not leave the riff either
      {
          const auto last = s.withA().putNote (0, 0, 7200, 7680);
          last->muted = true;
          s.selection.notes.add (last);
          s.dragBy (s.onA(), 100, 0);
      }, "0/0 7200-7680 80x" },

    // as the hand meant it
    { "Move Notes", [] (Scene& s) { s.dragBy (s.on (s.putNote (0, 0, 3000, 3060), 3032), 30, 0); },
      "0/0 3120-3180 80" },
    { "Move Notes", [] (Scene& s) { s.dragBy (s.on (s.putNote (0, 2, 3010, 3400), 3200), 12, -24); },
      "0/3 3010-3400 80", "0/4 3010-3400 80" },
    { "Move Notes", [] (Scene& s) { s.driver.click (s.onA()); s.driver.pressAgain (s.onA());
                                    s.driver.dragTo (s.onA (960)); s.driver.release(); }, "2/2 720-1200 80" },
    { "Move Notes", [] (Scene& s) { s.withA().dragBy (s.onA(), 0, 52, shift); }, "0/12 480-960 80" },
    { "Move Notes", [] (Scene& s) { s.driver.click (s.on (s.b, 1320)); s.dragBy (s.onA(), 0, 22, shift); },
      "1/7 480-960 80" },
    { "Move Notes & Strum", [] (Scene& s)       // what reaches past the end isn't thrown back
      {
          s.riffer.setNumberOfMeasures (1);
          s.withA().selection.strumBlocks.add (s.strum);
          s.dragBy (s.onA(), 100, -24);
      }, "2/3 480-960 80", "2/4 480-960 80" },
    { nullptr, [] (Scene& s)
      {
          s.withBoth().riffer.setNumberOfMeasures (1);
          s.selection.notes.add (s.putNote (0, 0, 3000, 3480));
          s.key (Key::rightKey, shift);
      }, "0/0 3000-3480 80" },
    { "Add Note", [] (Scene& s) { s.riffer.snapToGrid = false; s.with (Tool::Draw).driver.doubleClick (s.onA (3000)); },
      "2/2 3000-3120 80" },

    // edges
    { "Change Notes' End", [] (Scene& s) { s.dragBy (s.onA (952), 20, 0); }, "2/2 480-1080 80" },
    { "Change Notes' Begin", [] (Scene& s) { s.dragBy (s.onA (488), -36, 0); }, "2/2 360-960 80" },
    { "Change Notes' End", [] (Scene& s) { s.withBoth().dragBy (s.onA (952), -200, 0); },
      "2/2 1200-1320 72, 2/2 480-840 80" },
    { "Change Strum' End", [] (Scene& s) { s.dragBy (s.onStrum (2392), 50, 0); }, "s0:15 1920-2640 100" },
    { "Change Strum' Begin", [] (Scene& s) { s.dragBy (s.onStrum (1928), -32, 0); }, "s0:15 1800-2400 100" },
    { "Modify Strum", [] (Scene& s) { s.dragBy (s.at (2160, s.strumRows().getStart() + 2), 0, 200); },
      "s0:12 1920-2400 100" },
    { "Modify Strum", [] (Scene& s) { s.dragBy (s.at (2160, s.strumRows().getEnd() - 2), 0, -38); },
      "s0:35 1920-2400 100", "s0:25 1920-2400 100" },

    // tools
    { "Add Note", [] (Scene& s) { s.driver.doubleClick (s.onA (1590)); }, "2/2 1560-1680 80" },
    { "Add Note", [] (Scene& s) { s.dragBy (s.onA (1590), 40, 30, alt); }, "2/2 1560-1800 78" },
    { "Add Note", [] (Scene& s) { s.with (Tool::Draw).driver.click (s.on (s.noise, 10)); }, "fx6 0-120 80" },
    { "Add Note", [] (Scene& s) { s.b->asToneNote()->legato = 1; s.driver.click (s.onA (1590), alt); },
      "2/2 1200-1580 72, 2/2 1560-1680 80" },
    { "Add Strum Block", [] (Scene& s) { s.with (Tool::Strum).dragBy (s.onA (2900), 50, 20); }, "s1:15 2880-3120 80" },
    { nullptr, [] (Scene& s) { s.with (Tool::Strum).driver.click (s.onStrum()); } },
    { "Mute Note", [] (Scene& s) { s.with (Tool::Mute).driver.click (s.onA()); }, "2/2 480-960 80x" },
    { "Mute Strum", [] (Scene& s) { s.with (Tool::Mute).driver.click (s.onStrum()); }, "s0:15 1920-2400 100x" },
    { "Mute Note & Strum", [] (Scene& s) { s.with (Tool::Mute).dragBy (s.onA (1100), 250, 4); },
      "2/2 1200-1440 72x, s0:15 1920-2400 100x" },
    { "Delete Selected Notes", [] (Scene& s) { s.withBoth().with (Tool::Erase).driver.click (s.onA());
                                               EXPECT_EQ (s.describe().size(), 2u); } },
    { "Delete Selected Strum", [] (Scene& s) { s.with (Tool::Erase).driver.click (s.onStrum());
                                               EXPECT_TRUE (s.riff.getStrumBlocks().empty()); } },
    { "Split Notes", [] (Scene& s) { s.driver.click (s.onA (700), ctrl | alt); }, "2/2 480-720 80, 2/2 720-960 80" },
    { "Glue Notes", [] (Scene& s) { s.with (Tool::Glue).driver.click (s.onA()); }, "2/2 480-1440 80" },

    // keys
    { "Move Note", [] (Scene& s) { s.withA().key (Key::rightKey, shift); }, "2/2 600-1080 80" },
    { "Move Notes", [] (Scene& s) { s.withBoth().key (Key::leftKey, shift); }, "2/2 1080-1320 72, 2/2 360-840 80" },
    { "Move Strum", [] (Scene& s) { s.withStrum().key (Key::leftKey, shift); }, "s0:15 1800-2280 100" },
    { nullptr, [] (Scene& s) { s.selection.chordBlocks.add (s.putChord (0, 0, 480, 960)); s.key (Key::rightKey, shift);
                               EXPECT_TRUE (s.host.heard ("moveSelectedChordBlocks 120")); } },
    { "Move Notes & Strum & CC", [] (Scene& s)
      {
          auto& points = s.selection.pointsOfLane (ControllerLane::bend);
          s.withA().selection.strumBlocks.add (s.strum);
          s.selection.chordBlocks.add (s.putChord (0, 0, 480, 960));
          points.add (s.putPoint (ControllerLane::bend, 500, 0.5f));
          s.key (Key::rightKey, shift);
          EXPECT_TRUE (! s.host.heard ("moveSelectedChordBlocks 120") && points.getFirst()->tick == 620);
      }, "2/2 600-1080 80, s0:15 2040-2520 100" },
    { "Change Notes' Pitch", [] (Scene& s) { s.withA().key (Key::leftKey, ctrl); }, "2/1 480-960 80" },
    { "Change Notes' Pitch", [] (Scene& s) { s.withA().key (Key::rightKey, ctrl | shift); }, "4/5 480-960 80" },
    { "Change Notes' Pitch", [] (Scene& s) { s.withA().key (s.piano ? Key::upKey : Key::rightKey, s.piano ? 0 : ctrl);
                                             EXPECT_EQ (s.key (Key::upKey), s.piano); },
      "2/3 480-960 80", "2/4 480-960 80" },
    { "Change Note's Velocity", [] (Scene& s) { s.withA().key (Key::upKey, ctrl); }, "2/2 480-960 81" },
    { "Change Group Notes' Velocity", [] (Scene& s) { s.withBoth().key (Key::downKey, ctrl | shift); },
      "2/2 1200-1440 62, 2/2 480-960 70" },
    { "Change Strum Velocity", [] (Scene& s) { s.withStrum().key (Key::downKey, ctrl); }, "s0:15 1920-2400 99" },
    { "Change Strum Type", [] (Scene& s) { s.withStrum().key (Key::downKey); }, "s1:15 1920-2400 100" },
    { nullptr, [] (Scene& s) { s.withStrum().key (Key::upKey); } },
    { "Deoverlap All", [] (Scene& s) { s.putNote (2, 2, 1320, 1440); s.key ('l', alt); },
      "2/2 1200-1320 72, 2/2 1320-1440 80" },

    // the menu
    { "Rounding All Note's Velocity", [] (Scene& s) { s.menu ("__RiffVelRound"); }, "2/2 1200-1440 70" },
    { "Fixing All Note's Velocity", [] (Scene& s) { s.menu ("__RiffVelFixed"); }, "2/2 1200-1440 80" },
    { "Rounding All Note's Note On", [] (Scene& s) { s.putNote (0, 0, 3, 98); s.menu ("__RiffNoteOnRound"); },
      "0/0 5-98 80" },
    { "Rounding All Note's Note Off", [] (Scene& s) { s.putNote (0, 0, 3, 98); s.menu ("__RiffNoteOffRound"); },
      "0/0 3-100 80" },
    { "Expand Selected Notes", [] (Scene& s) { s.withA().menu ("__RiffLegatoTool"); }, "2/2 480-1200 80" },
    { "Restrict Selected Notes", [] (Scene& s) { s.withA().selection.notes.add (s.putNote (0, 0, 600, 720));
                                                 s.menu ("__RiffRestrictTool"); }, "0/0 600-720 80, 2/2 480-600 80" },
    { "Update Strum Blocks", [] (Scene& s) { s.putChord (0, 2, 0, 3840); s.withStrum().menu ("__RiffStrumRefresh"); },
      "s0:25 1920-2400 100" },
    { "Ungroup Strum", [] (Scene& s) { s.withStrum().menu ("__RiffUngroupStrum");
                                       EXPECT_EQ (s.selection.notes.size(), 5);
                                       EXPECT_TRUE (s.riff.getStrumBlocks().empty()); }, nullptr },
    { nullptr, [] (Scene& s) { s.withA().menu ("__RiffCutWin"); EXPECT_TRUE (s.host.heard ("handleCommand 3")); } },
    { nullptr, [] (Scene& s) { s.selection.chordBlocks.add (s.putChord (0, 0, 480, 960)); s.menu ("__RiffDelWin");
                               EXPECT_TRUE (s.host.heard ("handleCommand 7")); } } };
// clang-format on

struct NoteMap : testing::TestWithParam<bool>, Scene
{
    NoteMap() : Scene (GetParam()) {}
};

INSTANTIATE_TEST_SUITE_P (Both, NoteMap, testing::Bool(), [] (auto& p) { return p.param ? "PianoRoll" : "Strings"; });

TEST (NoteMaps, EveryEditIsOneNamedStep)
{
    for (const bool piano : { false, true })
        for (const auto& row : cases)
        {
            SCOPED_TRACE (testing::Message() << "row " << &row - cases << (piano ? ", piano roll" : ", string view"));
            Scene scene (piano);
            const auto before = scene.describe();
            row.act (scene);

            std::string added;

            for (const auto& element : scene.describe())
                if (! before.contains (element))
                    added += (added.empty() ? "" : ", ") + element;

            if (row.result != nullptr)
            {
                EXPECT_EQ (added, piano && row.inPianoRoll != nullptr ? row.inPianoRoll : row.result);
            }

            using Names = std::vector<std::string>;
            EXPECT_EQ (scene.getHistory(), row.step != nullptr ? Names { row.step } : Names());
            scene.commands.undo();
            EXPECT_TRUE (std::ranges::includes (scene.describe(), before));
        }
}

TEST (NoteMaps, NewNotesTakeTheFretUnderTheHand)
{
    RiffRig rig;
    rig.putNote (0, 7, 0, 120);
    rig.putChord (0, 0, 1920, 3840);

    EXPECT_EQ (fretForNewNote (rig.riff, 0, 480), 7);
    EXPECT_EQ (fretForNewNote (rig.riff, 2, 480), 0);
    EXPECT_EQ (fretForNewNote (rig.riff, 2, 2000), 2);
    EXPECT_EQ (fretForNewNote (rig.riff, 0, 2000), 3);      // C major damps this string
}

TEST (NoteMaps, HarmonicsAreLabelledWhereTheyAreTouched)
{
    const std::tuple<int, int, const char*> rows[] = { { 52, 0, "5" },   { 52, 1, "7" },  { 52, 2, "" },
                                                       { 41, 0, "12+" }, { 82, 5, "3-" }, { 84, 5, "*" } };
    for (const auto& [pitch, string, text] : rows)
    {
        QvRiffToneNote note (80, 60, RiffArticulation::naturalHarmonic, 0, 120);
        note.setMidiNote (pitch, string);
        EXPECT_EQ (noteText (note, NoteLabelMode::fret, {}), text);
    }
}

TEST (NoteMaps, AStringIsWalkedThroughNotesAndStrums)
{
    RiffRig rig;
    const auto strum = rig.putStrum (StrumType::down, 480, 720), last = rig.putStrum (StrumType::down, 1920, 2000);
    rig.putStrum (StrumType::silentStroke, 1000, 1100);
    const auto together = rig.putNote (1, 0, strum->getStringNote (1)->begin, 600),
               between = rig.putNote (1, 2, 960, 1000);
    rig.commands.setNoteArticulation (rig.putNote (1, 0, 0, 100), RiffArticulation::naturalHarmonic);

    std::vector<const QvRiffNote*> walked;

    for (NextToneNoteGetter getter (rig.riff, 1); const auto* note = getter.next();)
        walked.push_back (note);

    EXPECT_EQ (walked, (std::vector<const QvRiffNote*> { together.get(), strum->getStringNote (1).get(), between.get(),
                                                         last->getStringNote (1).get() }));
    EXPECT_EQ (NextToneNoteGetter (rig.riff, 0).next(), nullptr);       // C major leaves the lowest string out
}

TEST (NoteMaps, RowsShareOutWholePixels)
{
    const auto piano = layoutPianoKeys (1.0f);
    EXPECT_EQ ((std::vector { piano.rows[48], piano.rows[47], piano.keys[48], piano.keys[47], piano.keys[46] }),
               (std::vector<RowSpan> { { 4, 16 }, { 16, 28 }, { 1, 20 }, { 15, 29 }, { 21, 40 } }));
    EXPECT_EQ (piano.getHeight(), 596);
    EXPECT_EQ (layoutPianoKeys (0.5f).getHeight(), 298);

    for (float scale = 0.714f; scale < 1.43f; scale += 0.005f)
    {
        const auto rows = layoutPianoKeys (scale).rows;

        for (size_t lane = 1; lane < rows.size(); ++lane)
            ASSERT_EQ (rows[lane].getEnd(), rows[lane - 1].getStart()) << scale;
    }

    EXPECT_EQ (layoutStringRows (1.0f).rows[0], RowSpan (124, 136));
    EXPECT_EQ (layoutStringRows (1.0f).height, 161);
    EXPECT_EQ (layoutStringRows (1.5f).rows[4], RowSpan (69, 81));
    EXPECT_EQ (layoutAuxRows (1.03f).rows[1], RowSpan (25, 49));
}

TEST_P (NoteMap, SelectsByClickBandAndArrows)
{
    withBoth().driver.click (onA(), ctrl);
    EXPECT_EQ (selection.notes.getList(), NoteList { b });

    dragBy (onA (200), 500, 4, ctrl);
    EXPECT_EQ (selection.notes.getList(), NoteList { a });
    EXPECT_TRUE (strum->selected);

    EXPECT_TRUE (key ('P'));
    EXPECT_EQ (TickRange (riff.loopStart, riff.loopEnd), TickRange (480, 2400));

    key (Key::rightKey);
    key (Key::rightKey);
    EXPECT_EQ (selection.notes.getList(), NoteList { b });
    EXPECT_FALSE (key (Key::leftKey, alt));

    driver.rightClick (onA(), shift);
    EXPECT_TRUE (a->selected && b->selected && user.asked.empty());

    driver.click (onA (3000));
    EXPECT_TRUE (selection.isEmpty());
    EXPECT_FALSE (key ('P'));

    withA().key (Key::downKey, shift);
    EXPECT_EQ (a->getMidiNote(), piano ? 40 : 52);
    EXPECT_EQ (getHistory().back(), piano ? "Change Notes' Pitch" : "Move Note's Position");
}

TEST_P (NoteMap, PointsAndChordsFollowAtTheRelease)
{
    auto& points = selection.pointsOfLane (ControllerLane::bend);
    withA();
    points.add (putPoint (ControllerLane::bend, 500, 0.5f));
    selection.chordBlocks.add (putChord (0, 0, 480, 960));

    driver.press (onA(), alt);
    driver.dragTo (onA (1200));
    context.setModifierKeys ({});
    driver.dragTo (onA (1440));
    EXPECT_FALSE (key (Key::upKey, ctrl));
    driver.release();

    EXPECT_EQ (selection.notes.getFirst()->begin, 1200);
    EXPECT_EQ (points.getFirst()->tick, 1220);
    EXPECT_TRUE (host.heard ("moveSelectedChordBlocks 720 copy"));
    EXPECT_EQ (getHistory(), std::vector<std::string> { "Copy-Move Notes & Chords & CC" });
}

TEST_P (NoteMap, PropertiesKeepTheirDistancesAndTheirCouplings)
{
    const auto &first = *a->asToneNote(), &second = *b->asToneNote();
    withBoth().map.setSelectionProperty (RiffPropertyId::velocity, 127);
    EXPECT_EQ (std::tuple (first.articulation, second.velocity, second.articulation), std::tuple (1, 119, 0));

    map.setSelectionProperty (RiffPropertyId::articulation, RiffArticulation::sustain);
    EXPECT_EQ (std::tuple (first.velocity, second.velocity), std::tuple (80, 119));

    b->asToneNote()->offVelocity = first.offVelocity + 5;
    map.setSelectionProperty (RiffPropertyId::offVelocity, 30);
    EXPECT_EQ (std::tuple (first.offVelocity, second.offVelocity), std::tuple (30, 35));

    map.setSelectionProperty (RiffPropertyId::articulation, RiffArticulation::naturalHarmonic);
    EXPECT_EQ (std::tuple (first.string, first.fret), std::tuple (1, 14));
    const auto place = std::tuple (first.pitchLane, first.string, first.fret);

    context.commands.beginTransaction ({}, true);
    map.setSelectionProperty (RiffPropertyId::articulation, RiffArticulation::palmMute);
    context.commands.undo();
    EXPECT_EQ (std::tuple (first.pitchLane, first.string, first.fret), place);

    map.setSelectionProperty (RiffPropertyId::articulation, RiffArticulation::palmMute);
    map.setSelectionProperty (RiffPropertyId::fret, first.fret + 1);
    EXPECT_EQ (riffer.openStringPitch (second.string) + second.fret, 53);

    withStrum().map.setSelectionProperty (RiffPropertyId::strumTime, 50);
    map.setSelectionProperty (RiffPropertyId::articulation, RiffArticulation::pop);
    EXPECT_EQ (std::tuple (strum->getStrumTime(), strum->velocity), std::tuple (50, 127));

    const auto earlier = putStrum (StrumType::down, 0, 480, 90);
    selection.strumBlocks.add (earlier);
    map.setSelectionProperty (RiffPropertyId::strumTime, 40);
    EXPECT_EQ (std::tuple (strum->getStrumTime(), earlier->getStrumTime()), std::tuple (40, 40));
}

TEST_P (NoteMap, LeavesNoKeyDownAndMutesOnlyItsOwnPreview)
{
    parameters.setParameterValue ("R-Feedback"_param, 1.0f, false);
    driver.moveTo (onStrum());
    withA();
    EXPECT_TRUE (instrument.voiceCommands.empty());
    withStrum();
    EXPECT_EQ (instrument.voiceCommands.size(), 1u);

    context.playing = true;
    driver.press (onA());
    driver.dragTo (onA().translated (0, -70));
    parameters.setParameterValue ("R-Feedback"_param, 0.0f, false);
    viewport.reset();
    parts.pop_back();

    std::set<int> struck, down;

    for (const auto& event : sounded)
        if (event.isNoteOn())
            struck.insert (*down.insert (event.data1).first);
        else
            down.erase (event.data1);

    EXPECT_TRUE (struck.contains (52) && struck.contains (a->getMidiNote()) && a->getMidiNote() > 52);
    EXPECT_TRUE (down.empty());
}

TEST_P (NoteMap, ZoomsAndScrolls)
{
    const auto tickAt = [this] (int x) { return map.xToTick (x - map.getX()); };
    const auto under = tickAt (700);
    map.zoomAround (8.0f, 700);
    EXPECT_NEAR (tickAt (700), under, 1.0f);

    const int left = map.getX();
    dragBy ({ 500, 100 }, 80, 0, Keys::middleButtonModifier);
    EXPECT_EQ (map.getX(), left + 80);

    driver.press ({ 500, 100 });                // held at the edge, the rubber band goes on
    driver.dragTo ({ 1030, 100 });
    EXPECT_TRUE (waitUntil ([&] { return map.getX() < left - 200; }));
    driver.release();

    context.playPosition = 3000;
    key ('G');
    EXPECT_NEAR (tickAt (500), 3000.0f, 2.0f);

    map.ensureTickVisible (5000);
    EXPECT_NEAR (tickAt (500), 5000.0f, 2.0f);

    map.zoomToFit ({ 0.5, 0.75 }, false);
    EXPECT_NEAR (map.getX(), -2000, 1);
    EXPECT_TRUE (getHistory().empty());
}

TEST_P (NoteMap, LeftPaneSelectsALane)
{
    page.addAndMakeVisible (pane);
    driver.click ({ 76, on (a, 0).y }, ctrl);
    EXPECT_EQ (selection.notes.getList(), (NoteList { a, b }));
    EXPECT_TRUE (sounded.empty());

    if (piano)
    {
        driver.drag ({ 88, middleOf (2) }, { 88, middleOf (3) });
        ASSERT_EQ (sounded.size(), 4u);
        EXPECT_EQ (std::tuple (sounded[0].data1, sounded[0].data2, sounded[2].data1), std::tuple (40, 125, 41));
        EXPECT_TRUE (sounded[1].isNoteOff() && sounded[3].isNoteOff());
    }
}

TEST_P (NoteMap, ShowsVelocitySelectionAndPlayInBothSchemes)
{
    putNote (4, 3, 0, 400, 110)->legato = RiffLegato::slide;
    putNote (4, 5, 300, 700, 30)->legato = RiffLegato::slide;
    putNote (4, 1, 600, 1000);
    putNote (0, 3, 960, 1400)->muted = true;
    putNote (1, 7, 1500, 1800)->articulation = RiffArticulation::naturalHarmonic;
    putStrum (StrumType::up, 2520, 2880);
    putStrum (StrumType::silentStroke, 3000, 3240);
    riff.addNote (riffer.makeLegatoNote (0, 80, 1200, 1440));
    withStrum();
    context.playing = true;
    context.playPosition = 1300;
    viewport->setTopLeftPosition (89, 0);
    page.addAndMakeVisible (pane);

    for (const bool dark : { true, false })
    {
        settings.riffInDark = dark;
        const auto picture = driver.savePicture (juce::String (piano ? "roll" : "strings") + (dark ? "Dark" : "Light"));
        const auto colourAt = [&] (juce::Point<int> p) { return picture.getPixelAt (p.x + 89, p.y); };

        EXPECT_EQ (colourAt (onA (900)), juce::Colour (0xffa0175f));
        EXPECT_EQ (colourAt (on (b, 1400)), juce::Colours::white);
        EXPECT_EQ (colourAt (at (2100, strumRows().getStart() - 2)), juce::Colours::white);
    }
}

}
}
