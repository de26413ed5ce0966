/*
 * Feeds a MoxParameterList from each side and checks what comes out, using a plug-in that makes no
 * sound. Values enter as moves of a control, host automation, MIDI controllers, typed text or
 * loans. The fixture is both router and host listener, so it sees what is routed and what the host
 * is told. Routing can be checked straight after a host or controller change, but controls are
 * told in deliverPendingChanges(), so a test calls that before it counts updates.
 */
#include "base/parameters/MoxParameterList.h"

#include <gtest/gtest.h>

#include <deque>

using namespace norx;

namespace
{
/** Just enough of a plug-in to carry host parameters. */
class Plugin : public juce::AudioProcessor
{
public:
    const juce::String getName() const override { return "test"; }
    void prepareToPlay (double, int) override {}
    void releaseResources() override {}
    void processBlock (juce::AudioBuffer<float>&, juce::MidiBuffer&) override {}
    double getTailLengthSeconds() const override { return 0.0; }
    bool acceptsMidi() const override { return true; }
    bool producesMidi() const override { return true; }
    juce::AudioProcessorEditor* createEditor() override { return nullptr; }
    bool hasEditor() const override { return false; }
    int getNumPrograms() override { return 1; }
    int getCurrentProgram() override { return 0; }
    void setCurrentProgram (int) override {}
    const juce::String getProgramName (int) override { return {}; }
    void changeProgramName (int, const juce::String&) override {}
    void getStateInformation (juce::MemoryBlock&) override {}
    void setStateInformation (const void*, int) override {}
};

struct Control : ParameterControl
{
    void triggerUpdate() override { ++updates; }
    void markPending (int index) override { marked.push_back (index); }
    int updates = 0;
    std::vector<int> marked;
};

/** The list as it stands after the plug-in's construction, with everything listening that may. */
class Parameters : public testing::Test, public ParameterRouter, private juce::AudioProcessorParameter::Listener
{
protected:
    // The parameters must be in the plug-in before listeners can be attached to them. Whatever
    // construction left pending is flushed and routed is emptied, so each test counts from zero.
    // Attaching the listeners last keeps hostChanges and gestures free of the set-up.
    Parameters()
    {
        list.setRouter (this);
        list.applyAllParameters (plugin);
        list.clearModifiedFlags();
        list.deliverPendingChanges();
        list.setEditorOpen (true);
        routed.clear();

        for (auto* parameter : plugin.getParameters())
            parameter->addListener (this);
    }

    ~Parameters() override
    {
        for (auto* parameter : plugin.getParameters())
            parameter->removeListener (this);
    }

    void routeParameterChange (int index, float value) override
    {
        routed.push_back ({ index, value });
        list[index].setValue (value);
    }

    void sampleRateChanged() override { ++rateChanges; }
    void tempoChanged() override { ++tempoChanges; }

    // Counts what the list announces to the host. hostSets() uses a plain setValue(), which by
    // itself tells no listeners, so a count after it means an echo.
    void parameterValueChanged (int, float) override { ++hostChanges; }
    void parameterGestureChanged (int, bool starting) override { gestures += starting ? "(" : ")"; }

    void hostSets (int index, float value)
    {
        auto* parameter = list[index].getHostParameter();
        parameter->setValue (parameter->convertTo0to1 (value));
    }

    using Changes = std::vector<std::pair<int, float>>;

    // Declared before the list and therefore destroyed after it, so its parameters outlive the
    // list that refers to them.
    Plugin plugin;
    MoxParameterList list;
    Changes routed;
    int hostChanges = 0, rateChanges = 0, tempoChanges = 0;
    std::string gestures;
};

constexpr int compressorSwitch = "FX-Comp-Toggle"_param;

/** Hands the plug-in's edits back some blocks later, as workstations do with a VST3's. */
class EchoingHost : private juce::AudioProcessorParameter::Listener
{
public:
    // An edit made during block n comes back in block n + blocksLater. With 2, an edit made before
    // the first block arrives with the second deliver().
    EchoingHost (juce::AudioProcessor& p, int blocksLater) : plugin (p), delay (blocksLater)
    {
        for (auto* parameter : plugin.getParameters())
            parameter->addListener (this);
    }

