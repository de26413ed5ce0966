#pragma once

#include "amp/stages/QvAmpFilter.h"

#include <memory>
#include <span>

namespace norx
{

/** A row of a filter table. Write rows with the functions below: { lowShelf (40, 0.5, -15), lowPass (3800, 1, 2) }. */
struct FilterRow
{
    FilterType type;
    float frequency;
    float q;
    float gainDb;
    int order;
};

namespace rows
{
constexpr FilterRow lowShelf (float hz, float q, float gainDb) { return { FilterType::lowShelf, hz, q, gainDb, 2 }; }
constexpr FilterRow peak (float hz, float q, float gainDb) { return { FilterType::peak, hz, q, gainDb, 2 }; }
constexpr FilterRow highShelf (float hz, float q, float gainDb) { return { FilterType::highShelf, hz, q, gainDb, 2 }; }
constexpr FilterRow highPass (float hz, float q, int order) { return { FilterType::highPass, hz, q, 0, order }; }
constexpr FilterRow lowPass (float hz, float q, int order) { return { FilterType::lowPass, hz, q, 0, order }; }
}

/** An equaliser built from a table: its filters in series. */
class FilterChain : public AmpProcessor
{
public:
    explicit FilterChain (std::span<const FilterRow> table, float rate = 44100.0f);

    /** The filter of a row, counted from 1 as the tables do. */
    QvAmpFilter& filter (int number) { return *filters[(std::size_t) (number - 1)]; }

private:
    std::vector<std::unique_ptr<QvAmpFilter>> filters;
};

}
