#pragma once

#include "base/files/UserSettings.h"
#include "ui/kit/ControlSet.h"

namespace norx
{

/** Shows one of a ring of amplifiers or cabinets between two arrows, and slides from one to the next. Their pictures
    are large, so each is made when it is first shown. */
class Carousel : public juce::Component,
                 private juce::ChangeListener
{
public:
    struct Layout
    {
        int numItems;
        Bounds item, leftArrow, rightArrow;
    };

    using Factory = std::function<std::unique_ptr<juce::Component> (int index)>;

    Carousel (const Layout&, const UserSettings&, Factory);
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
    void hideAllButCurrent();
    void changeListenerCallback (juce::ChangeBroadcaster*) override;

    const Layout layout;
    const UserSettings& settings;
    const Factory createItem;
    std::vector<std::unique_ptr<juce::Component>> items;
    juce::ComponentAnimator animator;
    int current = -1;
};

}