    ~EchoingHost() override
    {
        for (auto* parameter : plugin.getParameters())
            parameter->removeListener (this);
    }

    /** What reaches the plug-in before it plays a block. */
    void deliver()
    {
        // The delay is the same for each edit and the block number only grows, so the queue is
        // sorted by due and looking at its front is enough.
        for (++block; ! edits.empty() && edits.front().due <= block; edits.pop_front())
            send (edits.front().parameter, edits.front().position);
    }

    void send (int parameter, float position)
    {
        if (auto* target = plugin.getParameters()[parameter]; target->getValue() != position)
        {
            // setValueNotifyingHost() calls this class's own listener too. Without the flag, the
            // host's change would be queued as if the plug-in had made it.
            const juce::ScopedValueSetter guard (isSending, true);
            target->setValueNotifyingHost (position);
        }
    }

private:
    void parameterGestureChanged (int, bool) override {}
    void parameterValueChanged (int parameter, float position) override
    {
        if (! isSending)
            edits.push_back ({ block + delay, parameter, position });
    }

    struct Edit
    {
        int due, parameter;
        float position;
    };

    juce::AudioProcessor& plugin;
    const int delay;
    int block = 0;
    bool isSending = false;
    std::deque<Edit> edits;
};
}

TEST_F (Parameters, AreOfferedToTheHostInOrder)
{
    const auto& offered = plugin.getParameters();
    ASSERT_EQ (offered.size(), 222);

    int previous = -1;

    for (auto* parameter : offered)
    {
        const auto* withId = dynamic_cast<juce::AudioProcessorParameterWithID*> (parameter);
        const auto index = list.findParameter (withId->name);
        // A name that isn't found gives -1, which fails here too, so this checks presence as well
        // as order.
        ASSERT_GT (index, previous);
        previous = index;
        EXPECT_EQ (withId->paramID, index < 331 ? juce::String (index) : withId->name);

        auto* ranged = dynamic_cast<juce::RangedAudioParameter*> (parameter);
        EXPECT_NEAR (ranged->convertFrom0to1 (parameter->getValue()), list[index].defaultValue,
                     0.0001f * std::abs (list[index].defaultValue) + 0.0001f)
            << withId->name;
    }

    EXPECT_EQ (previous, 335);
}

// Lookup ignores case but not punctuation: the third high-cut name lacks a hyphen that the second
// has, and spelling it like the second finds nothing.
TEST_F (Parameters, AreFoundByTheirIrregularNames)
{
    EXPECT_EQ (list.findParameter ("m-mic 1 vol"), 0);
    EXPECT_EQ (list.findParameter ("FX-Delay-Highcut-Enabled2"), 169);
    EXPECT_EQ (list.findParameter ("FX-Delay-HighcutEnabled3"), 170);
    EXPECT_EQ (list.findParameter ("FX-Delay-Highcut-Enabled3"), -1);
    EXPECT_EQ (list.getParameter (numParameters), nullptr);
    EXPECT_EQ (list.getParameter (-1), nullptr);
    EXPECT_EQ (list["S-Chord Root 12"_param].description, "Chord 12 Root");
    EXPECT_EQ (list["Str 6 Tuner"_param].description, "String 6 Tuner");
}

