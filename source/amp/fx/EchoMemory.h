#pragma once

#include "base/Handover.h"

#include <memory>
#include <vector>

namespace norx
{

/** The last seconds of a stereo signal, in pieces: it grows while it is in use, without losing what it holds. */
class EchoMemory
{
public:
    /** In frames: a minute at 48 kHz. */
    static constexpr int longestDelay = 60 * 48000;

    EchoMemory() { pieces.reserve (maxPieces); }

    //==== audio thread
    /** Delays up to this length will be read. True when provide() must be called for that. */
    bool demand (int frames);
    /** Takes up what was provided. */
    void update();
    /** The longest delay that can be read, in frames; not positive without any memory. */
    int getLongestDelay() const { return capacity - edgeFrames; }

    struct Frame
    {
        float left = 0.0f, right = 0.0f;
    };
    /** The frame that was written this many frames ago. What is known starts softly, before it is silence. */
    Frame read (int delay) const;
    void write (Frame frame);
    void clear() { numWritten = numSilent = 0; }
    /** Whether it is full of silence, whatever delay is read. */
    bool isSilent() const { return numSilent == capacity; }

    //==== another thread
    void provide();

private:
    static constexpr int pieceFrames = 8192, edgeFrames = 512;
    static constexpr int maxPieces = longestDelay / pieceFrames + 3;
    using Pieces = std::vector<std::shared_ptr<Frame[]>>;

    Frame& at (int index) const { return pieces[(std::size_t) (index / pieceFrames)][index % pieceFrames]; }

    static int countPieces (int frames) { return (frames + edgeFrames) / pieceFrames + 2; }

    Pieces pieces;                      // played round
    int position = 0;                   // of the next frame
    int capacity = 0, numWritten = 0;
    int numSilent = 0;                  // of the frames written last
    Handover<Pieces> delivery;
    std::atomic<int> numPieces { 0 }, numNeeded { 0 };
};

}
