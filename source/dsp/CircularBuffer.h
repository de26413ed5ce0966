#pragma once

#include <vector>

namespace norx
{

/** A delay by a whole number of samples, set in seconds.
    Changes are only noted; they take effect when the owner calls prepare() before its next block. Audio thread. */
class CircularBuffer
{
public:
    CircularBuffer (float delaySeconds, float rate);
    virtual ~CircularBuffer() = default;

    /** Both return the new delay in samples, which is at least 1. */
    int setDelayTime (float seconds);
    int setSampleRate (float rate);

    /** Applies a change that waits: the line starts anew from silence. The storage grows here, unless reserve() has
        seen to that before. */
    void prepare();

    int getDelaySamples() const { return delaySamples; }
    float getDelayTime() const { return delayTime; }

    virtual void clear() = 0;
    virtual int size() const = 0;
    virtual void applyPendingResize() = 0;

protected:
    /** Exchanges samples with the storage, starting at the given position; returns the position after the last one. */
    int exchange (int count, float* samples, std::vector<float>& storage, int start) const;
    void growTo (std::vector<float>& storage) const;

    int position = 0;
    bool resizePending = false;
    bool delayChanged = false;

private:
    float sampleRate;
    float delayTime;
    int delaySamples;
};

/** The one-channel delay line. While a new delay waits for prepare() it passes its input. */
class CircularBufferMono final : public CircularBuffer
{
public:
    CircularBufferMono (float delaySeconds, float rate);

    void process (int count, float* samples);
    void processSample (float& sample) { process (1, &sample); }

    /** Makes room for delays up to this length, so that prepare() allocates nothing on the audio thread. */
    void reserve (int samples);
    void clear() override;
    int size() const override { return (int) buffer.size(); }
    void applyPendingResize() override;

private:
    std::vector<float> buffer;
};

/** The two-channel delay line. */
class CircularBufferStereo final : public CircularBuffer
{
public:
    CircularBufferStereo (float delaySeconds, float rate);

    /** The two channels may be the same one. */
    void process (int count, float* const* channels);

    void clear() override;
    int size() const override { return (int) bufferLeft.size(); }
    void applyPendingResize() override;

private:
    std::vector<float> bufferLeft, bufferRight;
};

}
