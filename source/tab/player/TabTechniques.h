#pragma once

#include "base/engine/KeySwitches.h"
#include "base/engine/ParameterAccess.h"
#include "tab/song/QvTabSong.h"

#include <optional>

/** How this guitar plays what a tab asks for: the rules that the player and the MIDI export share. Any thread. */
namespace norx
{

/** As the guitarist counts: 0 is the low E string. */
inline int stringIndexOf (const QvTabNote& note) noexcept { return numStrings - note.string; }

/** With the user's proportion and unevenness; 1 to 126: at 127 the guitarist would pinch or pop the note. */
int humanizeVelocity (const ParameterAccess&, int velocity) noexcept;

/** The noise that stands for the dead notes of a beat. */
int getDeadNoteKey (const QvTabBeat&, int indexInBar) noexcept;

/** How long bends and vibrato last, in quarter notes: they go on through a tie into the next beat, if there is one. */
double getHeldLength (const QvTabBeat&, const QvTabBeat* next) noexcept;

/** In quarter tones, at a position before the last point; none from there on. A finger bends quickly at the end,
    the tremolo bar of an export evenly. */
enum class BendShape { finger, even };
std::optional<double> getBendAt (std::span<const QvTabBendPoint>, int position, BendShape) noexcept;

inline constexpr int bendResolution = 8;     // positions from one value to the next

}
