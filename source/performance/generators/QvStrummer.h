#pragma once

#include "base/engine/EngineAccess.h"
#include "performance/chords/ChordShape.h"

#include <array>
#include <atomic>

namespace norx
{

/** Strikes the strings of a chord one after the other, with a player's small unevenness.

    Audio thread: startStrum() prepares one stroke, then the caller starts the clock with the strum time as its period,
    firing at the start. The settings may be written on any thread. */
class QvStrummer : public QvClock
{
public:
    enum Direction { downFromBass = 0, downOnTreble = 1, up = 2 };

    explicit QvStrummer (EngineAccess& engineToUse) : engine (engineToUse) {}

    struct Stroke
    {
        Direction direction = downFromBass;
        int velocity = 0;
        bool muted = false, withPickNoise = false;
        bool softStrikesFewer = false;   // strings
        bool useOwnChord = false;        // not the guitarist's
    };
    void startStrum (const Stroke& stroke);

    /** Which of a chord's sounding strings a stroke strikes, counted from the lowest: a soft one doesn't reach all. */
    static juce::Range<int> getStruckStrings (int direction, int velocity, int numSounding) noexcept;

    bool onTick() override;

    std::atomic<int> velocityRange { 0 }; // how far a string's velocity may stray
    std::atomic<int> gapRangePercent { 0 }; // and the gap between two strings
    std::atomic<const ChordShape*> chord { &ownChord }; // the current chord of its owner
    ChordShape ownChord; // for a player that brings its chords along,
    bool popsOwnChord = false; // and says how hard the strings are pulled

private:
    const ChordShape& getChord() const { return stroke.useOwnChord ? ownChord : *chord.load(); }
    void drawGaps();

    EngineAccess& engine;
    FixedList<int, ChordShape::numStrings> strings; // in the order of play
    std::array<double, ChordShape::numStrings> gaps {}; // after each note, in strum times
    Stroke stroke;
    int currentNote = 0, endNote = 0;
    int downNoiseCount = 0, upNoiseCount = 0;
};

}
