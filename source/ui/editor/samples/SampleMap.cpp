#include "ui/editor/samples/SampleMap.h"

#include "base/NoteNames.h"
#include "base/engine/Neck.h"
#include "base/engine/SampleGroups.h"

#include <set>

namespace norx
{

namespace
{

// In the order of articulationFilterNames.
constexpr int groups[] = { Group::sustain, Group::naturalHarmonic, Group::palmMute };
constexpr int harmonicClass = 1;

struct Place
{
    int articulation = -1, string = -1;
};

Place getPlace (int groupId)
{
    for (int articulation = 0; articulation < (int) std::size (groups); ++articulation)
        if (Group::isIn (groupId, groups[articulation]))
            return { articulation, numStrings - (groups[articulation] - groupId) };

    return {};
}

double getNumber (const SampleZone& zone, SampleMap::Column column)
{
    using Column = SampleMap::Column;
    const auto& config = zone.config;

    switch (column)
    {
        case Column::articulation: return getPlace (config.groupId).articulation;
        case Column::pitch: return config.rootNote;
        case Column::string: return getPlace (config.groupId).string;
        case Column::fret: return getSampleZoneFret (config.groupId, config.rootNote);
        case Column::velocityLayer: return config.velocityLayer + 1;
        case Column::cycle: return config.cycleIndex + 1;
        case Column::tune: return zone.tune;
        case Column::gain: break;
    }

    return zone.getGain();
}

}

int getSampleZoneFret (int groupId, int rootNote)
{
    const auto place = getPlace (groupId);

    if (place.string < 0)
        return -1;

    const auto semitones = rootNote - openStringNotes[numStrings - place.string];

    if (place.articulation != harmonicClass)
        return semitones;

    // A harmonic is filed an octave below its sound.
    for (const auto& [above, fret] : { std::pair (0, 12), { 7, 7 }, { 12, 5 }, { 16, 9 }, { 19, 3 } })
        if (semitones == above)
            return fret;

    return -1;
}

//==============================================================================
SampleMap::SampleMap (QvSampleDatabase::ZoneList zones, const QvSampleDatabase::ZoneList& companionZones)
    : takes (std::move (zones))
{
    std::erase_if (takes, [] (const auto& zone) { return getPlace (zone->config.groupId).string < 0; });

    for (const auto& zone : companionZones)
        companions.emplace (getTake (*zone), zone);

    rebuildRows ({});
}

SampleMap::Take SampleMap::getTake (const SampleZone& zone)
{
    return { zone.config.groupId, zone.config.rootNote, zone.config.velocityLayer, zone.config.cycleIndex };
}

std::vector<int> SampleMap::collectArticulationClasses() const
{
    std::set<int> present;

    for (const auto& zone : takes)
        present.insert (getPlace (zone->config.groupId).articulation);

    return { present.begin(), present.end() };
}

void SampleMap::rebuildRows (const Filter& filter)
{
    const auto fits = [] (const std::optional<int>& wanted, int value) { return wanted.value_or (value) == value; };
    rows.clear();

    for (const auto& zone : takes)
    {
        const auto place = getPlace (zone->config.groupId);

        if (fits (filter.string, place.string) && fits (filter.articulation, place.articulation)
            && fits (filter.rootNote, zone->config.rootNote))
            rows.push_back (zone.get());
    }

    if (sortColumn.has_value())
        sortRows (*sortColumn, sortsForwards);
}

void SampleMap::sortRows (Column column, bool forwards)
{
    sortColumn = column;
    sortsForwards = forwards;

    // The groups' own names also tell the string.
    const auto isLess = [column] (const SampleZone& a, const SampleZone& b) {
        return column == Column::articulation ? a.group.name < b.group.name
                                              : getNumber (a, column) < getNumber (b, column);
    };

    std::stable_sort (rows.begin(), rows.end(), [&] (const SampleZone* a, const SampleZone* b) {
        return forwards ? isLess (*a, *b) : isLess (*b, *a);
    });
}

std::optional<int> SampleMap::findRow (const SampleZone* zone) const
{
    const auto row = std::ranges::find (rows, zone);
    return row != rows.end() ? std::optional ((int) (row - rows.begin())) : std::nullopt;
}

juce::String SampleMap::getCellText (int row, Column column) const
{
    const auto number = (int) getCellValue (row, column);

    if (column == Column::articulation)
        return articulationFilterNames[number];

    return column == Column::pitch ? getNoteNameWithNumber (number) : juce::String (number);
}

//==============================================================================
juce::NormalisableRange<double> SampleMap::getRange (Column column)
{
    if (column == Column::tune)
        return { -100.0, 100.0, 1.0 };

    return { 0.0, 2.0, 0.1 };
}

double SampleMap::getCellValue (int row, Column column) const { return getNumber (getZone (row), column); }

void SampleMap::setCellValue (double value, int row, Column column)
{
    if (! juce::isPositiveAndBelow (row, getNumRows()))
        return;

    const auto write = [column, limited = getRange (column).getRange().clipValue (value)] (SampleZone& zone) {
        if (column == Column::tune)
            zone.tune = (int) limited;
        else
            zone.setGain ((float) limited);
    };

    auto& edited = *rows[(size_t) row];
    write (edited);

    for (auto [companion, end] = companions.equal_range (getTake (edited)); companion != end; ++companion)
        write (*companion->second);
}

}
