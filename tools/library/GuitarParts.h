#pragma once
#include "GuitarLayout.h"

#include <cmath>
#include <numbers>

namespace norx
{

constexpr int recordingRate = 44100;

/** A steel string. A partial falls by 60 dB in 1 / (constantLoss + loss * f + highLoss * f^2) seconds, f in kHz. */
struct GuitarString
{
    double inharmonicity;        // of the open string; grows as the string gets shorter
    double constantLoss, loss, highLoss;
    double biteLoss;             // 1/s: how soon the attack's bite has gone
    double winding;              // how much a finger or pick scrapes: 0 = plain steel
    double sharpness;            // a thick string bends in a wider arc round the pick, and its waves are slower:
                                 // the same stroke reaches only this share of the frequencies
    double yielding; // and the shorter it is held, the more the pick gives way and the slower it slips off:
        // that share falls with this power of the length
};

// clang-format off
constexpr GuitarString guitarStrings[guitar::strings] =
{
    { 1.2e-4, 0.050, 0.065, 0.012, 1.6, 1.00, 0.28, 0.90 },   // 46 wound
    { 8.0e-5, 0.045, 0.055, 0.012, 1.4, 0.90, 0.36, 1.20 },   // 36
    { 5.5e-5, 0.040, 0.050, 0.010, 1.2, 0.70, 0.57, 1.20 },   // 26
    { 7.0e-5, 0.045, 0.045, 0.003, 0.1, 0.15, 0.97, 1.40 },   // 17 plain
    { 4.0e-5, 0.050, 0.040, 0.003, 0.1, 0.10, 0.99, 1.30 },   // 13
    { 2.0e-5, 0.050, 0.040, 0.003, 0.1, 0.10, 1.00, 0.00 }    // 10
};
// clang-format on

constexpr double scaleLength = 648.0; // mm, bridge to nut

/** A way in which the whole guitar bends. A string whose fret lies where it moves, and whose pitch it likes, gives its
    energy away: that is what makes a dead spot. */
struct NeckMode
{
    double frequency, quality; // Hz
    int halfWaves; // from the end of the head to that of the body
    double loss; // 1/s, of a partial that meets it fully
};

// clang-format off
constexpr NeckMode neckModes[] =
{
    {   54,  8, 2, 0.23 },
    {  159, 10, 3, 0.18 },
    {  239, 18, 3, 0.14 },
    {  267, 18, 4, 0.22 },
    {  358, 24, 5, 0.15 },
    {  585,  9, 6, 0.19 },
    {  733, 11, 7, 0.08 },
    {  905, 24, 8, 0.10 },
    { 1092, 16, 9, 0.09 }
};
// clang-format on

/** What the neck takes from a partial when the string is held at some length: 1 / seconds for 60 dB. The shorter the
    string, the more often its waves come by. */
inline double neckLoss (double frequency, double length)
{
    constexpr double head = 180.0, guitar = 1000.0; // mm
    const auto place = (head + scaleLength - length) / guitar;
    double loss = 0;
    for (const auto& mode : neckModes)
    {
        const auto bend = std::cos (mode.halfWaves * std::numbers::pi * place);
        const auto miss = mode.quality * (frequency / mode.frequency - mode.frequency / frequency);
        loss += mode.loss * bend * bend / (1.0 + miss * miss);
    }
    return loss * scaleLength / length;
}

/** A magnetic pickup or a pair of them: up to two coils, heard together. */
struct Pickup
{
    struct Coil
    {
        double fromBridge, level;
    } coils[2]; // mm
    double aperture; // mm of string that a coil averages over
    double resonance, quality; // of coil and cable, Hz
    double asymmetry; // how much stronger the field is near the magnet
};

constexpr Pickup neckPickup { { { 144, 1.0 }, { 0, 0 } }, 11, 2300, 1.0, 0.10 };
constexpr Pickup bothPickups { { { 144, 0.6 }, { 44, 1.0 } }, 11, 2100, 1.0, 0.08 };
constexpr Pickup bridgePickup { { { 44, 1.0 }, { 0, 0 } }, 13, 2500, 1.05, 0.08 };

/** The share of a partial that is met at a place on the string. Picks and magnets have a width, so that no partial
    is ever missed altogether. */
inline double shapeAt (int partial, double place)
{
    const auto swing = std::sin (partial * std::numbers::pi * place);
    return std::copysign (std::hypot (swing, 0.25), swing) * 0.97;
}

/** How strongly a pickup hears a partial of a string of some length. */
inline double hear (const Pickup& pickup, int partial, double length)
{
    const auto waves = partial * std::numbers::pi / length * pickup.aperture;
    double level = 0;
    for (const auto& coil : pickup.coils)
        level += coil.level * shapeAt (partial, coil.fromBridge / length);
    return level * std::exp (-0.125 * waves * waves);
}

inline double frequencyOf (double note) { return 440.0 * std::exp2 ((note - 69.0) / 12.0); }

}
