#pragma once

namespace norx
{

/** The groups in which a library files its recordings, as voice commands name them (articulationId). */
namespace Group
{
/** One for each string: the group is the base minus the string. */
inline constexpr int slideGuitar = 5, hammerOn = 12, naturalHarmonic = 18, pinchHarmonic = 24, palmMute = 30,
                     pullOff = 36, pop = 42, releaseNoise = 50, slideDown = 59, slideIn = 67, slideOut = 74,
                     slideUp = 85, sustain = 91;

// Noises, one group each.
inline constexpr int fretNoise = 6, silentPress = 43, raking = 44, scratch1 = 51, pickScrape = 52, scratch2 = 53,
                     slide1 = 60, slide2 = 61, slap = 68, downstroke1 = 75, downstroke2 = 76, silentStroke = 77,
                     upstroke1 = 78, upstroke2 = 79, wheel1 = 92, wheel2 = 93;

/** Whether a group belongs to the six that count down from a base. */
constexpr bool isIn (int articulationId, int base) { return base - 6 < articulationId && articulationId <= base; }

constexpr bool isHammerOrPull (int id) { return isIn (id, hammerOn) || isIn (id, pullOff); }
constexpr bool isLegatoSlide (int id) { return isIn (id, slideUp) || isIn (id, slideDown); }
constexpr bool isPlainNote (int id) { return isIn (id, sustain) || isIn (id, palmMute) || isIn (id, naturalHarmonic); }

/** The pick over all strings. */
constexpr bool isStrokeNoise (int id) { return downstroke1 <= id && id <= upstroke2; }
}

/** Whether a group holds noises, which don't follow the pitch bend. */
constexpr bool isSpecialArticulationId (int id)
{
    using namespace Group;
    return id == fretNoise || id == silentPress || id == raking || id == scratch1 || id == scratch2 || id == pickScrape
        || id == slide1 || id == slide2 || id == slap || isStrokeNoise (id) || id == wheel1 || id == wheel2;
}

}
