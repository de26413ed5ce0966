#pragma once

#include <array>
#include <atomic>

namespace norx
{

/** A tiny lock-free queue of display points and the clock that says when one is due.
    The audio thread measures and pushes, an editor's timer pops; a slow editor loses points. */
class QvWaveSimple
{
public:
    QvWaveSimple (float pointRate, float valueWhenEmpty, float rate);

    /** Audio thread: counts one sample; true when a point is due. */
    bool tick();

    /** While neither side is active. */
    void setSampleRate (float rate);

    /** Display: the oldest point that waits, or the default value. */
    float popPoint();
    int getNumReady() const;

protected:
    static constexpr int capacity = 4;

    /** The slot for the next point, or -1 when the queue is full; publish() makes the written point visible. */
    int writableSlot() const;
    void publish();
    /** The slot of the oldest point, or -1 when none waits; release() gives it back. */
    int readableSlot() const;
    void release();
    bool push (float value);

private:
    const float pointsPerSecond;
    const float defaultValue;
    int counter = 0;
    int samplesPerPoint = 0;
    std::atomic<int> readIndex { 0 }, writeIndex { 0 };
    std::array<float, capacity> values;
};

/** The peak level since the last point, in dB. */
class QvWaveHistory final : public QvWaveSimple
{
public:
    QvWaveHistory (float pointRate, float floorLevelDb, float rate);

    void feed (float level) { peak = level > peak ? level : peak; }
    void pushPoint();

private:
    const float floorGain;
    float peak;
};

/** The deepest gain reduction since the last point, in dB. */
class QvGRHistory final : public QvWaveSimple
{
public:
    QvGRHistory (float pointRate, float rate) : QvWaveSimple (pointRate, 1.0f, rate) {}

    void feed (float gain) { lowestGain = gain < lowestGain ? gain : lowestGain; }
    void pushPoint();

private:
    float lowestGain = 1.0f;
};

/** The peak level since the last point together with the gain that was applied to it, both in dB. */
class QvWaveSend final : public QvWaveSimple
{
public:
    struct Point
    {
        float levelDb, gainDb;
    };

    QvWaveSend (float pointRate, float floorLevelDb, float rate);

    void feed (float level, float gain)
    {
        if (level > peak)
        {
            peak = level;
            gainAtPeak = gain;
        }
    }

    void pushPoint();
    /** The oldest point that waits, or the floor for both values. */
    Point popPoint();

private:
    const float floorDb;
    const float floorGain;
    float peak;
    float gainAtPeak = 1.0f;
    std::array<Point, capacity> pairs {};
};

}
