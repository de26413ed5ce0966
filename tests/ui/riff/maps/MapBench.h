#pragma once

#include "ui/riff/RiffBench.h"
#include "ui/riff/maps/PianoRollMap.h"
#include "ui/riff/maps/StringMap.h"

namespace norx
{

/** One of the two maps, high enough to show all its rows. Its left pane is not on the page. */
struct MapBench : RiffBench
{
    explicit MapBench (bool showsPianoRoll, int width = 1000)
        : RiffBench (width, showsPianoRoll ? 649 : 222), piano (showsPianoRoll),
          map (piano ? static_cast<RiffMapBase&> (add<PianoRollMap> (static_cast<PianoRollViewLeftPane&> (pane)))
                     : add<StringMap> (static_cast<StringViewLeftPane&> (pane)))
    {
        map.updateContentSize();
        show (map);
    }

    int middleOf (int lane) const { return map.getRows().laneBounds (lane).getStart() + 6; }

    juce::Point<int> on (const NotePtr& note, int tick) const
    {
        return at (tick, middleOf (map.getRows().laneOf (*note)));
    }

    const bool piano;
    juce::Component& pane =
        piano ? static_cast<juce::Component&> (add<PianoRollViewLeftPane>()) : add<StringViewLeftPane>();
    RiffMapBase& map;
};

}
