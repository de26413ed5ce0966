#pragma once

namespace norx
{

/** What a parameter can be assigned to, as ParameterAccess::controllerMoved and songs count it. */
namespace MidiSource
{
inline constexpr int noteOnVelocity = 0, noteOffVelocity = 1, pressure = 2, pitchBend = 3;
inline constexpr int count = 4 + 128;

constexpr int ofController (int number) { return 4 + number; }

/** -1 for a message that moves no controller. Velocities aren't told by a message's status alone. */
constexpr int ofMessage (int status, int data1)
{
    return status == 0xb0 ? ofController (data1) : status == 0xd0 ? pressure : status == 0xe0 ? pitchBend : -1;
}
}

}
