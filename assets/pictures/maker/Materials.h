#pragma once

#include "Light.h"

/** What amplifiers and cabinets are covered with. Coordinates are pixels of the picture. */
namespace Materials
{

/** Leathercloth: small pebbles. */
inline Surface leather (float x, float y, unsigned rgb, float coarse = 1.0f)
{
    const float a = clouds (x * 0.16f / coarse, y * 0.16f / coarse, 3),
                b = noise (x * 0.34f / coarse + 9.0f, y * 0.3f / coarse);
    Surface s { paint (rgb) * (0.8f + 0.42f * a), 0, 0.42f };
    s.height = 2.3f * a + 0.9f * b;
    return s;
}

/** Tweed: slanted threads in two tones under lacquer. */
inline Surface tweed (float x, float y)
{
    const float across = (x + y) * 0.24f, along = (x - y) * 0.24f;
    const float thread = std::abs (std::sin (across * 1.05f)),
                twist = 0.5f + 0.5f * std::sin (along * 2.6f + std::floor (across * 0.334f) * 1.9f);
    const float stripe = ramp (0.55f, 0.95f, std::sin (across * 0.21f)) * 0.5f;
    const float age = clouds (x * 0.006f, y * 0.006f, 3);
    Surface s { mix (mix (paint (0xd8a650), paint (0xecd08c), twist), paint (0x7a3d16), stripe * 0.8f)
                    * (0.62f + 0.34f * thread + 0.18f * age),
                0, 0.45f };
    s.height = 0.9f * thread + 0.5f * twist;
    return s;
}

/** Speaker cloth: a weave of two yarns, with a third as a stripe every few threads. */
struct Cloth
{
    unsigned warp, weft, stripe;
    float pitch;                    // from thread to thread
    int every;                      // threads between two stripes, 0 for none

    Surface operator() (float x, float y) const
    {
        const float u = x / pitch, v = y / pitch;
        const int column = (int) std::floor (u), row = (int) std::floor (v);
        const bool over = ((column + row) & 1) == 0;
        const float round = std::sin ((u - std::floor (u)) * 3.14159f) * std::sin ((v - std::floor (v)) * 3.14159f);
        const bool striped = every > 0 && row % every == 0;
        const Vec yarn = paint (striped ? stripe : over ? warp : weft);
        Surface s { yarn * ((0.5f + 0.6f * round) * (0.85f + 0.3f * noise (column, row))), striped ? 0.35f : 0.0f,
                    0.5f };
        s.height = 1.1f * round;
        return s;
    }
};

/** Metal brushed along x. */
inline Surface brushed (float x, float y, unsigned rgb, float rough = 0.28f)
{
    const float lines = clouds (x * 0.008f, y * 0.9f, 3);
    return { paint (rgb) * (0.86f + 0.28f * lines), 0.92f, rough };
}

/** Steel fins that meet in arrows at the middle; something red burns behind them. */
inline Surface fins (float x, float y, float middle)
{
    constexpr float pitch = 46.0f;
    const float v = (y + 0.45f * std::abs (x - middle)) / pitch, t = v - std::floor (v);
    const float fin = ramp (0.0f, 0.08f, t) * ramp (0.8f, 0.72f, t);
    Surface s { mix (paint (0x140405), paint (0xb4bac0) * (0.86f + 0.28f * clouds (x * 0.01f, y * 0.9f, 2)), fin),
                0.92f * fin, 0.26f };
    if (fin < 0.5f)
    {
        s.colour = paint (0xd81c14) * (0.25f + 0.75f * ramp (1000.0f, 200.0f, std::abs (x - middle)));
        s.glow = 0.7f * ramp (0.78f, 0.9f, t);
    }
    s.height = 7.0f * fin * (1.0f - 0.5f * t);
    return s;
}

}
