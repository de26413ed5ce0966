#pragma once

#include "base/engine/ParameterAccess.h"
#include "base/engine/ParameterIndex.h"

#include <array>
#include <atomic>
#include <optional>

namespace norx
{

/** The user's settings that a tab overrides while it plays, and gives back when it stops. */
class BorrowedParameters
{
public:
    BorrowedParameters();

    //==== audio thread
    void set (ParameterAccess&, int index, float value);

    /** The value stays as it is now: somebody else looks after it. */
    void forget (int index);

    void giveBack (ParameterAccess&);

    //==== any thread
    /** None unless the parameter is borrowed. */
    std::optional<float> getUsersValue (int index) const;

private:
    static constexpr std::array indices { Param::playMode, Param::autoLegato, "Bend Range"_param, Param::chordMode,
                                          Param::strumToggle, Param::strumTime, Param::tuner, Param::tuner + 1,
                                          Param::tuner + 2, Param::tuner + 3, Param::tuner + 4, Param::tuner + 5 };

    static size_t slotOf (int index);

    std::array<std::atomic<float>, indices.size()> usersValues;      // not a number while it isn't borrowed
};

}
