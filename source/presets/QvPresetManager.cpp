#include "presets/QvPresetManager.h"

#include "base/SharedTables.h"

#include <algorithm>

namespace norx
{

QvPresetManager::QvPresetManager (PresetKind presetKind, const juce::String& userName, Loader presetLoader,
                                  const juce::String& sampleLibrary)
    : kind (presetKind), loader (std::move (presetLoader)),
      extensions (kind == PresetKind::SampleTuning ? juce::StringArray (sampleLibrary) : getPresetExtensions (kind))
{
    rescan (getLibraryFolder());

    current.name = "Preset";
    current.file = root.folder.getChildFile ("Preset." + extensions[0]);
    current.author = userName;
    current.category = genres[0];
    current.distortion = distortionTags[0];
    current.type = presetTypeTags[0];
}

void QvPresetManager::setLibraryFolder (const juce::File& folder)
{
    storePresetLibraryFolder (kind, folder);
    rescan (folder);
}

void QvPresetManager::rescan (const juce::File& folder)
{
    if (folder == juce::File())
        return;

    const auto currentFile = getCurrentPresetRecord().file;
    root = PresetFolderNode::scan (folder, extensions);
    records.clear();
    root.appendRecordsTo (records);

    // A saved preset goes to the current file: that must never become another one.
    currentIndex = findRecord (currentFile);
}

std::pair<int, const PresetFolderNode*> QvPresetManager::findFolderNode (const juce::File& folder) const
{
    if (folder == root.folder)
        return { 0, &root };

    const auto* node = &root;

    while (folder.isAChildOf (node->folder))
    {
        const auto& children = node->children;
        const auto next = std::find_if (children.begin(), children.end(), [&] (auto& child)
        {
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

std::vector<PresetRecord> QvPresetManager::getPresetsInFolder (const juce::File& folder) const
{
    const auto* node = findFolderNode (folder).second;
    return node != nullptr ? node->records : std::vector<PresetRecord>();
}

bool QvPresetManager::hasAcceptedExtension (const juce::File& file) const
{
    return file.hasFileExtension (extensions.joinIntoString (";"));
}

PresetRecord QvPresetManager::getCurrentPresetRecord() const
{
    return currentIndex >= 0 ? records[(size_t) currentIndex] : PresetRecord();
}

void QvPresetManager::selectPresetIndex (int index)
{
    if (index < 0 || index == currentIndex || index >= (int) records.size())
        return;

    makeCurrent (index);
    sendActionMessage (currentChangedMessage);
}

void QvPresetManager::selectPresetFile (const juce::File& file, bool notify)
{
    const auto index = findRecord (file);

    if (index < 0)
        return;

    makeCurrent (index);

    if (notify)
        sendActionMessage (currentChangedMessage);
}

bool QvPresetManager::loadPresetFile (const juce::File& file)
{
    if (loader == nullptr || ! loader (file))
        return false;

    selectPresetFile (file, true);
    return true;
}

PresetRecord QvPresetManager::getPreviousRecord() const
{
    if (records.empty())
        return {};

    return currentIndex > 0 ? records[(size_t) currentIndex - 1] : records.back();
}

PresetRecord QvPresetManager::getNextRecord() const
{
    if (records.empty())
        return {};

    return currentIndex + 1 < (int) records.size() ? records[(size_t) (currentIndex + 1)] : records.front();
}

bool QvPresetManager::loadNeighbour (const PresetRecord& record)
{
    if (record.file == juce::File())
        return false;

    loadPresetFile (record.file);
    return true;
}

int QvPresetManager::findRecord (const juce::File& file) const
{
    const auto found = std::find_if (records.begin(), records.end(), [&] (auto& entry) { return entry.file == file; });
    return found != records.end() ? (int) (found - records.begin()) : -1;
}

void QvPresetManager::makeCurrent (int index)
{
    const auto& record = records[(size_t) index];
    currentIndex = index;
    current.author = record.author;
    current.name = record.name;
    current.file = record.file;
    current.category = record.category;

    if (kind == PresetKind::Global)
    {
        current.distortion = record.distortion;
        current.type = record.type;
    }
}

}
