/*
 * Keeps parameters in a plain array for tests, and records what the code under test asks of them
 * or posts to the editor. Values are stored without limits or rounding; setParameterValue tells
 * onChange, while maxima and controller moves are merely noted down in public containers.
 * Borrowing puts the user's value aside until the borrower gives it back.
 */
#pragma once

#include "base/engine/EditorUpdate.h"
#include "base/engine/ParameterAccess.h"
#include "base/parameters/ParameterTable.h"

#include <array>
#include <functional>
#include <map>
#include <set>
#include <vector>

namespace norx
{

/** The parameter table's defaults as plain numbers that a test changes at will. */
class TestParameters : public ParameterAccess
{
public:
    TestParameters()
    {
        for (const auto& row : parameterTable)
            values[(size_t) row.index] = row.defaultValue;
    }

    // Writing through this reference doesn't call onChange.
    float& operator[] (int index) { return values[(size_t) index]; }
    float parameterValue (int index) const override { return values[(size_t) index]; }
    float fromNormalised (int index, float position) const override
    {
        // Looks the row up by position, whereas the constructor files values by row.index, so the
        // table has to be in index order.
        const auto& row = parameterTable[index];
        return row.minValue + (row.maxValue - row.minValue) * position;
    }

    void setParameterValue (int index, float value, bool) override
    {
        values[(size_t) index] = value;
        if (onChange)
            onChange (index, value);
    }

    void setMaximum (int index, float value) override { maxima[index] = value; }

    struct Moved
    {
        int slot;
        float value;
    };
    void controllerMoved (int slot, float value, bool) override { moved.push_back ({ slot, value }); }

    /** One borrower at a time. */
    void borrow (int index, float value, Borrower who) override
    {
        // Set aside before the value changes. A second call for the same index keeps the first
        // entry: with 3 borrowed as 5 and then as 7, giveBack restores 3.
        borrowed.try_emplace (index, who, values[(size_t) index]);
        if (value != parameterValue (index))
            setParameterValue (index, value, false);
    }

    void giveBack (Borrower who) override
    {
        // The map is emptied first, so that onChange, called from within the loop, can't disturb
        // the iteration; other borrowers' loans are put back.
        for (const auto& [index, loan] : std::exchange (borrowed, {}))
            if (loan.first == who)
                setParameterValue (index, loan.second, false);
            else
                borrowed[index] = loan;
    }

    float usersValue (int index) const override
    {
        const auto loan = borrowed.find (index);
        return loan != borrowed.end() ? loan->second.second : parameterValue (index);
    }

    void controllerLeft (int slot) override { left.push_back (slot); }

    std::function<void (int, float)> onChange;      // a router, where a test needs one
    std::map<int, float> maxima;
    std::vector<Moved> moved;
    std::vector<int> left;

private:
    std::map<int, std::pair<Borrower, float>> borrowed;
    std::array<float, numParameters> values {};
};

class TestUpdates : public EditorUpdates
{
public:
    void postEditorUpdate (EditorUpdate update) override { posted.insert (update); }
    std::set<EditorUpdate> posted;
};

}
