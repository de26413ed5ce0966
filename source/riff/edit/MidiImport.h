#pragma once

#include "riff/edit/RiffEditContext.h"
#include "riff/model/QvRiff.h"

namespace norx
{

/** Fills a new riff with one track of a MIDI file, and gives it the file's tempo and time signature. False for a file
    without tracks, in time code or with broken events. */
bool importMidi (const juce::MidiFile& midi, const MidiImportSettings& settings, QvRiff& newRiff);

}
