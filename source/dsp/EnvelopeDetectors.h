#pragma once

#include "dsp/Lanes.h"

#include <algorithm>
#include <cmath>

namespace norx
{

/** A one-pole follower, given by a time in milliseconds (its rise from 10 to 90 %). It holds the coefficient only: the
    level stays with the stage that follows it. Set a time or a rate before the first use. */
class EnvelopeDetectorV1
{
public:
    explicit EnvelopeDetectorV1 (double rate = 44100.0) : sampleRate (rate) {}

    /** Both return 1 - getGain(). */
    double setTimeMs (double ms);
    double setSampleRate (double rate);

    double getTimeMs() const { return timeMs; }
    double getGain() const { return gain; }
    double getSampleRate() const { return sampleRate; }

    double follow (double state, double x) const { return state + gain * (x - state); }

private:
    double sampleRate;
    double timeMs = 1.0;
    double gain = 0.0;
};

/** The slow follower of automatic make-up gain, in dB. */
class AutoGainEnvelope : public EnvelopeDetectorV1
{
public:
    using EnvelopeDetectorV1::EnvelopeDetectorV1;

    /** Moves the state on; returns the gain to apply, which never lifts the input level above 0 dB. */
    double next (double& state, double inputDb, double gainDb, double offsetDb) const;
};

/** The release side of a peak detector. */
class PeakRelEnvelope : public EnvelopeDetectorV1
{
public:
    using EnvelopeDetectorV1::EnvelopeDetectorV1;

    double decay (double level) const { return (1.0 - getGain()) * level; }
};

/** Follows a squared magnitude with different times up and down. */
class AttRelEnvelopeV1
{
public:
    explicit AttRelEnvelopeV1 (double rate = 44100.0) : attack (rate), release (rate) {}

    void setAttackMs (double ms) { attack.setTimeMs (ms); }
    void setReleaseMs (double ms) { release.setTimeMs (ms); }
    void setSampleRate (double rate);

    /** The new mean square; its root is the level. */
    double next (double meanSquare, double squared) const
    {
        return (squared > meanSquare ? attack : release).follow (meanSquare, squared);
    }

    const EnvelopeDetectorV1& getAttack() const { return attack; }
    const EnvelopeDetectorV1& getRelease() const { return release; }

private:
    EnvelopeDetectorV1 attack, release;
};

/** Smooths the gain of the compressor. The times are stretched so that the sound follows what the user has set. */
class CfAttRelEnvelope
{
public:
    explicit CfAttRelEnvelope (double rate = 44100.0) : attack (rate), release (rate) {}

    void setAttackMs (double ms) { attack.setTimeMs (4.0 * ms); }
    void setReleaseMs (double ms) { release.setTimeMs (2.5 * ms); }
    void setSampleRate (double rate);

    double next (double gain, double target) const { return (target < gain ? attack : release).follow (gain, target); }

    const EnvelopeDetectorV1& getAttack() const { return attack; }
    const EnvelopeDetectorV1& getRelease() const { return release; }

private:
    EnvelopeDetectorV1 attack, release;
};

/** Follows the peaks of a magnitude; between them the level decays towards zero. */
class PeakAttRelEnvelope
{
public:
    explicit PeakAttRelEnvelope (double rate = 44100.0) : attack (rate), release (rate) {}

    void setAttackMs (double ms) { attack.setTimeMs (ms); }
    void setReleaseMs (double ms) { release.setTimeMs (ms); }
    void setSampleRate (double rate);

    double next (double level, double magnitude) const
    {
        return magnitude > level ? attack.follow (level, magnitude) : release.decay (level);
    }

    /** Both sides at once, and without a branch that the processor would have to guess. */
    StereoSample next (StereoSample level, StereoSample magnitude) const
    {
        const auto rising = (1.0 - attack.getGain()) * level + attack.getGain() * magnitude;
        return magnitude > level ? rising : (1.0 - release.getGain()) * level;
    }

    const EnvelopeDetectorV1& getAttack() const { return attack; }
    const PeakRelEnvelope& getRelease() const { return release; }

private:
    EnvelopeDetectorV1 attack;
    PeakRelEnvelope release;
};

}
