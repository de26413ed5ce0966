#pragma once

#include "presets/PresetLibraries.h"
#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/values/Labels.h"
#include "ui/kit/windows/QvTableListBoxV1.h"
#include "ui/kit/windows/WhiteComponent.h"
#include "ui/presets/browser/PresetRows.h"
#include "ui/presets/browser/PresetTreeComponent.h"

namespace norx
{

/** The body of every preset browser: folder tree, table, filters and search, as the kind's description has them. It
    follows the library's messages while its window is open. */
class PresetContent : public WhiteComponent,
                      private QvTableListBoxModel,
                      private juce::ActionListener,
                      private juce::AsyncUpdater
{
public:
    PresetContent (juce::Component& window, PresetLibraries&, PresetKind, std::function<void()> whenLoaded);
    ~PresetContent() override;

    const BrowserDescription description;

    /** Reads the disk again, and stays in the folder or, as when the window opens, finds the current preset. */
    void rescan (bool keepFolder);

    void prepareToOpen();

    const PresetRows& getRows() const noexcept { return rows; }

    void paint (juce::Graphics&) override;
    void resized() override;
    void childBoundsChanged (juce::Component*) override;

private:
    void addFilterBoxes();
    void addSearchField();
    void layOutTable();
    void layOutColumns();
    void layOutFilters();

    void followLibrary();
    void refreshRows();
    void showOtherRows();
    void showRows (bool scrollToCurrent);
    void showCurrentPreset();
    void revealCurrentPreset();
    void searchTextChanged();
    void chooseLibraryFolder();
    void loadPreset (const juce::File&);
    bool ratePreset (const juce::File&, int rating);

    int getNumRows() override { return rows.size(); }
    void paintRowBackground (juce::Graphics&, int, int, int, bool) override {}
    void paintCell (juce::Graphics&, int, int, int, int, bool) override {}
    juce::Component* refreshComponentForCell (int row, int columnId, bool, juce::Component* existing) override;
    void sortOrderChanged (int columnId, bool forwards) override;
    void activateRow (int row) override;

    void actionListenerCallback (const juce::String&) override;
    void handleAsyncUpdate() override;

    juce::Component& window;
    const PresetLibraries& libraries;
    QvPresetManager& library;
    const std::function<void()> onLoaded;
    const juce::Image icon;

    PresetRows rows { description };
    PresetRows::Query query;
    bool listsAllFolders = false;       // a search does, until a folder is chosen
    bool filesChanged = false, currentChanged = false;
    juce::String agreedLoss;            // the page has asked already

    PresetTreeComponent tree;
    juce::ComponentBoundsConstrainer treeLimits;
    juce::ResizableEdgeComponent divider { &tree, &treeLimits, juce::ResizableEdgeComponent::rightEdge };
    QvTableListBoxV1 table { "Presets", this };
    FXClickTextButton folderButton;
    FXClickButton refreshButton, searchButton;
    FXLabelWhite searchField;
    juce::OwnedArray<QvSimpleComboBox> filterBoxes;     // one for each filter of the description
};

}
