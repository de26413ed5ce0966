#include "presets/QvPresetManager.h"

#include "base/Platform.h"
#include "base/SharedTables.h"
#include "base/files/UntrustedXml.h"
#include "presets/PresetTransfer.h"

#include <algorithm>
#include <set>

namespace norx
{

namespace
{
/** Without the dot in front, a name that begins with "~" would be somebody's home. */
juce::File placeIn (const juce::File& folder, const juce::File& file)
{
    return folder.getChildFile ("./" + file.getFileName());
}

/** One box tells of all files, by the first: a window for each would hold up the host for a minute. */
juce::String pathOf (const juce::File& first, int numFiles)
{
    return "\n" + first.getFullPathName() + (numFiles > 1 ? " (+" + juce::String (numFiles - 1) + ")" : juce::String());
}

QvPresetManager::Question questionAbout (const juce::File& taken, int numFiles = 1)
{
    const auto path = pathOf (taken, numFiles);
    if (taken.isDirectory())
        return { TRANS ("Info"),
                 TRANS ("DirAlreadyExisted") + path,
                 { TRANS ("Replace"), TRANS ("Merge"), TRANS ("Cancel") } };

    return { TRANS ("Info"), TRANS ("FileAlreadyExisted") + path, { TRANS ("OK"), TRANS ("Cancel") } };
}

void reportFailure (const QvPresetManager::Ask& ask, const juce::File& file, int numFiles = 1)
{
    ask ({ TRANS ("Warning"), TRANS ("Failed2SavePreset") + pathOf (file, numFiles), { TRANS ("OK") } }, [] (int) {});
}

constexpr int replaceAnswer = 1, mergeAnswer = 2;

/** Of all that a preset's file holds but its rating: any browser may change that. */
juce::int64 hashContent (const juce::File& file)
{
    constexpr int deeperThanAnyPreset = 32;
    const auto document = readUntrustedXml (file, deeperThanAnyPreset);
    if (document == nullptr)
        return 0;

    document->removeAttribute ("Rating");
    return document->toString().hashCode64();
}
}

QvPresetManager::QvPresetManager (PresetKind presetKind, PresetContents& presetContents, const juce::String& user,
                                  const juce::String& sampleLibrary, const juce::StringPairArray& preferences)
    : kind (presetKind), contents (presetContents), userName (user),
      extensions (kind == PresetKind::SampleTuning ? juce::StringArray (sampleLibrary) : getPresetExtensions (kind)),
      rootFolder (getPresetLibraryFolder (kind, preferences))
{
    setCurrentName ("Preset", rootFolder.getFullPathName());
}

juce::String QvPresetManager::getFilePatterns() const { return "*." + extensions.joinIntoString (";*."); }

//==== folders and files
void QvPresetManager::setLibraryFolder (const juce::File& folder)
{
    storePresetLibraryFolder (kind, folder);
    rescan (folder);
}

void QvPresetManager::rescan (const juce::File& folder)
{
    if (folder == juce::File())
        return;

    rootFolder = folder;
    listing.reset();
}

const QvPresetManager::Listing& QvPresetManager::getListing() const
{
    if (! listing)
    {
        listing = Listing { PresetFolderNode::scan (rootFolder, extensions), {} };
        listing->root.appendRecordsTo (listing->records);
    }
    return *listing;
}

std::pair<int, const PresetFolderNode*> QvPresetManager::findFolderNode (const juce::File& folder) const
{
    const auto* node = &getRoot();

    if (folder == node->folder)
        return { 0, node };

    while (folder.isAChildOf (node->folder))
    {
        const auto& children = node->children;
        const auto next = std::find_if (children.begin(), children.end(), [&] (auto& child) {
            return folder == child.folder || folder.isAChildOf (child.folder);
        });

        if (next == children.end())
            break;

        if (folder == next->folder)
            return { (int) (next - children.begin()), &*next };

        node = &*next;
    }

    return { -1, nullptr };
}

int QvPresetManager::findRecord (const juce::File& file) const
{
    const auto& records = getRecords();
    const auto found = std::ranges::find (records, file, &PresetRecord::file);
    return found != records.end() ? (int) (found - records.begin()) : -1;
}

std::optional<PresetRecord> QvPresetManager::findListed (const juce::File& file) const
{
    // Start-up selects its files: that is no reason to read all the others.
    if (! listing)
        return file.isAChildOf (rootFolder) && isAcceptedFile (file) ? std::optional (PresetRecord::fromFile (file))
                                                                     : std::nullopt;
    const auto index = findRecord (file);
    return index >= 0 ? std::optional (getRecords()[(size_t) index]) : std::nullopt;
}

bool QvPresetManager::hasAcceptedExtension (const juce::File& file) const
{
    return file.hasFileExtension (extensions.joinIntoString (";"));
}

bool QvPresetManager::isAcceptedFile (const juce::File& file) const
{
    return file.existsAsFile() && hasAcceptedExtension (file);
}

bool QvPresetManager::containsAcceptedFile (const juce::StringArray& paths) const
{
    return std::any_of (paths.begin(), paths.end(),
                        [this] (auto& path) { return isAcceptedFile (platform::fileFromStoredPath (path)); });
}

bool QvPresetManager::isInterestedInFiles (const juce::var& dragDescription) const
{
    juce::StringArray paths;
    for (int i = 0; i < dragDescription.size(); ++i)
        paths.add (dragDescription[i].toString());
    return containsAcceptedFile (paths);
}

//==== the current file
int QvPresetManager::getCurrentIndex() const
{
    juce::File file;
    if (const juce::ScopedLock sl (currentLock); hasCurrentFile)
        file = current.file;

    return file != juce::File() ? findRecord (file) : -1;
}

PresetRecord QvPresetManager::getCurrentPresetRecord() const
{
    const auto index = getCurrentIndex();
    return index >= 0 ? getRecords()[(size_t) index] : PresetRecord();
}

int QvPresetManager::findHeld() const
{
    const auto held = contents.describe (kind);
    const auto& records = getRecords();
    const auto isNamesake = [&held] (const PresetRecord& record) { return record.name == held.name; };
    const auto folder = held.file.getParentDirectory();         // perhaps by a link that isn't listed
    const auto isInItsPlace = [&] (const PresetRecord& record) {
        return isNamesake (record) && transfer::isSame (record.file.getParentDirectory(), folder);
    };

    // A riff may lie there in two formats.
    if (const auto index = getCurrentIndex(); index >= 0 && isInItsPlace (records[(size_t) index]))
        return index;

    auto found = std::ranges::find_if (records, isInItsPlace);
    if (found == records.end())
        found = std::ranges::find_if (records, isNamesake);
    return found != records.end() ? (int) (found - records.begin()) : -1;
}

PresetRecord QvPresetManager::getHeldPresetRecord() const
{
    const auto index = findHeld();
    return index >= 0 ? getRecords()[(size_t) index] : PresetRecord();
}

PresetRecord QvPresetManager::describeHeld() const
{
    auto record = contents.describe (kind);
    const auto held = getHeldPresetRecord();

    // A sound may have been moved since its song was saved. What else has the name, but lies elsewhere, is another.
    const auto wasMoved = kind == PresetKind::Global && held.file != juce::File() && ! record.file.existsAsFile();
    if (! transfer::isSame (held.file, record.file) && ! wasMoved)
        return record;

    record.file = held.file;
    record.author = held.author;

    // Riffs, chords and patterns keep the rest themselves.
    if (kind != PresetKind::Riff && kind != PresetKind::ChordBank && kind != PresetKind::StrumPattern)
    {
        record.category = held.category;
        record.distortion = held.distortion;
        record.type = held.type;
    }
    return record;
}

PresetRecord QvPresetManager::getCurrent() const
{
    const juce::ScopedLock sl (currentLock);
    return current;
}

void QvPresetManager::setCurrentName (const juce::String& name, const juce::String& folder)
{
    auto place = platform::fileFromStoredPath (folder);
    const bool isForeign = place == juce::File();
    if (isForeign)
    {
        place = getCurrent().file.getParentDirectory();
        if (! isInPresetLibrary (kind, place))
            place = getLibraryFolder();
    }

    const juce::ScopedLock sl (currentLock);
    hasCurrentFile = false;
    current = {};
    current.name = name;
    current.file = place.getChildFile ("./" + name + "." + extensions[0]);
    current.foreignFolder = isForeign ? folder : juce::String();
    current.author = userName;
    current.category = genres[0];
    current.distortion = distortionTags[0];
    current.type = presetTypeTags[0];
}

void QvPresetManager::setCurrentAuthor (const juce::String& author)
{
    const juce::ScopedLock sl (currentLock);
    current.author = author;
}

void QvPresetManager::makeCurrent (const PresetRecord& record, bool listed)
{
    const juce::ScopedLock sl (currentLock);
    hasCurrentFile = listed;
    current.author = record.author;
    current.name = record.name;
    current.file = record.file;
    current.foreignFolder = record.foreignFolder;
    current.category = record.category;

    if (kind == PresetKind::Global)
    {
        current.distortion = record.distortion;
        current.type = record.type;
    }
}

bool QvPresetManager::isFileUntouched() const { return hashContent (getCurrent().file) == currentContent; }

void QvPresetManager::selectPresetFile (const juce::File& file, bool notify)
{
    const auto record = findListed (file);

    if (! record)
        return;

    makeCurrent (*record, true);

    if (notify)
        sendActionMessage (currentChangedMessage);
}

/** The instrument holds this file now. The one before can't stay current: a save would go there. */
void QvPresetManager::follow (const juce::File& file)
{
    const auto record = findListed (file);
    makeCurrent (record ? *record : PresetRecord::fromFile (file), record.has_value());
    currentContent = hashContent (file);
    sendActionMessage (currentChangedMessage);
}

//==== loading
bool QvPresetManager::loadPresetFile (const juce::File& file)
{
    if (! contents.load (kind, file))
        return false;

    follow (file);
    return true;
}

bool QvPresetManager::loadNeighbour (int direction)
{
    const auto count = (int) getRecords().size();
    auto index = direction > 0 ? findHeld() : std::max (0, findHeld());

    for (int tried = 0; tried < count; ++tried)
    {
        index = (index + direction + count) % count;

        if (const auto file = getRecords()[(size_t) index].file; loadPresetFile (file))
            return true;
    }

    return false;
}

//==== saving
bool QvPresetManager::save (const PresetRecord& wanted)
{
    auto record = wanted; // it may be one of the list's
    record.name = record.file.getFileNameWithoutExtension();

    // Read before the file is written, so that the listeners hear what is new.
    if (record.file.isAChildOf (getRoot().folder))
        record.file.getParentDirectory().createDirectory();

    if (! contents.save (kind, record))
        return false;

    addFileToLibrary (record.file);
    follow (record.file);
    return true;
}

void QvPresetManager::addFileToLibrary (const juce::File& file)
{
    if (! hasAcceptedExtension (file) || ! file.isAChildOf (rootFolder))
        return;

    auto message = (findRecord (file) >= 0 ? fileUpdatedMessage : fileAddedMessage) + file.getFullPathName();
    for (auto folder = file.getParentDirectory(); findFolderNode (folder).second == nullptr;
         folder = folder.getParentDirectory())
        message = folderAddedMessage + folder.getFullPathName();

    rescanKeepingSelection();
    getListing(); // now: the next file to come is new to this list
    sendActionMessage (message);
}

//==== moving and importing
void QvPresetManager::moveFilesToFolder (const juce::StringArray& paths, const juce::File& folder, const Ask& ask)
{
    juce::Array<juce::File> unopposed, opposed;
    std::set<juce::uint64> givenUp;

    for (const auto& path : paths)
    {
        const auto file = platform::fileFromStoredPath (path);
        const auto destination = placeIn (folder, file);

        if (! file.existsAsFile() || transfer::isSame (file, destination))
            continue;

        // Of two files with one name the second stays where it is. Only the disk knows whether "Rock" and "rock" are one.
        if (! destination.existsAsFile())
            unopposed.add (file);
        else if (givenUp.insert (destination.getFileIdentifier()).second)
            opposed.add (file);
    }

    moveFiles (unopposed, folder, false, ask);

    if (! opposed.isEmpty())
        ask (questionAbout (placeIn (folder, opposed[0]), opposed.size()), [this, opposed, folder, ask] (int answer) {
            if (answer == replaceAnswer)
                moveFiles (opposed, folder, true, ask);
        });
}

void QvPresetManager::moveFiles (const juce::Array<juce::File>& files, const juce::File& folder, bool replace,
                                 const Ask& ask)
{
    std::set<juce::String> sourceFolders;
    juce::Array<juce::File> failed;

    for (const auto& file : files)
    {
        const auto destination = placeIn (folder, file);

        if (! replace && destination.existsAsFile()) // the first of its name came meanwhile
            continue;

        if (! transfer::moveFile (file, destination))
        {
            failed.add (destination);
            continue;
        }

        sourceFolders.insert (file.getParentDirectory().getFullPathName());

        if (const juce::ScopedLock sl (currentLock); current.file == file)
            current.file = destination;
        else if (current.file == destination)
            hasCurrentFile = false; // another preset has its place
    }

    if (! failed.isEmpty())
        reportFailure (ask, failed[0], failed.size());

    if (sourceFolders.empty())
        return;

    rescanKeepingSelection();
    sendActionMessage (filesMovedMessage + folder.getFullPathName());

    for (const auto& source : sourceFolders)
        sendActionMessage (filesMovedMessage + source);
}

void QvPresetManager::importFiles (const juce::StringArray& paths, const juce::File& folder, const Ask& ask)
{
    for (const auto& path : paths)
    {
        const auto source = platform::fileFromStoredPath (path);
        const auto destination = placeIn (folder, source);

        if (! source.exists() || transfer::isSameOrInside (destination, source))
            continue;

        if (! destination.exists() || (destination.isDirectory() && ! source.isDirectory())) // the latter fails
            importOne (source, destination, false, ask);
        else
            ask (questionAbout (destination), [this, source, destination, ask] (int answer) {
                if (answer == replaceAnswer || answer == mergeAnswer)
                    importOne (source, destination, answer == mergeAnswer, ask);
            });
    }
}

void QvPresetManager::importOne (const juce::File& source, const juce::File& destination, bool merge, const Ask& ask)
{
    const auto* news = source.isDirectory() ? folderAddedMessage
                     : destination.exists() ? fileUpdatedMessage
                                            : fileAddedMessage;

    const auto copied = merge ? transfer::mergeFolderInto (source, destination) : transfer::copy (source, destination);

    if (copied || merge)
    {
        rescanKeepingSelection();
        sendActionMessage (news + destination.getFullPathName());
    }

    if (! copied)
        reportFailure (ask, destination);
}

}
