#pragma once

#include "ui/kit/Pictures.h"

#include <deque>

namespace norx
{

/** Decodes large pictures before they are painted, and gives back the memory of those that nobody shows any more. All
    open windows share one, and the pictures go with it: an instrument without a window costs no memory for them.
    Message thread. */
class PicturePreloader : private juce::Thread
{
public:
    /** Returns when the pictures that every window begins with are there. */
    PicturePreloader();
    ~PicturePreloader() override;

    using Pictures = std::vector<BinaryData::Picture>;

    /** The pictures stay in memory as long as somebody holds this. */
    using Kept = std::shared_ptr<const void>;

    /** For what may be shown next: decodes in the background, in this order. */
    [[nodiscard]] Kept decodeAhead (const Pictures&);

private:
    struct Wish
    {
        explicit Wish (const Pictures& wanted) : pictures (wanted) {}

        const Pictures pictures;
        std::vector<juce::Image> decoded;
    };

    void run() override;
    std::shared_ptr<Wish> takeWish();

    juce::CriticalSection lock;
    std::deque<std::weak_ptr<Wish>> wishes;         // who no longer wants a picture has let go of his wish
};

}
