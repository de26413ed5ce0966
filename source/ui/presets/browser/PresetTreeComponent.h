#pragma once

#include "ui/presets/browser/PresetTreeItem.h"

namespace norx
{

/** The folders of a preset library. One of them is the current one, whose presets the browser lists. Files that are
    dropped on a folder are moved into it; those dropped below the last row, into the library's own. */
class PresetTreeComponent : public juce::TreeView
{
public:
    explicit PresetTreeComponent (QvPresetManager&);
    ~PresetTreeComponent() override;

    const juce::File& getCurrentFolder() const noexcept { return currentFolder; }

    /** The user clicked a folder. */
    std::function<void()> onFolderChosen;

    /** Shows the library's folders as they are now; those that were open stay so. There are none before. */
    void rebuild();

    /** For a folder that the library doesn't have, the nearest one above it, or the library's own. */
    void selectFolder (const juce::File&);

    void paintOverChildren (juce::Graphics&) override;

    void fileDragMove (const juce::StringArray& paths, int x, int y) override;
    void fileDragExit (const juce::StringArray&) override { setDropTarget ({}); }
    void filesDropped (const juce::StringArray& paths, int x, int y) override;

    void itemDragMove (const SourceDetails&) override;
    void itemDragExit (const SourceDetails&) override { setDropTarget ({}); }
    void itemDropped (const SourceDetails&) override;

private:
    PresetTreeItem& getRoot() const { return static_cast<PresetTreeItem&> (*getRootItem()); }
    PresetTreeItem& getItemUnder (int y) const;
    void handleDrag (bool isInterested, juce::Point<int>);
    void setDropTarget (juce::Rectangle<int>);
    QvPresetManager::Ask askHere();

    QvPresetManager& library;
    juce::File currentFolder;
    juce::Rectangle<int> dropTarget;
};

}
