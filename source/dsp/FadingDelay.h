#pragma once

#include <cstddef>
#include <vector>

namespace norx
{

/** A delay that can be turned while it plays: it fades from the old length to the new one. Audio thread. */
class FadingDelay
{
public:
    explicit FadingDelay (int longestDelay);

    /** In samples; 0 passes the sound, and the line goes on listening. */
    void setDelay (int samples);
    int getDelay() const { return delay; }

    void process (int numSamples, float* samples);

    /** Empties the line; the length that was set is in force. */
    void reset();

private:
    static constexpr int fadeSamples = 512;

    std::vector<float> line;                    // as long as a power of two
    std::size_t position = 0;
    int delay = 0;
    int playingDelay = 0, fadingDelay = 0;      // what is heard, and what it takes over from
    int fadeRemaining = 0;
};

}
