/*
 * Writes ready-made controller curves under groups of notes. writeCurvePreset picks a table of
 * points, asks tickRangesOfNotes for the stretches, and lays the points into each stretch, scaled
 * in time and level. Points already there are collected on the way, so that one delete and one add
 * serve all stretches.
 */
#include "ui/riff/lanes/controllers/CurvePresets.h"

namespace norx
{

namespace
{

struct PresetPoint
{
    int eighths;                                // of the stretch
    float level;
    int curveType = ControlPoint::step;
    float handleTime = 0.5f, handleValue = 0.5f;
    int ticksLate = 0;
};

constexpr int step = ControlPoint::step, curve = ControlPoint::curve;

// The start comes one tick late. In a lane with a maximum of 127 it stands at about 80, and the
// stretch ends at 0.
constexpr PresetPoint hold[] = { { 0, 0.63f, step, 0.5f, 0.5f, 1 }, { 8, 0.0f } };
constexpr PresetPoint swell[] = { { 0, 0.0f, curve, 0.65f, 0.37f }, { 4, 1.0f, curve, 0.57f, 0.26f }, { 8, 0.0f } };
constexpr PresetPoint plateau[] = {
    { 0, 0.0f, curve, 0.65f, 0.37f }, { 2, 1.0f, curve }, { 6, 1.0f, curve, 0.57f, 0.26f }, { 8, 0.0f }
};
constexpr PresetPoint bend[] = { { 0, 1.0f, curve }, { 1, 1.0f, curve, 0.25f, 0.63f }, { 2, 0.0f } };
constexpr PresetPoint release[] = {
    { 0, 0.0f, curve, 0.75f, 0.37f }, { 1, 1.0f, curve }, { 2, 1.0f, curve, 0.25f, 0.63f }, { 3, 0.0f }
};

struct CurvePreset
{
    const char* transaction;
    std::span<const PresetPoint> points {};
    std::optional<float> fullLevel {};          // without one, the lane's maximum
};

constexpr CurvePreset curvePresets[numCurvePresets] = {
    { "CC - Auto Mod" },   { "CC - Hold", hold },      { "CC - Exp1", swell, 100.0f }, { "CC - Exp2", plateau, 100.0f },
    { "CC - Bend", bend }, { "CC - Release", release }
};

}

std::vector<TickRange> tickRangesOfNotes (const NoteList& notes)
{
    std::vector<TickRange> ranges;

    // Compares with the last range only, so the notes must come in order of begin.
    for (const auto& note : notes)
        if (! ranges.empty() && note->begin <= ranges.back().last)
            ranges.back().unite (note->getSpan());
        else
            ranges.push_back (note->getSpan());

    // Dropped after merging, so that short notes in a run still count towards their common
    // stretch.
    std::erase_if (ranges, [] (TickRange range) { return range.getLength() <= 3; });
    return ranges;
}

void writeCurvePreset (RiffEditorContext& context, int preset, int lane, const NoteList& notes)
{
    const auto& shape = curvePresets[preset];
    const auto ranges = tickRangesOfNotes (notes);
    context.commands.beginTransaction (shape.transaction, true);

    // Returns before lane is looked up. The other presets need a lane that has a controller.
    if (preset == autoModPreset)
        return context.commands.applyCcCurvePreset (notes, ranges);

    const auto& controller = *context.riff.getController (lane);
    const float fullLevel = shape.fullLevel.value_or (controller.maxValue);
    ControlPointList old, written;

    for (const auto range : ranges)
    {
        std::ranges::copy (controller.pointsInRange (range.first, range.last), std::back_inserter (old));

        for (const auto& row : shape.points)
        {
            // In a stretch of 960 ticks, 4 eighths fall 480 ticks after its start. The product is
            // taken in 64 bits so that a long stretch can't overflow.
            const int tick = range.first + (int) ((juce::int64) range.getLength() * row.eighths / 8) + row.ticksLate;
            written.push_back (context.riffer.makeControlPoint (lane, tick, row.level * fullLevel, row.curveType));
            written.back()->curveTickProportion = row.handleTime;
            written.back()->curveValueProportion = row.handleValue;
        }
    }

    context.commands.deleteCCPoints (lane, old);
    context.commands.addCCPoints (lane, written);
}

}
