#pragma once

#include "base/engine/ParameterIndex.h"
#include "riff/model/QvRiff.h"

namespace norx
{

/** How the guitarist is set up: an imported performance is fingered as it would have been played. */
struct MidiImportSettings
{
    int capo = 0;
    bool extendedCapoRange = false;
    int autoLegato = AutoLegato::off;
    bool followsHostTempo = false;
    bool openStringsFirst = false;
    int softVelocityLimit = 63;              // the second velocity layer's bound
};

/** Fills a new riff with one track of a MIDI file, and gives it the file's tempo and time signature. False for a file
    without tracks, in time code or with broken events. */
bool importMidi (const juce::MidiFile& midi, const MidiImportSettings& settings, QvRiff& newRiff);

}
