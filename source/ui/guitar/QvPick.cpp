/*
 * Moves one picture between six fixed places, from y 66 on the lowest string up to y 0 on the
 * highest.
 */
#include "ui/guitar/QvPick.h"

#include "ui/guitar/InstrumentBounds.h"

namespace norx
{

// clang-format off
static constexpr Bounds placeOnString[]
{
    { 0, 66, 42, 48 }, { 3, 53, 42, 48 }, { 5, 40, 42, 48 }, { 7, 27, 42, 48 }, { 9, 13, 42, 48 }, { 11, 0, 42, 48 }
};
// clang-format on

QvPick::QvPick() : picture (getCachedImage (BinaryData::StrummerPick2_png))
{
    setBounds (InstrumentBounds::pick);
    addAndMakeVisible (picture);
    setPosition (0);
}

void QvPick::setPosition (int string)
{
    // A stroke still running would carry the picture away from its new place. It is stopped where
    // it is, without jumping to its end.
    animator.cancelAllAnimations (false);
    picture.setBounds (placeOnString[string]);
}

void QvPick::stroke (int fromString, int toString, int totalTime)
{
    constexpr int shortestVisibleStroke = 70;

    setPosition (fromString);
    // The movement takes three fifths of the stroke's time: 100 ms gives 60, and anything under 70
    // gives 42.
    animator.animateComponent (&picture, placeOnString[toString], 1.0f,
                               std::max (totalTime, shortestVisibleStroke) * 3 / 5, false, 1.0, 1.0);
}

}
