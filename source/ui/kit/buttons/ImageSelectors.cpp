/*
 * Two ways to pick one picture out of several. The first lays all of them out in a row of toggle
 * buttons; a click goes to choose, which marks the item, hides the row and, for a new index,
 * writes the parameter and sends a change message. The second shows the selected picture alone and
 * opens a menu whose ids are the index + 1, because 0 means dismissed; menuItemChosen turns the id
 * back into an index and calls onClick. Both keep a selectedIndex that showValue or
 * setSelectedIndex can change from outside without telling the page.
 */
#include "ui/kit/buttons/ImageSelectors.h"

#include "ui/kit/FrameStrip.h"
#include "ui/kit/Painting.h"
#include "ui/kit/Questions.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

QvImageIndexButton::QvImageIndexButton (ControlContext context, const ControlSpec& spec,
                                        std::span<const BinaryData::Picture> itemPictures)
    : Bound (context, spec)
{
    shortcuts.assignment = shortcuts.reset = false;

    for (const auto picture : itemPictures)
    {
        // Taken before the add, so it is the new item's own position: 0 for the first. The lambda
        // keeps it by value, and it is also what goes to the parameter.
        const auto index = items.size();
        auto* item = items.add (new QvSimpleStateButton ({ picture }));
        item->onClick = [this, index] { choose (index); };
        addAndMakeVisible (item);
        // Runs parallel to items: the same index must find the button and its picture.
        itemImages.add (getCachedImage (picture));
    }

    // Without pictures the natural bounds are empty, and the size stays as it was.
    if (const auto natural = getNaturalBounds(); ! natural.isEmpty())
        setSize (natural.getWidth(), natural.getHeight());

    // setSize calls this only if the size changes, and the items may have been added after the
    // bounds were set.
    resized();
    // Comes last, because showValue sets the toggle states of the items.
    followParameter();
}

QvImageIndexButton::~QvImageIndexButton() = default;

int QvImageIndexButton::getSelectedIndex() const noexcept { return selectedIndex; }

void QvImageIndexButton::showValue (float value)
{
    // The cast drops the fraction: 2.9 selects item 2. An index outside the row leaves all items
    // off.
    selectedIndex = (int) value;

    for (int i = 0; i < items.size(); ++i)
        items[i]->setToggleState (i == selectedIndex, juce::dontSendNotification);
}

// The items toggle themselves when clicked, so a click on the selected one turns it off. showValue
// therefore runs for an old index too and turns it on again; then the row just hides, with nothing
// written.
void QvImageIndexButton::choose (int index)
{
    // Must be compared before showValue overwrites selectedIndex.
    const auto isNew = index != selectedIndex;
    showValue ((float) index);
    setVisible (false);

    if (isNew)
    {
        // Written before the message goes out, and after the row has its new index and is hidden.
        writeParameter ((float) index);
        sendChangeMessage();
    }
}

void QvImageIndexButton::setItemTooltip (int index, const juce::String& tooltip)
{
    // The array gives null for an index outside it, so such a call does nothing.
    if (auto* item = items[index])
        describeControl (*item, tooltip);
}

juce::Rectangle<int> QvImageIndexButton::getItemSize() const
{
    // The first picture stands for all, so the pictures of a row must share one size. An empty row
    // gives a null image here.
    return FrameStrip (itemImages.getFirst(), 2).getShownSize();
}

juce::Rectangle<int> QvImageIndexButton::getNaturalBounds() const
{
    const auto item = getItemSize();
    // One pixel lies between neighbours and none after the last: three items 20 wide take 3 * 21 -
    // 1 = 62.
    return item.isEmpty() ? juce::Rectangle<int>() : item.withWidth (items.size() * (item.getWidth() + 1) - 1);
}

juce::Image QvImageIndexButton::getNormalFrame (int index) const
{
    return FrameStrip (itemImages[index], 2).getFrame (0);
}

void QvImageIndexButton::resized()
{
    const auto width = getItemSize().getWidth();

    // The same step as in getNaturalBounds: items 20 wide start at 0, 21 and 42.
    for (int i = 0; i < items.size(); ++i)
        items[i]->setBounds (i * (width + 1), 0, width, getHeight());
}