TEST_F (Parameters, StoreValuesAsTheirKindDoes)
{
    // clang-format off
    struct { int index; float value, stored; } const cases[] =
    {
        { "M-Pan"_param, -12.5f, -12.5f }, { "M-Capo"_param, 3.9f, 3.0f }, { "Str 1 Tuner"_param, -1.9f, -1.0f },
        { "M-Doubling Tog"_param, 0.6f, 1.0f }, { "M-Doubling Tog"_param, 0.5f, 0.0f },
        { "M-Capo"_param, 1.0e30f, 1.0e6f },
        { "M-Pan"_param, 7.0f, 7.0f }, { "M-Pan"_param, NAN, 7.0f }, { "M-Pan"_param, INFINITY, 7.0f }
    };
    // clang-format on

    for (auto& c : cases)
    {
        // The order of the cases counts: NAN and INFINITY have to leave the 7 set just before them
        // in place. Capo and tuner cut towards zero, 3.9 to 3 and -1.9 to -1. A switch needs more
        // than a half to be on, and 1.0e30 is held at a million.
        list.setParameterValue (c.index, c.value, true);
        EXPECT_EQ (list.parameterValue (c.index), c.stored);
    }

    // What documents store for a switch that is off differs from switch to switch.
    EXPECT_EQ (list.getValue (compressorSwitch), -1.0f);
    EXPECT_EQ (list.getValue ("M-Doubling Tog"_param), 0.0f);
    EXPECT_EQ (list.getValue ("Num Host Params"_param), 0.0f);
    EXPECT_EQ (list.getValue (numParameters), 0.0f);
}

TEST_F (Parameters, FromAControlReachHostAndOtherControlsOnce)
{
    Control knob, slider, several;
    list[5].addControl (knob);
    list[5].addControl (slider);
    list[5].addControl (slider);
    list.registerMultiControl (several, { 4, 5, 6 });

    // Two begins and two ends must reach the host as a single gesture. Index 400 lies outside the
    // list, and ending a gesture there must do nothing.
    list.beginChangeGesture (5);
    list.beginChangeGesture (5);
    // The control that made the change is passed along so that it isn't told of its own move: knob
    // stays at 0 while slider, though added twice, gets one update.
    list.setParameterFromControl (5, 2.5f, &knob);
    list.endChangeGesture (5);
    list.endChangeGesture (5);
    list.endChangeGesture (400);
    list.deliverPendingChanges();

    EXPECT_EQ (routed, (Changes { { 5, 2.5f } }));
    EXPECT_EQ (hostChanges, 1);
    EXPECT_EQ (gestures, "()");
    EXPECT_FLOAT_EQ (list[5].getHostParameter()->convertFrom0to1 (list[5].getHostParameter()->getValue()), 2.5f);
    EXPECT_EQ (knob.updates, 0);
    EXPECT_EQ (slider.updates, 1);
    EXPECT_EQ (several.marked, std::vector<int> { 5 });

    list[5].removeControl (slider);
    list.unregisterMultiControl (several);
    list.setParameterFromControl (5, 1.5f, nullptr);
    list.deliverPendingChanges();
    EXPECT_EQ (knob.updates, 1);
    EXPECT_EQ (slider.updates, 1);
}

TEST_F (Parameters, FromTheHostAreRoutedWithoutAnEcho)
{
    Control knob;
    list[compressorSwitch].addControl (knob);

    // A repeated value isn't routed again: 1, 1, 0 arrives as 1, 0.
    hostSets (compressorSwitch, 1.0f);
    hostSets (compressorSwitch, 1.0f);
    hostSets (compressorSwitch, 0.0f);
    EXPECT_EQ (routed, (Changes { { compressorSwitch, 1.0f }, { compressorSwitch, 0.0f } }));

    EXPECT_EQ (knob.updates, 0) << "the host may call from its audio thread";
    list.deliverPendingChanges();
    EXPECT_EQ (knob.updates, 1);
    EXPECT_EQ (hostChanges, 0);

    routed.clear();
    list.beginChangeGesture ("M-Pan"_param);
    hostSets ("M-Pan"_param, 50.0f);
    EXPECT_TRUE (routed.empty()) << "whoever holds the knob has it";
    list.endChangeGesture ("M-Pan"_param);
}

