/*
 * Sets up what the preset tests share: an instrument whose library of one kind lies in a fresh
 * temporary folder, a scripted user, and drivers for the browser and the save dialog. A test
 * brings files in with add(), makes the work differ from them with edit(), then opens a window
 * through OpenBrowser or OpenSaveDialog and uses that object as its mouse and keyboard. The
 * counters record what the windows and the riff page were told.
 */
#pragma once

#include "base/Language.h"
#include "support/InstalledInstrument.h"
#include "support/ui/PageDriver.h"
#include "support/ui/ScriptedUser.h"
#include "ui/presets/PresetWindows.h"
#include "ui/presets/browser/PresetContent.h"

namespace norx
{

/** The instrument with an empty library of one kind, and a user who answers what is asked. */
struct PresetBench : InstalledInstrument, RiffPageAccess
{
    explicit PresetBench (PresetKind presetKind) : kind (presetKind)
    {
        setLanguageByName ("English");
        instrument.libraries.waitUntilLoaded();
        parameters().setEditorOpen (true);
        folder.createDirectory();
        library.setLibraryFolder (folder);
        windows.onLoaded = [this] { ++numLoaded; };
        windows.onSaved = [this] { ++numSaved; };
    }

    /* The parent goes too, since "Presets" lies inside a temporary folder of its own. */
    ~PresetBench() override { folder.getParentDirectory().deleteRecursively(); }

    juce::File fileOf (const juce::String& path) const
    {
        return folder.getChildFile (path + "." + library.getExtensions()[0]);
    }

    /** Saves what the instrument holds; the file is then the current one. */
    juce::File add (const juce::String& path, const juce::String& category = "Rock", const juce::String& author = "Ann")
    {
        /* The record describes what the instrument holds now; only file, category and author are
           replaced. The messages are pumped so that an open window has heard of the new file when
           this returns. */
        auto record = context.libraries.getContents().describe (kind);
        record.file = fileOf (path);
        record.category = category;
        record.author = author;
        EXPECT_TRUE (library.save (record));
        pumpMessages();
        return record.file;
    }

    /** An edit of the sound and the riff, which isn't saved. */
    void edit()
    {
        /* Each call adds one more measure, so repeated edits never bring back an earlier state. */
        auto& riffer = instrument.riffer;
        riffer.getEditCommands().changeMeasures (riffer.getRiff().getMeasures() + 1,
                                                 [&riffer] (int bars) { riffer.setNumberOfMeasures (bars); });
        parameters().setRiffModified (true);
        parameters().deliverPendingChanges();
        pumpMessages();
    }

    bool isUnsaved() const { return context.libraries.getContents().hasUnsavedChanges (kind); }
    juce::String current() const { return library.getCurrent().name; }

    void refreshRiffTitle() override { ++numRiffTitles; }
    void showRiffAtBar (int) override {}
    void openAsRiff (const juce::MidiFile&, const juce::File&, const Pegs&) override {}

    /* The order of these members matters: library is picked out of context by kind, and windows
       takes page, context and kind. As the last of the objects, windows is also destroyed first,
       while user and page still exist. */
    const PresetKind kind;
    Instrument& instrument = processor->getInstrument();
    const PresetContext context { parameters(),         processor->getPresetLibraries(),
                                  instrument.libraries, instrument.editorState,
                                  instrument.riffer,    *this };
    QvPresetManager& library = kind == PresetKind::SampleTuning
                                 ? context.libraries.getTunings (instrument.libraries.getLibraryName())
                                 : context.libraries.get (kind);
    const juce::File folder = juce::File::createTempFile ("").getChildFile ("Presets");

    ScriptedUser user;
    juce::Component page;
    PresetWindows windows { page, context, kind };
    int numLoaded = 0, numSaved = 0, numRiffTitles = 0;
};

/** An open browser under the mouse. */
struct OpenBrowser : PageDriver
{
    /* The comma opens the browser before the pointer to it is read; the base needs a page that
       exists. */
    explicit OpenBrowser (PresetWindows& windows) : PageDriver ((windows.showBrowser(), *windows.getBrowser()))
    {
        pumpMessages();
    }

    /** The names in the table, with blanks between. */
    juce::String listed() const
    {
        juce::StringArray names;
        const auto& rows = find<PresetContent>().getRows();
        for (int row = 0; row < rows.size(); ++row)
            names.add (rows[row].name);
        return names.joinIntoString (" ");
    }

    /* Rows are 26 high below a header of the same height, so row 0 has its middle at 26 + 13 = 39.
       Row -1 gives 13, which is the header. */
    Point rowAt (int row, int x = 60) const { return cornerOf (table()) + Point (x, 26 * row + 39); }
    Point folderAt (int row, int x = 120) const { return cornerOf (tree()) + Point (x, 26 * row + 13); }

    juce::TableListBox& table() const { return find<juce::TableListBox>(); }
    PresetTreeComponent& tree() const { return find<PresetTreeComponent>(); }

    /* A part of 200 by 100 with its centre at (140, 60) has its corner at (140 - 100, 60 - 50) =
       (40, 10). */
    Point cornerOf (const juce::Component& part) const { return centreOf (part) - part.getLocalBounds().getCentre(); }
};

struct OpenSaveDialog : PageDriver
{
    explicit OpenSaveDialog (PresetWindows& windows) : PageDriver ((windows.showSaveDialog(), *windows.getSaveDialog()))
    {
    }

    juce::Label& field (const char* tooltip) const { return find<juce::Label> (juce::translate (tooltip)); }

    /** Return isn't pressed: what is typed counts all the same. */
    void enter (const char* tooltip, const juce::String& text)
    {
        /* The click puts the field into editing, and the old text has to be selected and deleted
           or the new one would be added to it. */
        click (field (tooltip));
        pressKey ('A', Keys::ctrlModifier);
        pressKey (juce::KeyPress::backspaceKey);
        type (text);
    }

    void save() { click (centreOf (find<juce::Button> (TRANS ("__save")))); }
};

}
