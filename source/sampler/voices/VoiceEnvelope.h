#pragma once

#include <cstdint>

namespace norx
{

/** How loud a voice is over its life. Times in seconds. */
struct EnvelopeSettings
{
    float attack = 0.0f, decay = 0.0f, sustainDb = 0.0f, release = 0.0f;
    float fastRelease = 0.0f;            // when the voice has to make room
    float hold = 0.0f, delay = 0.0f;     // after the attack; before it, and before the release
    bool longRelease = false;            // 90 s, while the hold pedal is down

    /** Those of attack or release alone leave the other one exponential. */
    enum Curve { exponential, quadratic, quadraticRelease, linear, shapedAttack, shapedRelease };
    Curve curveType = exponential;
    float curveShape = 2.0f;             // the higher, the steeper shaped ones begin
};

/** A voice's envelope, 0 to 1. Audio thread. */
class VoiceEnvelope
{
public:
    void start (const EnvelopeSettings& newSettings, double newRate) noexcept;

    void release() noexcept;

    /** Releases in the fast time, or hurries a release that would take longer. */
    void releaseFast() noexcept;

    /** Releases in this time, whatever was set and whatever goes on. */
    void fadeOut (float seconds) noexcept;

    /** The hold pedal moved: a release that goes on takes its new time from where it is. */
    void setLongRelease (bool isLong) noexcept;

    /** Computes everything afresh after the settings were changed. A release starts again from the present value. */
    void update() noexcept;

    /** One sample. The voice ends when the value is 0 or less. */
    float next() noexcept;

    /** Writes `count` values, or fewer when the voice ends. */
    int process (float* destination, int count) noexcept;

    /** The value stays as it is until something happens to the envelope. */
    bool isSteady() const noexcept;
    float getValue() const noexcept { return (float) value; }
    bool isReleasing() const noexcept { return releasing; }

    EnvelopeSettings settings;

private:
    void nextAttack() noexcept;
    void nextRelease() noexcept;
    void restartRelease() noexcept;
    int approach (double target, double coefficient, float* destination, int count) noexcept;

    double getCoefficient (float seconds) const noexcept;
    double getSamples (float seconds) const noexcept;

    double rate = 44100.0;
    double value = 0.0, releaseStartLevel = 0.0, sustainLevel = 1.0;
    double attackCoefficient = 1.0, decayCoefficient = 1.0, releaseCoefficient = 1.0;
    double attackSamples = 1.0, releaseSamples = 1.0;
    std::int64_t holdSamples = 0, delaySamples = 0;
    std::int64_t counter = 1, holdCounter = 0; // samples since the phase began; during the hold
    bool attacking = false, releasing = false;
};

}
