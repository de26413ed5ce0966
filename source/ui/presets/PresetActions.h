#pragma once

#include "presets/PresetLibraries.h"

#include <juce_gui_basics/juce_gui_basics.h>

/** What bars, browsers and dialogs do alike. Message thread. */
namespace norx
{

struct Answers
{
    const char *yes = "OK", *no = "Cancel";
};

/** Goes on at once when a load would lose nothing, else after a yes to the kind's question. */
void showPresetUnsavedWarning (juce::Component& owner, const PresetLibraries&, PresetKind,
                               std::function<void()> proceed, const Answers& = {});

void showFailedToSaveWarning (juce::Component& owner, std::function<void()> whenRead = {});

/** Loads the next (1) or previous (-1) file that can be read. False: nothing was loaded. */
bool loadNeighbouringPreset (QvPresetManager&, int direction);

/** The icon and the library's name in a white window's title bar. */
void drawPresetTitle (juce::Graphics&, const juce::Image& icon, const juce::String& title, int titleX);

}
