/*
 * Keeps a ring of items that are made on demand, with one of them current. The arrows and choose()
 * go through slideTo(), which moves the old and the new item together and then reports the choice,
 * while show() switches silently. Both set the current index before anything else hears of it, so
 * an owner may answer onChoice by calling show() with the same index without stopping the slide.
 */
#include "ui/editor/amp/Carousel.h"

#include "ui/kit/buttons/ClickButtons.h"

namespace norx
{

static constexpr int slideMs = 500;

Carousel::Item::Item (BinaryData::Picture shown) : picture (shown) { setInterceptsMouseClicks (false, true); }

void Carousel::Item::paint (juce::Graphics& g)
{
    // Fetched at the first paint after the item was shown, and let go in visibilityChanged(), so
    // hidden items hold no picture of their own.
    if (image.isNull())
        image = getCachedImage (picture);

    drawImageAtHalfSize (g, 0, 0, image);
}

void Carousel::Item::visibilityChanged()
{
    if (! isVisible())
        image = {};
}

//==============================================================================
Carousel::Carousel (const Layout& ownLayout, PicturePreloader::Pictures picturesOfItems,
                    const UserSettings& userSettings, Factory factory)
    : layout (ownLayout), pictures (std::move (picturesOfItems)), settings (userSettings),
      createItem (std::move (factory)), items (pictures.size())
{
    setInterceptsMouseClicks (false, true);
    animator.addChangeListener (this);
}

Carousel::~Carousel() { animator.removeChangeListener (this); }

void Carousel::addArrows (ControlSet& controlsOfPage)
{
    for (const auto& [row, side] : { std::pair (ControlSpec { BinaryData::AMPArrow01_png, layout.leftArrow }, -1),
                                     std::pair (ControlSpec { BinaryData::AMPArrow02_png, layout.rightArrow }, 1) })
    {
        auto& arrow = controlsOfPage.add<QvClickButton> (row);
        arrow.hoverOverlay = false;
        arrow.onClick = [this, step = side] { slideTo (getNeighbour (step), step); };
    }
}

int Carousel::getNeighbour (int step) const
{
    const auto numItems = (int) items.size();
    // Adding the count keeps the left side from going negative: of 8 items, one step back from 0
    // gives (0 - 1 + 8) % 8 = 7.
    return (current + step + numItems) % numItems;
}

/** What isn't on the screen may come back, but not its neighbours at once. */
void Carousel::decodeAhead()
{
    PicturePreloader::Pictures wanted;

    for (const auto step : { 1, -1, 0 })                // the present one is about to be painted anyway
        if (step == 0 || watcher.isShowing())
            wanted.push_back (pictures[(size_t) getNeighbour (step)]);

    picturesAhead = preloader->decodeAhead (wanted);
}

juce::Component& Carousel::getItem (int index)
{
    auto& item = items[(size_t) index];

    if (item == nullptr)
    {
        item = createItem (index);
        addChildComponent (*item);
    }

    return *item;
}

void Carousel::show (int index)
{
    index = juce::jlimit (0, (int) items.size() - 1, index);

    // Nothing happens for the item that is already current, even while it is still sliding in.
    if (std::exchange (current, index) == index)
        return;

    // The animations stop wherever they are, so the item is put in its place by hand on the next
    // line.
    animator.cancelAllAnimations (false);
    getItem (current).setBounds (layout.item);
    hideAllButCurrent();
    decodeAhead();
}

void Carousel::choose (int index) { slideTo (index, index > current ? 1 : -1); }

void Carousel::slideTo (int index, int side)
{
    if (settings.animationDisabled || index == current)
    {
        show (index);
    }
    else
    {
        const juce::Rectangle<int> home = layout.item;
        auto& leaving = getItem (std::exchange (current, index));
        auto& coming = getItem (index);

        // With a width of 1280 and a home at x = 192, a newcomer from the right starts at 1280 and
        // one from the left at -1280.
        coming.setBounds (home.withX (side * getWidth()));
        coming.setVisible (true);

        const auto exit = home.withX (side > 0 ? -home.getWidth() : getWidth());
        animator.animateComponent (&leaving, exit, 1.0f, slideMs, false, 1.0, 1.0);
        animator.animateComponent (&coming, home, 1.0f, slideMs, false, 1.0, 1.0);
        decodeAhead();
    }

    // Reached on both paths, so a choice without animation is reported as well.
    juce::NullCheckedInvocation::invoke (onChoice, index);
}

void Carousel::hideAllButCurrent()
{
    for (auto* item : getChildren())
        item->setVisible (item == items[(size_t) current].get());
}

void Carousel::changeListenerCallback (juce::ChangeBroadcaster*)
{
    // The animator also sends a change when a slide starts or when just one of the two items has
    // arrived; tidying up then would hide an item on its way.
    if (! animator.isAnimating())
        hideAllButCurrent();
}

}
