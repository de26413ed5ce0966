#pragma once

#include "base/engine/Loans.h"

#include <cstdint>

namespace norx
{

/** One timed MIDI event of the engine's list: two or three bytes with the channel bits taken apart. */
struct QvMidiEvent
{
    int byteCount = 3;
    std::uint8_t status = 0;       // 0x80 note-off, 0x90 note-on, 0xb0 controller, ... without the channel
    std::uint8_t channel = 0;      // 0..15
    bool channelNamesString = false;     // in MIDI guitar mode: that of our own events doesn't
    std::uint8_t data1 = 0;
    std::uint8_t data2 = 0;
    int samplePosition = 0;        // inside the current render call
    bool valid = true;             // false: no event (see QvControlModule::deriveSecondEvent)
    bool generated = false;        // by our own players or the window: what it moves isn't a change of the user's
    std::optional<Borrower> player {};   // who only borrows the articulation that the key switches choose

    bool isNoteOn() const noexcept { return status == 0x90 && data2 > 0; }
    bool isNoteOff() const noexcept { return status == 0x80 || (status == 0x90 && data2 == 0); }

    static QvMidiEvent noteOn (int note, int velocity) noexcept { return generate (0x90, note, velocity); }
    static QvMidiEvent noteOff (int note, int velocity) noexcept { return generate (0x80, note, velocity); }
    static QvMidiEvent controller (int number, int value) noexcept { return generate (0xb0, number, value); }

    static QvMidiEvent generate (int statusByte, int first, int second) noexcept
    {
        return { .status = (std::uint8_t) statusByte,
                 .data1 = (std::uint8_t) first,
                 .data2 = (std::uint8_t) second,
                 .generated = true };
    }
};

}