// The late echo of an older edit must not push back a newer value, yet real automation must be
// taken at once. Each combination makes twenty quick moves with echoes under way, then sends
// automation, and last a value that resembles an echo.
TEST_F (Parameters, TellTheHostsEchoFromItsAutomation)
{
    const int moved[] { "M-Pitch Bend"_param, "M-Vibrato"_param, "Hold Pedal Tog"_param,
                        "M-Master Vol"_param, "M-Pan"_param,     "S-Strum Toggle"_param };

    // The host is told 30 times a second: after so many blocks of a small size, or with each of a long one.
    for (const int delay : { 1, 2, 5 })
        for (const int blocksBetweenTells : { 1, 2, 3, 11, 50 })
            for (const int index : moved)
            {
                SCOPED_TRACE (testing::Message() << list[index].name << ", " << delay << ", " << blocksBetweenTells);
                EchoingHost host (plugin, delay);
                int block = 0;
                // Keeps a host's order: its edits arrive, the list begins the block, and now and
                // then changes are told. The value must stay what it was when play() was called.
                // The block number lives outside, so the rhythm of telling runs on between calls.
                const auto play = [&] (int numBlocks) {
                    const auto expected = list.parameterValue (index);
                    for (int last = block + numBlocks; block < last; ++block)
                    {
                        host.deliver();
                        list.beginBlock();
                        ASSERT_EQ (list.parameterValue (index), expected) << "block " << block;
                        if (block % blocksBetweenTells == 0)
                            list.deliverPendingChanges();
                    }
                };

                for (const int pause : { 1, 2, 1, 3, 4, 2, 1, 1, 5, 12 })
                    for (const float position : { 1.0f, 0.0f })
                    {
                        list.setParameterValue (index, list.fromNormalised (index, position), true);
                        play (pause);
                    }

                const auto* parameter = list[index].getHostParameter();
                const auto automate = [&] (float position) {
                    host.send (parameter->getParameterIndex(), position);
                    return parameter->convertTo0to1 (list.parameterValue (index));
                };
                // Long enough for the last echo to pass: telling can take up to 50 blocks and the
                // way back 5.
                play (60);
                EXPECT_EQ (automate (1.0f), 1.0f);
                play (1);
                EXPECT_EQ (automate (0.0f), 0.0f);

                // Even what looks like an echo is the host's wish when it stays with it.
                for (const float position : { 1.0f, 0.0f })
                {
                    // Telling at once and playing for exactly the delay brings the echoes of 1 and
                    // then 0 home, so the 1 sent next is a position the plug-in itself gave out a
                    // moment ago.
                    list.setParameterValue (index, list.fromNormalised (index, position), true);
                    list.deliverPendingChanges();
                    play (delay);
                }
                automate (1.0f);
                // The list may hold such a value back at first, so nothing is checked until 20
                // blocks have gone by without another word from the host.
                for (int i = 0; i < 20; ++i)
                    list.beginBlock();
                EXPECT_EQ (parameter->convertTo0to1 (list.parameterValue (index)), 1.0f);
            }
}

TEST_F (Parameters, TakeTheHostsAutomationFromTheFirstBlockOfASong)
{
    constexpr int volume = "M-Master Vol"_param;
    for (const float value : { 1.5f, 0.0f })             // as the instance is built, and as the song has it
        list.changeTogether ([&] { list.setParameterValue (volume, value, false); });

    list.beginBlock();
    // 1.5 is also a value the list held earlier, so it could pass for a late echo. It has to be
    // taken within this call.
    hostSets (volume, 1.5f);
    EXPECT_EQ (list.parameterValue (volume), 1.5f);
}

TEST_F (Parameters, FollowTheirRangesFromNormalisedPositions)
{
    // Frequency doesn't rise evenly with the position: half-way gives 632.456, the square root of
    // 20 * 20000. Pan does, and a quarter gives -100 + 0.25 * 200 = -50.
    EXPECT_NEAR (list.fromNormalised ("FX-EQ-Freq1"_param, 0.5f), 632.456f, 0.01f);
    EXPECT_NEAR (list.fromNormalised ("M-Pan"_param, 0.25f), -50.0f, 0.001f);
    EXPECT_EQ (list.fromNormalised ("M-Capo"_param, 0.5f), 6.0f);
    // Position 0.5 turns the switch on, though a value of 0.5 set directly is stored as 0.
    EXPECT_EQ (list.fromNormalised ("M-Doubling Tog"_param, 0.5f), 1.0f);
    EXPECT_EQ (list.fromNormalised ("T-Play Toggle"_param, 0.5f), 0.0f) << "unknown to the host";
    EXPECT_EQ (list.fromNormalised ("Master Tune"_param, 0.51f), 440.0f);
    // The text is cut to four characters, not rounded to fit.
    EXPECT_EQ (list["FX-EQ-Freq1"_param].getHostParameter()->getText (0.5f, 4), "632.");
}

