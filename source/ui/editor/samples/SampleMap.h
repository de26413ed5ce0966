#pragma once

#include "sampler/library/QvSampleDatabase.h"

#include <optional>

namespace norx
{

/** The articulations whose takes can be tuned. */
inline constexpr const char* articulationFilterNames[] = { "Sustain", "Harmonic", "Palm Mute" };

/** In standard tuning, in which the takes were recorded; -1 where the note has no place on the group's string. */
int getSampleZoneFret (int groupId, int rootNote);

/** The takes of a library as the rows of a table: filtered, sorted, and edited where they play from. It keeps their
    libraries alive. Message thread. */
class SampleMap
{
public:
    /** Also the ids of the table's columns. */
    enum class Column { articulation = 1, pitch, string, fret, velocityLayer, cycle, tune, gain };

    struct Filter
    {
        std::optional<int> string {};           // 1 is the highest
        std::optional<int> articulation {};     // index into articulationFilterNames
        std::optional<int> rootNote {};
    };

    /** The companions are the same takes through other microphones: they follow every edit. */
    SampleMap (QvSampleDatabase::ZoneList zones, const QvSampleDatabase::ZoneList& companionZones);

    /** Those that have takes, as ascending indices into articulationFilterNames. */
    std::vector<int> collectArticulationClasses() const;

    void rebuildRows (const Filter&);

    /** Equal rows keep their order. The column also sorts the rows of later filters. */
    void sortRows (Column, bool forwards);

    int getNumRows() const noexcept { return (int) rows.size(); }
    const SampleZone& getZone (int row) const { return *rows[(size_t) row]; }

    /** None for a take that is filtered out, or of another library. It is only compared, so it may be gone. */
    std::optional<int> findRow (const SampleZone*) const;

    /** What a cell of the first six columns says. */
    juce::String getCellText (int row, Column) const;

    //==== tune and gain
    static juce::NormalisableRange<double> getRange (Column);
    double getCellValue (int row, Column) const;

    /** Kept within the column's range. The next note that plays the take has it. */
    void setCellValue (double value, int row, Column);

private:
    using Take = std::tuple<int, int, int, int>;        // group, note, layer, cycle
    static Take getTake (const SampleZone&);

    QvSampleDatabase::ZoneList takes;
    std::multimap<Take, std::shared_ptr<SampleZone>> companions;
    std::vector<SampleZone*> rows;
    std::optional<Column> sortColumn;
    bool sortsForwards = true;
};

}
