#pragma once

#include "Light.h"

#include <juce_graphics/juce_graphics.h>

/** Photographs a body from straight above. The body tells its distance from a point and what it is made of there:

        float distance (Vec p) const;      Surface surface (Vec p) const;

    (0, 0) is the middle of the picture, one unit is one shown pixel, y goes up and z to the viewer. */
template <typename Body>
juce::Image photograph (int width, int height, const Body& body, float top, float bottom, int samples = 3)
{
    juce::Image image (juce::Image::ARGB, width, height, true);
    juce::Image::BitmapData pixels (image, juce::Image::BitmapData::writeOnly);

    const auto normalAt = [&body] (Vec p) {
        constexpr float e = 0.06f;
        const float a = body.distance (p + Vec { e, -e, -e }), b = body.distance (p + Vec { -e, -e, e }),
                    c = body.distance (p + Vec { -e, e, -e }), d = body.distance (p + Vec { e, e, e });
        return unit ({ a - b - c + d, -a - b + c + d, -a + b - c + d });
    };

    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x)
        {
            Vec sum;
            float hits = 0;
            for (int sample = 0; sample < samples * samples; ++sample)
            {
                const auto offset = [samples] (int i) { return ((float) i + 0.5f) / (float) samples; };
                Vec p { ((float) x + offset (sample % samples) - 0.5f * (float) width) * 0.5f,
                        (0.5f * (float) height - (float) y - offset (sample / samples)) * 0.5f, top };

                float distance = 0;
                for (int step = 0; step < 90 && p.z > bottom; ++step)
                {
                    distance = body.distance (p);
                    if (distance < 0.02f)
                        break;
                    p.z -= distance * 0.9f;
                }
                if (p.z <= bottom || distance > 0.3f)
                    continue;

                const Vec n = normalAt (p);
                float open = 1;
                for (const float reach : { 0.8f, 2.0f, 4.5f })
                    open -= std::max (0.0f, reach - body.distance (p + n * reach)) / reach * 0.22f;

                // seen from close by, a flat metal face shows more than one tone
                const Vec viewer = unit ({ 0, -p.y / (float) height, 1 });
                sum = sum + shine (n, body.surface (p), limit (open), viewer);
                hits += 1;
            }

            if (hits == 0)
                continue;
            const float alpha = hits / (float) (samples * samples);
            const Vec colour = sum * (1.0f / hits);
            const auto byte = [alpha] (float light) { return (juce::uint8) (develop (light) * alpha * 255.0f + 0.5f); };
            reinterpret_cast<juce::PixelARGB*> (pixels.getPixelPointer (x, y))
                ->setARGB ((juce::uint8) (alpha * 255.0f + 0.5f), byte (colour.x), byte (colour.y), byte (colour.z));
        }
    return image;
}

//======================================================================================================================
// Distances of simple bodies, to build with.

inline float join (float a, float b, float blend = 0.0f) // the union, with a fillet where they meet
{
    if (blend <= 0)
        return std::min (a, b);
    const float h = std::max (0.0f, blend - std::abs (a - b));
    return std::min (a, b) - h * h * 0.25f / blend;
}

inline float cut (float a, float b, float blend = 0.0f) { return -join (-a, b, blend); }
inline float common (float a, float b, float blend = 0.0f) { return -join (-a, -b, blend); }

inline float sphere (Vec p, float radius) { return length (p) - radius; }

inline float box (Vec p, Vec half, float round)
{
    const Vec q { std::abs (p.x) - half.x + round, std::abs (p.y) - half.y + round, std::abs (p.z) - half.z + round };
    const Vec outside { std::max (q.x, 0.0f), std::max (q.y, 0.0f), std::max (q.z, 0.0f) };
    return length (outside) + std::min (0.0f, std::max ({ q.x, q.y, q.z })) - round;
}

/** Standing on z: a disc from z - half to z + half. */
inline float disc (Vec p, float radius, float half, float round)
{
    const float r = std::sqrt (p.x * p.x + p.y * p.y) - radius + round, z = std::abs (p.z) - half + round;
    return std::min (0.0f, std::max (r, z))
         + std::sqrt (std::max (r, 0.0f) * std::max (r, 0.0f) + std::max (z, 0.0f) * std::max (z, 0.0f)) - round;
}

inline float rod (Vec p, Vec a, Vec b, float radius)
{
    const Vec pa = p - a, ba = b - a;
    return length (pa - ba * limit (dot (pa, ba) / dot (ba, ba))) - radius;
}

inline Vec turned (Vec p, float angle) // about z, clockwise as seen
{
    const float c = std::cos (angle), s = std::sin (angle);
    return { p.x * c - p.y * s, p.x * s + p.y * c, p.z };
}
