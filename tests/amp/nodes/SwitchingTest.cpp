/*
 * Switches and crossfades processors that put out constants, so that each output sample shows how
 * far a fade has come. SwitchableAmpProcessor fades its children in and out against the input;
 * SwitchableNodes lets a new node run unheard before it crossfades to it. The nodes also count
 * their resets and note their block sizes, which shows when they ran and when they were cleared.
 */
#include "amp/nodes/SwitchableAmpProcessor.h"
#include "amp/nodes/SwitchableNodes.h"

#include <gtest/gtest.h>

#include <cmath>

using namespace norx;

namespace
{
/** Replaces the signal by a constant of its own and writes down what happens to it. */
struct ConstantNode final : AmpProcessor
{
    explicit ConstantNode (float nodeValue) : value (nodeValue) {}

    void process (const Block& block) override
    {
        blocks.push_back (block.numSamples);
        // The sides get opposite signs, so that play can check both channels with one comparison.
        std::fill_n (block.channels[0], block.numSamples, value);
        std::fill_n (block.channels[1], block.numSamples, -value);
    }

    void reset() override { ++resets; }

    float value;
    int resets = 0;
    std::vector<int> blocks;
};

/** Runs a stage over silence, or over a constant input, in blocks of 512; returns the left channel. */
std::vector<float> play (AmpProcessor& stage, int numSamples, float input = 0.0f)
{
    // Both sides start with the same input. With silence a faded node leaves them as mirror
    // images; a constant other than 0 suits the comparison below only while the stage passes its
    // input.
    std::vector<float> left ((std::size_t) numSamples, input), right = left;
    for (int start = 0; start < numSamples; start += 512)
    {
        float* const channels[] { left.data() + start, right.data() + start };
        stage.process ({ std::min (512, numSamples - start), channels });
    }
    for (std::size_t i = 0; i < left.size(); ++i)
        EXPECT_NEAR (left[i] - input, input - right[i], 1.0e-5f) << "the channels don't agree at " << i;
    return left;
}

// Starts from the last sample of the signal before, so a jump between two calls of play counts as
// well.
float largestStep (const std::vector<float>& signal, float previous)
{
    float largest = 0.0f;
    for (auto x : signal)
    {
        largest = std::max (largest, std::abs (x - previous));
        previous = x;
    }
    return largest;
}

struct Switchable final : SwitchableAmpProcessor
{
    Switchable() { addChild (node); }
    ConstantNode node { 1.0f };
};
}

TEST (SwitchableAmpProcessor, PassesItsInputUntilItIsSwitchedOn)
{
    Switchable stage;
    EXPECT_EQ (play (stage, 1000, 0.25f), std::vector<float> (1000, 0.25f));
    EXPECT_TRUE (stage.node.blocks.empty());
    EXPECT_EQ (stage.node.resets, 0);

    stage.setEnabled (false);
    play (stage, 100);
    EXPECT_TRUE (stage.node.blocks.empty()) << "the current state again is no switch";
}

TEST (SwitchableAmpProcessor, FadesAndResetsItsChildrenOnce)
{
    Switchable stage;
    stage.setEnabled (true);
    auto signal = play (stage, 5000);
    // A fade takes 0.1 s, which is 4410 samples at the rate in force here, so sample 2205 is
    // halfway.
    EXPECT_NEAR (signal[2205], 0.5f, 0.001f);
    EXPECT_LT (signal[4408], 1.0f);
    EXPECT_EQ (signal[4410], 1.0f);

    stage.setEnabled (false);
    signal = play (stage, 6000);
    EXPECT_NEAR (signal[2205], 0.5f, 0.001f);
    EXPECT_EQ (signal[4410], 0.0f);
    // The reset comes once, after the fade out; the silent run that follows must not repeat it.
    EXPECT_EQ (stage.node.resets, 1);
    play (stage, 6000);
    EXPECT_EQ (stage.node.resets, 1);

    stage.setSampleRate (48000.0f);
    stage.setEnabled (true);
    // At 48000 Hz the fade lasts 4800 samples, so it is not over at 4798.
    EXPECT_LT (play (stage, 5000)[4798], 1.0f);
}

TEST (SwitchableAmpProcessor, CutsLongBlocks)
{
    Switchable stage;
    stage.setEnabled (true);
    // Ends the fade in, and the noted blocks are then cleared, so only the long block is counted.
    play (stage, 5000);
    stage.node.blocks.clear();
    std::vector<float> left (1300), right (1300);
    float* const channels[] { left.data(), right.data() };
    stage.process ({ 1300, channels });
    EXPECT_EQ (stage.node.blocks, (std::vector<int> { 512, 512, 276 }));
}

