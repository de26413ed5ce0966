/*
 * Checks the embedded pictures on their way from lookup by name, through decoding and caching, to
 * drawing at half size. The lookups must agree with the table of embedded files, and the decoder
 * with JUCE's own. Sizes are compared with the layouts of the pages, because the pictures hold
 * twice the pixels of the place they fill, with their frames stacked from top to bottom. Several
 * tests compare pixel addresses instead of colours, since equal addresses show that two images
 * share one decoded copy.
 */
#include "ui/kit/Pictures.h"

#include "ui/editor/amp/CabinetBounds.h"
#include "ui/editor/main/MainPageBounds.h"
#include "ui/guitar/InstrumentBounds.h"
#include "ui/kit/PngDecoder.h"
#include "ui/performance/StrummerBounds.h"

#include <embedded/pictures.h>
#include <gtest/gtest.h>

namespace norx
{

namespace
{

using Lookup = const char* (*) (const char*, int&) noexcept;

// A group's place in this array is also its place in the counts of the first test, so the order
// must not change on its own.
constexpr Lookup lookups[] = { BinaryData::getNamedResource, getNamedResourceInstrumentPage, getNamedResourceAmpPage,
                               getNamedResourceGuitarBody };

juce::Image drawn (int width, int height, const std::function<void (juce::Graphics&)>& draw)
{
    // The canvas starts out cleared, so a pixel that nothing was drawn on has alpha 0.
    // paintedArea() relies on that.
    juce::Image canvas (juce::Image::ARGB, width, height, true);
    juce::Graphics g (canvas);
    draw (g);
    return canvas;
}

/** The rectangle that anything was painted on. */
juce::Rectangle<int> paintedArea (const juce::Image& image)
{
    // Grows pixel by pixel from an empty rectangle, which is also the result for an image without
    // any paint. Pixels at (3, 4) and (15, 9) alone would give x 3, y 4, width 13, height 6.
    juce::Rectangle<int> area;
    for (int y = 0; y < image.getHeight(); ++y)
        for (int x = 0; x < image.getWidth(); ++x)
            if (image.getPixelAt (x, y).getAlpha() > 0)
                area = area.isEmpty() ? juce::Rectangle<int> (x, y, 1, 1) : area.getUnion ({ x, y, 1, 1 });
    return area;
}

}

TEST (Pictures, EveryIdentifierIsFoundInItsOwnGroupOnly)
{
    int found[4] = {};
    for (const auto& file : embedded::pictures())
    {
        // Identifiers are file names with an underscore for each dot: "Knob01.png" becomes
        // "Knob01_png".
        const auto identifier = juce::String (file.name).replaceCharacter ('.', '_');
        int groups = 0;
        for (int group = 0; group < 4; ++group)
        {
            // Starts at -1, so that the check for 0 after a miss proves that the lookup wrote the
            // size itself.
            int size = -1;
            if (const auto* data = lookups[group](identifier.toRawUTF8(), size))
            {
                // The address is compared, not the bytes: the lookup has to hand out the embedded
                // data itself, not a copy.
                EXPECT_EQ (data, reinterpret_cast<const char*> (file.data)) << identifier;
                EXPECT_EQ (size, (int) file.size);
                ++found[group];
                ++groups;
            }
            else
                EXPECT_EQ (size, 0);
        }
        // No group knows the file: 0. Two groups share an identifier, or a hash: 2. Both are
        // failures.
        EXPECT_EQ (groups, 1) << identifier;
    }
    // Each file is counted in one group, 691 in all. Adding or removing a picture means changing
    // the number of its group here.
    EXPECT_EQ (found[0], 551);
    EXPECT_EQ (found[1], 43);
    EXPECT_EQ (found[2], 83);
    EXPECT_EQ (found[3], 14);
}

TEST (Pictures, LookupGoesByTheHashAlone)
{
    int size = 0;
    const ImageData knob = BinaryData::Knob01_png;
    EXPECT_EQ (BinaryData::getNamedResource ("Knob01_png", size), knob.data);
    // The hash multiplies by 31 before it adds the next character: 'L' and 'O' give 76 * 31 + 79 =
    // 2435, and 'K' and 'n' give 75 * 31 + 110 = 2435. The rest of the name is the same, so both
    // names end in one hash.
    EXPECT_EQ (BinaryData::getNamedResource ("LOob01_png", size), knob.data);        // "LO" weighs as much as "Kn"
    EXPECT_EQ (size, knob.size);

    // Near misses must fail: a dot, a small first letter, and a last byte of 0xe7, which is 'g'
    // (0x67) with the top bit set.
    for (const char* unknown : { "Knob01.png", "knob01_png", "", "Knob01_pn\xe7" })
        EXPECT_EQ (BinaryData::getNamedResource (unknown, size), nullptr) << unknown;
    EXPECT_EQ (BinaryData::getNamedResource (nullptr, size), nullptr);
    EXPECT_EQ (size, 0);
}

/** A control draws nothing, without a word, when its picture's frames don't have exactly twice its size. */
TEST (Pictures, FramesFitTheControlsThatShowThem)
{
    using namespace BinaryData;
    // Only the width and height of the place count here; its position is ignored.
    struct Case
    {
        Picture picture;
        int frames;
        Bounds place;
    };

    for (const auto& [picture, frames, place] :
         std::initializer_list<Case> { { GlobalBGEG01_png, 1, { 0, 0, 1280, 640 } },
                                       { MainBG01_png, 1, { 0, 0, 1280, 310 } },
                                       { MenuMain_png, 2, { 0, 0, 27, 27 } },
                                       { PresetSelect_png, 1, { 0, 0, 22, 22 } },
                                       { FXSwitch01_png, 2, MainPageBounds::doublingSwitch },
                                       { Knob01_png, 31, MainPageBounds::panKnob },
                                       { Slider02_png, 31, MainPageBounds::levelFader (0) },
                                       { Wheel01_png, 31, MainPageBounds::pitchBend },
                                       { ArtSus_png, 3, MainPageBounds::sustain },
                                       { ButtonHoldpedal_png, 2, MainPageBounds::holdPedal },
                                       { ButtonLegato_png, 3, MainPageBounds::autoLegato },
                                       { IconSelection_png, 2, { 0, 0, 20, 26 } },
                                       { WhiteIconSelection_png, 3, { 0, 0, 20, 26 } },
                                       { WhiteIconSStar2_png, 6, { 0, 0, 75, 26 } },
                                       { RiffDiceNote_png, 12, { 0, 0, 148, 148 } },
                                       { StrumSEQ01_png, 2, StrummerBounds::patternSlot (0) },
                                       { SEQGuitar01_png, 1, StrummerBounds::grid },
                                       { NORXTuner01_png, 3, InstrumentBounds::tuners[0] },
                                       { NORXPickup_png, 4, InstrumentBounds::librarySwitch },
                                       { KnobNORX_png, 31, InstrumentBounds::attackHumKnob },
                                       { NORXStr6_png, 3, InstrumentBounds::strings[0] },
                                       { NORXStr1_png, 3, InstrumentBounds::strings[5] },
                                       { _57AMP_png, 1, { 0, 0, 1068, 529 } },
                                       { CabMixKnob01_png, 31, CabinetBounds::knob (0) },
                                       { CabMixSlider01_png, 31, CabinetBounds::fader (0) } })
    {
        // The width is that of one frame and the height that of all of them. The twelve dice
        // frames of 148 by 148, for example, need a picture of 296 by 3552 pixels.
        const auto image = getCachedImage (picture);
        EXPECT_EQ (image.getWidth(), 2 * place.w) << embedded::pictures()[(size_t) picture.index].name;
        EXPECT_EQ (image.getHeight(), 2 * place.h * frames) << embedded::pictures()[(size_t) picture.index].name;
    }

    // the pegs are clicked by their first frame's shape
    for (auto peg : { NORXTuner01_png, NORXTuner02_png })
        EXPECT_EQ (getCachedImage (peg).getPixelAt (29, peg.index == NORXTuner01_png.index ? 62 : 24).getAlpha(), 255);
}

TEST (Pictures, AreDecodedOnceAndGivenBackWhenNobodyHoldsThem)
{
    const ImageData file = BinaryData::Knob01_png;
    {
        const auto first = getCachedImage (file), second = getCachedImage (file);
        // One address for both: the second call got the first one's pixels and decoded nothing.
        EXPECT_EQ (first.getPixelData(), second.getPixelData());

        // The same bytes at another address count as another picture, so the cache goes by where
        // the data lies and not by what it contains.
        const juce::MemoryBlock copy (file.data, (size_t) file.size);
        EXPECT_NE (getCachedImage ({ copy.getData(), file.size }).getPixelData(), first.getPixelData());

        // The images above still hold the pixels, so this call must not drop them from the cache.
        releaseUnusedImages();
        EXPECT_EQ (getCachedImage (file).getPixelData(), first.getPixelData());
        // The mark stays with the shared pixels. After they are freed, a new decoding might land
        // at the same address, so comparing addresses could not tell old from new; a missing mark
        // can.
        first.getProperties()->set ("seen", true);
    }
    releaseUnusedImages();
    EXPECT_FALSE (getCachedImage (file).getProperties()->contains ("seen"));

    // Data that is empty or no PNG gives a null image, which callers can test for.
    EXPECT_TRUE (getCachedImage ({}).isNull());
    EXPECT_TRUE (getCachedImage ({ "no picture", 10 }).isNull());
}

TEST (Pictures, AreDecodedAsTheFrameworkWouldDoIt)
{
    // The fixed seed gives the same pixels in each run, so a failure can be repeated.
    juce::Random random (1);

    for (const auto format : { juce::Image::RGB, juce::Image::ARGB })
    {
        // At 37 pixels a line has 111 bytes of colour, which is no multiple of four. A decoder
        // that took the lines to be packed would shift each one after the first.
        juce::Image original (format, 37, 5, true);         // lines of three-byte pixels are padded
        for (int y = 0; y < original.getHeight(); ++y)
            for (int x = 0; x < original.getWidth(); ++x)
                original.setPixelAt (x, y, juce::Colour ((juce::uint32) random.nextInt()));

        juce::MemoryOutputStream file;
        ASSERT_TRUE (juce::PNGImageFormat().writeImageToStream (original, file));
        // JUCE's reading is the yardstick, not the original: pixels with alpha are stored
        // premultiplied, and the rounding can change a colour slightly on its way through the
        // file.
        const auto expected = juce::ImageFileFormat::loadFrom (file.getData(), file.getDataSize());
        const auto decoded = decodePng (file.getData(), file.getDataSize()).createCopy();
        ASSERT_EQ (decoded.getBounds(), expected.getBounds());
        EXPECT_EQ (decoded.getFormat(), format);

        // ASSERT stops at the first wrong pixel and names its place, where EXPECT could report all
        // 185.
        for (int y = 0; y < original.getHeight(); ++y)
            for (int x = 0; x < original.getWidth(); ++x)
                ASSERT_EQ (decoded.getPixelAt (x, y).getARGB(), expected.getPixelAt (x, y).getARGB()) << x << " " << y;

        // Half a file must give a null image, not one whose lower lines are missing.
        EXPECT_TRUE (decodePng (file.getData(), file.getDataSize() / 2).isNull());
    }
}

TEST (Pictures, AreShownAtHalfTheirSize)
{
    // The memory is not cleared on creation; the next line fills every pixel.
    juce::Image odd (juce::Image::ARGB, 27, 13, false);
    odd.clear (odd.getBounds(), juce::Colours::red);
    // Half of 27 by 13 is rounded down to 13 by 6, so no half-covered column or row appears at the
    // right or bottom edge.
    EXPECT_EQ (paintedArea (drawn (40, 40, [&] (auto& g) { drawImageAtHalfSize (g, 3, 4, odd); })),
               juce::Rectangle<int> (3, 4, 13, 6));
}

TEST (Pictures, PointIconsSplitIntoTwoStates)
{
    auto point = ImageStrip::fromMemory (BinaryData::FXPoint01_png);
    EXPECT_EQ (point.normalFrame.getBounds(), juce::Rectangle<int> (38, 38));
    EXPECT_EQ (point.selectedFrame.getBounds(), juce::Rectangle<int> (38, 38));
    // A frame of 38 pixels is shown at 19, and the radius is half of that, rounded down to 9.
    EXPECT_EQ (point.displaySize, 19);
    EXPECT_EQ (point.radius, 9);

    // An odd size checks both roundings: two frames of 37 by 37, the normal one above the selected
    // one, are shown at 37 / 2 = 18 with a radius of 9.
    juce::Image states (juce::Image::ARGB, 37, 74, false);
    states.clear ({ 0, 0, 37, 37 }, juce::Colours::green);
    states.clear ({ 0, 37, 37, 37 }, juce::Colours::blue);
    point = ImageStrip::fromImage (states);
    EXPECT_EQ (point.displaySize, 18);
    EXPECT_EQ (point.radius, 9);
    for (const bool selected : { false, true })
    {
        point.selected = selected;
        // Drawn from (10, 10), a point of 18 pixels reaches to 27, so (19, 19) lies near its
        // middle, away from edges that smoothing could tint.
        EXPECT_EQ (drawn (40, 40,
                          [&] (auto& g) {
                              point.draw (g, { 10, 10 });
                          })
                       .getPixelAt (19, 19),
                   selected ? juce::Colours::blue : juce::Colours::green);
    }

    point = ImageStrip::fromMemory ({});
    EXPECT_TRUE (point.normalFrame.isNull());
    EXPECT_EQ (point.displaySize, 0);

    const auto bands = getFxEditorImages();
    // ASSERT, because the next line reads the ninth entry. The list counts from 0 and the pictures
    // from 1, so entry 8 is FXPoint09, and it comes from the shared cache.
    ASSERT_EQ (bands.size(), 9u);
    EXPECT_EQ (bands[8].getPixelData(), getCachedImage (BinaryData::FXPoint09_png).getPixelData());
}

}
