#pragma once

#include "tab/song/QvTabSong.h"

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** Draws a track as tablature, with the cursor on the beat at this x. Only bars within the clip region cost time. */
void drawSheet (juce::Graphics&, const QvTabTrack&, int cursorX);

juce::Rectangle<int> getCursorBox (int cursorX) noexcept;

}
