#pragma once

#include "amp/models/wdf/TubeTableSet.h"

#include <array>
#include <atomic>
#include <thread>

namespace norx
{

/** The tube stages that have a table. */
enum class TriodeStage { ch1V1aClean, ch1V1aPushed, ch1V2aClean, ch1V2aPushed, ch3V1a, ch3V2a };

constexpr int numTriodeStages = 6;

/** The tables that the stages of one amplifier look into at the moment; null where a stage solves every sample. */
using TriodeTablesInUse = std::array<const TubeTableSet*, numTriodeStages>;

/** The triode tables, 57 MB of them, once for all instances in the process: hold it through a
    juce::SharedResourcePointer. They are read from the user's cache folder or, where a file is missing or damaged,
    computed and written there, all of it on threads of their own. */
class TriodeTables
{
public:
    /** Tables hold for this rate only: port resistances differ at every other. */
    static constexpr float sampleRate = 44100.0f;

    TriodeTables();
    ~TriodeTables();

    /** Starts the work when nobody has yet, and returns at once. Never on the audio thread. */
    void load();

    /** The tables that are ready. Audio thread. */
    TriodeTablesInUse getReady() const noexcept;

private:
    void load (int stage, std::stop_token);

    std::array<std::unique_ptr<const TubeTableSet>, numTriodeStages> tables;
    std::array<std::atomic<const TubeTableSet*>, numTriodeStages> ready {};

    juce::CriticalSection starting;
    std::atomic<int> nextStage { 0 };
    std::vector<std::jthread> workers;   // last: they fill the members above
};

}
