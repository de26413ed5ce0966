#include "ui/editor/shell/PicturePreloader.h"

#include "ui/kit/Pictures.h"

namespace norx
{
namespace
{
using namespace BinaryData;

constexpr Picture firstPictures[] { GlobalBGEG01_png, NORXBody01_png, MainBG01_png };

/** Together about as much work as the largest of those. */
constexpr Picture firstControls[]
{
    NORXStr1_png, NORXStr2_png, NORXStr3_png, NORXStr4_png, NORXStr5_png, NORXStr6_png, NORXHead_png, NORXPickup_png,
    KnobNORX_png, Knob01_png, Slider02_png, Wheel01_png
};

/** Page by page, as the tabs stand. The small ones are decoded faster than anyone could notice. */
constexpr Picture laterPictures[]
{
    RifferInsBG01_png,
    StrummerBG01_png, DetectBG01_png, FingerBoard6str_png, SEQGuitar01_png, Knob02_png,
    TabBG01_png,
    FXBGEQ_png, FXBGCompressor_png, FXBGEcho_png, FXBGReverb_png
};

constexpr int firstAmpPicture = groupEnds[1], endOfAmpPictures = groupEnds[2];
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

void PicturePreloader::run()
{
    std::vector<Picture> wanted (std::begin (laterPictures), std::end (laterPictures));

    for (int index = firstAmpPicture; index < endOfAmpPictures; ++index)
        wanted.push_back ({ index });

    for (const auto picture : wanted)
        if (! threadShouldExit())
            getCachedImage (picture);
}

}
