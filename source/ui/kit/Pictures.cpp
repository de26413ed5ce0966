#include "ui/kit/Pictures.h"

#include "ui/kit/PngDecoder.h"

#include <embedded/pictures.h>

namespace norx
{

namespace
{

juce::uint32 hashOf (const char* identifier) noexcept
{
    juce::uint32 hash = 0;
    for (; *identifier != 0; ++identifier)
        hash = 31 * hash + (juce::uint32) (signed char) (*identifier);
    return hash;
}

/** One group of pictures by the hash of their identifiers. The texts are never compared. */
class Group
{
public:
    Group (int begin, int end)
    {
        for (int i = begin; i < end; ++i)
        {
            const juce::String file (embedded::pictures()[(size_t) i].name);
            entries.push_back ({ hashOf (file.replaceCharacter ('.', '_').toRawUTF8()), i });
        }
        std::sort (entries.begin(), entries.end());
    }

    const char* find (const char* identifier, int& size) const noexcept
    {
        size = 0;
        if (identifier == nullptr || *identifier == 0)
            return nullptr;

        const auto hash = hashOf (identifier);
        const auto found = std::lower_bound (entries.begin(), entries.end(), std::pair (hash, 0));
        if (found == entries.end() || found->first != hash)
            return nullptr;

        const auto& file = embedded::pictures()[(size_t) found->second];
        size = (int) file.size;
        return reinterpret_cast<const char*> (file.data);
    }

private:
    std::vector<std::pair<juce::uint32, int>> entries;
};

/** Not the framework's cache: that one runs a timer, which a host on Linux ends from the wrong thread. */
struct DecodedPictures : private juce::DeletedAtShutdown
{
    ~DecodedPictures() override { clearSingletonInstance(); }

    juce::CriticalSection lock;
    std::map<const void*, juce::Image> byFile;

    JUCE_DECLARE_SINGLETON (DecodedPictures, false)
};

JUCE_IMPLEMENT_SINGLETON (DecodedPictures)

}

BinaryData::Picture::operator ImageData() const noexcept
{
    if (index < 0)
        return {};

    const auto& file = embedded::pictures()[(size_t) index];
    return { file.data, (int) file.size };
}

const char* BinaryData::getNamedResource (const char* identifier, int& size) noexcept
{
    static const Group group (0, groupEnds[0]);
    return group.find (identifier, size);
}

const char* getNamedResourceInstrumentPage (const char* identifier, int& size) noexcept
{
    static const Group group (BinaryData::groupEnds[0], BinaryData::groupEnds[1]);
    return group.find (identifier, size);
}

const char* getNamedResourceAmpPage (const char* identifier, int& size) noexcept
{
    static const Group group (BinaryData::groupEnds[1], BinaryData::groupEnds[2]);
    return group.find (identifier, size);
}

const char* getNamedResourceGuitarBody (const char* identifier, int& size) noexcept
{
    static const Group group (BinaryData::groupEnds[2], BinaryData::groupEnds[3]);
    return group.find (identifier, size);
}

juce::Image getCachedImage (ImageData file)
{
    if (file.data == nullptr)
        return {};

    auto& cache = *DecodedPictures::getInstance();

    {
        const juce::ScopedLock sl (cache.lock);

        if (const auto found = cache.byFile.find (file.data); found != cache.byFile.end())
            return found->second;
    }

    // Without the lock: a large picture in the background must not hold up the window.
    const auto decoded = decodePng (file.data, (size_t) file.size);
    const juce::ScopedLock sl (cache.lock);
    return cache.byFile.try_emplace (file.data, decoded).first->second;
}

void releaseUnusedImages()
{
    auto& cache = *DecodedPictures::getInstance();
    const juce::ScopedLock sl (cache.lock);
    std::erase_if (cache.byFile, [] (const auto& entry) { return entry.second.getReferenceCount() <= 1; });
}

void drawImageAtHalfSize (juce::Graphics& g, int x, int y, const juce::Image& image)
{
    g.drawImage (image, x, y, image.getWidth() / 2, image.getHeight() / 2, 0, 0, image.getWidth(), image.getHeight());
}

QvImageControl::QvImageControl (ImageData file) : image (getCachedImage (file)) {}

ImageStrip ImageStrip::fromMemory (ImageData file) { return fromImage (getCachedImage (file)); }

ImageStrip ImageStrip::fromImage (const juce::Image& image)
{
    const int width = image.getWidth(), frame = image.getHeight() / 2;
    if (image.isNull())
        return {};
    return { image.getClippedImage ({ 0, 0, width, frame }), image.getClippedImage ({ 0, frame, width, frame }),
             width / 2, width / 4 };
}

void ImageStrip::draw (juce::Graphics& g, juce::Point<int> topLeft) const
{
    g.drawImage (selected ? selectedFrame : normalFrame,
                 juce::Rectangle<int> (topLeft.x, topLeft.y, displaySize, displaySize).toFloat());
}

std::vector<juce::Image> getFxEditorImages()
{
    using namespace BinaryData;
    std::vector<juce::Image> images;
    for (auto picture : { FXPoint01_png, FXPoint02_png, FXPoint03_png, FXPoint04_png, FXPoint05_png, FXPoint06_png,
                          FXPoint07_png, FXPoint08_png, FXPoint09_png })
        images.push_back (getCachedImage (picture));
    return images;
}

}
