#pragma once

#include "RiffRig.h"
#include "support/ui/PageDriver.h"
#include "ui/kit/windows/QvViewport.h"

namespace norx
{

/** Stands in for the viewer and writes down what it is asked: "repaintRuler", "setSelectedVelocity 81". */
struct RecordingEditorHost : RiffEditorHost
{
    void repaintActiveMap() override { note ("repaintActiveMap"); }
    void repaintRuler() override { note ("repaintRuler"); }
    void repaintChordLane() override { note ("repaintChordLane"); }
    void repaintControllerLane() override { note ("repaintControllerLane"); }
    void repaintTicks (TickRange) override { note ("repaintTicks"); }
    void mapSizeChanged() override { note ("mapSizeChanged"); }
    void pressEnded() override {}
    void controllerSlotChanged() override { note ("controllerSlotChanged"); }
    void followPlaybackChanged() override { note ("followPlaybackChanged"); }
    void handleCommand (RiffCommand command) override { note ("handleCommand " + juce::String ((int) command)); }
    void setSelectedVelocity (int value) override { note ("setSelectedVelocity " + juce::String (value)); }

    void setSelectedControllerValue (float value) override
    {
        note ("setSelectedControllerValue " + juce::String (juce::roundToInt (value)));
    }

    void moveSelectedChordBlocks (int tickDelta, bool copy) override
    {
        note ("moveSelectedChordBlocks " + juce::String (tickDelta) + (copy ? " copy" : ""));
    }

    void note (const juce::String& call) { calls.add (call); }
    bool heard (const juce::String& call) const { return calls.contains (call); }

    juce::StringArray calls;
};

/** One map or lane alone, in a viewport at the page's top left. At first a tick is a quarter of a pixel, so that a
    sixteenth is 30 pixels and two bars are in view.

        auto& lane = bench.add<ControllerMap>();
        bench.show (lane);
        bench.driver.click (bench.at (480, 100));
*/
struct RiffBench : RiffRig
{
    using Keys = juce::ModifierKeys;

    explicit RiffBench (int width = 1000, int height = 400) : page (context, width, height)
    {
        horizontal.setSize (width, 10);
        vertical.setSize (10, height);
        context.zoom.set (0.25f / RiffZoom::pixelsPerTickAtUnity);
    }

    ~RiffBench()
    {
        viewport.reset();

        while (! parts.empty())
            parts.pop_back();
    }

    /** Builds a part from the context and the given arguments. Parts go in the reverse order. */
    template <typename Part, typename... Arguments>
    Part& add (Arguments&&... arguments)
    {
        parts.push_back (std::make_unique<Part> (context, std::forward<Arguments> (arguments)...));
        return static_cast<Part&> (*parts.back());
    }

    /** Gives it the riff's width and, unless it has a height, the page's. */
    void show (QvViewPortContentComponent& content)
    {
        const auto riffWidth = (float) riff.getLengthInTicks() * context.zoom.getPixelsPerTick();
        content.setSize (juce::roundToInt (riffWidth) + 2 * RiffZoom::margin,
                         content.getHeight() > 0 ? content.getHeight() : page.getHeight());

        horizontal.setRangeLimits (0, content.getWidth());
        horizontal.setCurrentRange (0, page.getWidth());
        vertical.setRangeLimits (0, content.getHeight());
        vertical.setCurrentRange (0, page.getHeight());

        viewport = std::make_unique<QvViewport> (content, &horizontal, &vertical);
        viewport->setBounds (page.getLocalBounds());
        page.addAndMakeVisible (*viewport);
        pumpMessages();
    }

    /** A tick and a y of what is shown, as the driver takes them. */
    juce::Point<int> at (int tick, int y) const
    {
        const auto x = juce::roundToInt ((float) tick * context.zoom.getPixelsPerTick()) + RiffZoom::margin;
        return viewport->getViewedComponent().getPosition().translated (x, y);
    }

    struct Page : juce::Component
    {
        Page (RiffEditorContext& toUse, int width, int height) : shared (toUse) { setSize (width, height); }
        void modifierKeysChanged (const Keys& keys) override { shared.setModifierKeys (keys); }

        RiffEditorContext& shared;
    };

    RecordingEditorHost host;
    RiffEditorContext context { services, host };
    SortedSelectedElements& selection = context.selection;

    Page page;
    juce::ScrollBar horizontal { false }, vertical { true };
    std::vector<std::unique_ptr<juce::Component>> parts;
    std::unique_ptr<QvViewport> viewport;
    PageDriver driver { page };
};

}
