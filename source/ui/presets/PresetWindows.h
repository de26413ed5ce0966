#pragma once

#include "ui/presets/PresetContext.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

class PresetSaveDialog;
class QvPresetLoadingWindow;

/** The browser and the save dialog of one kind of presets (any but tunings), as a member of the page that opens them:

        PresetWindows chordWindows { *this, context.presets, PresetKind::ChordBank };
        loadButton.onClick = [this] { chordWindows.confirmDiscard ([this] { chordWindows.showBrowser(); }); };
        saveButton.onClick = [this] { chordWindows.showSaveDialog(); };
        chordWindows.onSaved = [this] { showBank(); };

    Nothing is built before it is shown, and what is open closes with this object. Message thread. */
class PresetWindows
{
public:
    PresetWindows (juce::Component& owner, const PresetContext&, PresetKind);
    ~PresetWindows();

    /** Reads the library's folder again. Browsers ask about unsaved work at each load; for chords and patterns the page
        asks before it opens theirs, which then goes for the first. */
    void showBrowser();

    /** Starts from what the instrument holds, and blocks the owner's window. Whatever closes the dialog, goOn is called
        then, unless another takes its place. */
    void showSaveDialog (std::function<void()> goOn = {});

    /** Writes the current file again, and warns if that fails. Opens the dialog when there is no such file. */
    void saveInPlace (std::function<void()> goOn = {});

    void save (bool saveAs, std::function<void()> goOn)
    {
        saveAs ? showSaveDialog (std::move (goOn)) : saveInPlace (std::move (goOn));
    }

    /** Loads the next (1) or previous (-1) file of the library that can be read, after confirmDiscard(). */
    void step (int direction);

    /** Goes on at once when nothing would be lost, else after a yes to the kind's question. */
    void confirmDiscard (std::function<void()> proceed);

    /** After a load or save by way of this object that succeeded: the instrument and the library are up to date. */
    std::function<void()> onLoaded, onSaved;

    QvPresetManager& getLibrary() const { return context.libraries.get (kind); }

    /** Null while they aren't open. */
    juce::Component* getBrowser() const;
    juce::Component* getSaveDialog() const;

private:
    void loaded() const;
    void saved() const;
    juce::Component& getAsker();

    juce::Component& owner;
    const PresetContext context;
    const PresetKind kind;

    juce::Component asker; // owns the questions: none is answered after this object's end
    std::unique_ptr<QvPresetLoadingWindow> browser;
    std::unique_ptr<PresetSaveDialog> saveDialog;

    JUCE_DECLARE_NON_COPYABLE (PresetWindows)
};

}
