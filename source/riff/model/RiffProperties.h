#pragma once

#include "riff/model/MidiController.h"
#include "riff/model/RiffGrid.h"

namespace norx
{

inline constexpr const char* riffTypeNames[] = { "Riff", "Fill", "ARP", "Strum" };

/** One of the controller lanes that the editor shows. */
struct ControllerSlot
{
    int controller = ControllerLane::velocity;
    bool visible = true;
};

/** What describes a riff and is free to be set; the values are those of a new one. Nothing is checked here. */
struct RiffProperties
{
    using Slots = std::array<ControllerSlot, 5>;

    // clang-format off
    static constexpr Slots defaultSlots { { { ControllerLane::bend }, { ControllerLane::modulation },
                                            { ControllerLane::velocity }, { ControllerLane::sustain },
                                            { ControllerLane::volume } } };
    // clang-format on
    static constexpr int defaultTopSlot = 2;

    juce::String folder, name, fileType;     // of its file; the name has no extension
    juce::String author;
    int category = 0;                        // row of genres
    int type = 0;                            // row of riffTypeNames
    int rating = 0;

    float tempo = 120.0f;                    // quarter notes a minute
    TimeSignature timeSignature;
    int quantize = 4;                        // row of gridValues

    bool loopMode = false;
    int loopStart = 0, loopEnd = 0;

    Slots controllerSlots = defaultSlots;
    int topSlot = defaultTopSlot;

    juce::String getTimeSignatureText() const { return timeSignature.toText(); }

    /** To what lies within a riff of this length. */
    void cutLoop (int length)
    {
        if (loopEnd > length)
            std::tie (loopStart, loopEnd) = loopStart < length ? std::pair (loopStart, length) : std::pair (0, 0);
    }

    void resetControllerSlots()
    {
        controllerSlots = defaultSlots;
        topSlot = defaultTopSlot;
    }

    int getSelectedSlotController() const
    {
        return juce::isPositiveAndBelow (topSlot, controllerSlots.size()) ? controllerSlots[topSlot].controller
                                                                          : ControllerLane::velocity;
    }
};

}
