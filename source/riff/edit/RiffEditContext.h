#pragma once

#include "riff/model/RiffContext.h"

namespace norx
{

struct MidiImportSettings;

/** What the edit commands need of the riffer beyond what the document does. Message thread. */
class RiffEditContext : public RiffContext
{
public:
    virtual bool isSnapToGridOn() const = 0;
    virtual int getDefaultVelocity() const = 0;
    virtual MidiImportSettings getMidiImportSettings() const = 0;

    /** After every edit, undo and redo. */
    virtual void riffWasEdited() = 0;

    /** A new, loaded or imported riff has taken the old one's place, or an undo has brought the old one back: the
        player takes its tempo, time signature, grid, length and loop, and the page shows them. */
    virtual void riffWasReplaced() = 0;
};

}
