#pragma once

#include "riff/model/Fingering.h"
#include "riff/model/QvRiff.h"

namespace norx
{

/** All that an edit can change of an element, as plain values. Commands work on these and leave the riff alone. */

struct NoteState
{
    int begin, end, velocity;
    bool muted;
    NotePlace place;
    int offVelocity, legato, articulation, fxArticulation, legatoType;       // -1 where the kind has none

    bool operator== (const NoteState&) const = default;
};

struct StrumState
{
    int begin, end, velocity;
    bool muted;
    StrumSettings settings;

    /** Lengthens a block that would end before its last string is struck. */
    void fitStrum (float tempo);

    /** The block goes on striking the same part of its chord. A chord with the same frets changes nothing. */
    void takeChord (const QvRiffStrumBlock& block, const ChordShape& chord);

    bool operator== (const StrumState&) const;
};

struct ChordState
{
    int begin, end;
    ChordShape chord;

    bool operator== (const ChordState&) const;
};

struct PointState
{
    int tick;
    float value;
    int curveType;
    float curveTickProportion, curveValueProportion;

    /** Makes the way to the next point a curve through a handle. Where the way has no extent, the handle is midway. */
    void bendThrough (ControlValue handle, ControlValue next);

    bool operator== (const PointState&) const = default;
};

NoteState stateOf (const QvRiffNote& note);
StrumState stateOf (const QvRiffStrumBlock& block);
ChordState stateOf (const ChordBlock& block);
PointState stateOf (const ControlPoint& point);

template <typename Element>
using StateOf = decltype (stateOf (std::declval<const Element&>()));

template <typename State>
void shiftInTime (State& state, int ticks)
{
    state.begin += ticks;
    state.end += ticks;
}

template <typename Element>
struct Change
{
    std::shared_ptr<Element> element;
    StateOf<Element> before, after;

    const StateOf<Element>& target (bool undoing) const { return undoing ? before : after; }
};

template <typename Element>
using Changes = std::vector<Change<Element>>;

//==== Each of these leaves the riff in order, and asks for what must be rendered again.
void applyChanges (QvRiff& riff, const Changes<QvRiffNote>& changes, bool undoing);
void applyChanges (QvRiff& riff, const Changes<QvRiffStrumBlock>& changes, bool undoing);
void applyChanges (QvRiff& riff, const Changes<ChordBlock>& changes, bool undoing);
void applyChanges (QvRiff& riff, const Changes<ControlPoint>& changes, bool undoing);

void setPresent (QvRiff& riff, const NoteList& notes, bool present);
void setPresent (QvRiff& riff, const StrumBlockList& blocks, bool present);
void setPresent (QvRiff& riff, const ChordBlockList& blocks, bool present);
void setPresent (QvRiff& riff, const ControlPointList& points, bool present); // all of one lane

bool isPresent (const QvRiff& riff, const QvRiffNote& note);
bool isPresent (const QvRiff& riff, const QvRiffStrumBlock& block);
bool isPresent (const QvRiff& riff, const ChordBlock& block);
bool isPresent (const QvRiff& riff, const ControlPoint& point);

}
