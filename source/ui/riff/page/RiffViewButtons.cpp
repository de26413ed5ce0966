#include "ui/riff/page/RiffViewButtons.h"

#include "base/files/ConfigStore.h"
#include "ui/kit/buttons/PlainToggles.h"

namespace norx
{

namespace
{
using namespace BinaryData;

constexpr int leastWidth = 1280, leastWidthWithPane = 1440, leastHeight = 748, leastHeightWithAllPanes = 912;
constexpr int leastHeightOnLowDisplay = 646;        // a host's title bar and toolbar leave that on a display of 768
constexpr int heightOfHostsBars = 100, laneHeight = 160, heightBesideMapAndLane = 530;
}

RiffViewButtons::RiffViewButtons (juce::Component& pageToFill, RiffPageWindow& pageWindow, RiffEditorContext& editor,
                                  std::function<void()> afterChange)
    : page (pageToFill), window (pageWindow), context (editor), settings (editor.settings),
      onChange (std::move (afterChange)),
      fullSize (add ({ PianoFullsize_png, {}, "fullsizeBtn" }, [this] (bool on) { setFullSize (on); })),
      controllerLane (add ({ PianoWinbottom_png, {}, "showCCBtn" }, [this] (bool on) { showControllerLane (on); })),
      rightPane (add ({ PianoWinright_png, {}, "showRightPaneBtn" },
                      [this] (bool on) {
                          settings.riffRightPanelVisible = on;
                          makeRoom();
                      })),
      topPane (add ({ PianoWinTop_png, {}, "showTopPaneBtn" }, [this] (bool on) { showTopPane (on); })),
      theme (add ({ PianoStyle_png, {}, "themeBtn" },
                  [this] (bool light) {
                      settings.riffInDark = ! light;
                      setPreference ("riffInDark", light ? "false" : "true");
                  })),
      viewMode (add ({ RiffSwitchTab_png, {}, "riffViewMode" }, [this] (bool on) { settings.riffStringView = on; })),
      follow (controls.add<QvSimpleStateButton> ({ RiffButtonScroll_png, {}, "autoScrollBtn" }))
{
    follow.onClick = [this] { context.setFollowPlayback (follow.getToggleState()); };

    fitDisplay();
    refresh();
}

juce::Button& RiffViewButtons::add (const ControlSpec& spec, std::function<void (bool)> whenSwitched)
{
    auto& button = controls.add<QvSimpleStateButton> (spec);

    button.onClick = [this, &button, whenSwitched] {
        whenSwitched (button.getToggleState());
        onChange();
        layOut();
    };

    return button;
}

/** On a low display the guitar and the controller lane take turns: both would push the toolbar off the screen. */
bool RiffViewButtons::hasRoomForBothPanes() const
{
    return window.getDisplaySize().getHeight() >= leastHeightWithAllPanes;
}

/** Lower still, and only the middle of the guitar is shown. */
bool RiffViewButtons::hasRoomForGuitar() const
{
    return window.getDisplaySize().getHeight() >= leastHeight + heightOfHostsBars;
}

void RiffViewButtons::setFullSize (bool on)
{
    if (on)
    {
        const auto largest = window.getMaximumWindowSize();
        window.setWindowSize (largest.getWidth(), largest.getHeight());
        return;
    }

    settings.riffTopPanelVisible = true;
    settings.riffRightPanelVisible = settings.riffControllerLaneVisible = false;
    window.setMinimumWindowSize (leastWidth, getMinimumHeight());
    window.setWindowSize (leastWidth, getMinimumHeight());
}

void RiffViewButtons::showControllerLane (bool on)
{
    settings.riffControllerLaneVisible = on;
    settings.riffControllerLaneHeight = laneHeight;

    if (on && ! hasRoomForBothPanes())
        settings.riffTopPanelVisible = false;

    makeRoom();
}

void RiffViewButtons::showTopPane (bool on)
{
    settings.riffTopPanelVisible = on;

    if (on && ! hasRoomForBothPanes())
        settings.riffControllerLaneVisible = false;

    // The map keeps its height, and the controller lane takes what the guitar leaves.
    if (on && settings.riffControllerLaneVisible)
    {
        const int mapHeight = settings.riffStringView ? settings.riffTabHeight : settings.riffPianoRollHeight;
        settings.riffControllerLaneHeight =
            std::max (laneHeight, page.getHeight() - heightBesideMapAndLane - mapHeight);
    }

    makeRoom();
}

int RiffViewButtons::getMinimumHeight() const
{
    return ! settings.riffTopPanelVisible || ! hasRoomForGuitar() ? leastHeightOnLowDisplay
         : settings.riffControllerLaneVisible                     ? leastHeightWithAllPanes
                                                                  : leastHeight;
}

void RiffViewButtons::makeRoom()
{
    // Opening the right pane doesn't widen the window, so its limit holds only once the window is that wide.
    const bool wide = settings.riffRightPanelVisible && page.getWidth() >= leastWidthWithPane;
    window.setMinimumWindowSize (wide ? leastWidthWithPane : leastWidth, getMinimumHeight());

    // Both panes may have raised the window above its usual greatest height; closing either brings it back.
    if (const int height = std::clamp (page.getHeight(), getMinimumHeight(), window.getMaximumWindowSize().getHeight());
        height != page.getHeight())
        window.setWindowSize (page.getWidth(), height);
}

bool RiffViewButtons::fitDisplay()
{
    if (const auto before = std::exchange (display, window.getDisplaySize()); before == display)
        return false;

    if (settings.riffControllerLaneVisible && ! hasRoomForBothPanes())
        settings.riffTopPanelVisible = false;

    // Not on a narrower display: the button that closes the pane would lie at the edge of the screen, or beyond.
    const bool wide = settings.riffRightPanelVisible && display.getWidth() >= leastWidthWithPane;
    window.setMinimumWindowSize (wide ? leastWidthWithPane : leastWidth, getMinimumHeight());

    const auto size = page.getLocalBounds().getIntersection (window.getMaximumWindowSize());

    if (size == page.getLocalBounds())
        return false;

    window.setWindowSize (size.getWidth(), size.getHeight());
    onChange();
    layOut();
    return true;
}

void RiffViewButtons::layOut()
{
    int x = page.getWidth();

    for (auto* button : { &fullSize, &controllerLane, &rightPane, &topPane, &theme, &viewMode })
        button->setBounds (x -= 36, 12, 26, 26);

    follow.setBounds (page.getWidth() - (settings.riffRightPanelVisible ? 190 : 30), page.getHeight() - 81, 26, 26);

    settings.riffFullSize = page.getLocalBounds() == window.getMaximumWindowSize();
    refresh();
}

void RiffViewButtons::refresh()
{
    fullSize.setToggleState (settings.riffFullSize, juce::dontSendNotification);
    controllerLane.setToggleState (settings.riffControllerLaneVisible, juce::dontSendNotification);
    rightPane.setToggleState (settings.riffRightPanelVisible, juce::dontSendNotification);
    topPane.setToggleState (settings.riffTopPanelVisible, juce::dontSendNotification);
    theme.setToggleState (! settings.riffInDark, juce::dontSendNotification);
    viewMode.setToggleState (settings.riffStringView, juce::dontSendNotification);
    follow.setToggleState (context.isFollowingPlayback(), juce::dontSendNotification);
}

}
