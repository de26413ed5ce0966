#pragma once

#include "core/state/DocumentValues.h"
#include "ui/guitar/GuitarViewContext.h"
#include "ui/presets/PresetContext.h"

#include <juce_graphics/juce_graphics.h>

namespace norx
{

/** The riff page is the only one that changes the window's size. The window implements this, and gives the page its
    new bounds before a call returns. Message thread. */
class RiffPageWindow
{
public:
    virtual ~RiffPageWindow() = default;

    /** Of the display on which the window lies. */
    virtual juce::Rectangle<int> getDisplaySize() const = 0;

    /** The largest window that this display allows: what "full size" means. */
    virtual juce::Rectangle<int> getMaximumWindowSize() const = 0;

    /** How far the user may shrink it, with the panes that are open. Doesn't resize. */
    virtual void setMinimumWindowSize (int width, int height) = 0;

    virtual void setWindowSize (int width, int height) = 0;
};

/** What the riff page may touch; it hands its views and maps the few things that each needs. Message thread. */
struct RiffPageContext
{
    MoxParameterList& parameters;            // the page's layout and options are among its settings
    TwLocalPluginController& controller;     // sounds what is edited
    QvRiffer& riffer;                        // the riff to read, the position, previews, exports
    RiffEditCommands& commands;              // every edit
    DocumentValues& document;                // the metronome
    GuitarViewContext guitar;                // for its own guitar
    PresetContext presets;                   // riffs as files
    RiffPageWindow& window;
};

}
