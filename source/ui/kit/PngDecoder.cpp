#include "ui/kit/PngDecoder.h"

#include "base/Platform.h"

#include <png.h>

namespace norx
{

namespace
{

class SystemPixels final : public juce::ImagePixelData
{
public:
    using ImagePixelData::ImagePixelData;

    std::unique_ptr<juce::LowLevelGraphicsContext> createLowLevelContext() override
    {
        sendDataChangeMessage();
        return std::make_unique<juce::LowLevelGraphicsSoftwareRenderer> (juce::Image (*this));
    }

    void initialiseBitmapData (juce::Image::BitmapData& bitmap, int x, int y,
                               juce::Image::BitmapData::ReadWriteMode mode) override
    {
        const auto offset = (size_t) (y * lineStride + x * pixelStride);
        bitmap.data = memory.get() + offset;
        bitmap.size = numBytes - offset;
        bitmap.pixelFormat = pixelFormat;
        bitmap.lineStride = lineStride;
        bitmap.pixelStride = pixelStride;

        if (mode != juce::Image::BitmapData::readOnly)
            sendDataChangeMessage();
    }

    Ptr clone() override
    {
        auto* copy = new SystemPixels (pixelFormat, width, height);
        std::memcpy (copy->memory.get(), memory.get(), numBytes);
        return copy;
    }

    std::unique_ptr<juce::ImageType> createType() const override { return std::make_unique<juce::SoftwareImageType>(); }

private:
    const int pixelStride = pixelFormat == juce::Image::RGB ? 3 : 4, lineStride = (pixelStride * width + 3) & ~3;
    const size_t numBytes = (size_t) (lineStride * height);
    const std::shared_ptr<juce::uint8[]> memory = platform::allocatePagesOf<juce::uint8> (numBytes);
};

static_assert (juce::PixelARGB::indexB == 0 && juce::PixelRGB::indexB == 0, "Pixels are read blue first");

}

juce::Image decodePng (const void* file, size_t size)
{
    png_image png {};
    png.version = PNG_IMAGE_VERSION;

    if (png_image_begin_read_from_memory (&png, file, size) == 0)
        return {};

    const auto hasAlpha = (png.format & PNG_FORMAT_FLAG_ALPHA) != 0;
    png.format = hasAlpha ? PNG_FORMAT_BGRA : PNG_FORMAT_BGR;

    juce::Image image (
        new SystemPixels (hasAlpha ? juce::Image::ARGB : juce::Image::RGB, (int) png.width, (int) png.height));
    const juce::Image::BitmapData pixels (image, juce::Image::BitmapData::writeOnly);

    if (png_image_finish_read (&png, nullptr, pixels.data, pixels.lineStride, nullptr) == 0)
        return {};

    if (hasAlpha)
        for (auto& pixel : std::span (reinterpret_cast<juce::PixelARGB*> (pixels.data), png.width * png.height))
            pixel.premultiply();

    return image;
}

}
