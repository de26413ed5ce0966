/*
 * Builds the browser's body and keeps tree, table and filters in step with one preset library.
 * What is listed comes from a single path: the search field, the filter boxes and the tree's
 * folder are gathered into a query, PresetRows works out the rows, and the table is told to fetch
 * them. Messages from the library only set flags, and the asynchronous update then acts on them
 * together. Loading runs from a row through the question about unsaved work to the library, and
 * then to the owner's callback.
 */
#include "ui/presets/browser/PresetContent.h"

#include "base/files/ReplaceFile.h"
#include "base/files/UntrustedXml.h"
#include "ui/kit/Questions.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/presets/PresetActions.h"
#include "ui/presets/browser/PresetCells.h"

namespace norx
{

namespace
{
constexpr int margin = 11, barHeight = 50, controlHeight = 26, minimumTreeWidth = 190;
constexpr int boxWidth = 100, captionGap = 10, boxGap = 20;

int getTextWidth (const juce::Font& font, const char* key)
{
    return (int) std::ceil (font.getStringWidthFloat (juce::translate (key)));
}

/** The cell's component of before, if it is of this type. */
template <typename Cell, typename... Args>
Cell* reuseOrCreate (juce::Component* existing, Args&&... args)
{
    // The table gives up the old component with this call: it must come back as the result or be
    // deleted. A reused cell keeps the arguments it was first made with; for null, a new one is
    // made.
    if (auto* cell = dynamic_cast<Cell*> (existing))
        return cell;

    delete existing;
    return new Cell (std::forward<Args> (args)...);
}

/** False, and the file is as it was, when it is damaged, gone or can't be written. */
bool writeRatingToFile (const juce::File& file, int rating)
{
    constexpr int deeperThanAnyPreset = 32;
    const auto document = readUntrustedXml (file, deeperThanAnyPreset);

    if (document == nullptr)
        return false;

    // Changes this one attribute in the document just read, so the rest of the preset is written
    // back with it.
    document->setAttribute ("Rating", rating);
    return replaceFile (file, *document);
}
}

PresetContent::PresetContent (juce::Component& windowToDrag, PresetLibraries& allLibraries, PresetKind kind,
                              std::function<void()> whenLoaded)
    : WhiteComponent (&windowToDrag, true), description (describeBrowser (kind)), window (windowToDrag),
      libraries (allLibraries), library (libraries.get (kind)), onLoaded (std::move (whenLoaded)),
      icon (getPresetIcon (kind)), tree (library), folderButton ({ .name = "url" }),
      refreshButton ({ .picture = BinaryData::WhiteIconRefresh_png, .tooltip = "__refresh" }),
      searchButton ({ .picture = BinaryData::WhiteIconSearch_png, .tooltip = "__search" }),
      searchField ({ .tooltip = "SearchLbl" }, FieldStyle::flat)
{
    using Header = juce::TableHeaderComponent;
    auto& header = table.getHeader();
    header.setName ("centerLeft");
    header.setPopupMenuActive (false);

    for (const auto& column : description.columns)
    {
        // Room for the whole header, in any language.
        const auto least = std::max (column.minimumWidth, getTextWidth (getTableHeaderFont(), column.header) + 9);
        // Ids count from 1, as the header doesn't allow 0, so an id less 1 is the column's index
        // in the description. The same width serves as the first and the least one, and -1 sets no
        // maximum.
        header.addColumn (column.header, header.getNumColumns (false) + 1, least, least, -1,
                          Header::visible | Header::resizable | Header::sortable);
    }

    divider.setAlpha (0.0f);        // wider to grab than the line that is painted
    // Gives the tree a width to start from; resized() keeps whatever width it has, within the
    // limits.
    tree.setSize (minimumTreeWidth, 0);
    tree.onFolderChosen = [this] {
        // The search text stays, but from now on it applies within the chosen folder only.
        listsAllFolders = false;
        showOtherRows();
    };

    folderButton.setFlatStyle();
    folderButton.setTextColour (Palette::darkPanel);
    folderButton.onClick = [this] { chooseLibraryFolder(); };
    refreshButton.onClick = [this] { rescan (true); };

    for (auto* part : std::initializer_list<Component*> { &folderButton, &refreshButton, &tree, &table, &divider })
        addAndMakeVisible (part);

    addFilterBoxes();
    addSearchField();
    setLookAndFeel (&getLookAndFeelWhite());
    // Has to follow addFilterBoxes(), because the new size calls resized(), which places one box
    // for each filter.
    setSize (description.width, 420);
    library.addActionListener (this);
}

PresetContent::~PresetContent()
{
    library.removeActionListener (this);
    // If the editor is hidden from here on, it must not schedule an update on an object that is
    // being destroyed.
    searchField.onEditorHide = nullptr;
}

void PresetContent::addFilterBoxes()
{
    for (const auto& filter : description.filters)
    {
        auto* box = filterBoxes.add (
            new QvSimpleComboBox ({ .picture = BinaryData::WhiteIconSelection_png, .tooltip = filter.tooltip }));
        box->setLookAndFeel (&getLookAndFeelWhite());
        box->addItem ("All", 1);
        // The choices get the ids from 2 on, after "All", so showRows() can take any id above 1
        // for an active filter.
        box->addItemList (getFieldChoices (library.getKind(), filter.field), 2);
        box->setSelectedId (1, juce::dontSendNotification);
        box->onChange = [this] { refreshRows(); };
        addAndMakeVisible (box);
    }
}

void PresetContent::addSearchField()
{
    searchButton.onClick = [this] { refreshRows(); };
    searchField.setEditable (true);
    searchField.onTextChange = [this] { searchTextChanged(); };
    searchField.onEditorHide = [this] { triggerAsyncUpdate(); };        // Escape brings the old text back, silently
    // The label reports a change only once editing ends. Each editor that opens therefore gets the
    // same callback, which makes the search follow the typing.
    searchField.onEditorShow = [this] { searchField.getCurrentTextEditor()->onTextChange = searchField.onTextChange; };

    addAndMakeVisible (searchButton);
    addAndMakeVisible (searchField);
}

//==== layout
void PresetContent::resized()
{
    treeLimits.setMinimumWidth (minimumTreeWidth);
    // In a width of 800 the tree can grow to 390. In one of 380 half would be 180, so the minimum
    // of 190 is taken, and the maximum never falls below it.
    treeLimits.setMaximumWidth (std::max (minimumTreeWidth, (getWidth() - 20) / 2));
    tree.setBounds (margin, margin + barHeight, std::min (tree.getWidth(), treeLimits.getMaximumWidth()),
                    getHeight() - 2 * (margin + barHeight));

    layOutTable();
    layOutFilters();
}

void PresetContent::layOutColumns()
{
    // Columns that need more than their share take it from those that have some to spare.
    auto& header = table.getHeader();
    const auto room = table.getWidth() - table.getViewport()->getScrollBarThickness();

    for (int id = 1; const auto& column : description.columns)
        header.setColumnWidth (id++, (int) ((float) table.getWidth() * column.share));

    if (header.getTotalWidth() > room)
    {
        // The header fits its columns to a width only while stretching is active. It is switched
        // off again so that dragging one column's edge doesn't resize the others.
        header.setStretchToFitActive (true);
        header.resizeAllColumnsToFit (room);
        header.setStretchToFitActive (false);
    }
}

void PresetContent::childBoundsChanged (juce::Component* child)
{
    // Dragging the divider changes the tree's bounds without a call of resized(), so the table and
    // the buttons above it follow from here.
    if (child == &tree)
        layOutTable();
}

void PresetContent::layOutTable()
{
    constexpr int roomForButtons = 124;     // refresh, and the window's two

    divider.setBounds (tree.getRight() - 2, tree.getY(), 5, tree.getHeight());
    table.setBounds (tree.getBounds().withX (tree.getRight() + 1).withRight (getWidth() - margin));
    folderButton.setBounds (
        table.getX(), 23,
        std::min (library.getKind() == PresetKind::ChordBank ? 400 : 660, getWidth() - table.getX() - roomForButtons),
        controlHeight);
    refreshButton.setBounds (folderButton.getRight() + 10, 23, controlHeight, controlHeight);
    layOutColumns();        // the table doesn't scroll sideways
}

void PresetContent::layOutFilters()
{
    const auto font = getBodyFont();
    const auto y = getHeight() - 48;
    auto used = controlHeight + captionGap;

    for (const auto& filter : description.filters)
        used += getTextWidth (font, filter.caption) + captionGap + boxWidth + boxGap;

    // With one filter whose caption is 50 wide, used is 36 + 180 = 216. A width of 800 then leaves
    // 540, so the field gets its maximum of 200 and the line starts at x = 192, in the middle.
    const auto searchWidth = juce::jlimit (60, 200, getWidth() - 4 * margin - used);
    auto x = (getWidth() - used - searchWidth) / 2;

    for (int i = 0; const auto& filter : description.filters)
    {
        x += getTextWidth (font, filter.caption) + captionGap;
        filterBoxes[i++]->setBounds (x, y, boxWidth, controlHeight);
        x += boxWidth + boxGap;
    }

    searchButton.setBounds (x, y, controlHeight, controlHeight);
    searchField.setBounds (searchButton.getRight() + captionGap, y, searchWidth, controlHeight);
}

void PresetContent::paint (juce::Graphics& g)
{
    WhiteComponent::paint (g);
    drawPresetTitle (g, icon, library.getTitle(), 58);

    g.setColour (juce::Colour (0xffd8d8d8));
    g.fillRect (tree.getRight(), tree.getY(), 1, tree.getHeight());

    g.setFont (getBodyFont());
    g.setColour (juce::Colours::black);

    for (int i = 0; const auto& filter : description.filters)
    {
        const auto box = filterBoxes[i++]->getBounds();
        g.drawText (juce::translate (filter.caption), box.withLeft (0).withRight (box.getX() - captionGap),
                    juce::Justification::centredRight);
    }
}

//==== the rows
void PresetContent::rescan (bool keepFolder)
{
    library.rescanKeepingSelection();
    // The tree has to show the folders just read before one of them can be selected, and the rows
    // are empty until refreshRows().
    followLibrary();

    if (keepFolder)
    {
        refreshRows();
        return;
    }

    // The search is always dropped here, whereas the filters stay unless they hide the current
    // preset.
    searchField.setText ({}, juce::dontSendNotification);
    tree.selectFolder (library.getHeldPresetRecord().file.getParentDirectory());
    refreshRows();
    revealCurrentPreset();
}

/** The table has no rows until they are shown again. */
void PresetContent::followLibrary()
{
    // Whatever changed up to now is taken in below, so an update that is still due needn't do it
    // again.
    filesChanged = false;
    folderButton.setButtonText (library.getRoot().folder.getFullPathName());
    folderButton.setTitle (folderButton.getButtonText());
    tree.rebuild();
    rows.setRecords (library.getRecords());
}

void PresetContent::refreshRows()
{
    query.search = searchField.getText (true);
    // A search goes through all folders; once its text is cleared, the tree's current folder
    // counts again.
    listsAllFolders = query.search.isNotEmpty();
    showOtherRows();
}

void PresetContent::searchTextChanged()
{
    // This is reached from typing and from each asynchronous update. Without the comparison, an
    // update with the same text would throw the table back to its top.
    if (searchField.getText (true) != query.search)
        refreshRows();
}

/** From the top, or where the current preset is; but whoever searches wants the first hits. */
void PresetContent::showOtherRows()
{
    table.getViewport()->setViewPosition ({});
    showRows (query.search.isEmpty());
}

void PresetContent::showRows (bool scrollToCurrent)
{
    query.folder = listsAllFolders ? juce::File() : tree.getCurrentFolder();
    query.filters.clear();

    // The index advances in the initialiser, thus also for a box at "All", which keeps each filter
    // paired with its own box.
    for (int i = 0; const auto& filter : description.filters)
        if (const auto* box = filterBoxes[i++]; box->getSelectedId() > 1)
            query.filters.emplace_back (filter.field, box->getText());

    rows.filterRows (query);
    // The table must know the new number of rows before one of them is selected.
    table.updateContent();

    // The second argument asks the table not to scroll, hence the negation. A current preset that
    // isn't listed leaves no row selected.
    if (const auto row = rows.indexOf (library.getHeldPresetRecord().file); row >= 0)
        table.selectRow (row, ! scrollToCurrent);
    else
        table.deselectAllRows();

    table.repaint();
}

/** A search keeps its hits, so that one after the other can be tried. */
void PresetContent::showCurrentPreset()
{
    if (const auto file = library.getHeldPresetRecord().file; file != juce::File())
        tree.selectFolder (file.getParentDirectory());

    showRows (true);
}

/** Neither search nor filters may hide it. */
void PresetContent::revealCurrentPreset()
{
    // Search and filters are cleared only if the preset is really hidden. The callers have
    // selected its folder in the tree before, so the plain listing that follows looks in the right
    // place.
    if (const auto file = library.getHeldPresetRecord().file; file == juce::File() || rows.indexOf (file) >= 0)
        return;

    searchField.setText ({}, juce::dontSendNotification);

    for (auto* box : filterBoxes)
        box->setSelectedId (1, juce::dontSendNotification);

    refreshRows();
}

void PresetContent::actionListenerCallback (const juce::String& message)
{
    if (! window.isVisible())       // it is read anew when it opens
        return;

    (message == QvPresetManager::currentChangedMessage ? currentChanged : filesChanged) = true;
    triggerAsyncUpdate();           // a drop of many files brings many messages
}

void PresetContent::handleAsyncUpdate()
{
    // Taken before the steps below clear both flags. Only the two together count as a save, after
    // which the preset is shown even if search or filters would hide it.
    const auto wasSaved = filesChanged && currentChanged;       // a load changes no files

    if (filesChanged)
    {
        followLibrary();
        // The preset may have moved to another row, but the user's place in the table is kept.
        showRows (false);
    }

    if (std::exchange (currentChanged, false))
        showCurrentPreset();

    if (wasSaved)
        revealCurrentPreset();

    // With both flags clear this is the only step, as after the search editor was hidden.
    searchTextChanged();
}

//==== the table
juce::Component* PresetContent::refreshComponentForCell (int row, int columnId, bool, juce::Component* existing)
{
    const auto& column = description.columns[(size_t) columnId - 1];

    if (column.field == PresetField::rating)
    {
        auto* stars = reuseOrCreate<PresetRatingCell> (
            existing, [this] (auto& file, int rating) { return ratePreset (file, rating); });
        // A reused cell may have shown another row before, so it is filled on each call.
        stars->show (rows[row]);
        return stars;
    }

    auto* text = reuseOrCreate<PresetTextCell> (existing);
    text->setTexts (column.title, getFieldText (rows[row], column.field));
    return text;
}

void PresetContent::sortOrderChanged (int columnId, bool forwards)
{
    // Turns the header's id into an index of the description; id 0, the header's value for no
    // column, would give -1 and so the library's order.
    query.sortColumn = columnId - 1;
    query.forwards = forwards;
    showOtherRows();
}

void PresetContent::prepareToOpen()
{
    // Remembers the unsaved work as it stands on opening. The first row that is activated loads
    // without a question if the same work would be lost.
    agreedLoss = libraries.getContents().getUnsavedWork (library.getKind());
    rescan (false);
}

void PresetContent::activateRow (int row)
{
    if (! juce::isPositiveAndBelow (row, rows.size()))
        return;

    // The file is copied, because the rows may be rebuilt before the question is answered.
    const auto load = [this, file = rows[row].file] { loadPreset (file); };

    const auto kind = library.getKind();

    // The exchange empties the member, so the consent serves for one activation. If the unsaved
    // work has changed since the window opened, the question comes after all.
    if (const auto loss = std::exchange (agreedLoss, {});
        loss.isNotEmpty() && loss == libraries.getContents().getUnsavedWork (kind))
        load();
    else if (kind == PresetKind::Riff)
        showPresetUnsavedWarning (*this, libraries, kind, load, { "Yes", "No" });
    else
        showPresetUnsavedWarning (*this, libraries, kind, load);
}

void PresetContent::loadPreset (const juce::File& file)
{
    // The callback runs only after a successful load. It is called without a check, so the
    // constructor must be given one that isn't empty.
    if (library.loadPresetFile (file))
        onLoaded();
}

bool PresetContent::ratePreset (const juce::File& file, int rating)
{
    if (! writeRatingToFile (file, rating))
        return false;

    // The library is told only after the file was written. On a failed write it hears nothing, and
    // the false makes the cell return to its old stars.
    library.addFileToLibrary (file);
    return true;
}

void PresetContent::chooseLibraryFolder()
{
    Questions::chooseFolder (*this, { "Select a folder where the presets are stored", library.getRoot().folder },
                             [this] (const juce::File& folder) {
                                 library.setLibraryFolder (folder);
                                 // The tree must have the new library's folders before one is
                                 // selected. Search text and filters stay in force, but within
                                 // that folder.
                                 followLibrary();
                                 tree.selectFolder (library.getHeldPresetRecord().file.getParentDirectory());
                                 listsAllFolders = false;
                                 showOtherRows();
                             });
}

}
