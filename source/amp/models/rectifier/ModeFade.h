#pragma once

#include "amp/nodes/Block.h"

#include <algorithm>

namespace norx
{

/** Changes the mode of a channel without a click: the sound dips to silence for 5 ms each way and the mode changes at
    the bottom. The modes of a channel share stages, so that two of them can't run side by side. Audio thread. */
class ModeFade
{
public:
    explicit ModeFade (float sampleRate) : length ((int) (0.005f * sampleRate)), level (length) {}

    void select (int mode) { wanted = mode; }
    int getSelected() const { return wanted; }

    /** Nothing sounds: the next mode holds at once. */
    void reset()
    {
        level = length;
        hasSounded = false;
    }

    /** Calls run (mode, part of the block) and, before a mode plays anew, start (mode). */
    template <class Run, class Start>
    void process (const Block& block, Run&& run, Start&& start)
    {
        if (! hasSounded)
            playing = wanted;
        hasSounded = true;

        for (int done = 0; done < block.numSamples;)
        {
            if (playing != wanted && level == 0)
                start (playing = wanted);

            const auto direction = playing != wanted ? -1 : (level < length ? 1 : 0);
            auto n = block.numSamples - done;
            if (direction != 0)
                n = std::min (n, direction < 0 ? level : length - level);

            const auto piece = block.part (done, n);
            run (playing, piece);

            for (int i = 0; i < n && direction != 0; ++i)
            {
                const auto part = (float) (level + direction * i) / (float) length;
                const auto gain = part * part * (3.0f - 2.0f * part);       // without corners, which would click
                for (int c = 0; c < block.numChannels; ++c)
                    piece.channels[c][i] *= gain;
            }

            level += direction * n;
            done += n;
        }
    }

private:
    const int length;
    int level;             // 0 silent, length full
    int wanted = 0, playing = 0;
    bool hasSounded = false;
};

}
