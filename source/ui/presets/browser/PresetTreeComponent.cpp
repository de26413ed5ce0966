/*
 * Shows a library's folders, remembers the current one and takes in files dropped on them. A click
 * reaches the owner through the root item's callback, while rebuild() and selectFolder() set the
 * folder without calling it. Drags from outside and from within the program share the same
 * scrolling and the same frame around the target, and a drop is handed to the library together
 * with a way to ask the user.
 */
#include "ui/presets/browser/PresetTreeComponent.h"

#include "base/Platform.h"
#include "ui/kit/Questions.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"

namespace norx
{

PresetTreeComponent::PresetTreeComponent (QvPresetManager& libraryToShow) : library (libraryToShow)
{
    setLookAndFeel (&getLookAndFeelWhite());
    setIndentSize (9);
    setOpenCloseButtonsVisible (false);     // the rows have their own
    setRootItem (new PresetTreeItem (library, {}, [this] (const juce::File& folder) {
        // Set before the callback, whose receiver asks for the current folder.
        currentFolder = folder;
        onFolderChosen();
    }));
}

// A tree view doesn't own its root item, so it is deleted here.
PresetTreeComponent::~PresetTreeComponent() { deleteRootItem(); }

void PresetTreeComponent::rebuild()
{
    // The root stays: the framework would keep the row of a deleted one while the mouse holds it.
    auto& root = getRoot();
    // Taken before the node is exchanged, as the old items are its source. On the first call the
    // root is closed and there is nothing to restore.
    const auto openness = root.isOpen() ? root.getOpennessState() : nullptr;

    root.setOpen (false);
    root.setNode (library.getRoot());

    if (openness != nullptr)
        root.restoreOpennessState (*openness);

    root.setOpen (true);
    // The current folder may be gone by now; the selection then moves to one that exists.
    selectFolder (currentFolder);
}

void PresetTreeComponent::selectFolder (const juce::File& folder)
{
    auto& item = getRoot().reveal (folder);
    // Taken from the item, since reveal() may answer with another folder than the one asked for.
    currentFolder = item.getFolder();
    item.setSelected (true, true);
    scrollToKeepItemVisible (&item);
}

//==== dropping
PresetTreeItem& PresetTreeComponent::getItemUnder (int y) const
{
    auto* item = static_cast<PresetTreeItem*> (getItemAt (y));
    // Below the last row there is no item, and the root stands in for it.
    return item != nullptr ? *item : getRoot();
}

void PresetTreeComponent::handleDrag (bool isInterested, juce::Point<int> position)
{
    // Repeats the drag callback every 100 ms while the mouse rests, so that scrolling at the edge
    // goes on.
    beginDragAutoRepeat (100);
    getViewport()->autoScroll (position.x, position.y, 20, 10);

    const auto& item = getItemUnder (position.y);
    setDropTarget (isInterested ? item.getItemPosition (true).withHeight (item.getItemHeight())
                                : juce::Rectangle<int>());
}

void PresetTreeComponent::setDropTarget (juce::Rectangle<int> area)
{
    // The callbacks repeat during a drag, so it repaints only when the frame has moved, appeared
    // or gone.
    if (std::exchange (dropTarget, area) != area)
        repaint();
}

void PresetTreeComponent::paintOverChildren (juce::Graphics& g)
{
    if (dropTarget.isEmpty())
        return;

    g.setColour (Palette::accent);
    g.drawRoundedRectangle (dropTarget.toFloat().reduced (1.0f), Palette::cornerSize, 2.0f);
}

void PresetTreeComponent::fileDragMove (const juce::StringArray& paths, int x, int y)
{
    handleDrag (library.containsAcceptedFile (paths), { x, y });
}

void PresetTreeComponent::itemDragMove (const SourceDetails& drag)
{
    handleDrag (library.isInterestedInFiles (drag.description), drag.localPosition);
}

void PresetTreeComponent::filesDropped (const juce::StringArray& paths, int, int y)
{
    // A drop brings no exit callback, so the frame is removed here, whether or not the files are
    // accepted.
    setDropTarget ({});

    if (library.containsAcceptedFile (paths))
        library.moveFilesToFolder (paths, getItemUnder (y).getFolder(), askHere());
}

void PresetTreeComponent::itemDropped (const SourceDetails& drag)
{
    setDropTarget ({});

    if (! library.isInterestedInFiles (drag.description))
        return;

    juce::StringArray paths;

    for (int i = 0; i < drag.description.size(); ++i)
        paths.add (drag.description[i].toString());

    // The first path decides for all: if it is an existing file the whole drag is moved, otherwise
    // it is imported.
    if (const auto& folder = getItemUnder (drag.localPosition.y).getFolder();
        platform::fileFromStoredPath (paths[0]).existsAsFile())
        library.moveFilesToFolder (paths, folder, askHere());
    else
        library.importFiles (paths, folder, askHere());
}

QvPresetManager::Ask PresetTreeComponent::askHere()
{
    return [this] (const QvPresetManager::Question& question, std::function<void (int)> answer) {
        auto box = juce::MessageBoxOptions()
                       .withIconType (juce::MessageBoxIconType::InfoIcon)
                       .withTitle (question.title)
                       .withMessage (question.message);

        // withButton() returns a changed copy, which has to be assigned back; the buttons keep the
        // question's order.
        for (const auto& button : question.buttons)
            box = box.withButton (button);

        Questions::ask (*this, box, std::move (answer));
    };
}

}