//==============================================================================
/** A row of the menu: a name, and a tick if it is the selected one. */
class QvPopupImageIndexButton::CustomTextComponent : public juce::PopupMenu::CustomComponent
{
public:
    CustomTextComponent (const juce::String& itemText, bool isTicked, int width)
        : text (itemText), ticked (isTicked), idealWidth (width)
    {
    }

    void getIdealSize (int& width, int& height) override
    {
        width = idealWidth;
        // Taken from the tick in rows without one as well, so that all rows are equally high.
        height = tick.getHeight() / 2;
    }

    void paint (juce::Graphics& g) override
    {
        using Menu = juce::PopupMenu;
        g.fillAll (findColour (isItemHighlighted() ? Menu::highlightedBackgroundColourId : Menu::backgroundColourId));

        if (ticked)
            drawImageAtHalfSize (g, 1, (getHeight() - tick.getHeight() / 2) / 2, tick);

        g.setColour (findColour (isItemHighlighted() ? Menu::highlightedTextColourId : Menu::textColourId));
        // Names with Chinese characters need a font that has them, here at a fixed height of 16.
        g.setFont (containsCjkIdeograph (text.toRawUTF8()) ? bodyFontSpecChinese.createFont().withHeight (16.0f)
                                                           : getFontForLanguage (getLookAndFeel().getPopupMenuFont()));
        // The room for the tick is kept in unticked rows too, so the names line up: a tick picture
        // 24 wide puts them at 12 + 6 = 18.
        g.drawText (text, getLocalBounds().withTrimmedLeft (tick.getWidth() / 2 + 6), juce::Justification::centredLeft);
    }

private:
    const juce::String text;
    const bool ticked;
    const int idealWidth;
    const juce::Image tick = getCachedImage (BinaryData::PresetSelect_png);
};

QvPopupImageIndexButton::QvPopupImageIndexButton (const ControlSpec& spec, std::vector<Item> choices)
    : PictureButton (spec), items (std::move (choices))
{
    if (spec.name == nullptr)
        setName ("PopupImageIndexButton");

    // The menu opens on the press, not on the release.
    setTriggeredOnMouseDown (true);
}

void QvPopupImageIndexButton::setSelectedIndex (int index)
{
    // The new index is stored in any case; only a real change repaints.
    if (std::exchange (selectedIndex, index) != index)
        repaint();
}

int QvPopupImageIndexButton::getSelectedIndex() const noexcept { return selectedIndex; }
void QvPopupImageIndexButton::setMenuWidth (int width) { menuWidth = width; }

// Replaces the framework's handling of a click and doesn't call it, so opening the menu doesn't
// trigger onClick. That is left to menuItemChosen.
void QvPopupImageIndexButton::internalClickCallback (const juce::ModifierKeys&)
{
    juce::PopupMenu menu;
    menu.setLookAndFeel (&getLookAndFeelWhite());

    for (int i = 0; i < (int) items.size(); ++i)
    {
        // Translated at each opening, so a change of language shows the next time.
        juce::PopupMenu::Item row (juce::translate (items[(size_t) i].name));
        row.itemID = i + 1;
        row.isTicked = i == selectedIndex;
        // The menu item holds a counted reference to the component and deletes it with the last
        // one.
        row.customComponent = new CustomTextComponent (row.text, row.isTicked, menuWidth);
        menu.addItem (std::move (row));
    }

    const auto options = juce::PopupMenu::Options().withMinimumWidth (menuWidth).withTargetComponent (this);
    Questions::showMenu (*this, menu, options, [this] (int id) { menuItemChosen (id); });
}

void QvPopupImageIndexButton::menuItemChosen (int id)
{
    if (id <= 0)
        return;

    // Set first, so that onClick can read the new index. It is called even if the same item was
    // chosen again.
    setSelectedIndex (id - 1);
    juce::NullCheckedInvocation::invoke (onClick);
}

void QvPopupImageIndexButton::paintButton (juce::Graphics& g, bool highlighted, bool)
{
    // Nothing is drawn for -1, the index before the first selection.
    if (juce::isPositiveAndBelow (selectedIndex, items.size()))
    {
        const FrameStrip strip (items[(size_t) selectedIndex].picture, 2);
        strip.draw (g, highlighted ? 1 : 0, strip.getShownSize());
    }
}

}
