/*
 * Builds an installed instrument with its effects page and a driver for it, so that a test can set
 * parameters, play sines through the real rack and read back what the page draws. A test passes
 * its settings to the constructor, calls play, and compares the returned level with readMeter,
 * heightOf or traces. Page and sine share the instrument's own parameters, rack and editor state.
 */
#pragma once

#include "support/InstalledInstrument.h"
#include "support/ui/PageDriver.h"
#include "support/ui/ScriptedUser.h"
#include "ui/effects/QvFXPanelV1.h"
#include "ui/kit/displays/Meters.h"

namespace norx
{

/** The effects page over the instrument's real rack, which is fed with sines. */
template <typename Page = QvFXPanelV1>
struct EffectsBench : InstalledInstrument, private RiffPageAccess, private juce::AudioProcessorListener
{
    using Choice = EditorState::EffectEditor;
    using Keys = juce::ModifierKeys;
    using Settings = std::initializer_list<std::pair<int, float>>;

    // The order matters: defaults first, then the two switches, then the test's settings, which
    // therefore win. The editor is chosen before the page is asked to show it.
    explicit EffectsBench (Choice choice, Settings settings = {})
    {
        parameters().setEditorOpen (true);
        processor->addListener (this);

        // Without what the first preset has set.
        for (auto index = "FX-Bypassed"_param; index <= "FX-Reverb-Send"_param; ++index)
            parameters().setParameterValue (index, parameters()[index].defaultValue, false);

        set ({ { "FX-Reverb-Toggle"_param, -1.0f }, { "FX-Delay-Toggle"_param, -1.0f } });
        set (settings);
        context.editorState.effectEditor = choice;
        page.showCurrentEditor();
    }

    // The processor belongs to the base and outlives this part of the object, so it has to forget
    // the listener here.
    ~EffectsBench() override { processor->removeListener (this); }

    /** As a preset or a MIDI controller does. */
    void set (Settings settings)
    {
        for (const auto& [index, newValue] : settings)
            parameters().setParameterValue (index, newValue, true);

        // The list first hands out what has changed, then the message loop runs; checks right
        // after set rely on both.
        parameters().deliverPendingChanges();
        pumpMessages();
    }

    float value (int index) { return parameters()[index].getValue(); }
    EffectEditorBase& editor() { return driver.find<EffectEditorBase>(); }
    const auto& traces() { return editor().getDisplay().getTraces(); }

    // Type tells controls with the same tooltip apart, such as the knob and the text field of
    // "Release".
    template <typename Type = juce::Component>
    Type& control (const char* tooltip)
    {
        return driver.find<Type> (juce::translate (tooltip));
    }

    /** Plays a sine while the editor looks on; returns the level at which it comes out in the end. */
    float play (double hz, float decibels, double seconds = 0.5)
    {
        // The phase is zero until the first sample is made, so this runs once; later calls carry
        // the sine on without a jump.
        if (phase == 0.0)
            instrument.finishChanges();

        // 10 ms at 44100 Hz, so 0.5 s are 50 blocks.
        juce::AudioBuffer<float> block (2, 441);
        auto& shown = editor();
        auto peak = 0.0f;

        for (auto blocksLeft = (int) (100.0 * seconds); --blocksLeft >= 0;)
        {
            for (int i = 0; i < block.getNumSamples(); ++i, phase += juce::MathConstants<double>::twoPi * hz / 44100.0)
                for (const auto channel : { 0, 1 })
                    block.setSample (channel, i, juce::Decibels::decibelsToGain (decibels) * (float) std::sin (phase));

            instrument.effectsRack.process ({ block.getNumSamples(), block.getArrayOfWritePointers() });
            // Earlier blocks reset the peak: the result comes from the last five, 50 ms, when the
            // effect has had time to settle.
            peak = blocksLeft < 5 ? std::max (peak, block.getMagnitude (0, 0, block.getNumSamples())) : 0.0f;

            // Ticking by hand ties the display to the audio, not to the clock; a stopped editor
            // gets no tick.
            if (shown.isTimerRunning())
                shown.timerCallback();
        }

        return juce::Decibels::gainToDecibels (peak);
    }

    /** The left bar, read from its picture: in dB above its foot, or below its top where it hangs. */
    float readMeter (const char* tooltip)
    {
        auto& meter = control<FXMeter> (tooltip);
        const auto picture = meter.createComponentSnapshot (meter.getLocalBounds());
        auto length = 0;

        // In a picture 120 high, a standing bar whose topmost lit pixel is at y = 40 has length
        // 80, hence 40 dB. An unlit bar gives 0.
        for (int y = 0; y < picture.getHeight(); ++y)
            if (! picture.getPixelAt (5, y).isTransparent())
                length = std::max (length, meter.litImage ? picture.getHeight() - y : y + 1);

        return 60.0f * (float) length / (float) picture.getHeight();
    }

    /** Where a curve that runs from left to right is at this x. */
    static float heightOf (const juce::Path& curve, float x)
    {
        // Vertical and backward pieces are skipped, which also keeps jmap from dividing by zero.
        // An x beyond the curve gives NaN, and EXPECT_NEAR then fails.
        for (juce::PathFlatteningIterator piece (curve, {}, 0.05f); piece.next();)
            if (piece.x1 <= x && x <= piece.x2 && piece.x1 < piece.x2)
                return juce::jmap (x, piece.x1, piece.x2, piece.y1, piece.y2);

        return std::numeric_limits<float>::quiet_NaN();
    }

    // Declared in the order of need: the context refers to the instrument, the page takes the
    // context and the driver the page. Destruction runs the other way round.
    Instrument& instrument = processor->getInstrument();
    EditorState& editorState = instrument.editorState;
    // clang-format off
    const EffectsContext context { parameters(), { &parameters() }, FxDisplays (instrument.effectsRack), editorState,
                                   { parameters(), processor->getPresetLibraries(), instrument.libraries, editorState,
                                     instrument.riffer, *this } };
    // clang-format on
    int openGestures = 0;           // as the host counts them
    ScriptedUser user;
    Page page { context };
    PageDriver driver { page };

private:
    using Processor = juce::AudioProcessor;

    void audioProcessorChanged (Processor*, const ChangeDetails&) override {}
    void audioProcessorParameterChanged (Processor*, int, float) override {}
    void audioProcessorParameterChangeGestureBegin (Processor*, int) override { ++openGestures; }
    void audioProcessorParameterChangeGestureEnd (Processor*, int) override { --openGestures; }

    void refreshRiffTitle() override {}
    void showRiffAtBar (int) override {}
    void openAsRiff (const juce::MidiFile&, const juce::File&, const Pegs&) override {}

    double phase = 0.0;
};

using Bench = EffectsBench<>;

}
