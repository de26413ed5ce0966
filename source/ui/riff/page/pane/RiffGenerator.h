#pragma once

#include "riff/model/QvRiff.h"

namespace norx
{

/** What the dice are thrown with. */
struct GeneratorRequest
{
    ChordShape chord {};
    bool chooseVoicing = false;     // one of the chord's stored ones, in place of its frets
    int style = 0;                  // row of generatorStyles
    int noteNumber = 7;             // row of generatorNoteNumbers: so many for every sixteen steps
    int velocity = 80, velocityVariation = 0;
    int bar = 0;
};

/** Notes or strum blocks, by begin, that lie in no riff yet. */
struct GeneratedBar
{
    NoteList notes {};
    StrumBlockList strumBlocks {};
};

/** An arpeggio or a strummed rhythm for one bar of the riff. Nothing, for a chord of which no string sounds. */
GeneratedBar generateBar (const QvRiff&, const GeneratorRequest&);

}
