#include "tab/player/QvTabModule.h"

#include <algorithm>

namespace norx
{

bool QvTabModule::onTick (TabHands& hands)
{
    switch (kind)
    {
        case Kind::startNote: hands.startNote (note->string, fret, note->velocity, group); return true;
        case Kind::endNote:
        case Kind::endSlide: hands.releaseNote (note->string, fret); return true;
        case Kind::slideOutKey: hands.pressKey (KeySwitch::slideInOut, hands.humanize (100)); return true;
        case Kind::bend: return followBend (hands);

        case Kind::trill: {
            const auto other = note->effect.trill.fret;
            const bool goesToOther = count % 2 == 1, goesUp = goesToOther == (note->fret < other);
            hands.startNote (note->string, goesToOther ? other : note->fret, note->velocity,
                             goesUp ? Group::hammerOn : Group::pullOff);
            break;
        }
        case Kind::tremoloPicking: {
            static constexpr int velocities[] { 60, 50, 40, 50, 30, 20, 10, 20, 50, 40, 50, 60, 70, 80, 90, 80 };
            hands.playNote (*note, *beat, velocities[(size_t) (count - 1) % std::size (velocities)]);
            break;
        }
    }

    ++count;
    return false;
}

bool QvTabModule::followBend (TabHands& hands)
{
    if (points.empty())
        return true;

    if (count >= points.back().position)
    {
        hands.bend (points.back().value);
        return true;
    }

    const auto quarterTones = getBendAt (points, count, BendShape::finger);
    if (! quarterTones.has_value())
        return true;

    if (count % bendResolution == 0)
        hands.bend (*quarterTones);
    count = std::min ((count / bendResolution + 1) * bendResolution, points.back().position);
    return false;
}

void QvTabModule::cutShort (TabHands& hands, const QvTabBeat& nextBeat) const
{
    const bool isOnTrillFret = kind == Kind::trill && count % 2 == 0;
    if (! isOnTrillFret && kind != Kind::endSlide)
        return;

    const auto sounding = isOnTrillFret ? note->effect.trill.fret : fret;
    const auto takesOver = [&] (auto& other) {
        return other.string == note->string && other.fret == sounding && hands.canPlay (other);
    };
    if (std::ranges::none_of (nextBeat.notes(), takesOver))
        hands.releaseNote (note->string, sounding);
}

}
