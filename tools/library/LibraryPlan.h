#pragma once
#include "GuitarLayout.h"

namespace norx
{

/** Which recordings a library needs, and which of its samples play them. */
struct LibraryPlan
{
    explicit LibraryPlan (const std::vector<LibraryGroup>& groups);

    /** A recording to be made. */
    struct Take
    {
        Articulation articulation;
        int string;                  // of a noise, the group's id
        int note;
        double layer;                // as GuitarPlayer takes it
        int take;

        auto operator<=> (const Take&) const = default;
    };

    struct Sample
    {
        int groupId, note, layer, take;
        size_t recording;            // index into takes
        bool skipsTheWay;            // a hammer-on or pull-off: a slide's recording from where it arrives
    };

    std::vector<Take> takes;
    std::vector<Sample> samples;
};

}
