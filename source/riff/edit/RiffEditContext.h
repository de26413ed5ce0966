#pragma once

#include "riff/model/RiffContext.h"

namespace norx
{

/** How the guitarist is set up: an imported performance is fingered as it would have been played. */
struct MidiImportSettings
{
    int capo = 0;
    bool extendedCapoRange = false;
    int autoLegato = 0;
    bool followsHostTempo = false;
    bool openStringsFirst = false;
    int softVelocityLimit = 63;              // the second velocity layer's bound
};

/** What the edit commands need of the riffer beyond what the document does. Message thread. */
class RiffEditContext : public RiffContext
{
public:
    virtual bool isSnapToGridOn() const = 0;
    virtual int getDefaultVelocity() const = 0;
    virtual MidiImportSettings getMidiImportSettings() const = 0;

    /** A new, loaded or imported riff has taken the old one's place, or an undo has brought the old one back: the
        player takes its tempo, time signature, grid, length and loop, and the page shows them. */
    virtual void riffWasReplaced() = 0;
};

}
