#pragma once

#include "tab/player/TabHands.h"

namespace norx
{

/** Something that a note does after its beat has begun. A plain value that points into the song: the performer keeps
    a fixed number of them, and calls onTick when one is due. Audio thread. */
struct QvTabModule
{
    // clang-format off
    enum class Kind
    {
        startNote,           // at `fret`, from `group`: after a grace note, or the second note of a slide
        endNote,             // staccato
        endSlide,            // at `fret`, where a slide out has led
        slideOutKey,
        trill,
        tremoloPicking,
        bend                 // along `points`; a period is one position of the curve
    };
    // clang-format on

    /** In the song's quarter notes. A hair late, so that rounding never puts it before a beat at the same time. */
    double getDueTime() const noexcept { return start + count * period + 1.0e-9; }

    /** True: it has finished. */
    bool onTick (TabHands&);

    /** Its note ends before it has finished: ends the notes that only it knows of. */
    void cutShort (TabHands&, const QvTabBeat& nextBeat) const;

    Kind kind = Kind::endNote;
    double period = 0.0;
    const QvTabNote* note = nullptr;         // none for what a whole beat does
    int fret = 0;
    int group = TabHands::picked;
    std::span<const QvTabBendPoint> points {};

    const QvTabBeat* beat = nullptr;
    double start = 0.0;
    int count = 1;

private:
    bool followBend (TabHands&);
};

}
