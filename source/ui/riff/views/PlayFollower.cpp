#include "ui/riff/views/PlayFollower.h"

namespace norx
{

PlayFollower::PlayFollower (RiffEditorContext& contextToUse, juce::Component& view)
    : context (contextToUse), watcher (view, [this] (bool showing) { showing ? startWatching() : stopTimer(); })
{
    context.playPosition = context.riffer.currentTick();
}

void PlayFollower::show (int tick)
{
    if (const auto old = std::exchange (context.playPosition, tick); old != tick)
        onMoved (old);
}

void PlayFollower::hold (int tick)
{
    held = true;
    show (tick);
}

void PlayFollower::locate (int tick)
{
    if (context.playing)
        context.setFollowPlayback (true);

    context.riffer.locate (tick);
    held = false;
    show (tick);
}

void PlayFollower::release()
{
    if (std::exchange (held, false))
        show (context.riffer.currentTick());
}

void PlayFollower::follow()
{
    const auto tick = context.riffer.currentTick();

    if (held || tick == context.playPosition)
        return;

    if (! context.riffer.isPlaying() || context.isFollowingPlayback())
        scrollToShowTick (tick);

    show (tick);
}

void PlayFollower::setPlaying (bool on)
{
    context.playing = on;
    startWatching();
}

void PlayFollower::setHostPlayback (bool on)
{
    hostPlayback = on;
    startWatching();
}

void PlayFollower::startWatching()
{
    looksAtRest = 0;
    follow();

    if (watcher.isShowing() && ! isTimerRunning())
        startTimer (20);
}

void PlayFollower::timerCallback()
{
    // No tempo covers a half note between two looks: the host has jumped, and the user wants to see where to.
    const auto step = context.riffer.currentTick() - context.playPosition;

    if (hostPlayback && context.playing && ! held && (step < 0 || step > ticksPerWholeNote / 2))
        context.setFollowPlayback (true);

    follow();

    // The audio thread ends a run a little after the button went off, and only then goes back to where it began.
    if (context.playing || hostPlayback || context.riffer.isPlaying())
        looksAtRest = 0;
    else if (++looksAtRest > 2)
        stopTimer();
}

}
