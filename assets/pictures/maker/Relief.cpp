/*
 * Works out, pixel by pixel, how an outline covers an area, how far its inner pixels lie from the
 * rim, and how its shadow falls. coverage turns a path into numbers from 0 to 1, which
 * distanceToEdge measures and blur softens; castShadow joins coverage and blur and blends the
 * result into an image. A field starts at its own (0, 0), so callers add the area's corner to get
 * back to image pixels.
 */
#include "Relief.h"

Field coverage (const juce::Path& outline, juce::Rectangle<int> area)
{
    juce::Image mask (juce::Image::SingleChannel, area.getWidth(), area.getHeight(), true);
    {
        // The context has to be gone before the pixels are read, hence the block around it.
        juce::Graphics g (mask);
        g.setColour (juce::Colours::white);
        g.fillPath (outline, juce::AffineTransform::translation ((float) (-area.getX()), (float) (-area.getY())));
    }
    const juce::Image::BitmapData pixels (mask, juce::Image::BitmapData::readOnly);
    Field field (area.getWidth(), area.getHeight());
    for (int y = 0; y < field.height; ++y)
        for (int x = 0; x < field.width; ++x)
            field.at (x, y) = (float) (*pixels.getPixelPointer (x, y)) / 255.0f;
    return field;
}

void blur (Field& field, float radius)
{
    // three passes of a sliding mean come close to a bell curve
    const int reach = std::max (1, juce::roundToInt (radius * 0.6f));
    const float share = 1.0f / (float) (2 * reach + 1);
    std::vector<float> line;

    const auto smooth = [&] (float* start, int count, int stride) {
        line.resize ((size_t) count);
        for (int pass = 0; pass < 3; ++pass)
        {
            for (int i = 0; i < count; ++i)
                line[(size_t) i] = start[i * stride];
            const auto value = [&] (int i) { return line[(size_t) std::clamp (i, 0, count - 1)]; };
            float sum = 0;
            for (int i = -reach; i <= reach; ++i)
                sum += value (i);
            for (int i = 0; i < count; ++i)
            {
                start[i * stride] = sum * share;
                sum += value (i + reach + 1) - value (i - reach);
            }
        }
    };

    for (int y = 0; y < field.height; ++y)
        smooth (&field.at (0, y), field.width, 1);
    for (int x = 0; x < field.width; ++x)
        smooth (&field.at (x, 0), field.height, field.width);
}

Field distanceToEdge (const Field& mask, float furthest)
{
    // two sweeps that pass on the offset to the nearest point outside
    struct Offset
    {
        float x, y;
    };
    const float far = furthest * 4.0f;
    std::vector<Offset> nearest (mask.values.size(), { far, far });
    const auto at = [&] (int x, int y) -> Offset& { return nearest[(size_t) (y * mask.width + x)]; };

    // Every pixel that isn't fully covered is a seed with its own distance: covered by 0.75 it
    // starts at 0.25, and a full pixel beside it gets 1.25. Even 254 / 255, about 0.996, still
    // counts as rim.
    for (int y = 0; y < mask.height; ++y)
        for (int x = 0; x < mask.width; ++x)
            if (mask.at (x, y) < 0.999f)
                at (x, y) = { mask.at (x, y) - 0.5f, 0 };

    const auto take = [&] (int x, int y, int dx, int dy) {
        if (x + dx < 0 || x + dx >= mask.width || y + dy < 0 || y + dy >= mask.height)
            return;
        const auto other = at (x + dx, y + dy);
        const Offset candidate { std::abs (other.x) + std::abs ((float) dx),
                                 std::abs (other.y) + std::abs ((float) dy) };
        auto& own = at (x, y);
        // Seeds keep their value. A neighbour that nothing has reached yet offers more than far
        // and can't win.
        if (mask.at (x, y) >= 0.999f && std::hypot (candidate.x, candidate.y) < std::hypot (own.x, own.y))
            own = candidate;
    };

    // Works in place, so the order matters: each row takes from the finished row above, then runs
    // back to let offsets travel left as well. The upward sweep does the same for edges below.
    for (int y = 0; y < mask.height; ++y)
    {
        for (int x = 0; x < mask.width; ++x)
        {
            take (x, y, -1, 0);
            take (x, y, 0, -1);
            take (x, y, -1, -1);
            take (x, y, 1, -1);
        }
        for (int x = mask.width - 1; x >= 0; --x)
            take (x, y, 1, 0);
    }
    for (int y = mask.height - 1; y >= 0; --y)
    {
        for (int x = mask.width - 1; x >= 0; --x)
        {
            take (x, y, 1, 0);
            take (x, y, 0, 1);
            take (x, y, 1, 1);
            take (x, y, -1, 1);
        }
        for (int x = 0; x < mask.width; ++x)
            take (x, y, -1, 0);
    }

    Field distance (mask.width, mask.height);
    // Seeds covered by less than half are negative and become 0; pixels that no offset has reached
    // are cut to furthest.
    for (size_t i = 0; i < nearest.size(); ++i)
        distance.values[i] =
            std::min (furthest, std::max (0.0f, std::hypot (std::max (0.0f, nearest[i].x), nearest[i].y)));
    return distance;
}

// Blends onto what is already there, so the body that throws the shadow is painted afterwards. The
// image must be RGB or ARGB.
void castShadow (juce::Image& image, const juce::Path& outline, float dx, float dy, float radius, float strength)
{
    auto moved = outline;
    moved.applyTransform (juce::AffineTransform::translation (dx, dy));
    const auto area =
        moved.getBounds().expanded (radius * 2.0f).getSmallestIntegerContainer().getIntersection (image.getBounds());
    if (area.isEmpty())
        return;

    // The border lets parts of the outline beyond the image still throw their shadow into it. A
    // radius of 5 gives a border of 10, while three blur passes with a reach of 3 carry 9 pixels.
    auto shadow = coverage (moved, area.expanded (juce::roundToInt (radius) * 2));
    const int border = juce::roundToInt (radius) * 2;
    blur (shadow, radius);

    juce::Image::BitmapData pixels (image, area.getX(), area.getY(), area.getWidth(), area.getHeight(),
                                    juce::Image::BitmapData::readWrite);
    for (int y = 0; y < area.getHeight(); ++y)
        for (int x = 0; x < area.getWidth(); ++x)
        {
            const auto dark =
                juce::Colours::black.withAlpha (limit (shadow.at (x + border, y + border) * strength)).getPixelARGB();
            if (pixels.pixelFormat == juce::Image::ARGB)
                reinterpret_cast<juce::PixelARGB*> (pixels.getPixelPointer (x, y))->blend (dark);
            else
                reinterpret_cast<juce::PixelRGB*> (pixels.getPixelPointer (x, y))->blend (dark);
        }
}
