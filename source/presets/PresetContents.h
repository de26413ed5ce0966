#pragma once

#include "presets/PresetKind.h"
#include "presets/PresetRecord.h"

namespace norx
{

/** What presets are of. The libraries know folders and files, and leave what is in them to the core, which implements
    this. Patterns go to and from the selected slot; tunings are those of the selected sample library.
    Message thread. */
class PresetContents
{
public:
    virtual ~PresetContents() = default;

    /** Puts the file into the instrument, which then counts as saved. Asks no question.
        False: it can't be read, nothing has changed. */
    virtual bool load (PresetKind, const juce::File&) = 0;

    /** Writes what the instrument holds to the record's file, with those of the record's fields that the kind has;
        the rating of a file that is replaced stays. The instrument takes over name and fields and counts as saved.
        False: the old file is as it was. */
    virtual bool save (PresetKind, const PresetRecord&) = 0;

    /** What the instrument holds now, as a save dialog first shows it. */
    virtual PresetRecord describe (PresetKind) const = 0;

    /** Whether a load would lose work: bars show a star, browsers ask first. */
    virtual bool hasUnsavedChanges (PresetKind) const = 0;

    /** The chords or steps that a load would lose, as a text; empty if there are none. Their pages ask before the browser
        opens, and a yes holds for nothing that was drawn since, or that another slot holds. */
    virtual juce::String getUnsavedWork (PresetKind) const { return {}; }
};

}
