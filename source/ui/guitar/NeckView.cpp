/*
 * Scans the engine's cells once into a list of sounding notes, adds the hand and the capo, and
 * answers later questions from that copy alone. Frets are limited to the neck here because the
 * drawing code uses them as indices into its tables without checking again.
 */
#include "ui/guitar/NeckView.h"

#include "base/engine/Neck.h"
#include "base/engine/ParameterIndex.h"
#include "base/engine/SampleGroups.h"
#include "ui/kit/ControlSpec.h"

namespace norx
{
namespace
{
using namespace BinaryData;

// clang-format off
constexpr std::pair<int, Picture> markers[]
{
    { Group::slideGuitar,     Articulation2SG_png },      { Group::hammerOn,      Articulation2HO_png },
    { Group::naturalHarmonic, Articulation2NH_png },      { Group::pinchHarmonic, Articulation2PH_png },
    { Group::palmMute,        Articulation2PM_png },      { Group::pullOff,       Articulation2PO_png },
    { Group::pop,             Articulation2Pop_png },     { Group::slideDown,     Articulation2SliD_png },
    { Group::slideIn,         Articulation2SliIB_png },   { Group::slideOut,      Articulation2SliOD_png },
    { Group::slideUp,         Articulation2SliU_png },    { Group::sustain,       Articulation2Sus_png }
};
// clang-format on

Picture getMarker (int articulationId)
{
    // The first matching group wins, so the order of the table decides for an articulation that
    // belongs to several.
    for (const auto& [group, picture] : markers)
        if (Group::isIn (articulationId, group))
            return picture;

    return noPicture;
}
}

bool NeckView::Note::looksLike (const Note& other) const noexcept
{
    // Pitch and start time are left out because neither changes the marker: the same note struck
    // again needs no repaint.
    return string == other.string && fret == other.fret && marker.index == other.marker.index;
}

NeckView NeckView::read (const PerformanceState& state, const ParameterAccess& parameters)
{
    constexpr int lastFret = InstrumentBounds::numFrets - 1;
    NeckView view;

    // The order of these loops is what sorts the notes by string and then fret; code that takes
    // the last note relies on it.
    for (int string = 0; string < numStrings; ++string)
        for (int fret = 0; fret <= lastFret; ++fret)
            if (const auto& cell = state.fretboardCells[(size_t) string][(size_t) fret]; cell.sounding)
                view.notes.push_back (
                    { string, fret, cell.note + cell.pitchOffset, getMarker (cell.articulationId), cell.timeMs });

    // The position is loaded once, so both ends of the hand come from the same value even if the
    // engine moves it meanwhile.
    const auto position = juce::jlimit (0, lastFret, state.capoPosition.load());
    const auto reach = getReach (parameters.parameterOn (Param::capoLogic));

    // The upper end stops at the last fret: position 20 with a reach of 4 would end at 24 and
    // becomes 22.
    view.hand = { position, std::min (position + reach, lastFret),
                  juce::jlimit (0, lastFret, parameters.parameterInt (Param::capo)) };
    view.showsHarmonics = state.articulationMode == ArticulationMode::NaturalHarmonic;
    return view;
}

bool NeckView::isSounding (int string) const
{
    return std::ranges::any_of (notes, [string] (const Note& note) { return note.string == string; });
}

int NeckView::getLastPlayedString (std::int64_t nowMs) const
{
    // An empty list yields the end iterator, which is tested before it is read. Of several notes
    // with the same start the first wins, which is the one on the lowest string. At exactly 60000
    // ms a note is already too old.
    const auto newest = std::ranges::max_element (notes, {}, &Note::startMs);
    return newest != notes.end() && nowMs - newest->startMs < 60000 ? newest->string : -1;
}

}
