#pragma once

#include "../RiffRig.h"
#include "support/ui/PageDriver.h"
#include "ui/riff/views/RiffViewer.h"

namespace norx
{

/** The whole viewer at its least width, without the top pane. Its four bars just fill the view. */
struct ViewerBench : RiffRig
{
    using Keys = juce::ModifierKeys;
    using Key = juce::KeyPress;

    static constexpr int loopRow = 37, playRow = 52, mapRow = 200, barRow = 640;

    ViewerBench()
    {
        settings.riffTopPanelVisible = false;
        guitar.setSize (1280, 330);
        viewer.setSize (1280, 658);
        viewer.settingsChanged();
        viewer.grabKeyboardFocus();
    }

    void change (bool& setting, bool value)
    {
        setting = value;
        viewer.settingsChanged();
    }

    void setBars (int bars)
    {
        riffer.setNumberOfMeasures (bars);
        viewer.riffSettingsChanged();
    }

    /** The player stands still until the generator has given it something to play. */
    void startPlaying()
    {
        riffer.requestRegeneration (RiffRegenerationFlag::everything);
        riffer.requestStart();
        viewer.setPlaying (true);
        EXPECT_TRUE (waitUntil ([this] {
            runPlayer (512);
            return riffer.currentTick() > 0;
        }));
    }

    /** The player takes what it was asked for, and plays on. */
    void runPlayer (int samples)
    {
        riffer.beginBlock();
        engine.render (samples);
    }

    juce::Point<int> at (int tick, int y)
    {
        return { 94 - getScroll() + juce::roundToInt (viewer.activeMap().tickToX (tick)), y };
    }

    int getScroll() { return -viewer.activeMap().getX(); }
    juce::Rectangle<int> getMapArea() { return viewer.activeMap().getViewport()->getBounds(); }
    TickRange getLoop() const { return { riff.loopStart, riff.loopEnd }; }

    /** Where the red line crosses the chord lane; -1 for nowhere. */
    int findCursor() const
    {
        const auto picture = driver.takePicture();

        for (int x = 0; x < picture.getWidth(); ++x)
            if (picture.getPixelAt (x, 70) == juce::Colour (Palette::red))
                return x;

        return -1;
    }

    juce::Component guitar;
    RiffViewer viewer { services, guitar };
    RiffEditorContext& context = viewer.getContext();
    SortedSelectedElements& selection = context.selection;
    PageDriver driver { viewer };
};

}
