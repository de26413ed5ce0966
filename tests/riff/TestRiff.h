#pragma once

#include "riff/edit/RiffEditContext.h"
#include "riff/files/MidiImport.h"
#include "riff/model/QvRiff.h"
#include "support/PutsElements.h"

#include <set>

namespace norx
{

/** A riff with a context of plain values in place of a riffer. Timing and grid are the riff's own. */
class TestRiff : public RiffEditContext, public PutsElements<TestRiff>
{
public:
    QvRiff riff { *this };

    std::array<int, numRiffStrings> openPitches { 40, 45, 50, 55, 59, 64 };
    bool snapToGrid = true;
    MidiImportSettings importSettings;

    //==== what was asked of the riffer
    std::set<RiffRegenerationFlag> requests;
    std::set<int> requestedLanes;
    int timesEdited = 0, timesReplaced = 0;

    bool isConsistent() const { return isConsistent (riff); }

    /** Every list is sorted, every note lies in exactly its lanes, and the points are linked in order. */
    static bool isConsistent (const QvRiff& checked)
    {
        const auto beginOf = [] (const auto& element) { return element->begin; };
        std::multiset<NotePtr> byPitch, byString;

        for (int index = 0; index < RiffLane::count; ++index)
        {
            const auto& lane = checked.getLane (index);
            const bool ofString = index >= RiffLane::firstString;

            for (const auto& note : lane)
            {
                if (note->laneIndex (! ofString) != index || lane.findNotePosition (*note) == lane.end())
                    return false;
                if (note->isToneNote())
                    (ofString ? byString : byPitch).insert (note);
            }
            if (! std::ranges::is_sorted (lane, {}, beginOf))
                return false;
        }

        for (int id = 0; id < ControllerLane::count; ++id)
        {
            const ControlPoint* last = nullptr;
            for (const auto& point : checked.getController (id)->getPoints())
            {
                const bool follows = last == nullptr || (last->next == point.get() && last->tick <= point->tick);
                if (point->previous != last || ! follows)
                    return false;
                last = point.get();
            }
            if (last != nullptr && last->next != nullptr)
                return false;
        }

        return byPitch == byString && std::ranges::adjacent_find (byPitch) == byPitch.end()
            && std::ranges::is_sorted (checked.getStrumBlocks(), {}, beginOf)
            && std::ranges::is_sorted (checked.getChordBlocks(), {}, beginOf);
    }

    //==== RiffEditContext
    float getTempo() const override { return riff.tempo; }
    TimeSignature getTimeSignature() const override { return riff.timeSignature; }
    GridValue getGridValue() const override { return parseQuantize (riff.quantize); }
    std::array<int, numRiffStrings> getOpenStringPitches() const override { return openPitches; }
    bool isSnapToGridOn() const override { return snapToGrid; }
    int getDefaultVelocity() const override { return 80; }
    MidiImportSettings getMidiImportSettings() const override { return importSettings; }
    void riffWasEdited() override { ++timesEdited; }
    void riffWasReplaced() override { ++timesReplaced; }

    void requestRegeneration (RiffRegenerationFlag what, int controllerLane = 0) override
    {
        requests.insert (what);
        if (what == RiffRegenerationFlag::controllerLane)
            requestedLanes.insert (controllerLane);
    }
};

}
