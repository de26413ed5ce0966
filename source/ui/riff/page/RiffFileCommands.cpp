/*
 * Carries out the file menu of the riff page and steps through the riff library. Work that would
 * replace the riff is handed to confirmDiscard as a callback, so it may run after the calling
 * method has returned, or not at all. Once a riff has been replaced, windows.onLoaded passes the
 * news to the owner through onRiffReplaced. A MIDI export is finished before exportTo returns,
 * while an audio export lives on in an AudioExport object; audioExport being non-null is what
 * marks it as under way.
 */
#include "ui/riff/page/RiffFileCommands.h"

#include "base/engine/ParameterIndex.h"
#include "base/files/ReplaceFile.h"
#include "ui/kit/Painting.h"
#include "ui/kit/Pictures.h"
#include "ui/kit/Questions.h"
#include "ui/kit/displays/QvSpinner.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/windows/WindowFamily.h"
#include "ui/presets/PresetActions.h"
#include "ui/riff/page/PageKeys.h"
#include "ui/riff/page/RiffWordLists.h"

namespace norx
{

/** The riffer writes a file of its own, which then takes the place of the chosen one: whole, or not at all. */
static bool exportMidi (QvRiffer& riffer, const juce::File& target)
{
    const juce::File written (riffer.exportToFile (QvRiffer::midiFile));

    // Two ways to be done already: nothing was written, which is a failure, or the riffer wrote
    // straight to the target. In the second case going on would delete the export itself.
    if (! written.existsAsFile() || written == target)
        return written.existsAsFile();

    // The -1 copies to the end of the stream. Comparing the count with the full length turns a
    // copy cut short into a failure that replaceFile is told of.
    const bool copied = replaceFile (target, [&written] (juce::OutputStream& out) {
        juce::FileInputStream in (written);
        return in.openedOk() && out.writeFromInputStream (in, -1) == in.getTotalLength();
    });

    written.deleteFile();
    return copied;
}

/** Renders on a thread of its own, until it is done, Escape is pressed or the window closes. Meanwhile it takes the
    mouse and the keys from all windows of the instrument: what is played, turned or loaded there would be in the
    file. */
class RiffFileCommands::AudioExport final : public juce::Component,
                                            private juce::Thread,
                                            private juce::AsyncUpdater,
                                            private juce::Timer
{
public:
    AudioExport (RiffFileCommands& commands, const juce::File& file)
        : Thread ("riffExport"), owner (commands), target (file)
    {
        setWantsKeyboardFocus (true);
        addAndMakeVisible (spinner);
        // The overlay becomes a sibling of the page, so the page must have a parent by now.
        owner.page.getParentComponent()->addAndMakeVisible (this);
        // JUCE calls this when the parent is resized, not when a child is added, so the first size
        // has to be set by hand.
        parentSizeChanged();
        block.emplace (*this);
        grabKeyboardFocus();
        startTimerHz (20);

        // Without a thread, run() can't report the end. The update does, with succeeded still
        // false, and it comes only after exportTo has stored this object in audioExport, which
        // handleAsyncUpdate resets.
        if (! startThread())
            triggerAsyncUpdate();
    }

    ~AudioExport() override
    {
        // Waits without a time limit, since the thread uses this object's members. The update is
        // cancelled afterwards because run() triggers one as its last act.
        stopThread (-1);
        cancelPendingUpdate();
    }

    void paint (juce::Graphics& g) override
    {
        // Measured from the centre, the sign reaches from -45 to 75. The spinner takes -25 to 25
        // and the text the lowest 40 pixels, 35 to 75, so they don't overlap.
        const auto sign = getLocalBounds().withSizeKeepingCentre (230, 120).translated (0, 15);

        g.fillAll (juce::Colours::black.withAlpha (0.4f));
        g.setColour (Palette::darkGround);
        g.fillRoundedRectangle (sign.toFloat(), Palette::cornerSize);
        g.setColour (juce::Colours::white);
        g.setFont (getBodyFont().withHeight (16.0f));
        g.drawText (TRANS ("__RiffExportCancel"), sign.withTop (sign.getBottom() - 40), juce::Justification::centred);
    }

    bool keyPressed (const juce::KeyPress& key) override
    {
        // This only asks the thread to stop. The overlay stays until exportSound has returned and
        // the update has arrived.
        if (key == juce::KeyPress::escapeKey)
            signalThreadShouldExit();
        return true;
    }

    void parentSizeChanged() override
    {
        setSize (getParentWidth(), getParentHeight());
        spinner.setBounds (getLocalBounds().withSizeKeepingCentre (50, 50));
    }

private:
    void run() override
    {
        succeeded = owner.context.riffer.exportSound (target, [this] { return threadShouldExit(); });
        // Also sent after a cancelled export, as this is the way the overlay gets removed.
        triggerAsyncUpdate();
    }

    /** The file dialog that has just closed leaves the keys to a window of the system's choice. */
    void timerCallback() override { hasKeyboardFocus (true) ? stopTimer() : takeKeysBack (*this); }

    void handleAsyncUpdate() override
    {
        // Input is given back first, so that the page can take the keys and a warning can be
        // answered.
        block.reset();

        // A running timer means that no tick has yet found the keys here, as in an export that
        // ends within the first 50 ms.
        if (isTimerRunning() || hasKeyboardFocus (true))        // they may be in use elsewhere by now
            takeKeysBack (owner.page);

        if (! succeeded && ! threadShouldExit())
            showFailedToSaveWarning (owner.page);

        // Destroys this object, so nothing may follow it.
        owner.audioExport.reset();
    }

    RiffFileCommands& owner;
    const juce::File target;
    QvSpinner spinner { false };
    // Written by the export thread and read on the message thread.
    std::atomic<bool> succeeded { false };
    std::optional<FamilyBlock> block;
};

//==============================================================================
RiffFileCommands::RiffFileCommands (juce::Component& owner, const RiffPageContext& pageContext)
    : page (owner), context (pageContext), windows (owner, context.presets, PresetKind::Riff)
{
    // The callbacks are looked up when they are needed, so the owner can set them after
    // construction or leave them empty.
    windows.onLoaded = [this] { juce::NullCheckedInvocation::invoke (onRiffReplaced); };
    windows.onSaved = [this] { juce::NullCheckedInvocation::invoke (onSaved); };
}

// Defined here, where AudioExport is a complete type, as the unique_ptr needs it to be.
RiffFileCommands::~RiffFileCommands() = default;

juce::PopupMenu RiffFileCommands::createMenu()
{
    using namespace BinaryData;

    // In the order of the Item enum, whose ids begin at 1: importItem is 5 and takes icons[4].
    constexpr Picture icons[] { WhiteIconNew_png,    WhiteIconLoad_png,   WhiteIconSave2_png, WhiteIconSaveAs_png,
                                WhiteIconImport_png, WhiteIconExport_png, WhiteIconExport_png };
    juce::PopupMenu menu;
    menu.setLookAndFeel (&getLookAndFeelV1());

    for (int item = newItem; item <= exportAudioItem; ++item)
        menu.addItem (item, translateItemText (riffFileMenuKeys[item]), true, false,
                      getCachedImage (icons[item - newItem]).getClippedImage ({ 52, 52 }));

    return menu;
}

// A menu that is dismissed returns 0, which ends in the default case and does nothing.
void RiffFileCommands::handleFileMenu (int item)
{
    const auto chooseExport = [this] (const char* title, const char* pattern, QvRiffer::ExportKind kind) {
        const auto documents = juce::File::getSpecialLocation (juce::File::userDocumentsDirectory);
        Questions::chooseFileToSave (page, { title, documents, pattern },
                                     [this, kind] (const juce::File& file) { exportTo (file, kind); });
    };

    // Runs after the question about unsaved changes, so the chooser doesn't open if the user wants
    // to keep the riff.
    const auto chooseImport = [this] {
        Questions::chooseFileToOpen (page, { "Import Midi", {}, "*.mid;*.midi" }, [this] (const juce::File& file) {
            importMidi ([&] { return context.commands.loadRiffFromMidiFile (file); });
        });
    };

    switch (item)
    {
        case newItem: confirmDiscard ([this] { newRiff(); }); break;
        case openItem: windows.showBrowser(); break;
        case saveItem: windows.saveInPlace(); break;
        case saveAsItem: windows.showSaveDialog(); break;
        case importItem: confirmDiscard (chooseImport); break;
        case exportMidiItem: chooseExport ("Export Midi", "*.mid", QvRiffer::midiFile); break;
        case exportAudioItem: chooseExport ("Export Audio", "*.wav", QvRiffer::soundFile); break;
        default: break;
    }
}

void RiffFileCommands::confirmDiscard (std::function<void()> proceed)
{
    showPresetUnsavedWarning (page, context.presets.libraries, PresetKind::Riff, std::move (proceed));
}

void RiffFileCommands::step (int direction)
{
    if (windows.getLibrary().getRecords().empty())
        return;

    confirmDiscard ([this, direction] {
        if (loadNeighbouringPreset (windows.getLibrary(), direction))
            windows.onLoaded();
    });
}

void RiffFileCommands::newRiff()
{
    context.commands.beginTransaction ("New Riff", true);
    context.commands.newRiff ({});
    riffHasNoFile();
}

// For a riff that comes from no entry of the library, be it new or imported.
void RiffFileCommands::riffHasNoFile()
{
    windows.getLibrary().setCurrentName ({});       // or it would be saved over a last file of the same name, unasked
    windows.onLoaded();
}

void RiffFileCommands::openRiffFile (const juce::File& file)
{
    // The file is captured by value, because the answer may come when the caller's reference is
    // gone.
    confirmDiscard ([this, file] {
        if (file.hasFileExtension ("mid;midi"))
            importMidi ([&] { return context.commands.loadRiffFromMidiFile (file); });
        else if (windows.getLibrary().loadPresetFile (file))
            windows.onLoaded();
        else
            warnUnreadable();
    });
}

void RiffFileCommands::confirmDiscardUnsavedRiff (const juce::MidiFile& events, const juce::File& file,
                                                  const RiffPageAccess::Pegs& pegs)
{
    // Events, pegs and name are copied for the time until the answer. The inner lambda may use
    // references, as importMidi calls it at once.
    confirmDiscard ([this, events, pegs, name = file.getFileNameWithoutExtension()] {
        context.parameters.setParameterValue (Param::strumToggle, 0.0f, true);       // as the events expect it
        importMidi ([&] {
            // First: the tuning says on which frets the events lie.
            for (int string = 0; string < numStrings; ++string)
                context.guitar.tuneString (string, pegs[(size_t) string]);
            return context.commands.loadRiffFromMidiFile (name, events);
        });
    });
}

// Calls load before returning. Playback stops first, and the transaction is begun before load so
// that its changes fall into it.
void RiffFileCommands::importMidi (const std::function<bool()>& load)
{
    // As when a riff file is opened.
    if (context.parameters.parameterOn (Param::riffPlay))
        context.parameters.setParameterFromControl (Param::riffPlay, 0.0f, nullptr);

    context.commands.beginTransaction ("Load New Riff From Midi", true);

    if (load())
        riffHasNoFile();
    else
        warnUnreadable();
}

void RiffFileCommands::warnUnreadable() { Questions::warn (page, TRANS ("Failed2OpenRiff")); }

// While an audio export runs, a second export of either kind is refused with the warning, before
// the riffer is touched. Otherwise sound starts an AudioExport, and MIDI is written here and warns
// only on failure.
void RiffFileCommands::exportTo (const juce::File& file, QvRiffer::ExportKind kind)
{
    // One export at a time: a chooser may have stayed open while the other began.
    if (audioExport == nullptr && kind == QvRiffer::soundFile)
        audioExport = std::make_unique<AudioExport> (*this, file);
    else if (audioExport != nullptr || ! exportMidi (context.riffer, file))
        showFailedToSaveWarning (page);
}

}
