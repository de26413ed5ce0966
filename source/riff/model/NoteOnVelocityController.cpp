/*
 * Gathers the notes and strum blocks of a riff into one list sorted by begin, and answers the
 * editor's questions about ticks and velocities from it. The list holds plain pointers, so
 * rebuild() has to run again after the riff has changed.
 */
#include "riff/model/NoteOnVelocityController.h"

#include "riff/model/QvRiff.h"

namespace norx
{

void NoteOnVelocityController::rebuild (const QvRiff& riff)
{
    elements.clear();

    // The string lanes are left out: a tone note lies in a pitch lane as well and would be listed
    // twice.
    for (int lane = 0; lane < RiffLane::firstString; ++lane)
        for (const auto& note : riff.getLane (lane))
            elements.push_back (note.get());

    for (const auto& block : riff.getStrumBlocks())
        elements.push_back (block.get());

    std::ranges::stable_sort (elements, [] (const auto* a, const auto* b) {
        return a->begin != b->begin ? a->begin < b->begin : a->velocity > b->velocity;
    });
}

NoteOnVelocityController::Elements NoteOnVelocityController::elementsNear (float firstTick, float lastTick) const
{
    const auto first = firstBeginningFrom (elements, (int) firstTick);
    return { first, std::find_if (first, elements.end(), [=] (auto* e) { return (float) e->begin > lastTick; }) };
}

NoteOnVelocityController::Elements NoteOnVelocityController::elementsInRect (float firstTick, float lastTick,
                                                                             float lowVelocity,
                                                                             float highVelocity) const
{
    auto found = elementsNear (firstTick, lastTick);
    // The low edge belongs to the rectangle, the high one doesn't.
    std::erase_if (found,
                   [=] (auto* e) { return (float) e->velocity < lowVelocity || (float) e->velocity >= highVelocity; });
    return found;
}

QvRiffElementBase* NoteOnVelocityController::hitTest (float firstTick, float lastTick) const
{
    const auto candidates = elementsNear (firstTick, lastTick);
    if (candidates.empty())
        return nullptr;
    // A selected first candidate wins whatever its distance; otherwise the comparison below
    // prefers selected elements and then the nearest.
    if (candidates.front()->selected)
        return candidates.front();

    const float middle = firstTick + (lastTick - firstTick) / 2.0f;
    return std::ranges::min (candidates, {}, [middle] (const auto* e) {
        return std::pair (! e->selected, std::abs ((float) e->begin - middle));
    });
}

}
