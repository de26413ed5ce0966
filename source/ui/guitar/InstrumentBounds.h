#pragma once

#include "ui/kit/Bounds.h"

/** The instrument view: the guitar with its head to the left, 1280 x 455 (1372 wide on the riff page). */
namespace norx::InstrumentBounds
{

inline constexpr Bounds attackRatioKnob { 1111, 17, 50, 50 }, attackRatioValue { 1138, 64, 35, 15 },
    attackHumKnob { 1150, 75, 50, 50 }, attackHumValue { 1177, 122, 35, 15 }, librarySwitch { 833, 282, 53, 53 },
    headstock { 16, 154, 222, 110 }, neck { 205, 130, 955, 150 }, pick { 966, 127, 58, 126 },
    noteLabel { 565, 270, 150, 30 }, harmonicInlays { 352, 180, 325, 51 }, logo { 500, 53, 280, 44 };

/** Tuning pegs, lowest string first. */
// clang-format off
inline constexpr Bounds tuners[] =
{
    { 154, 247, 29, 43 }, { 109, 250, 29, 43 }, { 65, 252, 29, 43 },
    { 67, 125, 29, 43 },  { 111, 127, 29, 43 }, { 156, 129, 29, 43 }
};

/** The pictures of the strings, lowest string first. */
inline constexpr Bounds strings[] =
{
    { 245, 227, 862, 25 }, { 245, 216, 862, 21 }, { 245, 206, 862, 17 },
    { 245, 194, 862, 16 }, { 245, 180, 862, 20 }, { 245, 167, 862, 23 }
};
// clang-format on

/** The marker of a forced string, lowest string first. */
constexpr Bounds forcedString (int string)
{
    constexpr int y[] = { 233, 219, 205, 191, 177, 162 };
    return { 1180, y[string], 15, 16 };
}

inline constexpr int numFrets = 23;           // the open string and 22 frets

/** From where a fret can be pressed, and its wire. */
inline constexpr int fretStart[numFrets] = { 196, 246, 296, 343, 387, 428, 467, 504, 538, 571, 601, 631,
                                             658, 684, 709, 731, 753, 773, 793, 811, 828, 844, 859 };
inline constexpr int fretEnd[numFrets] = { 237, 291, 339, 382, 423, 462, 500, 534, 566, 597, 627, 654,
                                           680, 704, 727, 749, 770, 789, 807, 824, 841, 855, 870 };

/** The borders between the strings at each fret, from the upper edge of the neck (highest string) to the lower one. */
// clang-format off
inline constexpr int stringLines[7][numFrets] =
{
    { 175, 174, 174, 173, 173, 173, 172, 171, 171, 170, 170, 169, 169, 168, 168, 168, 167, 167, 167, 166, 166, 166, 166 },
    { 185, 185, 185, 184, 184, 184, 183, 183, 183, 183, 182, 182, 182, 182, 181, 181, 181, 181, 181, 181, 181, 181, 180 },
    { 196, 194, 194, 193, 193, 193, 193, 193, 193, 192, 192, 192, 192, 192, 192, 192, 192, 192, 192, 191, 191, 191, 191 },
    { 205, 203, 204, 203, 203, 203, 203, 203, 203, 203, 203, 203, 204, 204, 204, 204, 204, 204, 204, 204, 205, 205, 205 },
    { 215, 214, 214, 214, 214, 215, 215, 215, 216, 216, 216, 216, 217, 217, 217, 218, 218, 218, 218, 218, 219, 219, 219 },
    { 226, 225, 225, 225, 226, 227, 227, 228, 228, 228, 227, 228, 228, 229, 229, 229, 229, 229, 229, 229, 230, 230, 230 },
    { 237, 238, 238, 239, 240, 241, 241, 241, 241, 242, 242, 242, 243, 244, 244, 245, 245, 245, 245, 245, 245, 246, 246 }
};

/** The centre of a sounding note's marker at each fret, highest string first. */
inline constexpr int markerCentre[6][numFrets] =
{
    { 180, 179, 179, 178, 178, 178, 177, 177, 177, 176, 176, 176, 175, 175, 175, 174, 174, 174, 174, 174, 173, 173, 173 },
    { 190, 189, 189, 189, 189, 189, 188, 188, 188, 188, 187, 187, 187, 187, 187, 187, 187, 187, 186, 186, 186, 186, 186 },
    { 200, 199, 199, 199, 199, 199, 199, 199, 199, 199, 199, 199, 199, 199, 199, 199, 198, 198, 198, 198, 198, 198, 198 },
    { 210, 209, 210, 210, 210, 210, 210, 210, 210, 210, 210, 210, 211, 211, 211, 211, 211, 211, 211, 211, 211, 211, 211 },
    { 220, 220, 221, 221, 221, 222, 222, 222, 223, 223, 223, 223, 223, 224, 224, 224, 224, 224, 224, 224, 225, 225, 225 },
    { 230, 230, 231, 231, 232, 233, 233, 233, 233, 234, 234, 235, 235, 235, 235, 236, 236, 236, 236, 236, 237, 237, 237 }
};
// clang-format on

}
