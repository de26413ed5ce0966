#pragma once

#include "presets/QvPresetManager.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** A folder of a browser's tree. It has items for its subfolders only while it is open. */
class PresetTreeItem : public juce::TreeViewItem
{
public:
    using OnClick = std::function<void (const juce::File&)>;

    PresetTreeItem (const QvPresetManager&, const PresetFolderNode&, OnClick);

    const juce::File& getFolder() const noexcept { return folder; }

    /** For a closed item. */
    void setNode (const PresetFolderNode&);

    /** The item of a folder below this one, with those on the way opened; where the way ends, the last one on it. */
    PresetTreeItem& reveal (const juce::File&);

    bool mightContainSubItems() override { return hasSubFolders; }
    juce::String getUniqueName() const override { return folder.getFullPathName(); }
    juce::String getAccessibilityName() override { return "Folder Name:" + folder.getFileName(); }
    int getItemHeight() const override { return 26; }

    std::unique_ptr<juce::Component> createItemComponent() override;
    void paintItem (juce::Graphics&, int width, int height) override;
    void itemOpennessChanged (bool isNowOpen) override;
    void itemClicked (const juce::MouseEvent&) override { onClick (folder); }

private:
    class Row;

    const QvPresetManager& library;
    const OnClick onClick;
    juce::File folder;
    bool hasSubFolders = false;
    juce::Component::SafePointer<Row> row;
};

}
