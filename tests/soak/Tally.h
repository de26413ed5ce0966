/*
 * Counts events from several threads in an array of atomics, one slot per enum value, and turns
 * the counts into a line of text. The enum's order ties the arrays together: the value that
 * indexes a counter also picks its phrase in names. Complaints have a counter of their own, which
 * limits what is printed and answers hasComplaints.
 */
#pragma once

#include <array>
#include <atomic>
#include <cstdio>
#include <string>

namespace norx
{

/** How often each thing has happened. Any thread; relaxed, so that counting hides no race from the sanitizer. */
class Tally
{
public:
    // clang-format off
    enum Event
    {
        // A new event needs its phrase at the same place in names: the assertion below compares
        // only the lengths and lets a swapped order pass.
        instances, rates, libraries, songsSaved, songsRestored,
        windows, windowsClosedInADrag, pages, mainSteps, browserSteps, saveDialogSteps, settingsSteps, otherSteps,
        questionsLeftOpen,
        openGLTurns, presets, riffs, riffEdits, tabs, tabsMadeRiffs, midiExports, audioExports,
        blocks, soundingBlocks, transportBlocks, riffBlocks, tabBlocks,
        numEvents
    };
    // clang-format on

    void count (Event event, int times = 1) { counts[event].fetch_add (times, std::memory_order_relaxed); }
    long long operator[] (Event event) const { return counts[event].load (std::memory_order_relaxed); }

    // Each counter is read by itself, so while other threads count, the line is no snapshot of one
    // moment.
    std::string describe() const
    {
        std::string text;
        for (size_t event = 0; event < numEvents; ++event)
            text += (event > 0 ? ", " : "") + std::to_string ((*this)[(Event) event]) + " " + names[event];
        return text;
    }

    // The first ten faults are printed; later ones only raise the number, so a fault in every
    // block can't flood the output.
    void complain (const std::string& fault)
    {
        if (++numComplaints <= 10)
            std::printf ("%s\n", fault.c_str());
    }

    bool hasComplaints() const { return numComplaints > 0; }

private:
    // clang-format off
    static constexpr const char* names[]
    {
        "instances", "changes of rate", "libraries chosen", "songs saved", "songs restored",
        "windows opened", "closed in a drag", "changes of page", "random steps in the window", "in browsers",
        "in save dialogs", "in the settings", "in other windows",
        "questions left open",
        "turns with OpenGL", "presets stepped to", "riffs loaded", "riff edits", "tabs loaded", "tabs made riffs",
        "MIDI exports", "audio exports",
        "blocks", "with sound", "with the transport running", "with a riff playing", "with a tab playing"
    };
    // clang-format on
    static_assert (std::size (names) == numEvents);

    std::array<std::atomic<long long>, numEvents> counts {};
    std::atomic<int> numComplaints { 0 };
};

}
