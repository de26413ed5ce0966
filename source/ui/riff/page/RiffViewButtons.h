#pragma once

#include "ui/kit/ControlSet.h"
#include "ui/riff/RiffPageContext.h"
#include "ui/riff/views/RiffViewer.h"

namespace norx
{

/** The switches for the riff page's look: colours, map, panes, full size, and following the play position. They keep
    the window large enough for what is shown. The buttons are children of the page. Message thread. */
class RiffViewButtons
{
public:
    /** The function is called when one of the settings has changed. */
    RiffViewButtons (juce::Component& page, RiffPageWindow&, RiffEditorContext&, std::function<void()> afterChange);

    /** Also notices that the page has reached or left its full size. */
    void layOut();
    void refresh();

    /** The layout may have been stored on a larger display, or made before anybody knew on which one the window would
        open. True if the window had to shrink. */
    bool fitDisplay();

private:
    juce::Button& add (const ControlSpec&, std::function<void (bool)> whenSwitched);
    void setFullSize (bool);
    void showControllerLane (bool);
    void showTopPane (bool);
    bool hasRoomForBothPanes() const;
    bool hasRoomForGuitar() const;
    int getMinimumHeight() const;
    void makeRoom();

    juce::Component& page;
    RiffPageWindow& window;
    RiffEditorContext& context;
    UserSettings& settings;
    const std::function<void()> onChange;
    juce::Rectangle<int> display; // which the layout fits

    ControlSet controls { page };
    juce::Button &fullSize, &controllerLane, &rightPane, &topPane, &theme, &viewMode, &follow;
};

}
