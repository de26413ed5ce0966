#pragma once

#include <vector>

/** What the cabinets, the microphones and the studio room sound like. The build computes the responses from this. */
namespace recipe
{

enum Type { highPass, lowPass, peak, lowShelf, highShelf };

struct Filter
{
    Type type;
    double frequency, q, gain = 0.0;        // Hz, dB
};

/** A peak or a hole in the response of a cone: above 1 kHz it no longer moves as one piece. */
struct BreakUp
{
    double frequency, q, gain;              // Hz, dB
};

/** The same sound once more: from the cone's edge, the baffle, another speaker or the back wall. */
struct Reflection
{
    double delay, gain, lowPass;            // ms, linear, Hz
};

struct Colour
{
    const char* name;
    std::vector<Filter> voice;              // what one hears of it from afar
    std::vector<BreakUp> breakUps;
    std::vector<Reflection> reflections;
};

// clang-format off
inline const Colour cabinets[]
{
    { "1x12-57D",
      { { highPass, 95, 1.15 }, { peak, 210, 1, 2.5 }, { peak, 520, 1.2, -3 }, { peak, 1900, 1.4, 3.5 },
        { peak, 2900, 2.2, 4 }, { lowPass, 4700, 0.9 }, { lowPass, 6200, 0.7 } },
      { { 1130, 5, 2.5 }, { 1540, 6, -3.5 }, { 2310, 8, 3 }, { 2640, 9, -5 }, { 3450, 8, 3.5 }, { 4080, 9, -6 },
        { 4890, 8, 4.5 }, { 5900, 7, -7 }, { 7300, 6, 5 } },
      { { 0.35, -0.18, 6000 }, { 1.1, 0.08, 3000 }, { 1.9, -0.10, 900 } } },

    { "2x12-65T",
      { { highPass, 82, 1 }, { peak, 150, 1.1, 2 }, { peak, 430, 1, -3.5 }, { peak, 2300, 1.2, 5 },
        { peak, 3600, 2.4, 4 }, { lowPass, 5600, 0.9 }, { lowPass, 7400, 0.7 } },
      { { 960, 5, -2.5 }, { 1380, 6, 3 }, { 1820, 7, -4 }, { 2750, 9, 3.5 }, { 3180, 9, -5.5 }, { 4270, 8, 4 },
        { 5050, 9, -6.5 }, { 6150, 7, 4.5 }, { 7900, 6, -6 } },
      { { 0.55, -0.22, 5000 }, { 0.86, 0.13, 3500 }, { 1.4, 0.10, 2500 }, { 1.8, -0.09, 800 } } },

    { "1x12-65D",
      { { highPass, 100, 1.05 }, { peak, 180, 1.2, 2 }, { peak, 600, 1.3, -3 }, { peak, 2500, 1.6, 4.5 },
        { lowPass, 5000, 1 }, { lowPass, 6800, 0.7 } },
      { { 1060, 6, 3 }, { 1290, 6, -3 }, { 1960, 7, 3.5 }, { 2240, 8, -4.5 }, { 3020, 8, 4 }, { 3640, 9, -6 },
        { 4480, 8, 3 }, { 5420, 8, -5 }, { 6480, 7, 5 } },
      { { 0.30, -0.15, 6500 }, { 0.95, 0.07, 3000 }, { 1.6, -0.12, 1000 } } },

    { "2x12-120",
      { { highPass, 78, 0.9 }, { peak, 340, 1, -2.5 }, { peak, 1400, 1.5, 1.5 }, { peak, 3100, 1.6, 5.5 },
        { peak, 4600, 2.5, 3 }, { lowPass, 6600, 0.9 }, { lowPass, 8200, 0.7 } },
      { { 890, 5, 2 }, { 1210, 7, -3.5 }, { 1700, 7, 2.5 }, { 2120, 8, -4 }, { 2560, 9, 3 }, { 3870, 9, -6 },
        { 5230, 8, 3.5 }, { 6080, 9, -6 }, { 7100, 7, 4 } },
      { { 0.60, -0.25, 7000 }, { 0.93, 0.15, 4000 }, { 1.6, 0.12, 3000 }, { 2.1, -0.08, 900 } } },

    { "4x12-60A",
      { { highPass, 88, 1.3 }, { peak, 125, 1.6, 3.5 }, { peak, 400, 1.1, -4 }, { peak, 1700, 1.6, 2.5 },
        { peak, 2700, 1.7, 5 }, { lowPass, 4500, 1.05 }, { lowPass, 5600, 0.8 } },
      { { 1010, 6, -3 }, { 1440, 7, 3.5 }, { 2030, 8, -4.5 }, { 2480, 9, 3.5 }, { 3290, 9, -6 }, { 3820, 9, 5 },
        { 4650, 9, -7 }, { 5600, 7, 5 }, { 6900, 6, -5 } },
      { { 0.70, -0.20, 4500 }, { 0.88, 0.16, 3000 }, { 1.24, 0.10, 2200 }, { 1.9, 0.10, 1500 }, { 2.6, -0.08, 600 } } },

    { "4x12-60B",
      { { highPass, 80, 1.35 }, { peak, 112, 1.6, 4.5 }, { peak, 370, 1.1, -3.5 }, { peak, 1500, 1.4, 2 },
        { peak, 2500, 1.6, 4.5 }, { lowPass, 4300, 1 }, { lowPass, 5400, 0.8 } },
      { { 930, 6, 3 }, { 1270, 7, -4 }, { 1790, 8, 3.5 }, { 2190, 8, -3.5 }, { 2870, 9, 4.5 }, { 3480, 9, -5.5 },
        { 4210, 9, 4.5 }, { 5120, 8, -7 }, { 6250, 7, 5 } },
      { { 0.85, -0.22, 4000 }, { 1.02, 0.15, 2800 }, { 1.44, 0.10, 2000 }, { 2.2, 0.09, 1400 }, { 2.9, -0.09, 550 } } },

    { "4x12-Ro",
      { { highPass, 70, 1.4 }, { peak, 98, 1.5, 5 }, { peak, 450, 1, -4.5 }, { peak, 2100, 1.5, 3.5 },
        { peak, 3300, 2, 4 }, { lowPass, 4900, 1 }, { lowPass, 6000, 0.8 } },
      { { 1120, 6, -3.5 }, { 1620, 8, 3 }, { 1890, 8, -4 }, { 2650, 9, 4 }, { 3010, 9, -5 }, { 3690, 9, 4 },
        { 4420, 9, -6.5 }, { 5340, 8, 5.5 }, { 6600, 6, -6 } },
      { { 0.95, -0.24, 4500 }, { 1.15, 0.14, 3000 }, { 1.62, 0.11, 2000 }, { 2.4, 0.11, 1500 }, { 3.2, -0.10, 500 } } },

    { "4x12-Ri",
      { { highPass, 74, 1.3 }, { peak, 105, 1.5, 4 }, { peak, 410, 1, -4 }, { peak, 1800, 1.4, 3 },
        { peak, 2600, 2, 4 }, { lowPass, 4600, 1 }, { lowPass, 5800, 0.8 } },
      { { 980, 6, 3.5 }, { 1350, 7, -3 }, { 1570, 8, 3 }, { 2340, 9, -5 }, { 3130, 9, 5 }, { 3950, 9, -6 },
        { 4560, 9, 4 }, { 5510, 8, -6 }, { 6800, 7, 5 } },
      { { 0.80, -0.20, 4200 }, { 0.97, 0.17, 3000 }, { 1.37, 0.10, 2100 }, { 2.1, 0.08, 1500 }, { 2.8, -0.09, 550 } } }
};

/** A microphone stands close to the cone: the farther from its middle, the more the other edge's late sound counts. */
inline const Colour microphones[]
{
    { "Dyn57",
      { { highPass, 60, 0.7 }, { lowShelf, 160, 0.7, -2.5 }, { peak, 5600, 1, 5 } },
      {}, { { 0.09, 0.20, 9000 } } },
    { "Dyn421",
      { { highPass, 45, 0.7 }, { peak, 130, 0.8, 1.5 }, { peak, 4300, 0.8, 4 } },
      {}, { { 0.16, 0.32, 7000 } } },
    { "Con87",
      { { highPass, 25, 0.7 }, { peak, 9000, 0.8, 2.5 }, { peak, 1500, 1, -0.8 } },
      {}, { { 0.25, 0.36, 5000 } } },
    { "Con414",
      { { highPass, 25, 0.7 }, { peak, 260, 0.8, -2 }, { peak, 3200, 0.9, 2.5 }, { highShelf, 8500, 0.7, 2.5 } },
      {}, { { 0.34, -0.30, 6000 } } },
    { "Con414s",
      { { highPass, 25, 0.7 }, { highShelf, 6500, 0.7, 4.5 }, { lowShelf, 220, 0.7, -1.5 } },
      {}, { { 0.12, -0.28, 8000 } } },
    { "Dyn609",
      { { highPass, 70, 0.75 }, { peak, 250, 0.8, -2 }, { peak, 1600, 1, -3.5 }, { peak, 3600, 1.4, 5 } },
      {}, { { 0.07, 0.15, 9000 } } },
    { "Rib121",
      { { highPass, 35, 0.8 }, { lowShelf, 220, 0.7, 3 }, { highShelf, 4800, 0.7, -5 } },
      {}, { { 0.20, 0.25, 6000 } } },
    { "Rib160",
      { { highPass, 50, 0.8 }, { peak, 900, 0.8, 2.5 }, { highShelf, 5500, 0.7, -4 } },
      {}, { { 0.30, 0.28, 5000 } } }
};
// clang-format on

/** The studio: a loudspeaker at one end, two microphones at the other. */
struct Place
{
    double x, y, z;
};           // m

inline constexpr Place roomSize { 6.9, 5.3, 3.1 }, loudspeaker { 1.1, 2.2, 0.6 }, leftEar { 4.6, 1.7, 1.6 },
    rightEar { 4.9, 3.6, 1.6 };
inline constexpr double wallReflection = 0.74;

/** How long the diffuse sound takes to fall by 60 dB, by octave. */
struct Decay
{
    double frequency, seconds, level;
};

// clang-format off
inline constexpr Decay roomDecay[]
{
    { 125, 0.34, 0.7 }, { 250, 0.33, 0.9 }, { 500, 0.32, 1.0 }, { 1000, 0.30, 1.0 },
    { 2000, 0.26, 0.9 }, { 4000, 0.20, 0.7 }, { 8000, 0.15, 0.4 }
};
// clang-format on

}
