/*
 * Shows one folder of the preset library as a tree item that holds the state, with a Row component
 * that draws the name and passes the mouse on. Opening an item builds its subitems from the
 * library's nodes and closing it deletes them, so a closed branch costs nothing. The row and
 * reveal() only call setOpen(); the work follows in itemOpennessChanged(), which also updates the
 * arrow.
 */
#include "ui/presets/browser/PresetTreeItem.h"

#include "ui/kit/ReadOnlyHandler.h"
#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

/** The tree deletes it before its item. */
class PresetTreeItem::Row : public juce::Component
{
public:
    explicit Row (PresetTreeItem& itemToShow) : item (itemToShow)
    {
        setWantsKeyboardFocus (true);
        setTitle ("Tree Item");

        expandButton.setButtonText (TRANS ("__expandOrCollapse"));
        expandButton.onClick = [this] { item.setOpen (! item.isOpen()); };
        // Added hidden: showOpenness() shows it only where there are subfolders.
        addChildComponent (expandButton);
        showOpenness();
    }

    void showOpenness()
    {
        expandButton.setVisible (item.hasSubFolders);
        expandButton.setToggleState (item.isOpen(), juce::dontSendNotification);
        repaint();
    }

    void paint (juce::Graphics& g) override
    {
        const auto folderName = item.folder.getFileName();

        // The picture's top left 52 by 52 pixels are drawn at 26 by 26, right of the arrow's
        // square; the name starts after both, at 52.
        g.drawImage (icon, size, 0, size, size, 0, 0, 2 * size, 2 * size);
        g.setColour (juce::Colours::black);
        g.setFont (getFontForText (folderName, getBodyFont()));
        g.drawText (folderName, getLocalBounds().withTrimmedLeft (2 * size), juce::Justification::centredLeft);
    }

    // The hover colour belongs to the item's background, which paintItem() fills, so the item has
    // to be repainted.
    void mouseEnter (const juce::MouseEvent&) override { item.repaintItem(); }
    void mouseExit (const juce::MouseEvent&) override { item.repaintItem(); }
    void mouseDoubleClick (const juce::MouseEvent&) override { item.setOpen (! item.isOpen()); }

    void mouseDown (const juce::MouseEvent& e) override
    {
        item.setSelected (true, true);
        item.itemClicked (e);
    }

    std::unique_ptr<juce::AccessibilityHandler> createAccessibilityHandler() override
    {
        return createReadOnlyHandler (*this, [this] { return "Folder:" + item.folder.getFileName(); });
    }

private:
    static constexpr int size = 26;

    PresetTreeItem& item;
    const juce::Image icon = getCachedImage (BinaryData::WhiteIconSFolder02_png);
    QvDualStateButton expandButton { { BinaryData::WhiteIconSArrow1_png, { 0, 0, size, size } },
                                     BinaryData::WhiteIconSArrow2_png };
};

PresetTreeItem::PresetTreeItem (const QvPresetManager& libraryToShow, const PresetFolderNode& node, OnClick whenClicked)
    : library (libraryToShow), onClick (std::move (whenClicked))
{
    setDrawsInLeftMargin (true);
    setNode (node);
}

// Existing subitems stay as they are, hence only for a closed item: its next opening builds them
// from the library.
void PresetTreeItem::setNode (const PresetFolderNode& node)
{
    folder = node.folder;
    hasSubFolders = ! node.children.empty();
}

// From /P, a search for /P/A/B opens P, goes on in A, opens that too and ends at B, which stays
// closed because it isn't a child of itself. If A has no item for B, the result is A.
PresetTreeItem& PresetTreeItem::reveal (const juce::File& wanted)
{
    if (! wanted.isAChildOf (folder))
        return *this;

    // Must come before the loop: the subitems that it searches exist only once the item is open.
    setOpen (true);

    for (int i = 0; i < getNumSubItems(); ++i)
        if (auto& item = static_cast<PresetTreeItem&> (*getSubItem (i));
            wanted == item.folder || wanted.isAChildOf (item.folder))
            return item.reveal (wanted);

    return *this;
}

std::unique_ptr<juce::Component> PresetTreeItem::createItemComponent()
{
    auto created = std::make_unique<Row> (*this);
    // The tree owns the row and may delete it while the item lives on; the safe pointer then turns
    // null, so each use tests it.
    row = created.get();
    return created;
}

void PresetTreeItem::paintItem (juce::Graphics& g, int, int)
{
    const auto hovered = row != nullptr && row->isMouseOver();

    g.fillAll (isSelected() ? Palette::Argb { hovered ? 0xff66d0f4 : 0xffa2e2f6 }
               : hovered    ? Palette::paleAccent
                            : Palette::Argb { 0xffffffff });
}

void PresetTreeItem::itemOpennessChanged (bool isNowOpen)
{
    const auto* chosen = getOwnerView() != nullptr ? getOwnerView()->getSelectedItem (0) : nullptr;

    // Closing /P while /P/A is selected selects /P instead. This has to precede clearSubItems(),
    // which deletes the selected item and would leave the tree without a selection.
    if (! isNowOpen && chosen != nullptr && static_cast<const PresetTreeItem*> (chosen)->folder.isAChildOf (folder))
        setSelected (true, true);

    clearSubItems();

    // A folder that the library no longer knows opens without subitems.
    if (const auto* node = library.findFolderNode (folder).second; isNowOpen && node != nullptr)
        for (const auto& child : node->children)
            addSubItem (new PresetTreeItem (library, child, onClick));

    if (row != nullptr)
        row->showOpenness();
}

}
