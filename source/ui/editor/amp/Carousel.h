#pragma once

#include "base/files/UserSettings.h"
#include "ui/editor/shell/PicturePreloader.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/ShowingWatcher.h"

namespace norx
{

/** Shows one of a ring of amplifiers or cabinets between two arrows, and slides from one to the next. Their pictures
    are large: only those of the present one and its neighbours are in memory. */
class Carousel : public juce::Component, private juce::ChangeListener
{
public:
    struct Layout
    {
        Bounds item, leftArrow, rightArrow;
    };

    /** An amplifier or a cabinet: its picture, which it holds while it is shown, and its controls as children. */
    class Item : public juce::Component
    {
    public:
        explicit Item (BinaryData::Picture);

        void paint (juce::Graphics&) override;
        void visibilityChanged() override;

    private:
        const BinaryData::Picture picture;
        juce::Image image;
    };

    /** Makes an item when it is first shown. */
    using Factory = std::function<std::unique_ptr<Item> (int index)>;

    Carousel (const Layout&, PicturePreloader::Pictures, const UserSettings&, Factory);
    ~Carousel() override;

    /** They become the page's own children, and so lie above all that it has by now. */
    void addArrows (ControlSet& controlsOfPage);

    /** At once; tells nobody. */
    void show (int index);

    /** As the user's choice: a later one comes in from the right, an earlier one from the left. */
    void choose (int index);

    std::function<void (int index)> onChoice;

private:
    void slideTo (int index, int side);
    juce::Component& getItem (int index);
    int getNeighbour (int step) const;
    void hideAllButCurrent();
    void decodeAhead();
    void changeListenerCallback (juce::ChangeBroadcaster*) override;

    const Layout layout;
    const PicturePreloader::Pictures pictures;
    const UserSettings& settings;
    const Factory createItem;
    std::vector<std::unique_ptr<Item>> items;
    juce::ComponentAnimator animator;
    int current = -1;

    const juce::SharedResourcePointer<PicturePreloader> preloader;
    PicturePreloader::Kept picturesAhead;
    ShowingWatcher watcher { *this, [this] (bool) { decodeAhead(); } };
};

}
