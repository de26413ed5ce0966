#pragma once

#include "riff/player/QvRiffer.h"
#include "ui/presets/PresetWindows.h"
#include "ui/riff/RiffPageContext.h"

namespace norx
{

/** New, open, save, import and export. Whatever would lose unsaved changes asks first; a file that can't be read changes
    nothing, and says so. Message thread. */
class RiffFileCommands
{
public:
    /** The ids in the menu. */
    enum Item { newItem = 1, openItem, saveItem, saveAsItem, importItem, exportMidiItem, exportAudioItem };

    RiffFileCommands (juce::Component& page, const RiffPageContext&);
    ~RiffFileCommands(); // gives up an audio export that is under way

    std::function<void()> onRiffReplaced, onSaved;

    static juce::PopupMenu createMenu();
    void handleFileMenu (int item);
    void save (bool saveAs, std::function<void()> goOn) { windows.save (saveAs, std::move (goOn)); }

    /** The next (1) or previous (-1) riff of the library. */
    void step (int direction);

    /** A riff file, or a MIDI file to import. */
    void openRiffFile (const juce::File&);

    /** Makes a riff of the events, named after the file, and tunes the guitar for it. */
    void confirmDiscardUnsavedRiff (const juce::MidiFile&, const juce::File&, const RiffPageAccess::Pegs&);

private:
    class AudioExport;

    void confirmDiscard (std::function<void()> proceed);
    void newRiff();
    void riffHasNoFile();
    void importMidi (const std::function<bool()>& load);
    void warnUnreadable();
    void exportTo (const juce::File&, QvRiffer::ExportKind);

    juce::Component& page;
    const RiffPageContext context;
    PresetWindows windows;
    std::unique_ptr<AudioExport> audioExport;
};

}
