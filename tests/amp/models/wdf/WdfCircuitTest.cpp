/*
 * Builds wave digital circuits from resistors, capacitors, sources and a triode and compares their
 * voltages with known values. The tests step a circuit sample by sample, or settle it to its
 * resting state first, and read elements by name. The tone stacks are checked by their answer to a
 * step and by the port resistances inside their tree.
 */
#include "amp/models/rectifier/Ch3Schematics.h"
#include "amp/models/rectifier/RectifierToneStack.h"
#include "amp/models/wdf/WdfTriodeCircuit.h"

#include <gtest/gtest.h>

using namespace norx;

static constexpr auto T = 1.0 / 44100.0;

TEST (WdfCircuit, DividesTheSourceVoltageBetweenSeriesElements)
{
    WdfSourceCircuit circuit (WdfSeriesAdaptor ("s", WdfResistor ("R", 1000.0), WdfCapacitor ("C", 1.0e-6, T)));
    // A capacitor counts as T / (2 C) = 11.338 ohms, which the series adaptor adds to the 1000.
    // The step below divides in the same ratio: 1000 / 1011.338 = 0.988789.
    EXPECT_NEAR (circuit.node ("s").R, 1011.338, 1e-3);

    circuit.step (1.0);
    EXPECT_NEAR (circuit.node ("R").voltage(), -0.988789, 1e-6);
    EXPECT_NEAR (circuit.node ("C").voltage(), -0.011211, 1e-6);
    EXPECT_NEAR (circuit.node ("R").current(), circuit.node ("C").current(), 1e-12);

    circuit.settle (1.0);
    circuit.step (1.0);
    // At rest no current flows, so the capacitor holds the whole volt, and a further step with the
    // same input must not move it.
    EXPECT_DOUBLE_EQ (circuit.node ("R").voltage(), 0.0);
    EXPECT_DOUBLE_EQ (circuit.node ("C").voltage(), -1.0);
}

TEST (WdfCircuit, ReadsStatesByPosition)
{
    const auto read = [] (const char* text) {
        WdfSeriesAdaptor tree ("s", WdfResistiveSource ("supply", 9.0, 100.0), WdfCapacitor ("C", 1.0e-6, T));
        wdf::readState (tree, juce::parseXML (text).get());
        return tree;
    };

    // The element names match nothing in the tree; the first child element goes to child1 and the
    // second to child2. Text that is no number ends as 0.
    const auto full = read (R"(<any a="1" b="2" Vs="3">
                                 <one a="4" b="5" Vs="6.5" other="7"/>
                                 <two a="8" b="nonsense"/>
                               </any>)");
    EXPECT_EQ (full.a, 1.0);
    EXPECT_EQ (full.b, 2.0);
    EXPECT_EQ (full.child1.a, 4.0);
    EXPECT_EQ (full.child1.Vs, 6.5);
    EXPECT_EQ (full.child2.a, 8.0);
    EXPECT_EQ (full.child2.b, 0.0);

    const auto cut = read (R"(<s><supply a="4"/></s>)");
    // An attribute that is absent leaves the value from the constructor.
    EXPECT_EQ (cut.child1.Vs, 9.0);
    EXPECT_EQ (cut.child2.a, 0.0);
}

TEST (WdfCircuit, TriodeStageKeepsItsOperatingPointAndComesBackToIt)
{
    using Circuit = WdfTriodeCircuit<MesaDouble3CH::Ch3V2aSchematic>;
    Circuit circuit (44100.0f);
    circuit.settle();
    // A reference into the circuit, so it shows the new voltage after each step.
    const auto& output = circuit.node ("Rp");
    EXPECT_NEAR (circuit.getRoot().solver.Vk, 2.494284, 1e-6);
    EXPECT_NEAR (circuit.getRoot().solver.Vp, 255.428693, 1e-5);

    circuit.step (1.0);
    const auto first = output.voltage();
    EXPECT_GT (std::abs (first), 10.0);

    for (int i = 0; i < 1000; ++i)
        circuit.step (5.0);
    circuit.reset();
    circuit.step (1.0);
    // Reset must bring back the settled state, not zeros, or the first step would give another
    // voltage.
    EXPECT_DOUBLE_EQ (output.voltage(), first);
}

TEST (WdfCircuit, ToneStacksAnswerAStepOfOneVolt)
{
    const auto answer = [] (auto&& stack, std::array<float, 3> expected, float settled) {
        std::vector<float> samples (3 * 44100, 214.0f);
        // The stacks rest at an input of 213, where the output is exactly 0, so the samples of 214
        // are the step of one volt.
        float quiet = 213.0f;
        stack.process (1, &quiet);
        EXPECT_EQ (quiet, 0.0f);

        stack.process ((int) samples.size(), samples.data());
        for (std::size_t i = 0; i < expected.size(); ++i)
            EXPECT_NEAR (samples[i], expected[i], 1e-6f);
        EXPECT_NEAR (samples.back(), settled, 1e-4f);

        // Settling gives at once what the three seconds of samples above approach.
        EXPECT_NEAR (stack.settle (214.0f), settled, 1e-5f);
    };

    answer (RectifierToneStack<ToneStackVariant::modern> (44100.0f), { 0.690862f, 0.831145f, 0.951644f }, 2.0f);
    answer (RectifierToneStack<ToneStackVariant::nonModern> (44100.0f), { 0.587574f, 0.537731f, 0.498605f }, 0.0f);
}

TEST (WdfCircuit, ToneStackStarHasTheResistancesOfItsDelta)
{
    struct Case
    {
        ToneStackValues values;
        double cap, minus, za;
    };
    for (const auto& [values, cap, minus, za] :
         { Case { channel3Modern, 283.4467, -282.8203, 0.62644 }, Case { channel1Pushed, 77.1284, -76.9102, 0.21818 } })
    {
        const auto tree = makeToneStack<ToneStackKind::plain> ("tone", values, T);
        EXPECT_NEAR (wdf::find (tree, "Cap")->R, cap, 1e-4);
        EXPECT_NEAR (wdf::find (tree, "Parallel_of_Negative_Res_and_Cap")->R, minus, 1e-4);
        // The resistance at za is the sum of the other two: 283.4467 - 282.8203 = 0.6264. The
        // small difference of large numbers makes it sensitive to errors in either.
        EXPECT_NEAR (wdf::find (tree, "za")->R, za, 1e-5);
    }
}
