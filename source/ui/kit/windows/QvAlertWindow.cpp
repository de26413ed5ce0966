#include "ui/kit/windows/QvAlertWindow.h"

#include "ui/kit/buttons/PlainButtons.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/windows/WhiteComponent.h"

namespace norx
{

/** Menus don't count: they go with the next click. */
static bool isModalWindowOpen()
{
    const auto* modal = juce::Component::getCurrentlyModalComponent();
    return modal != nullptr && modal->isOnDesktop()
        && (modal->getPeer()->getStyleFlags() & juce::ComponentPeer::windowIgnoresKeyPresses) == 0;
}

QvAlertWindow::QvAlertWindow (const juce::String& title, const juce::String& message,
                              const juce::StringArray& buttonTexts, juce::MessageBoxIconType iconType,
                              juce::Component* associated)
    : AlertWindow (title, message, iconType, associated), refusal (buttonTexts.size() > 1 ? 0 : 1),
      coversModalWindow (isModalWindowOpen()), messageText (message),
      icon (getCachedImage (BinaryData::WhiteTitleInfor_png)),
      closeButton (new FXClickButton ({ .picture = BinaryData::WhiteIconClose_png }))
{
    jassert (buttonTexts.size() >= 1 && buttonTexts.size() <= 3);

    for (const auto& buttonText : buttonTexts)
    {
        auto* button = new FXClickTextButton ({ .picture = BinaryData::WhiteControlButton01_png }, buttonText);
        button->setTextColour (Palette::darkPanel);
        answers.add (button);
        addAnswer (*button, answers.size() < buttonTexts.size() ? answers.size() : refusal);
    }

    closeButton->setButtonText (TRANS ("__close"));
    addAnswer (*closeButton, refusal);

    if (associated != nullptr)
        joinWindowFamily (*this, *associated);

    if (coversModalWindow)
        addToDesktop();         // once more: the base class has done it with its own style

    setOpaque (false);
    setLookAndFeel (&getLookAndFeelWhite());
    centreAroundComponent (associated != nullptr ? associated->getTopLevelComponent() : nullptr, 460, 180);
}

QvAlertWindow::~QvAlertWindow() = default;

void QvAlertWindow::addAnswer (juce::Button& button, int result)
{
    button.setWantsKeyboardFocus (true);
    button.setExplicitFocusOrder (getNumChildComponents() + 1);     // else Return would find the cross focused
    button.onClick = [this, result] { answer (result); };
    addAndMakeVisible (button);
}

void QvAlertWindow::ask (std::function<void (int)> whenAnswered)
{
    onAnswer = std::move (whenAnswered);

    if (coversModalWindow)
        return enterModalState (true);      // that one blocks the whole process, and would block this one, too

    block.emplace (*this);
    setVisible (true);
    toFront (true);
    toFront (true);         // GNOME spends the first on showing it, behind the browser that asks
}

void QvAlertWindow::answer (int result)
{
    exitModalState (result);
    block.reset();
    juce::NullCheckedInvocation::invoke (std::exchange (onAnswer, {}), result);
}

void QvAlertWindow::visibilityChanged()
{
    if (! isVisible())
        answer (refusal);
}

void QvAlertWindow::paint (juce::Graphics& g)
{
    const auto iconSize = icon.getWidth() / 2;

    WhiteComponent::drawSheet (g, getLocalBounds(), Palette::field, 6.0f);
    WhiteComponent::drawTitleBar (g, getLocalBounds());

    g.setColour (juce::Colours::black);
    drawImageAtHalfSize (g, 21, 21, icon);
    g.setFont (getBodyFont());
    g.drawFittedText (messageText, 21, 70, getWidth() - 42, getHeight() - 123, juce::Justification::centred, 2);
    g.drawFittedText (getName(), iconSize + 31, 21, getWidth() - iconSize - 52, iconSize,
                      juce::Justification::centredLeft, 1);
}

void QvAlertWindow::resized()
{
    auto x = 450 - 100 * answers.size();

    for (auto* button : answers)
        button->setBounds (std::exchange (x, x + 100), getHeight() - 42, 90, 20);

    closeButton->setBounds (getWidth() - 41, 23, 26, 26);
}

bool QvAlertWindow::keyPressed (const juce::KeyPress& key)
{
    if (key.isKeyCode (juce::KeyPress::returnKey))
        answers.getFirst()->triggerClick();
    else if (key.isKeyCode (juce::KeyPress::escapeKey) && answers.size() > 1)
        answers.getLast()->triggerClick();
    else
        return false;

    return true;
}

/** On X11 the framework stacks modal windows the wrong way round after a click beside them, unless the upper one is
    temporary. Hidden behind the dialog that asks, the box would leave everything frozen. */
int QvAlertWindow::getDesktopWindowStyleFlags() const
{
    return AlertWindow::getDesktopWindowStyleFlags() | (coversModalWindow ? juce::ComponentPeer::windowIsTemporary : 0);
}

bool QvAlertWindow::canModalEventBeSentToComponent (const juce::Component* other)
{
    return isFreeOfModalWindows (other);
}

void QvAlertWindow::lookAndFeelChanged()       // unlike the framework's, it keeps the size
{
    const auto style = getLookAndFeel().getAlertBoxWindowFlags();

    setUsingNativeTitleBar ((style & juce::ComponentPeer::windowHasTitleBar) != 0);
    setDropShadowEnabled (isOpaque() && (style & juce::ComponentPeer::windowHasDropShadow) != 0);
}

}
