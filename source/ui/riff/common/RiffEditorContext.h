#pragma once

#include "base/files/UserSettings.h"
#include "riff/player/QvRiffer.h"
#include "ui/riff/common/EditTools.h"
#include "ui/riff/common/RiffColours.h"
#include "ui/riff/common/RiffEditorHost.h"
#include "ui/riff/common/RiffZoom.h"
#include "ui/riff/common/SortedSelectedElements.h"

namespace norx
{

/** What the riff editor needs of the instrument. */
struct RiffEditorServices
{
    QvRiffer& riffer;
    ParameterAccess& parameters;
    UserSettings& settings;                                     // live: read where they are used, never copied
    std::function<void (const QvMidiEvent&)> postMidiEvent;     // sounds at once; good in destructors too
};

/** All that the editor's panes share. The viewer owns one, and every pane keeps a reference to it. Message thread. */
struct RiffEditorContext : RiffEditorServices
{
    RiffEditorContext (const RiffEditorServices&, RiffEditorHost&);

    RiffEditorHost& host;
    QvRiff& riff;
    RiffEditCommands& commands;

    SortedSelectedElements selection;
    NoteEditToolManager noteTools;              // of the note maps and the chord lane
    CCEditToolManager controllerTools;

    RiffZoom zoom;
    int playPosition = 0;                       // as shown, and where a paste goes; the ruler sets it
    bool playing = false;                       // the page's play button
    bool noteMapsTakeArrowKeys = true;          // false after a press in the controller lane

    const RiffColourScheme& getColours() const { return settings.riffInDark ? darkRiffColours : lightRiffColours; }
    bool isAuditionOn() const;

    /** The lane of the current controller slot; the velocity lane also where none is current. */
    int getCurrentLane() const { return riff.getSelectedSlotController(); }

    bool isFollowingPlayback() const { return followingPlayback; }
    void setFollowPlayback (bool);

    /** The user scrolls or zooms: while the riff plays, the view stays where it is put. */
    void stopFollowingPlayback();

    /** For both tool managers. */
    void setModifierKeys (juce::ModifierKeys);
    void setForcedTool (EditTool);

    /** While a mouse button is held, keys must not edit the riff or move through its history. */
    static bool isGestureRunning();

    /** Others are selected, or a press has edited them: the panes that show them are repainted, and the selection's
        listeners hear of it. Of all other edits the viewer hears by itself. */
    void notesWereChanged();

    /** In place of the notes that are selected now. */
    void selectNotesOfLane (int lane);

private:
    bool followingPlayback = true;

    JUCE_DECLARE_NON_COPYABLE (RiffEditorContext)
};

}
