#pragma once

#include <juce_audio_processors/juce_audio_processors.h>

namespace norx
{

/** What is rendered, and where to. A file that isn't named is not read or written. */
struct RenderJob
{
    juce::File song;       // MIDI file; without one the instrument gets no notes
    juce::File sound;      // 24-bit WAV
    juce::File midi;       // MIDI file with what the instrument sends
    double sampleRate = 48000.0;
    int blockSize = 512;
    double tail = 2.0;     // seconds after the song's last event
};

/** Renders the song as fast as it goes, on a thread of its own while the message thread serves the plug-in as usual.
    The plug-in is prepared. The report says how long and how loud the result is. */
juce::Result renderOffline (juce::AudioPluginInstance& plugin, const RenderJob& job, juce::String& report);

}
