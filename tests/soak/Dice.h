#pragma once

#include <cstdint>
#include <random>

namespace norx
{

class Dice
{
public:
    explicit Dice (std::uint32_t seed) : engine (seed) {}

    int roll (int count) { return (int) (engine() % (std::uint32_t) count); }
    bool oneIn (int count) { return roll (count) == 0; }
    std::uint32_t makeSeed() { return (std::uint32_t) engine(); }

    /** Of a knob, from 0 to 1. Faults live at the ends, so these come often. */
    float position() { return oneIn (5) ? (float) roll (2) : (float) roll (10001) / 10000.0f; }

private:
    std::mt19937 engine;
};

}
