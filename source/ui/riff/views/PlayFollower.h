#pragma once

#include "ui/kit/ShowingWatcher.h"
#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** Keeps the context's play position and the player's together, whichever of them moves. It looks at the player only
    while that can move by itself and the view shows. */
class PlayFollower final : private juce::Timer
{
public:
    PlayFollower (RiffEditorContext&, juce::Component& view);

    std::function<void (int oldTick)> onMoved;
    std::function<void (int tick)> scrollToShowTick;

    /** The user may move it, except while the host's transport does. */
    bool isLocked() const { return context.riffer.isFollowingHost(); }

    /** Shows a tick and stays there, while the player goes on, until the next of the two calls below. */
    void hold (int tick);

    /** Takes the player there too. */
    void locate (int tick);

    /** Gives up the tick that is held, and shows the player's again. */
    void release();

    /** Shows where the player is, and scrolls there unless the user has scrolled away from a riff that plays. */
    void follow();

    void setPlaying (bool);
    void setHostPlayback (bool);

private:
    void show (int tick);
    void startWatching();
    void timerCallback() override;

    RiffEditorContext& context;
    bool held = false, hostPlayback = false;
    int looksAtRest = 0;
    ShowingWatcher watcher;
};

}
