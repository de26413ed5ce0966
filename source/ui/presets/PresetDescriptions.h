#pragma once

#include "presets/PresetKind.h"
#include "presets/PresetRecord.h"
#include "ui/kit/ControlSpec.h"

#include <vector>

namespace norx
{

/** What a column shows, a box filters or a dialog asks for. */
// clang-format off
enum class PresetField
{
    name, modified, author, rating, category, key, quantize, timeSignature, tempo, type, instrument, distortion, library
};
// clang-format on

/** The member of a record that holds a field; null for the time and the two numbers. */
juce::String PresetRecord::*getTextMember (PresetField);

/** A field as tables show it. Ratings have stars and no text. */
juce::String getFieldText (const PresetRecord&, PresetField);

/** What the boxes for a field offer. */
juce::StringArray getFieldChoices (PresetKind, PresetField);

/** The picture in the title bars of the kind's windows. */
juce::Image getPresetIcon (PresetKind);

/** All that sets one kind's browser apart from the others. Headers, captions and tooltips are translation keys. */
struct BrowserDescription
{
    struct Column
    {
        PresetField field;
        const char* header;
        int minimumWidth;
        float share;                    // of the table's width
        const char* title;              // for screen readers
        bool sortIgnoringCase = false;
    };

    struct Filter
    {
        PresetField field;
        const char* caption;
        const char* tooltip;
    };

    int width, minimumWidth;
    std::vector<Column> columns;
    std::vector<Filter> filters;
    std::vector<PresetField> searched;  // a text is found anywhere in these, and as a whole category
};

/** The same for its save dialog. */
struct SaveDialogDescription
{
    /** What is asked for besides name and author. */
    struct Field
    {
        PresetField field;
        const char* caption;
        const char* tooltip;
        Bounds bounds;
    };

    int height;
    std::vector<Field> fields;
};

BrowserDescription describeBrowser (PresetKind);
SaveDialogDescription describeSaveDialog (PresetKind);

}
