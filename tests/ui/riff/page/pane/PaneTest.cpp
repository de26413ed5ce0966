#include "../../RiffBench.h"

#include "ui/riff/page/pane/RifferRightPane.h"

#include <gtest/gtest.h>

namespace norx
{

namespace
{
struct Song : DocumentValues
{
    juce::File getTabFile() const override { return {}; }
    juce::String getTabFileName() const override { return {}; }
    void setTabFile (const juce::File&) override {}
    Metronome getMetronome() const override { return metronome; }
    void setMetronome (Metronome values) override { metronome = values; }

    Metronome metronome;
};

struct RightPane : testing::Test, RiffBench
{
    RightPane() : RiffBench (156, 700)
    {
        pane.setBounds (page.getLocalBounds());
        page.addAndMakeVisible (pane);
    }

    template <typename Type = juce::Component>
    Type& find (const char* key)
    {
        return driver.find<Type> (juce::translate (key));
    }
    void click (const char* key) { driver.click (find<juce::Button> (key)); }
    void choose (const char* key, const char* item) { driver.select (find<juce::ComboBox> (key), TRANS (item)); }
    void set (const char* key, int value) { find<QvTextSlider> (key).setValueAsDrag (value); }

    using Names = std::vector<std::string>;

    Song song;
    RifferRightPane pane { context, song };
};
}

TEST_F (RightPane, TheHistoryLeadsToAnyOfItsSteps)
{
    for (int step = 0; step < 5; ++step)
        click ("Dice");

    int moves = 0;
    pane.onRiffChanged = [&] { ++moves; };
    click ("__riffHistBtn");
    click ("__riffHistBtn");
    EXPECT_EQ (settings.riffRightPanelIndex, 0);

    const auto row = [] (int index) { return juce::Point (60, 41 + 26 * index + 10); };
    // clang-format off
    const std::pair<std::function<void()>, int> steps[]
    {
        { [&] { driver.click (row (2)); }, 2 },     { [&] { click ("__RiffUndo"); }, 1 },
        { [&] { driver.click (row (0)); }, 0 },     { [&] { click ("__RiffUndo"); }, 0 },
        { [&] { click ("__RiffRedo"); }, 1 },       { [&] { driver.click (row (12)); }, 5 }
    };
    // clang-format on

    for (const auto& [use, position] : steps)
    {
        use();
        EXPECT_EQ (commands.getHistoryPosition(), position);
    }

    EXPECT_EQ (moves, 5);
    EXPECT_EQ (riff.collectNotes (true, false).size(), 8u) << "each throw replaces the one before";
}

TEST_F (RightPane, TheWheelScrollsTheToolsAndNeverTheOptions)
{
    pane.setSize (156, 300);
    const auto& tools = driver.find<MidiWidgets>();

    driver.wheel ({ 140, 100 }, -0.2f);
    EXPECT_EQ (tools.getY(), -50);

    click ("__riffOptBtn");
    driver.wheel ({ 140, 50 }, -0.2f);
    EXPECT_EQ (tools.getY(), -50);
}

TEST_F (RightPane, TheGeneratorFollowsTheChordLaneAndTheKey)
{
    auto& root = find<juce::ComboBox> ("__RiffRootNote");
    const auto block = putChord (1, 9, 1920, 3840);

    choose ("__RiffRootNote", "E");
    letTimersFire (100);        // the pane has looked at the chord lane
    EXPECT_EQ (root.getText(), "E");

    context.playPosition = 2000;
    ASSERT_TRUE (waitUntil ([&] { return ! root.isEnabled(); }));
    EXPECT_EQ (root.getText(), "A");

    choose ("__RiffStyle", "Strum2");
    choose ("__RiffNoteNumber", "4");
    click ("Dice");
    ASSERT_EQ (riff.getStrumBlocks().size(), 4u);
    EXPECT_EQ (riff.getStrumBlocks()[0]->begin, 1920);
    EXPECT_TRUE (riff.getStrumBlocks()[0]->getChord().sameFrets (block->chord));
    EXPECT_EQ (riffer.generatorSettings, (std::array { 4, 3, 3 }));

    riff.setKey (14);
    context.playPosition = 0;
    ASSERT_TRUE (waitUntil ([&] { return root.isEnabled(); }));
    EXPECT_EQ (root.getText(), "D");

    context.playPosition = riff.getLengthInTicks();
    click ("Dice");
    EXPECT_EQ (riff.getStrumBlocks().back()->begin / 1920, riff.getMeasures() - 1) << "nothing behind the last bar";
}

TEST_F (RightPane, AStretchedChordStaysInTheRiff)
{
    putChord (0, 0, 3 * 1920, 4 * 1920);
    putChord (0, 0, 6 * 1920, 7 * 1920);         // waits behind the end
    choose ("__RiffTimeStretchFactor", "2");
    click ("__riffTimeStretch");
    EXPECT_EQ (riff.getMeasures(), 8);
}

TEST_F (RightPane, ToolsMakeOneStepAndUseTheirAmountUp)
{
    for (int index = 0; index < 20; ++index)
        putNote (index % 6, 3, 200 + 320 * index, 7000);

    set ("__riffTimeSwing", 50);
    click ("__riffGenC");
    EXPECT_EQ (getHistory(), Names()) << "nothing is selected";

    choose ("__RiffTimeStretchFactor", "2");
    click ("__riffTimeStretch");
    EXPECT_EQ (riff.getMeasures(), 8);

    selection.notes.addAll (riff.collectNotes (true, true));
    set ("__riffVelSwing", 20);
    click ("__riffGenC");
    click ("__riffGenC");
    set ("__riffVelSwing", 20);
    click ("__riffGenC");
    EXPECT_EQ (getHistory(), (Names { "Time-Stretch", "Humanize Positions & Velocities", "Humanize Velocities" }));

    putNote (0, 0, 130 * 1920, 131 * 1920);
    click ("__riffTimeStretch");
    EXPECT_EQ (getHistory().size(), 3u) << "the last note would leave the longest riff";

    std::vector<int> amounts;
    pane.onSwingQuantize = [&] (int amount) { amounts.push_back (amount); };
    set ("Swing", 60);
    click ("__RiffQuanSwing");
    click ("__RiffQuanSwing");
    EXPECT_EQ (amounts, (std::vector { 60, 0 }));
}

}