TEST_F (Parameters, ReadWhatIsTypedIntoTheHostsFields)
{
    // clang-format off
    struct { int index; const char* text; float value; } const cases[] =
    {
        { "M-Mic 1 Vol"_param, "0.5", 0.5f },         { "M-Mic 1 Vol"_param, "0,5", 0.5f },
        { "M-Mic 1 Vol"_param, "1,250", 1.25f },      { "M-Pan"_param, "-12,5 %", -12.5f },
        { "FX-EQ-MakeupGain"_param, " -0,250 dB", -0.25f }, { "M-Capo"_param, "3,0", 3.0f },
        { "FX-EQ-Freq1"_param, "440,5", 440.5f },     { "FX-EQ-Freq1"_param, "12,000 Hz", 12000.0f },
        { "FX-EQ-Freq1"_param, "1,234.5", 1234.5f },  { "FX-Comp-ReleaseTime"_param, "1,000", 1000.0f },
        { "FX-EQ-Freq1"_param, "1.234,5", 1234.5f },  { "FX-EQ-Freq1"_param, "12.000", 12000.0f },
        { "FX-EQ-Freq1"_param, "2.5k", 2500.0f },     { "S-Strum Time"_param, "1,000", 1000.0f }
    };
    // clang-format on

    for (const auto& [index, text, value] : cases)
    {
        // A separator before three digits is ambiguous, and the parameter settles it: "1,250" is
        // 1.25 for the microphone, "1,000" is 1000 for the release time. Where both separators
        // occur, the last is the decimal one, so "1,234.5" and "1.234,5" are equal. Units are
        // passed over, but a k multiplies by 1000.
        const auto* parameter = list[index].getHostParameter();
        EXPECT_NEAR (parameter->convertFrom0to1 (parameter->getValueForText (text)), value, 0.001f * std::abs (value))
            << text;
    }

    // Compares texts and not positions, because reading a rounded text back may give a slightly
    // different position, which must still show the same.
    for (const auto* parameter : plugin.getParameters())
        for (const float position : { 0.0f, 0.3f, 0.77f, 1.0f })
        {
            const auto shown = parameter->getText (position, 0);
            EXPECT_EQ (parameter->getText (parameter->getValueForText (shown), 0), shown) << parameter->getName (99);
        }
}

TEST_F (Parameters, KnowWhetherAnythingIsModified)
{
    const auto set = [this] (const char* name, float value) {
        list.setParameterValue (list.findParameter (name), value, true);
    };

    for (auto* uncounted : { "R-Insert Vel", "M-Vibrato", "M-Pitch Bend" })
        set (uncounted, 1.0f);

    EXPECT_FALSE (list.isModified());

    set ("M-Capo", 2.0f);
    EXPECT_TRUE (list.isModified());
    // Modified means different from the saved value, so going back to it clears the state.
    set ("M-Capo", 0.0f);
    EXPECT_FALSE (list.isModified());

    // With the editor closed, a plain set no longer counts, but a move by a control still does.
    list.setEditorOpen (false);
    set ("M-Capo", 2.0f);
    EXPECT_FALSE (list.isModified());
    list.setParameterFromControl ("M-Pan"_param, 3.0f, nullptr);
    EXPECT_TRUE (list.isModified());

    // Makes the present values the saved ones. Capo was left at 2 above, so returning it to 0 is
    // now a change.
    list.clearModifiedFlags();
    EXPECT_FALSE (list.isModified());
    list.setParameterFromControl ("M-Capo"_param, 0.0f, nullptr);
    EXPECT_TRUE (list.isModified()) << "2 is the saved value now";

    list.updateCcMapModified();
    list.clearModifiedFlags();
    EXPECT_TRUE (list.isModified()) << "loading a preset doesn't save the controllers";
}

