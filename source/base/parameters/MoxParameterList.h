#pragma once

#include "base/engine/PerformanceState.h"
#include "base/files/UserSettings.h"
#include "base/parameters/QvParameterList.h"

namespace norx
{

/** The instrument's own list: its parameters, the controllers that are assigned from the start, the user's
    settings and what the guitarist shows of itself. */
class MoxParameterList : public QvParameterList
{
public:
    MoxParameterList();
    ~MoxParameterList() override;      // keeps the riff page's layout for the next time

    UserSettings settings;
    PerformanceState performance;

private:
    const UserSettings loadedSettings;
};

}
