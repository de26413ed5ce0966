#pragma once

#include "base/files/ExportFolder.h"
#include "riff/player/RiffPlayer.h"

namespace norx
{

/** Writes what a player plays into files in a temporary folder. MIDI files go when this does; sound files stay, since a
    host's song may refer to them. Any thread but the audio thread, one at a time. */
class RiffExport
{
public:
    RiffExport (RiffPlayer& playerToExport, RiffHost& hostToUse) : player (playerToExport), host (hostToUse) {}

    /** How a MIDI file tells the strings: rows of assignmentModes. */
    enum Mode { withoutStrings, stringKeys, stringChannels };

    /** These take a legal file name without extension, and give no file when nothing was written. */
    juce::File writeMidi (const juce::String& name, int mode);
    juce::File writeSound (const juce::String& name);

    /** Creates or replaces the file. False: it couldn't, or was told to stop; then the file is as it was. */
    bool writeSound (const juce::File& file, const std::function<bool()>& shouldStop);

private:
    bool renderSound (juce::OutputStream& stream, const std::function<bool()>& shouldStop);

    RiffPlayer& player;
    RiffHost& host;
    ExportFolder folder;
};

}
