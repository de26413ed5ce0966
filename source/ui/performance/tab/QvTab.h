#pragma once

#include "tab/player/QvTabPlayer.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** The sheet: one track from end to end, and the cursor. It keeps its song alive, whatever the player has loaded
    meanwhile. Message thread. */
class QvTab : public juce::Component
{
public:
    /** Takes the track's width. Within the same track only the cursor is repainted. */
    void show (TabPlace);

    bool showsTrackOf (const TabPlace&) const noexcept;
    int getCursorX() const { return place ? place.getBeat().layoutX : 0; }

    std::function<void (TabPosition)> onBeatClicked;

    void paint (juce::Graphics&) override;
    void mouseDown (const juce::MouseEvent&) override;

private:
    TabPlace place;
};

}
