#pragma once

#include "base/parameters/MoxParameterList.h"
#include "core/EditorState.h"
#include "core/LibraryLoader.h"
#include "presets/PresetLibraries.h"
#include "ui/presets/RiffPageAccess.h"

namespace norx
{

class QvRiffer;

/** What preset bars, browsers and save dialogs may touch. Like every context it is copied by whoever takes it, refers
    to things that outlive the pages, and is used on the message thread. */
struct PresetContext
{
    MoxParameterList& parameters;        // the modified state, the riff's play button, the user's settings
    PresetLibraries& libraries;          // every kind is loaded and saved here
    const LibraryLoader& sampleLibrary;  // its name and its tuning file
    EditorState& editorState;
    const QvRiffer& riffer;              // the global bar shows how far it has got
    RiffPageAccess& riffPage;
};

}
