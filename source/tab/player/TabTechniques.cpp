#include "tab/player/TabTechniques.h"

#include "base/Utilities.h"
#include "base/parameters/ParameterTable.h"
#include "performance/generators/HumanRandom.h"

#include <algorithm>

namespace norx
{

int humanizeVelocity (const ParameterAccess& parameters, int velocity) noexcept
{
    const auto scaled = parameters.parameterInt ("T-Vel Prop"_param) * velocity / 100;
    return std::clamp (scaled + randomDeviation (parameters.parameterInt ("T-Vel Hum"_param)), 1, 126);
}

int getDeadNoteKey (const QvTabBeat& beat, int indexInBar) noexcept
{
    static constexpr int slaps[numStrings] { KeySwitch::slide1,  KeySwitch::pickScrape,   KeySwitch::slide2,
                                             KeySwitch::scratch, KeySwitch::silentStroke, KeySwitch::slap };

    if (beat.slapping)
        return slaps[stringIndexOf (beat.notes().front())];
    return beat.anyGhost ? KeySwitch::silentPress : KeySwitch::ofStrokeNoise (indexInBar);
}

double getHeldLength (const QvTabBeat& beat, const QvTabBeat* next) noexcept
{
    return tabBeatLengthInQuarters (beat) + (next != nullptr && next->anyTied ? tabBeatLengthInQuarters (*next) : 0.0);
}

std::optional<double> getBendAt (std::span<const QvTabBendPoint> points, int position, BendShape shape) noexcept
{
    if (! points.empty() && position < points.front().position)
        return points.front().value;         // the finger waits before it bends

    const auto from = std::ranges::adjacent_find (
        points, [position] (auto& a, auto& b) { return a.position <= position && position < b.position; });
    if (from == points.end())
        return {};

    const auto to = from + 1;
    const auto progress = (position - from->position) / (double) (to->position - from->position);
    if (shape == BendShape::even)
        return std::lerp ((double) from->value, (double) to->value, progress);

    const auto logarithm = std::lerp (signedLog (from->value), signedLog (to->value), progress);
    return std::copysign (std::expm1 (std::abs (logarithm)), logarithm);
}

}
