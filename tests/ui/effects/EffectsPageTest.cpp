/*
 * Checks what the four editors have in common: which one shows and measures, what is left when a
 * page closes in mid-drag, and how the send locks and the OpenGL picture behave. The table of
 * effects lets the same steps run for each editor, and the flags in the rack tell whether the
 * audio side stops together with the screen.
 */
#include "EffectsBench.h"

namespace norx
{

namespace
{

// The rows stand in the order of EffectEditor: a row's index is compared with the choice, and a
// choice serves as an index.
struct Effect
{
    const char* button;
    int onSwitch;
    const char *meter, *presetBar;
};

// clang-format off
constexpr Effect effects[]
{
    { "Compressor", "FX-Comp-Toggle"_param,   "InMeter",  "CompLoad" },
    { "EQ",         "FX-EQ-Toggle"_param,     "OutMeter", "EQLoad" },
    { "Echo",       "FX-Delay-Toggle"_param,  "InMeter",  "EchoLoad" },
    { "Reverb",     "FX-Reverb-Toggle"_param, "InMeter",  "RevLoad" }
};
// clang-format on

/** Reads back one pixel in the left ring of the echo. */
struct WatchedPage : QvFXPanelV1
{
    using QvFXPanelV1::QvFXPanelV1;
    // Rendering calls the override below, which writes to blue, so it has to end before this part
    // of the object is gone.
    ~WatchedPage() override { stopOpenGL(); }

    void renderOpenGL() override
    {
        using namespace juce::gl;
        QvFXPanelV1::renderOpenGL();

        juce::uint32 pixel = 0;
        // OpenGL counts rows from the bottom: in a page 310 high, row 240 is row 69 from the top,
        // the pixel that the test takes from the picture.
        glReadPixels (390, 310 - 70, 1, 1, GL_BGRA, GL_UNSIGNED_BYTE, &pixel);
        blue = juce::Colour (pixel).getBlue();
    }

    // Written on the render thread and read by the test; -1 until a frame has been read back.
    std::atomic<int> blue { -1 };
};

}

TEST (EffectsPage, OnlyTheEditorThatShowsAndIsOnMeasures)
{
    for (const auto& effect : effects)
    {
        SCOPED_TRACE (effect.button);
        Bench b (Bench::Choice::equaliser, { { effect.onSwitch, 1.0f } });
        b.driver.click (b.control<FXRadioButton> (effect.button));
        EXPECT_EQ ((int) b.context.editorState.effectEditor, &effect - effects);
        ASSERT_EQ (b.driver.findAll<EffectEditorBase>().size(), 1u);
        EXPECT_TRUE (b.control (effect.presetBar).isEnabled());

        auto& editor = b.editor();
        const auto& rack = b.instrument.effectsRack;

        // The three flags are checked whichever effect is shown, so a unit that another editor
        // left recording is found too.
        const auto expectIdle = [&] {
            EXPECT_FALSE (editor.isTimerRunning());
            EXPECT_TRUE (editor.getDisplay().getTraces().empty());
            EXPECT_FALSE (rack.compressor.historiesOn || rack.echo.historiesOn || rack.reverb.historiesOn);
        };

        b.play (440.0, -12.0f);
        EXPECT_GT (b.readMeter (effect.meter), 30.0f);

        b.driver.click (b.control ("OnOff"));
        expectIdle();
        EXPECT_EQ (b.readMeter (effect.meter), 0.0f);

        b.set ({ { effect.onSwitch, 1.0f } });
        EXPECT_TRUE (editor.isTimerRunning());

        // Going by what follows, -1 stops the measuring here, and the click on Bypass brings it
        // back.
        b.set ({ { "FX-Bypassed"_param, -1.0f } });
        expectIdle();

        b.driver.click (b.control ("Bypass"));
        // Gives the editor fresh traces, so that hiding it has something to clear.
        b.play (440.0, -12.0f);
        b.page.hideAllEditors();
        expectIdle();

        b.page.showCurrentEditor();
        EXPECT_TRUE (editor.isTimerRunning());
    }
}

TEST (EffectsPage, ClosingItInMidDragLeavesNothingHeldOrRunning)
{
    // clang-format off
    const std::pair<Bench::Choice, juce::Point<int>> grips[]
    {
        { Bench::Choice::compressor, { 278, 107 } }, { Bench::Choice::equaliser, { 715, 149 } },
        { Bench::Choice::echo, { 595, 147 } },       { Bench::Choice::reverb, { 972, 117 } }
    };
    // clang-format on

    Bench b (Bench::Choice::equaliser);
    // The bench lends its context and counts the gestures; its own page is hidden so that what
    // runs below belongs to the new one.
    b.page.hideAllEditors();

    for (const auto& [choice, grip] : grips)
    {
        SCOPED_TRACE ((int) choice);
        b.set ({ { effects[(int) choice].onSwitch, 1.0f } });
        b.context.editorState.effectEditor = choice;
        auto page = std::make_unique<QvFXPanelV1> (b.context);
        page->showCurrentEditor();

        PageDriver driver (*page);
        driver.press (grip);
        driver.dragTo (grip.translated (0, 20));
        EXPECT_EQ (b.openGestures > 0, choice != Bench::Choice::reverb);      // no host automates the reverb

        // The button is still held: destroying the page has to end the gesture that the press
        // began.
        page.reset();
        pumpMessages();
        EXPECT_EQ (b.openGestures, 0);

        const auto& rack = b.instrument.effectsRack;
        EXPECT_FALSE (rack.compressor.historiesOn || rack.echo.historiesOn || rack.reverb.historiesOn);
    }
}

TEST (EffectsPage, TheLocksReachTheirUnits)
{
    Bench b (Bench::Choice::echo);
    b.driver.click (b.control ("DelaySendLock"));
    EXPECT_TRUE (b.instrument.effectsRack.echo.sendLock);
    EXPECT_FALSE (b.control ("DelaySendAll").isEnabled());

    b.driver.click (b.control ("Reverb"));
    b.driver.click (b.control ("ReverbSendLock"));

    // With a second page built over the same context, the echo's lock is off while the reverb's is
    // on.
    const QvFXPanelV1 nextWindow (b.context);
    EXPECT_FALSE (b.instrument.effectsRack.echo.sendLock);
    EXPECT_TRUE (b.instrument.effectsRack.reverb.sendLock);
}

TEST (EffectsPageOnScreen, OpenGLDrawsTheLevelsAlsoInANewContext)
{
    EffectsBench<WatchedPage> b (Bench::Choice::echo);
    const int background = b.driver.takePicture().getPixelAt (390, 69).getBlue();
    // The ring covers the background at 18 %: over a blue of 50 it gives 0.82 * 50 + 0.18 * 236,
    // about 83.
    const auto withRing = juce::roundToInt (0.82 * background + 0.18 * 0xec);
    const auto becomes = [&b] (int blue) { return waitUntil ([&] { return std::abs (b.page.blue - blue) <= 3; }); };

    // The second round starts OpenGL again after stopOpenGL has ended the first.
    for (int context = 0; context < 2; ++context)
    {
        b.page.startOpenGL();

        if (! b.page.isOpenGLActive())
            GTEST_SKIP() << "This display has no OpenGL";

        b.set ({ { "FX-Delay-Toggle"_param, 1.0f } });
        b.play (440.0, -3.0f, 3.0);
        EXPECT_TRUE (becomes (withRing)) << b.page.blue << " over " << background;

        b.set ({ { "FX-Delay-Toggle"_param, -1.0f } });
        EXPECT_TRUE (becomes (background)) << b.page.blue << " over " << background;
        b.page.stopOpenGL();
    }
}

}
