#pragma once

#include <cstdint>

namespace norx
{

/** One timed MIDI event of the engine's list: two or three bytes with the channel bits taken apart. */
struct QvMidiEvent
{
    int byteCount = 3;
    std::uint8_t status = 0;       // 0x80 note-off, 0x90 note-on, 0xb0 controller, ... without the channel
    std::uint8_t channel = 0;      // 0..15
    std::uint8_t data1 = 0;
    std::uint8_t data2 = 0;
    int samplePosition = 0;        // inside the current render call
    bool valid = true;             // false: no event (see QvControlModule::deriveSecondEvent)
    std::int64_t tag = -1;
    bool generated = false;        // made by the system's own players or its editor, not by the host

    bool isNoteOn() const noexcept     { return status == 0x90 && data2 > 0; }
    bool isNoteOff() const noexcept    { return status == 0x80 || (status == 0x90 && data2 == 0); }

    static QvMidiEvent noteOn (int note, int velocity) noexcept     { return { 3, 0x90, 0, (std::uint8_t) note, (std::uint8_t) velocity, 0, true, -1, true }; }
    static QvMidiEvent noteOff (int note, int velocity) noexcept    { return { 3, 0x80, 0, (std::uint8_t) note, (std::uint8_t) velocity, 0, true, -1, true }; }
    static QvMidiEvent controller (int number, int value) noexcept  { return { 3, 0xb0, 0, (std::uint8_t) number, (std::uint8_t) value, 0, true, -1, true }; }
};

}
