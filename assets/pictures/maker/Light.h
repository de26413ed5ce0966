#pragma once

#include <algorithm>
#include <cmath>
#include <cstdint>

/** The studio in which every picture is taken: one soft light above, y up, the viewer at +z. */

struct Vec
{
    float x = 0, y = 0, z = 0;
};

inline Vec operator+ (Vec a, Vec b) { return { a.x + b.x, a.y + b.y, a.z + b.z }; }
inline Vec operator- (Vec a, Vec b) { return { a.x - b.x, a.y - b.y, a.z - b.z }; }
inline Vec operator* (Vec a, Vec b) { return { a.x * b.x, a.y * b.y, a.z * b.z }; }
inline Vec operator* (Vec a, float s) { return { a.x * s, a.y * s, a.z * s }; }
inline float dot (Vec a, Vec b) { return a.x * b.x + a.y * b.y + a.z * b.z; }
inline float length (Vec a) { return std::sqrt (dot (a, a)); }
inline Vec unit (Vec a) { return a * (1.0f / std::max (1.0e-6f, length (a))); }
inline float mix (float a, float b, float t) { return a + (b - a) * t; }
inline Vec mix (Vec a, Vec b, float t) { return a + (b - a) * t; }
inline float limit (float v) { return std::clamp (v, 0.0f, 1.0f); }

/** 0 below a, 1 above b, smooth between; a may lie above b. */
inline float ramp (float a, float b, float v)
{
    const float t = limit ((v - a) / (b - a));
    return t * t * (3.0f - 2.0f * t);
}

/** A colour as it is written (0xrrggbb), in light. */
inline Vec paint (unsigned rgb)
{
    const auto channel = [rgb] (int shift) {
        const float v = (float) ((rgb >> shift) & 255) / 255.0f;
        return v * v;
    };
    return { channel (16), channel (8), channel (0) };
}

struct Surface
{
    Vec colour { 0.5f, 0.5f, 0.5f };
    float metal = 0;            // 1 reflects in its colour
    float rough = 0.4f;         // 0 mirrors, 1 is dull
    float glow = 0;             // part of the colour that shines by itself
    float coat = 0;             // lacquer: how much it mirrors over its colour
    float height = 0;           // relief: how far the surface stands out, in pixels
};

/** What a mirror would show in a direction: a large soft box above, a dim room with a lighter floor. */
inline Vec sky (Vec d, float rough)
{
    const float soft = 0.08f + 0.75f * rough;
    const float box = ramp (0.42f - soft, 0.42f + soft, d.y) * ramp (1.02f + soft, 0.86f - soft, d.y);
    const float side = ramp (0.72f - soft, 0.8f + soft, std::abs (d.x)) * (1.0f - 0.7f * rough);
    const float room = 0.03f + 0.5f * rough + 0.3f * ramp (-0.45f, 0.6f, d.y) + 0.12f * ramp (-0.3f, -0.9f, d.y);

    // polished metal also shows the edge of the floor, and the dark between lamp and wall
    const float polish = std::max (0.0f, 1.0f - 4.0f * rough), off = (std::abs (d.x) - 0.46f) / 0.17f;
    const float horizon = polish * (0.3f * ramp (-0.03f, 0.05f, d.y) - 0.08f);
    const float gap = 1.0f - 0.6f * polish * std::exp (-off * off);
    return Vec { 1.0f, 0.98f, 0.95f } * ((box * 1.25f + room + horizon) * gap)
         + Vec { 0.55f, 0.62f, 0.75f } * (side * 0.35f);
}

inline constexpr Vec keyLight { -0.17f, 0.62f, 0.766f };

/** The light that a point sends to the viewer; open tells how much of the room it sees. */
inline Vec shine (Vec n, const Surface& s, float open, Vec towardsViewer)
{
    const float facing = limit (dot (n, towardsViewer));
    const Vec mirrored = n * (2.0f * dot (n, towardsViewer)) - towardsViewer;
    const float edge = std::pow (1.0f - facing, 5.0f);
    const Vec reflection = sky (mirrored, s.rough) * mix (1.0f, open, 0.8f);

    const float direct = 0.86f * std::max (0.0f, dot (n, keyLight));
    const float ambient = (0.34f + 0.12f * n.y) * open;
    const Vec dull = s.colour * (direct + ambient)
                   + reflection * ((0.04f + 0.03f * s.coat + 0.5f * edge) * (1.0f - 0.75f * s.rough));
    // lacquer mirrors the lamp's long, sharp shape
    const float tube = ramp (0.42f, 0.47f, mirrored.y) * ramp (0.62f, 0.55f, mirrored.y) * s.coat;
    const Vec bright = reflection * mix (s.colour, { 1, 1, 1 }, edge * 0.6f) * 1.35f + s.colour * (0.16f * direct);
    return mix (mix (dull + Vec { 0.17f, 0.165f, 0.16f } * tube, bright, s.metal), s.colour * 1.2f, s.glow);
}

/** Light as a value on the screen, 0 to 1, with soft highlights. */
inline float develop (float light)
{
    const float v = light < 0.7f ? light : 0.7f + 0.3f * (1.0f - std::exp (-(light - 0.7f) / 0.3f));
    return std::sqrt (std::max (0.0f, v));
}

//======================================================================================================================
inline float noise (int x, int y)
{
    auto h = (uint32_t) x * 374761393u + (uint32_t) y * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return (float) ((h ^ (h >> 16)) & 0xffff) / 65535.0f;
}

inline float noise (float x, float y)
{
    const float fx = std::floor (x), fy = std::floor (y);
    const int ix = (int) fx, iy = (int) fy;
    const float u = ramp (0, 1, x - fx), v = ramp (0, 1, y - fy);
    return mix (mix (noise (ix, iy), noise (ix + 1, iy), u), mix (noise (ix, iy + 1), noise (ix + 1, iy + 1), u), v);
}

/** Noise with finer and finer detail, 0 to 1 and mostly around the middle. */
inline float clouds (float x, float y, int octaves = 4)
{
    float sum = 0, weight = 0.5f, total = 0;
    for (int i = 0; i < octaves; ++i, weight *= 0.5f)
    {
        sum += weight * noise (x, y);
        total += weight;
        x = x * 2.03f + 17.1f;
        y = y * 2.03f + 5.7f;
    }
    return sum / total;
}
