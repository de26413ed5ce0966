#pragma once

namespace norx
{

/** Counts a time in milliseconds down, one call a sample. */
class MsCountdown
{
public:
    void setTimeMs (float ms) noexcept          { time = ms; length = (int) ((float) sampleRate * (ms * 0.001f)); }
    void setSampleRate (int rate) noexcept      { sampleRate = rate; length = (int) ((time * 0.001f) * (float) rate); }
    void reset() noexcept                       { position = 0; }

    /** True once the time is over. */
    bool tick() noexcept
    {
        if (position >= length)
            return true;

        ++position;
        return false;
    }

    float progress() const noexcept             { return length > 0 ? (float) position / (float) length : 1.0f; }

private:
    float time = 0.0f;
    int sampleRate = 44100, length = 0, position = 0;
};

}
