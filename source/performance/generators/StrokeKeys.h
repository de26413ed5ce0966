#pragma once

#include "base/engine/KeySwitches.h"
#include "performance/generators/QvStrummer.h"

namespace norx
{

/** What the keys of strum mode do that strike the chord, whoever presses them: the player or a strum pattern. */
struct StrokeKey
{
    int key;
    QvStrummer::Direction direction;
    bool muted;
};

// clang-format off
inline constexpr std::array<StrokeKey, 6> strokeKeys
{{
    { StrumKey::downFromBass,      QvStrummer::downFromBass, false },
    { StrumKey::downOnTreble,      QvStrummer::downOnTreble, false },
    { StrumKey::up,                QvStrummer::up,           false },
    { StrumKey::mutedDownFromBass, QvStrummer::downFromBass, true },
    { StrumKey::mutedDownOnTreble, QvStrummer::downOnTreble, true },
    { StrumKey::mutedUp,           QvStrummer::up,           true }
}};
// clang-format on

}
