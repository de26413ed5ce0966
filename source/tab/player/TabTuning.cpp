#include "tab/player/TabTuning.h"

#include "base/NoteNames.h"

#include <algorithm>

namespace norx
{

TabTuning::TabTuning (const QvTabTrack& track) noexcept
{
    std::array<int, numStrings> detuning {};
    for (size_t string = 0; string < detuning.size(); ++string)
        detuning[string] = track.strings[detuning.size() - 1 - string].value - openStringNotes[string];

    // Of a tuning below the pegs' reach only the intervals between the strings are kept.
    constexpr int deepest = -2;
    const auto [lowest, highest] = std::ranges::minmax (detuning);
    const auto shift = lowest < deepest ? std::min (highest, lowest - deepest) : 0;

    for (size_t string = 0; string < detuning.size(); ++string)
    {
        // A string that is an octave higher, as in high-strung tunings, would leave hardly a fret to play on.
        const auto semitones = detuning[string] - shift;
        pegs[string] = std::min (semitones, 0);
        openFrets[string] = track.capo + std::max (semitones, 0) % 12;
    }
}

}
