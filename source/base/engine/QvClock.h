#pragma once

namespace norx
{

/** Base of everything that plays in time: strummer, strum sequencer, riff and tab player, delayed messages.

    The engine ticks every running clock once per sample on the audio thread; a clock fires whenever its own time
    has advanced by one period. The unit of time is what `step` counts: the pointed-to value is read afresh at
    every tick, so that a change of tempo acts at once. */
class QvClock
{
public:
    virtual ~QvClock() = default;

    /** One sample. True: finished, the engine drops the clock. */
    virtual bool tick()
    {
        if (! active)
            return false;

        position += *step;
        return position >= nextFire() ? onTick() : false;
    }

    virtual void start (double newPeriod, double newMultiplier, const double* newStep, double newStart,
                        bool fireAtStart, bool deleteWhenDone)
    {
        start_ = position = newStart;
        period = newPeriod;
        multiplier = newMultiplier;
        step = newStep;
        fireCount = fireAtStart ? 0.0 : 1.0;
        autoDelete = deleteWhenDone;
        active = true;
    }

    /** Another period for a clock that runs. It doesn't fire for that: it counts anew, from 1, a period from now. */
    virtual void retime (double newPeriod)
    {
        period = newPeriod;
        if (fireCount > 0.0) // else it has just been started and still owes its first fire
        {
            start_ = position = 0.0;
            fireCount = 1.0;
        }
    }

    /** Overrides also silence what the clock plays. */
    virtual void stop() { active = false; }

    /** One fire. Advances fireCount (or fires again at the next sample); true: finished. */
    virtual bool onTick() = 0;

    /** The position at which the next fire is due. The engine renders whole runs of samples up to it. */
    double nextFire() const noexcept { return (fireCount + offset) * (multiplier * period) + start_; }

    double position = 0.0;
    double period = -1.0;
    double multiplier = -1.0;
    const double* step = nullptr;
    double start_ = 0.0; // position at the start; fire times count from here
    double offset = 0.0; // extra delay of the next fire, in periods
    double fireCount = 0.0; // index of the next fire, in periods
    bool active = false;
    bool autoDelete = false; // the engine deletes the clock when it drops it
};

}
