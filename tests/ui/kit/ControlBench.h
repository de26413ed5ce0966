/*
 * Gives a control under test the surroundings it has in the instrument: parameters, a host that
 * listens to them, a page to lie on, and a scripted mouse, keyboard and user. A test adds controls
 * to the page, acts through the driver, and then compares parameter values and the host's log with
 * what it expects. Requests for an automation window arrive here through the context and are noted
 * by index, so no window opens.
 */
#pragma once

#include "support/ui/PageDriver.h"
#include "support/ui/ScriptedUser.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/looks/Palette.h"

#include <gtest/gtest.h>

namespace norx
{

/** A host that notes what it is told of the parameters: "(" a gesture begins, "v" values, ")" it ends. */
class GestureLog : private juce::AudioProcessorListener
{
public:
    explicit GestureLog (QvParameterList& parameters)
    {
        // The starting values are delivered before the log begins to listen, so they leave no mark
        // in it.
        parameters.applyAllParameters (processor);
        parameters.deliverPendingChanges();
        processor.addListener (this);
    }

    ~GestureLog() override { processor.removeListener (this); }

    // Empties the log while reading it, so the next call returns only what came in between.
    std::string take() { return std::exchange (log, {}); }

private:
    using Processor = juce::AudioProcessor;

    void audioProcessorChanged (Processor*, const ChangeDetails&) override {}
    void audioProcessorParameterChangeGestureBegin (Processor*, int) override { log += '('; }
    void audioProcessorParameterChangeGestureEnd (Processor*, int) override { log += ')'; }

    void audioProcessorParameterChanged (Processor*, int, float) override
    {
        // Values in a row count as one: a drag that sends ten of them reads "(v)", however many
        // mouse steps it took.
        if (! log.ends_with ('v'))
            log += 'v';
    }

    juce::AudioProcessorGraph processor;        // the framework's only ready-made one
    std::string log;
};

/** An empty page with the instrument's parameters, a host and a user. */
struct ControlBench : AssignmentWindowOpener
{
    using Keys = juce::ModifierKeys;

    struct Page : juce::Component
    {
        Page (int width, int height) { setSize (width, height); }
        void paint (juce::Graphics& g) override { g.fillAll (Palette::darkPanel); }
    };

    explicit ControlBench (int width = 400, int height = 400) : page (width, height)
    {
        parameters.setEditorOpen (true);
    }

    void showAutomationWindow (int index) override { assigned.push_back (index); }

    float value (int index) const { return parameters[index].getValue(); }

    /** As a preset or a MIDI controller does. */
    void setFromOutside (int index, float newValue)
    {
        parameters.setParameterValue (index, newValue, true);
        parameters.deliverPendingChanges();
        pumpMessages();
        // Emptied last, so that what a test takes next comes from its own steps and not from this
        // change.
        host.take();
    }

    void dragBy (const juce::Component& control, int dx, int dy)
    {
        driver.drag (driver.centreOf (control), driver.centreOf (control).translated (dx, dy));
    }

    void enter (const juce::String& text)
    {
        driver.type (text);
        driver.pressKey (juce::KeyPress::returnKey);
    }

    // The order matters: host and context use the parameters and the driver uses the page, so each
    // is declared after what it needs and destroyed before it.
    QvParameterList parameters { parameterTable };
    GestureLog host { parameters };
    std::vector<int> assigned;
    const ControlContext context { &parameters, this };

    Page page;
    ScriptedUser user;
    PageDriver driver { page };
};

}
