#pragma once

#include "performance/generators/QvSEQPattern.h"
#include "riff/edit/RiffEditCommands.h"
#include "riff/files/StepGridConversion.h"

namespace norx
{

/** The bar, from 0, that follows a riff's last note or strum. */
int findFirstFreeBar (const QvRiff&);

/** Writes a strum pattern into the riff as the strummer would play it with one chord: strokes become strum blocks,
    single strings notes. Filled in for one transfer. Message thread. */
struct StrumPatternInserter
{
    /** One undo step. False, and nothing changes, without steps or beyond the longest riff. */
    bool addPattern (const std::vector<StrumStep>&, int bar) const;

    /** Whether the riff counts in the pattern's beats and steps; its bars may be of another length. */
    bool fitsRiff() const;

    /** How many of the riff's bars the pattern fills. */
    int countBars() const;

    RiffEditContext& context;
    RiffEditCommands& commands;
    StepGridConversion grid;         // of one pattern
    ChordShape chord;
    int strumTime = 0;               // milliseconds
    bool eachMode = false;           // from string to string, not for the whole stroke
    int releaseType = 0;

private:
    void addStep (const StrumStep&, int start, int lengthSteps) const;
    void addStroke (int direction, int velocity, bool palmMuted, int start, int lengthSteps) const;
    void addNoise (int strumType, int velocity, int start) const;
    void addStringNote (int string, int start, int lengthSteps) const;
};

}
