#pragma once

#include "base/engine/Neck.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <array>

namespace norx
{

/** The way to the riff page for those who can't see it: preset windows, strummer page and tab page. The window
    implements it. Message thread.

    Nothing in the riff's undo history may keep it: the history outlives the window. */
class RiffPageAccess
{
public:
    virtual ~RiffPageAccess() = default;

    /** The riff has another name, or was saved with a global preset. Does nothing while the page isn't built. */
    virtual void refreshRiffTitle() = 0;

    /** Shows the page with the riff as it is now, scrolled so that this bar (from 0) is at the left edge. */
    virtual void showRiffAtBar (int bar) = 0;

    /** The pegs as the guitar's tuners count, low E string first. */
    using Pegs = std::array<int, numStrings>;

    /** Shows the page, tunes the guitar and opens the events as its riff, named after the file: one step of the riff's
        history. Asks first when the present riff isn't saved, and keeps a copy of the events until the answer comes. */
    virtual void openAsRiff (const juce::MidiFile& events, const juce::File& file, const Pegs&) = 0;
};

}
