/*
 * Provides the fixture for the strummer page tests: a real page on a playing instrument, operated
 * by simulated mouse and keys. Controls are found by their layout bounds, and clicks are followed
 * by settle(), which brings pending changes to the page. What the page shows is read from painted
 * pixels and what it plays from the rendered MIDI output, so a test can compare the two. Questions
 * that the page asks go to the scripted user.
 */
#pragma once

#include "base/NoteNames.h"
#include "support/InstalledInstrument.h"
#include "support/ui/PageDriver.h"
#include "support/ui/ScriptedUser.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/performance/StrummerBounds.h"
#include "ui/performance/strum/TwStrumPanelV2.h"

namespace norx
{

namespace At = StrummerBounds;
using Notes = std::vector<int>;

/** The page alone, on an instrument that plays. */
struct StrummerPage : testing::Test, InstalledInstrument, RiffPageAccess
{
    /* The lanes are rows of the grid, while down and up are the keys that the steps in those rows
       carry. */
    static constexpr int downLane = 7, upLane = 5, down = 72, up = 76;

    StrummerPage()
    {
        i.sendsMidi = true;
        i.parameters.setEditorOpen (true);
        i.controller.setEditorListener ([this] (auto update) {
            /* Tests may destroy the page while the instrument lives on, so an update can come when
               there is none. */
            if (page)
                page->editorUpdated (update);
        });
        open();
    }

    /* Runs before the members are destroyed, so no update can reach a page that is already gone. */
    ~StrummerPage() override { i.controller.setEditorListener ({}); }

    void refreshRiffTitle() override {}
    void openAsRiff (const juce::MidiFile&, const juce::File&, const Pegs&) override {}
    void showRiffAtBar (int bar) override { shownBar = bar; }

    void open()
    {
        const PresetContext presets { i.parameters, processor->getPresetLibraries(),
                                      i.libraries,  i.editorState,
                                      i.riffer,     *this };
        /* The driver refers to the page and has to go before emplace() replaces it. */
        driver.reset();
        page.emplace (StrummerContext { i.parameters,
                                        { &i.parameters },
                                        i.controller,
                                        i.strumming,
                                        i.strumming.sequencer,
                                        i.strumming.sequencer,
                                        i.editorState,
                                        presets,
                                        i.riffer,
                                        *this });
        page->setLookAndFeel (&getLookAndFeelV1());
        driver.emplace (*page);
    }

    /* Parameter changes are delivered first, then the controller's updates, then the waiting
       messages. A test that changes a parameter without this call sees the page before it has
       heard of the change. */
    void settle()
    {
        i.parameters.deliverPendingChanges();
        i.controller.deliverUpdates();
        pumpMessages();
    }

    int get (int parameter) { return i.parameters.parameterInt (parameter); }

    void set (int parameter, int value)
    {
        i.parameters.setParameterValue (parameter, (float) value, true);
        settle();
    }

    void click (Bounds bounds)
    {
        driver->click ({ bounds.centreX(), bounds.centreY() });
        settle();
    }

    void enter (Bounds field, const juce::String& number)
    {
        click (field);
        driver->type (number);
        /* Nothing settles after the return key, unlike in click(). */
        driver->pressKey (juce::KeyPress::returnKey);
    }

    template <typename Control = juce::Component>
    Control& at (Bounds bounds)
    {
        /* Bounds must match exactly, relative to the control's parent, and the first match wins. A
           miss throws, which fails the test without a null reference. */
        for (auto* control : driver->findAll<Control>())
            if (control->getBounds() == bounds)
                return *control;
        throw std::runtime_error ("Nothing shows there");
    }

    juce::String text (Bounds bounds) { return at<juce::Label> (bounds).getText(); }
    StrumSteps steps (int slot = 0) { return i.strumming.getPattern (slot).steps; }

    static juce::Point<int> cell (int lane, int column)
    {
        /* Cells are 18 by 16 pixels, and 9 and 8 lead to the centre: lane 5, column 6 lies 117 to
           the right and 88 down from the grid's corner. */
        return { At::grid.x + 18 * column + 9, At::grid.y + 16 * lane + 8 };
    }

    void finger (int string, int fret)
    {
        /* Marker bounds are relative to the map, so they are moved by its place on the page. */
        driver->click (
            QvChordMap::getMarkerBounds ({ string, fret }).getCentre().translated (At::chordMap.x, At::chordMap.y));
        settle();
    }

    /** The strings' notes, read off the dots that are painted. */
    Notes shownNotes()
    {
        auto& map = driver->find<QvChordMap>();
        const auto picture = map.createComponentSnapshot (map.getLocalBounds());

        Notes notes;
        for (int string = 0; string < 6; ++string)
            for (int fret = 0; fret <= 24; ++fret)
            {
                const auto dot = QvChordMap::getMarkerBounds ({ string, fret }).getCentre().translated (0, -2);
                /* A nearly opaque, bright pixel counts as a dot. Notes come out from the low
                   string to the high one, the order in which strum() returns a downstroke's. */
                if (const auto c = picture.getPixelAt (dot.x, dot.y); c.getAlpha() > 220 && c.getBrightness() > 0.88f)
                    notes.push_back (openStringNotes[string] + fret);
            }
        return notes;
    }

    /** The strings' notes that begin within this time. */
    Notes listen (double seconds, juce::MidiBuffer midi = {})
    {
        Notes notes;
        for (int block = 0; block < (int) (seconds * 100.0); ++block)
        {
            /* A block is 441 samples and counts as 10 ms. The exchange empties the buffer, so the
               keys are played in the first block only. */
            render (441, std::exchange (midi, {}));
            for (const auto event : midiOut)
                if (const auto note = event.data[1]; event.getMessage().isNoteOn() && note >= 38 && note < 89)
                    notes.push_back (note);
        }
        settle();
        return notes;
    }

    void playKeys (const Notes& keys)
    {
        juce::MidiBuffer midi;
        for (const auto key : keys)
        {
            midi.addEvent (juce::MidiMessage::noteOn (1, key, 0.3f), 0);
            /* Sample 400 still lies in the first block of 441, and all keys begin at 0, so they
               overlap as one chord. */
            midi.addEvent (juce::MidiMessage::noteOff (1, key), 400);
        }
        listen (0.1, midi);
    }

    /** A stroke over all strings. */
    Notes strum()
    {
        /* Velocity 120 is enough for a stroke over all six strings. Notes that begin after the
           release are rendered but not returned. */
        const auto notes = listen (0.3, noteOn (down, 120));
        juce::MidiBuffer release;
        release.addEvent (juce::MidiMessage::noteOff (1, down), 0);
        listen (0.05, release);
        return notes;
    }

    Instrument& i = processor->getInstrument();
    ScriptedUser user;
    std::optional<TwStrumPanelV2> page;
    /* Declared after the page, so that it is destroyed first. */
    std::optional<PageDriver> driver;
    /* Stays -1 until the page asks for a riff bar to be shown. */
    int shownBar = -1;
};

}
