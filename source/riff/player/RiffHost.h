#pragma once

#include "base/engine/EditorUpdate.h"
#include "base/engine/QvMidiEvent.h"
#include "base/engine/QvVoiceCommand.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <array>
#include <memory>

namespace norx
{

/** What the riffer needs of the instrument besides its engine and its parameters. The instrument implements it, and
    may be asked only once it is built: not from the riffer's constructor. */
class RiffHost : public EditorUpdates
{
public:
    //==== any thread, no lock
    /** The MIDI notes of the open strings as the user has tuned them, lowest string first. A tab that plays in a
        tuning of its own has only borrowed the tuners. */
    virtual std::array<int, 6> getOpenStringPitches() const = 0;

    /** The fret at which the playing hand sits. */
    virtual int getHandPosition() const = 0;

    /** 1 to 16: where a string's notes go when each string has a channel of its own. */
    virtual int midiChannelForString (int string) const = 0;

    /** The highest velocity of each of the library's layers, softest first. */
    virtual std::array<int, 3> getVelocityLayers() const = 0;

    struct Timing
    {
        double tempo = 120.0;                            // quarter notes a minute
        int numerator = 4, denominator = 4;
    };

    /** What the host last reported. */
    virtual Timing getHostTiming() const = 0;
    virtual double getHostSampleRate() const = 0;

    /** The host renders to a file, and may be kept waiting for the generator. */
    virtual bool isNonRealtime() const = 0;

    /** Executed at the start of the next block. */
    virtual void postVoiceCommand (const QvVoiceCommand& command) = 0;
    virtual void postMidiEvent (const QvMidiEvent& event) = 0;

    /** By the user; maybe back to what its file holds. */
    virtual void riffWasChanged() = 0;

    //==== any thread but the audio thread
    /** The instrument, taken away from the host for as long as this lives and set up as for playing a riff: Play Mode,
        Auto Legato and strum mode are restored at its end. It begins in silence. */
    class OfflineRender
    {
    public:
        virtual ~OfflineRender() = default;

        /** The next piece, at the host's rate; notes, reverb and echo ring on from the one before. The events'
            positions count from the start of the piece. */
        virtual void render (juce::AudioBuffer<float>& audio, const juce::MidiBuffer& midi) = 0;
    };

    virtual std::unique_ptr<OfflineRender> beginOfflineRender() = 0;
};

}
