#pragma once

#include "presets/PresetContents.h"
#include "presets/PresetFolderNode.h"

#include <juce_events/juce_events.h>

#include <functional>
#include <optional>

namespace norx
{

/** The library of one kind of presets: its folders and files, the current file, and the ways in which files come and
    go. Tells its listeners by action messages what changed.

    The folder is read when it is first asked for, and nothing watches it afterwards: call rescan(). Every change
    builds tree and list anew, so keep files, not pointers or indices. Message thread, except where a line says
    otherwise. */
class QvPresetManager : public juce::ActionBroadcaster
{
public:
    /** Tunings belong to one sample library, whose name is their extension. */
    QvPresetManager (PresetKind, PresetContents&, const juce::String& userName, const juce::String& sampleLibrary = {},
                     const juce::StringPairArray& preferences = getPreferences());

    PresetKind getKind() const noexcept { return kind; }
    juce::String getTitle() const { return getPresetLibraryTitle (kind); }
    const juce::String& getUserName() const noexcept { return userName; }
    const juce::StringArray& getExtensions() const noexcept { return extensions; }      // without the dot
    juce::String getFilePatterns() const;                           // "*.lumo;*.tavu"

    //==== action messages; all but the first are followed by a full path
    static constexpr const char* currentChangedMessage = "0";
    static constexpr const char* fileAddedMessage = "1:";
    static constexpr const char* fileUpdatedMessage = "3:";
    static constexpr const char* filesMovedMessage = "4:";          // into or out of that folder
    static constexpr const char* folderAddedMessage = "5:";         // or replaced, or merged into

    //==== folders and files
    juce::File getLibraryFolder() const { return getPresetLibraryFolder (kind); }
    void setLibraryFolder (const juce::File&);                      // also stores the choice

    /** A current file that is still there stays current. No message is sent. */
    void rescan (const juce::File& folder);
    void rescanKeepingSelection() { rescan (rootFolder); }

    const PresetFolderNode& getRoot() const { return getListing().root; }
    const std::vector<PresetRecord>& getRecords() const { return getListing().records; }    // all folders'

    /** A folder of the tree and its place among its siblings: { -1, nullptr } when it isn't in the library. */
    std::pair<int, const PresetFolderNode*> findFolderNode (const juce::File&) const;

    bool hasAcceptedExtension (const juce::File&) const;
    bool isAcceptedFile (const juce::File& file) const;              // one that exists
    bool containsAcceptedFile (const juce::StringArray& paths) const;
    bool isInterestedInFiles (const juce::var& dragDescription) const;      // an array of paths

    //==== the current file
    int getCurrentIndex() const;                                    // -1 for none
    PresetRecord getCurrentPresetRecord() const;                    // empty without a current file

    /** The file of what the instrument holds, which browsers mark and the arrows step on from; empty for none. A sound
        brings riff, chords and patterns by their names: a file that has the name is it, but a save doesn't go there. */
    PresetRecord getHeldPresetRecord() const;

    /** What a save dialog first shows: what the instrument holds, in the folder and with the words of the file that it
        came from. A song brings it without them. */
    PresetRecord describeHeld() const;

    /** What a preset bar shows: the last file that was selected, loaded or saved, or the description of a new preset.
        Doesn't read the folder. Any thread but the audio thread, as are the next three. */
    PresetRecord getCurrent() const;

    /** What has a name, but didn't come from a file of this library, mustn't be saved over one: there is then no current
        file, and nothing is known of what is new. The folder is a stored path. Without one, or while it names none on
        this system, it lies where the last did, but never outside the library. */
    void setCurrentName (const juce::String&, const juce::String& folder = {});
    void setCurrentAuthor (const juce::String&);
    void resetCurrentAuthor() { setCurrentAuthor (userName); }

    /** Whether the last file that was loaded or saved is still as it was then, but for its rating: it may be somebody
        else's now. */
    bool isFileUntouched() const;

    /** What isn't in the library changes nothing. */
    void selectPresetFile (const juce::File&, bool notify);

    //==== loading. The file becomes the current one; after one from outside the library there is none.
    bool loadPresetFile (const juce::File&);

    /** The neighbours of what the instrument holds, round the list's ends. Files that can't be read are passed over, or there would
        be no way past them. False: nothing was loaded. */
    bool loadPreviousPreset() { return loadNeighbour (-1); }
    bool loadNextPreset() { return loadNeighbour (1); }

    //==== saving. The caller has asked before a file is replaced, and tells the user of a false result: then the old
    //     file, the library and the instrument are as they were. Otherwise the file is listed and current.
    /** Any kind, with those of the record's fields that it has; the name is the file's. */
    [[nodiscard]] bool save (const PresetRecord&);

    /** Lists a file that was written, or reads its header again (after a new rating, say). */
    void addFileToLibrary (const juce::File&);

    //==== moving and importing. Both return at once; what needs an answer happens when it comes.
    /** A box for the window to show, translated. The last button answers 0 (no), those before it 1 and 2. */
    struct Question
    {
        juce::String title, message;
        juce::StringArray buttons;
    };

    /** Is called about names that are taken and files that can't be written: once for all files of a move, and for each
        import. Must stay callable until its last answer has returned. A question may stay unanswered; no answer may
        come after the library's end. */
    using Ask = std::function<void (const Question&, std::function<void (int)> answer)>;

    void moveFilesToFolder (const juce::StringArray& paths, const juce::File& folder, const Ask&); // skips folders
    void importFiles (const juce::StringArray& paths, const juce::File& folder, const Ask&); // copies, folders too

private:
    struct Listing
    {
        PresetFolderNode root;
        std::vector<PresetRecord> records;
    };

    const Listing& getListing() const;
    int findRecord (const juce::File&) const;
    int findHeld() const;
    std::optional<PresetRecord> findListed (const juce::File&) const;
    void makeCurrent (const PresetRecord&, bool listed);
    void follow (const juce::File&);
    bool loadNeighbour (int direction);

    void moveFiles (const juce::Array<juce::File>& files, const juce::File& folder, bool replace, const Ask&);
    void importOne (const juce::File& source, const juce::File& destination, bool merge, const Ask&);

    const PresetKind kind;
    PresetContents& contents;
    const juce::String userName;
    const juce::StringArray extensions;

    juce::File rootFolder;
    mutable std::optional<Listing> listing;

    juce::CriticalSection currentLock; // a host's song has the name; nothing is called while it is held
    PresetRecord current;
    bool hasCurrentFile = false;
    juce::int64 currentContent = 0; // a hash of what its file held when it was loaded or saved
};

}