TEST_F (Parameters, FollowMidiControllers)
{
    list.controllerMoved (MidiSource::ofController (7), 0.5f, true);
    EXPECT_EQ (routed, (Changes { { "M-Master Vol"_param, 1.0f } }));

    // While a target waits, a note's velocity and a controller moved with false as the last
    // argument are passed over. Controller 20 is the first that qualifies.
    list.learnTarget = "M-Pan"_param;
    list.controllerMoved (MidiSource::noteOnVelocity, 0.5f, true);           // while a song
    list.controllerMoved (MidiSource::ofController (30), 0.5f, false);       // or a riff plays
    list.controllerMoved (MidiSource::ofController (20), 0.5f, true);
    EXPECT_EQ (routed.size(), 1u) << "the controller that is learned changes nothing yet";
    EXPECT_TRUE (list.isModified()) << "it has to be saved";

    // Learning ended with controller 20, which now moves pan, 1.0 giving 100. Controller 21 was
    // not learned, and neither it nor the indices count and -1 may route anything.
    list.controllerMoved (MidiSource::ofController (20), 1.0f, true);
    list.controllerMoved (MidiSource::ofController (21), 1.0f, true);
    list.controllerMoved (MidiSource::count, 1.0f, true);
    list.controllerMoved (-1, 1.0f, true);
    EXPECT_EQ (routed, (Changes { { "M-Master Vol"_param, 1.0f }, { "M-Pan"_param, 100.0f } }));
}

TEST_F (Parameters, PassOnTempoAndRate)
{
    list.setSampleRate (48000.0);
    list.setTempo (90.0, 3, 4);
    // A tempo or denominator of 0 is refused: tempoChanges stays at 1 and getHostTempo() keeps 90
    // in 3/4.
    list.setTempo (0.0, 3, 4);
    list.setTempo (90.0, 3, 0);
    EXPECT_EQ (rateChanges, 1);
    EXPECT_EQ (tempoChanges, 1);
    // 90 beats a minute are 1.5 a second, spread over 48000 samples.
    EXPECT_DOUBLE_EQ (list.tempo.beatsPerSample, 1.5 / 48000.0);

    const auto [bpm, numerator, denominator] = list.getHostTempo();
    EXPECT_EQ (std::tuple (bpm, numerator, denominator), std::tuple (90.0, 3, 4));
}

// Checks random steps against a simple model: loans in the order they were made, the last one in
// force. If one borrower sets 1 and another then 2, the value is 2. When the second gives back it
// is 1, and when the first does too, it is the user's own.
TEST_F (Parameters, AreInTheHandsOfWhoeverBorrowedThemLast)
{
    constexpr int pan = "M-Pan"_param;
    juce::Random dice (1);
    std::vector<std::pair<Borrower, float>> borrowed;
    auto usersOwn = list.parameterValue (pan);

    for (int step = 0; step < 1000; ++step)
    {
        const auto who = (Borrower) dice.nextInt (numBorrowers);
        const auto value = (float) dice.nextInt (4);
        const auto what = dice.nextInt (10);
        if (what == 0)
        {
            // One kind of step in ten is the user's own change, which ends all loans at once.
            list.setParameterValue (pan, usersOwn = value, true);
            borrowed.clear();
        }
        else
        {
            // The old loan goes whether this borrower borrows again or gives back. Borrowing again
            // therefore moves it to the end, and giving back without a loan changes nothing.
            std::erase_if (borrowed, [who] (auto& loan) { return loan.first == who; });
            if (what < 5)
            {
                list.borrow (pan, value, who);
                borrowed.emplace_back (who, value);
            }
            else
            {
                list.giveBack (who);
            }
        }
        ASSERT_EQ (list.parameterValue (pan), borrowed.empty() ? usersOwn : borrowed.back().second) << step;
        ASSERT_EQ (list.usersValue (pan), usersOwn) << step;
    }
}
