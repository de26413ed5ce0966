/*
 * Carries display points from the audio thread to a reader through a ring of four slots, each
 * index being moved by one side only. The writer fills a slot and then publishes it; the reader
 * copies a slot and then releases it. The derived classes collect an extreme value between points
 * and start afresh only once it has been queued.
 */
#include "dsp/QvWaveSimple.h"

#include "dsp/Decibels.h"

#include <algorithm>

namespace norx
{

QvWaveSimple::QvWaveSimple (float pointRate, float valueWhenEmpty, float rate)
    : pointsPerSecond (pointRate), defaultValue (valueWhenEmpty)
{
    values.fill (defaultValue);
    setSampleRate (rate);
}

void QvWaveSimple::setSampleRate (float rate)
{
    // At 44100 Hz and 30 points a second a point is due every 1470 samples; the minimum of 1
    // covers rates below the point rate.
    samplesPerPoint = std::max (1, (int) (rate / pointsPerSecond));
    counter = 0;
}

bool QvWaveSimple::tick()
{
    if (++counter < samplesPerPoint)
        return false;

    counter = 0;
    return true;
}

float QvWaveSimple::popPoint()
{
    const auto slot = readableSlot();
    if (slot < 0)
        return defaultValue;

    const auto value = values[(std::size_t) slot];
    release();
    return value;
}

int QvWaveSimple::getNumReady() const
{
    const auto written = writeIndex.load (std::memory_order_acquire);
    // The added capacity keeps the difference positive after a wrap: written 1 and read 3 give 2
    // waiting points.
    return (written - readIndex.load (std::memory_order_acquire) + capacity) % capacity;
}

int QvWaveSimple::writableSlot() const
{
    // One slot always stays empty, to tell a full queue from an empty one.
    return getNumReady() < capacity - 1 ? writeIndex.load (std::memory_order_relaxed) : -1;
}

void QvWaveSimple::publish()
{
    // The release order makes the slot's content visible before the new index, so the slot must be
    // written first.
    writeIndex.store ((writeIndex.load (std::memory_order_relaxed) + 1) % capacity, std::memory_order_release);
}

int QvWaveSimple::readableSlot() const { return getNumReady() > 0 ? readIndex.load (std::memory_order_relaxed) : -1; }

void QvWaveSimple::release()
{
    readIndex.store ((readIndex.load (std::memory_order_relaxed) + 1) % capacity, std::memory_order_release);
}

bool QvWaveSimple::push (float value)
{
    const auto slot = writableSlot();
    if (slot < 0)
        return false;

    values[(std::size_t) slot] = value;
    publish();
    return true;
}

//==============================================================================
QvWaveHistory::QvWaveHistory (float pointRate, float floorLevelDb, float rate)
    : QvWaveSimple (pointRate, floorLevelDb, rate), floorGain (gainFromDecibels (floorLevelDb)), peak (floorGain)
{
}

void QvWaveHistory::pushPoint()
{
    // With a full queue the peak is kept, and the next point covers the longer time.
    if (push (decibelsFromGain (peak)))
        peak = floorGain;
}

void QvGRHistory::pushPoint()
{
    if (push (decibelsFromGain (lowestGain)))
        lowestGain = 1.0f;
}

//==============================================================================
QvWaveSend::QvWaveSend (float pointRate, float floorLevelDb, float rate)
    : QvWaveSimple (pointRate, floorLevelDb, rate), floorDb (floorLevelDb), floorGain (gainFromDecibels (floorLevelDb)),
      peak (floorGain)
{
}

void QvWaveSend::pushPoint()
{
    const auto slot = writableSlot();
    if (slot < 0)
        return;

    pairs[(std::size_t) slot] = { decibelsFromGain (peak), decibelsFromGain (gainAtPeak) };
    publish();
    peak = floorGain;
    gainAtPeak = 1.0f;
}

// Hides the base's popPoint(), which would read the base's own values; this class stores its
// points in pairs.
QvWaveSend::Point QvWaveSend::popPoint()
{
    const auto slot = readableSlot();
    if (slot < 0)
        return { floorDb, floorDb };

    const auto point = pairs[(std::size_t) slot];
    release();
    return point;
}

}