TEST (SwitchableAmpProcessor, SwitchingBackAndForthDoesNotClick)
{
    Switchable stage;
    float previous = 0.0f;
    // Several lengths are shorter than the 4410 samples of a fade, so the direction turns midway.
    // Seven switches leave the stage on, and the last 9000 samples complete the fade.
    for (auto length : { 3000, 100, 1, 2000, 4000, 600, 9000 })
    {
        stage.setEnabled (! stage.isEnabled());
        const auto signal = play (stage, length);
        // An even fade rises by 1 / 4410 = 0.00023 per sample; the limit leaves room for a curved
        // one but not for a jump.
        EXPECT_LT (largestStep (signal, previous), 0.001f) << length;
        previous = signal.back();
    }
    EXPECT_EQ (previous, 1.0f);
}

TEST (SwitchableNodes, WarmsUpThenCrossfadesThenResets)
{
    ConstantNode first (1.0f), second (3.0f);
    SwitchableNodes nodes ({ &first, &second });
    EXPECT_EQ (play (nodes, 10, 0.5f)[9], 0.5f) << "without a choice the input passes";

    nodes.select (0);
    EXPECT_EQ (play (nodes, 10)[0], 1.0f) << "the first choice holds at once";
    // Choosing the current node again must not start a switch.
    nodes.select (0);
    nodes.select (1);
    // 4410 samples of warming up and 4410 of crossfade. Sample 6615 is the middle of the fade, 1 +
    // 0.5 * (3 - 1) = 2, and lies inside a block of 512.
    auto signal = play (nodes, 8820);
    EXPECT_EQ (signal[4409], 1.0f);
    EXPECT_EQ (signal[4410], 1.0f) << "a crossfade starts with the old node alone";
    EXPECT_NEAR (signal[4410 + 2205], 2.0f, 0.001f) << "and inside a block";
    // The fade must flatten towards its end, as an even one would still be at 3 - 2 / 4410 =
    // 2.9995 here.
    EXPECT_NEAR (signal[8819], 3.0f, 1.0e-5f);
    EXPECT_EQ (first.resets, 0);

    play (nodes, 1024);
    EXPECT_EQ (first.resets, 1);
    EXPECT_EQ (second.resets, 0);

    nodes.setSampleRate (48000.0f);
    nodes.select (0);
    signal = play (nodes, 9700);
    EXPECT_EQ (signal[4800], 3.0f);
    EXPECT_LT (signal[4802], 3.0f);
    EXPECT_EQ (signal[9601], 1.0f);

    // A lower rate while the new node still settles: it has had its time.
    nodes.select (1);
    // 4608 samples are less than the 4800 of warming up at 48000 Hz but more than the 4410 at
    // 44100 Hz, so the fade begins with the next sample.
    play (nodes, 4608);
    nodes.setSampleRate (44100.0f);
    signal = play (nodes, 4410);
    EXPECT_EQ (signal[0], 1.0f);
    EXPECT_NEAR (signal[2205], 2.0f, 0.001f);
    EXPECT_EQ (signal[4409], 3.0f);
}

TEST (SwitchableNodes, ChoicesDuringASwitchWaitAndTheLastOneWins)
{
    ConstantNode a (1.0f), b (2.0f), c (3.0f), d (4.0f);
    SwitchableNodes nodes ({ &a, &b, &c, &d });
    nodes.select (2);
    nodes.select (0);
    float previous = 1.0f;
    const auto playOn = [&] (int length) {
        const auto signal = play (nodes, length);
        EXPECT_LT (largestStep (signal, previous), 0.001f);
        previous = signal.back();
    };

    playOn (10); // before the first block the choice is free
    nodes.select (1);
    // Reaches 1590 samples into the crossfade. Both later choices arrive before it ends, so c is
    // replaced by d while waiting and never runs.
    playOn (6000);
    nodes.select (2);
    playOn (500);
    nodes.select (3);
    // Long enough for the remaining 2320 samples of this fade and the 8820 of the next switch.
    playOn (20000);

    EXPECT_EQ (previous, 4.0f);
    EXPECT_TRUE (c.blocks.empty());
    EXPECT_EQ (a.resets, 1);
    EXPECT_EQ (b.resets, 1) << "no node keeps an old echo";
    EXPECT_EQ (d.resets, 0);

    nodes.select (0);
    playOn (100);
    nodes.reset();
    // Node a had only begun to warm up, yet after the reset it is heard from the first sample.
    EXPECT_EQ (play (nodes, 1)[0], 1.0f) << "nothing sounds after a reset, so the choice holds";
}
