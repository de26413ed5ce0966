#pragma once

#include "base/parameters/MoxParameterList.h"
#include "core/TwLocalPluginController.h"

namespace norx
{

class QvRiffer;
class RiffEditCommands;

/** What the guitar with its neck and pick may touch, in the main window and on the riff page alike. What its owner has
    to know (a click on the neck, a turned peg) it tells through listeners of its own. Message thread. */
struct GuitarContext
{
    MoxParameterList& parameters;            // tuners and capo; hand and sounding notes are in its performance state
    TwLocalPluginController& controller;     // plays what is clicked
    QvRiffer& riffer;                        // a turned peg moves the riff's frets,
    RiffEditCommands& riffCommands;          // and can be undone
};

}
