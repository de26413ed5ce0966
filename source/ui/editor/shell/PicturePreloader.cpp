#include "ui/editor/shell/PicturePreloader.h"

#include <thread>

namespace norx
{
namespace
{
using namespace BinaryData;

constexpr Picture firstPictures[] { GlobalBGEG01_png, NORXBody01_png, MainBG01_png };

/** Together about as much work as the largest of those. */
// clang-format off
constexpr Picture firstControls[]
{
    NORXStr1_png, NORXStr2_png, NORXStr3_png, NORXStr4_png, NORXStr5_png, NORXStr6_png, NORXHead_png, NORXPickup_png,
    KnobNORX_png, Knob01_png, Slider02_png, Wheel01_png
};
// clang-format on

/** Whoever goes back to a picture soon finds it there. */
constexpr int tidyIntervalMs = 10000;
}

PicturePreloader::PicturePreloader() : Thread ("NORX Picture Thread")
{
    // The user is waiting for these, so they are decoded side by side.
    std::vector<std::thread> decoders;

    for (const auto picture : firstPictures)
        decoders.emplace_back ([picture] { getCachedImage (picture); });

    for (const auto picture : firstControls)
        getCachedImage (picture);

    for (auto& decoder : decoders)
        decoder.join();

    startThread (Priority::low);
}

PicturePreloader::~PicturePreloader()
{
    stopThread (-1);
    releaseUnusedImages();
}

PicturePreloader::Kept PicturePreloader::decodeAhead (const Pictures& pictures)
{
    const auto wish = std::make_shared<Wish> (pictures);
    {
        const juce::ScopedLock sl (lock);
        wishes.push_back (wish);
    }
    notify();
    return wish;
}

std::shared_ptr<PicturePreloader::Wish> PicturePreloader::takeWish()
{
    const juce::ScopedLock sl (lock);

    while (! wishes.empty())
    {
        const auto wish = wishes.front().lock();
        wishes.pop_front();

        if (wish != nullptr)
            return wish;
    }

    return {};
}

void PicturePreloader::run()
{
    while (! threadShouldExit())
    {
        const auto wish = takeWish();

        if (wish == nullptr && ! wait (tidyIntervalMs))
            releaseUnusedImages();
        else if (wish != nullptr)
            for (const auto picture : wish->pictures)
                if (! threadShouldExit() && wish.use_count() > 1)
                    wish->decoded.push_back (getCachedImage (picture));
    }
}

}
