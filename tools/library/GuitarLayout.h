#pragma once
#include <juce_core/juce_core.h>

#include <vector>

namespace norx
{

/** What a recording is of. One group of samples exists for each articulation and string, one for each noise. */
// clang-format off
enum class Articulation
{
    slideGuitar, hammerOn, naturalHarmonic, pinchHarmonic, palmMute, pullOff, releaseNoise, pop,
    slideDown, slideIn, slideOut, slideUp, sustain, noise
};
// clang-format on

/** A group of samples: an articulation on one string, or a noise (string -1, root note 0 except for the fret noise). */
struct LibraryGroup
{
    int id = 0;
    juce::String name;
    Articulation articulation = Articulation::noise;
    int string = -1; // 0 = low E
    std::vector<int> rootNotes; // a note that is missing here is silent: the engine never stretches a sample
};

namespace guitar
{
constexpr int openNotes[] = { 40, 45, 50, 55, 59, 64 };
constexpr int strings = 6, frets = 22;

constexpr bool isWound (int string) { return string < 3; }

/** The groups of a picked or finger-played library, with every note that the guitarist can ask for. */
std::vector<LibraryGroup> libraryGroups();

/** The groups of the common set, which plays with every library. */
std::vector<LibraryGroup> commonGroups();
}

}
