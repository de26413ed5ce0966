/*
 * Opens the reverb's editor twice, leaves it first by changing the page and then by closing the
 * window, and checks that the reverb stops measuring. While the window is open, the timer and the
 * OpenGL context are checked as well. Closing comes last, as it takes the window away.
 */
#include "support/ui/OpenEditor.h"
#include "ui/effects/QvFXPanelV1.h"
#include "ui/kit/Screen.h"

namespace norx
{

TEST (EffectsPageInWindowOnScreen, LeavingItStopsTimerAnalysisAndContext)
{
    OpenEditor open;
    auto& driver = open.driver;
    const auto& measures = open.processor->getInstrument().effectsRack.reverb.historiesOn;
    open.parameters().setParameterValue ("FX-Reverb-Toggle"_param, 1.0f, true);

    for (const auto closes : { false, true })
    {
        driver.click (driver.find (TRANS ("FX")));
        auto& page = driver.find<QvFXPanelV1>();
        driver.click (driver.find<FXRadioButton> (TRANS ("Reverb")));
        auto& editor = driver.find<EffectEditorBase>();
        EXPECT_TRUE (measures && editor.isTimerRunning());

        EXPECT_TRUE (! canUseOpenGL() || waitUntil ([&] { return page.isOpenGLActive(); }));

        if (closes)
        {
            open.closeEditor();
        }
        else
        {
            driver.click (driver.find (TRANS ("Main")));
            EXPECT_FALSE (page.isOpenGLActive() || editor.isTimerRunning());
        }

        // The flag belongs to the processor, so it can still be read when the page is gone.
        EXPECT_FALSE (measures);
    }
}

}
