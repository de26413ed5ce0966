#pragma once

#include "Light.h"

#include <juce_graphics/juce_graphics.h>
#include <vector>

/** A number for every pixel of a picture. */
struct Field
{
    Field (int w, int h) : width (w), height (h), values ((size_t) (w * h)) {}

    float& at (int x, int y) { return values[(size_t) (y * width + x)]; }
    float at (int x, int y) const
    {
        return values[(size_t) (std::clamp (y, 0, height - 1) * width + std::clamp (x, 0, width - 1))];
    }

    int width, height;
    std::vector<float> values;
};

Field coverage (const juce::Path& outline, juce::Rectangle<int> area);        // 1 inside, 0 outside
void blur (Field&, float radius);
Field distanceToEdge (const Field& coverage, float furthest);                 // inside, in pixels

/** Lays the soft shadow of an outline on the picture. All lengths are pixels of the picture. */
void castShadow (juce::Image&, const juce::Path& outline, float dx, float dy, float radius, float strength);

/** Fills an outline with a lit surface whose rim is rounded off over the width of its edge: in a quarter circle, or
    with a roundness of 1 in a gentle arch.
    texture (x, y, distance from the rim) tells what lies there; its height gives the surface its grain. */
template <typename Texture>
void paintRelief (juce::Image& image, const juce::Path& outline, float edgeWidth, float edgeDepth,
                  const Texture& texture, float roundness = 0.5f)
{
    const auto area =
        outline.getBounds().getSmallestIntegerContainer().expanded (2).getIntersection (image.getBounds());
    if (area.isEmpty())
        return;

    const auto mask = coverage (outline, area);
    const auto inside = distanceToEdge (mask, std::max (edgeWidth, 40.0f));
    Field rim (area.getWidth(), area.getHeight()), grain (area.getWidth(), area.getHeight());
    std::vector<Surface> surfaces (rim.values.size());

    for (int y = 0; y < area.getHeight(); ++y)
        for (int x = 0; x < area.getWidth(); ++x)
            if (mask.at (x, y) > 0)
            {
                const float d = inside.at (x, y);
                auto& surface = surfaces[(size_t) (y * area.getWidth() + x)];
                surface = texture ((float) (x + area.getX()), (float) (y + area.getY()), d);
                const float t = 1.0f - limit (d / std::max (0.01f, edgeWidth));
                rim.at (x, y) = edgeDepth * std::pow (std::max (0.0f, 1.0f - t * t), roundness);
                grain.at (x, y) = surface.height;
            }
    if (edgeWidth > 2.0f)
        blur (rim, edgeWidth * (edgeWidth > 40.0f ? 0.12f : 0.2f));

    juce::Image::BitmapData pixels (image, area.getX(), area.getY(), area.getWidth(), area.getHeight(),
                                    juce::Image::BitmapData::readWrite);
    for (int y = 0; y < area.getHeight(); ++y)
        for (int x = 0; x < area.getWidth(); ++x)
        {
            const float alpha = mask.at (x, y);
            if (alpha <= 0)
                continue;
            const auto slope = [&] (const Field& f, int dx, int dy) {
                return (f.at (x + dx, y + dy) - f.at (x - dx, y - dy)) * 0.5f;
            };
            const Vec normal =
                unit ({ -slope (rim, 1, 0) - slope (grain, 1, 0), slope (rim, 0, 1) + slope (grain, 0, 1), 1.0f });
            const Vec viewer = unit ({ 0, ((float) y / (float) area.getHeight() - 0.5f) * 0.7f, 1.0f });
            const Vec light = shine (normal, surfaces[(size_t) (y * area.getWidth() + x)], 1, viewer);

            const juce::Colour colour =
                juce::Colour::fromFloatRGBA (develop (light.x), develop (light.y), develop (light.z), alpha);
            if (pixels.pixelFormat == juce::Image::ARGB)
                reinterpret_cast<juce::PixelARGB*> (pixels.getPixelPointer (x, y))->blend (colour.getPixelARGB());
            else
                reinterpret_cast<juce::PixelRGB*> (pixels.getPixelPointer (x, y))->blend (colour.getPixelARGB());
        }
}
