#pragma once

#include "base/Handover.h"
#include "base/engine/EditorUpdate.h"
#include "base/engine/EngineAccess.h"
#include "base/engine/FixedList.h"
#include "base/files/ExportFolder.h"
#include "performance/generators/QvFileExporter.h"
#include "performance/generators/QvSEQPattern.h"

#include <juce_audio_basics/juce_audio_basics.h>

#include <atomic>
#include <functional>
#include <span>

namespace norx
{

/** Plays a strum pattern in a loop: a clock that fires once for every step of the grid and presses the strum-mode keys
    of its lanes.

    The engine starts it with getStepMultiplier() and the period of the chosen tempo. Settings may change on any thread
    while it plays; the pattern is edited in its slot and published with commitPattern(). */
class QvSequencer : public QvClock, public QvFileExporter
{
public:
    QvSequencer (EngineAccess&, EditorUpdates&, std::function<double()> tempoSource);

    //==== any thread
    void setStepLength (int quantize);                   // index into noteValues
    void setTimeSignature (int index);                   // index into timeSignatures
    void setSwing (int ticks) { swingTicks = ticks; }
    void setChordNotes (std::span<const int> notes);     // what an exported file strikes first
    void selectPattern (int slot) { selected = juce::jlimit (0, numSlots - 1, slot); }
    int getStepsPerPattern() const;
    int getStepTicks() const;
    double getStepMultiplier() const { return getStepTicks() / 480.0; }
    int getStep() const { return shownStep; }      // of the pattern; -1 when it rests

    //==== message thread
    /** The first of the slots in which patterns are edited. */
    void setPatternSource (const QvSEQPattern* slots) { patternSource = slots; }

    /** The audio thread plays a copy of the slot, from its next step on when it is the selected one. */
    void commitPattern (int slot = 0);

    juce::String exportToFile (int kind) override;

    //==== audio thread
    bool tick() override;
    void start (double newPeriod, double newMultiplier, const double* newStep, double newStart, bool fireAtStart,
                bool deleteWhenDone) override;
    void stop() override;
    bool onTick() override;

private:
    struct PressedKey
    {
        int note, velocity, stepsLeft;
    };

    void sendKey (int status, int note, int velocity);
    juce::MidiMessageSequence makeMidiSequence() const;

    EngineAccess& engine;
    EditorUpdates& updates;
    std::function<double()> tempoSource;

    std::atomic<int> timeSignature { 2 }, quantize { 2 }, swingTicks { 0 };
    std::atomic<bool> gridChanged { false };
    std::atomic<int> shownStep { -1 };
    std::atomic<std::uint64_t> chordNotes { 0 };         // bit n: note n

    static constexpr int numSlots = 8;
    const QvSEQPattern* patternSource = nullptr;
    std::atomic<int> selected { 0 };
    std::array<Handover<std::vector<StrumStep>>, numSlots> patterns;
    FixedList<PressedKey, 64> pressedKeys;

    ExportFolder exportFolder;
};

}
