#include "amp/fx/EchoMemory.h"

#include "amp/fx/FxValues.h"
#include "base/Platform.h"

namespace norx
{

bool EchoMemory::demand (int frames)
{
    numNeeded = std::min (countPieces (frames), maxPieces);
    return numNeeded > numPieces;
}

void EchoMemory::provide()
{
    const auto missing = numNeeded - numPieces;
    if (missing <= 0)
        return;

    // Written once here, so that the audio thread doesn't wait for the system to find the pages.
    const auto numFrames = (std::size_t) missing * pieceFrames;
    const auto block = platform::allocatePagesOf<Frame> (numFrames);
    std::uninitialized_fill_n (block.get(), numFrames, Frame());

    auto more = std::make_unique<Pieces>();
    for (int i = 0; i < missing; ++i)
        more->emplace_back (block, block.get() + i * pieceFrames);
    delivery.publish (std::move (more));
}

void EchoMemory::update()
{
    if (! delivery.update())
        return;

    // New pieces come after the one that is being written: what is older than it moves back by as much.
    auto& more = *delivery.get();
    const auto room = std::min (more.size(), maxPieces - pieces.size());
    const auto place = pieces.empty() ? pieces.begin() : pieces.begin() + position / pieceFrames + 1;
    pieces.insert (place, std::make_move_iterator (more.begin()),
                   std::make_move_iterator (more.begin() + (std::ptrdiff_t) room));

    numPieces = (int) pieces.size();
    // The piece that is being written holds the oldest frames too, which the new ones would separate from the rest.
    capacity = (numPieces - 1) * pieceFrames;
}

EchoMemory::Frame EchoMemory::read (int delay) const
{
    const auto fromEdge = numWritten - delay;
    if (fromEdge <= 0)
        return {};

    auto index = position - delay;
    if (index < 0)
        index += capacity + pieceFrames;

    const auto frame = at (index);
    if (fromEdge >= edgeFrames)
        return frame;

    const auto level = smoothStep ((float) fromEdge / edgeFrames);
    return { level * frame.left, level * frame.right };
}

void EchoMemory::write (Frame frame)
{
    if (capacity == 0)
        return;

    at (position) = frame;
    if (++position == capacity + pieceFrames)
        position = 0;
    numWritten = std::min (numWritten + 1, capacity);

    constexpr auto silence = 1.0e-7f;
    numSilent = std::abs (frame.left) + std::abs (frame.right) < silence ? std::min (numSilent + 1, capacity) : 0;
}

}
