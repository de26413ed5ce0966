#pragma once

#include "base/parameters/MoxParameterList.h"
#include "core/LibraryLoader.h"
#include "core/TwLocalPluginController.h"
#include "ui/kit/ParameterBinding.h"

namespace norx
{

class RiffEditCommands;

/** What the guitar with its neck and pick may touch, in the main window and on the riff page alike. What its owner has
    to know (a click on the neck, a turned peg) it tells through listeners of its own. Message thread. */
struct GuitarViewContext
{
    MoxParameterList& parameters;            // tuners and capo; hand and sounding notes are in its performance state
    ControlContext controls;
    TwLocalPluginController& controller;     // plays what is clicked
    const LibraryLoader& library;            // the pickup switch shows which it is
    RiffEditCommands& riffCommands;          // a turned peg retunes the riff, and can be undone

    /** Turns a peg, in the transaction that is open. String 0 is the low E string, and a peg goes from 0 down to -2. */
    void tuneString (int string, int semitones) const;
};

}
