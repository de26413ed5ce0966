#pragma once

#include "base/engine/QvVoiceCommand.h"
#include "sampler/voices/VoiceEnvelope.h"

#include <juce_core/juce_core.h>

namespace norx
{

class QvVoice;
class SampleZone;

/** Where and how a voice starts. */
struct VoiceStart
{
    int note = 0;
    float velocity = 0.0f;                  // 0..127
    int pitchShift = 0;                     // semitones
    double startPosition = 0.0;             // frames into the recording
    bool followPitchBend = false;
    bool liveParameterUpdates = false;      // the voice follows the modulation wheel
    bool fadeAllowed = true;                // the voice may be faded out fast
    bool stopsOthersOnString = false;
    float gainSmoother = 1.0f;              // level of the pick's attack
    float transitionLevel = 1.0f;           // of a legato transition, release noise, slide out or scratch
    int playedString = -1;                  // on which it rings until the next note there
    EnvelopeSettings envelope;
};

/** What makes the general sampler's voices those of this instrument: levels, start points and envelopes. Audio
    thread. */
class QvConfigurator
{
public:
    virtual ~QvConfigurator() = default;

    /** Start of every chunk of at most 512 samples. */
    virtual void beginChunk() {}

    /** Sets up a start before the voice is chosen; the note may have to wait for a voice that makes room. */
    virtual void prepareVoiceStart (VoiceStart&, const SampleZone&, const QvVoiceCommand&) {}

    /** The voice sounds from the next sample on. */
    virtual void voiceStarted (QvVoice&) {}

    /** Sets the level of a run of the voice's samples, before its envelope. */
    virtual void shapeVoice (QvVoice&, float* samples, int count) {}

    virtual void voiceReleased (QvVoice&) {}
    virtual void voiceFinished (QvVoice&) {}

    virtual void holdPedalMoved (QvVoice&) {}

    /** The next note on the string is slid, hammered or pulled from this one. */
    virtual void fadeInto (Legato next, QvVoice&) {}
};

}
