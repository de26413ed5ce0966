#pragma once

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** What keys and menus do on the riff page. The numbers are the ids in the maps' menu. */
// clang-format off
enum class RiffCommand
{
    none,

    // in all panes
    undo, redo, cut, copy, duplicate, paste, deleteSelection, clearRiff, selectAll, quantize, quantizeEnds, chooseTool,

    // on the notes
    deoverlap, roundVelocities, fixVelocities, roundBegins, roundEnds, ungroup, updateStrums, expandNotes,
    restrictNotes, selectNeighbour, nudge, transpose, louder, stepUp, leapUp,

    // and what changes no riff
    dropTool, goToStart, goToEnd, zoomIn, zoomOut, loopSelection,

    // of the page's own controls
    followPlayback, newRiff, openRiff, snapToGrid, takeFixedVelocity, play
};
// clang-format on

/** What a key stands for, and how far it goes or which tool it chooses. Each part of the page carries out its own
    commands and hands on the others. */
std::pair<RiffCommand, int> findShortcut (const juce::KeyPress&);

}
