#pragma once

#include "riff/files/MidiImport.h"
#include "riff/model/Fingering.h"

namespace norx
{

/** Listens to keys as the guitarist would and writes down what he would play: key switches become articulations, legato
    and noises, and every pitch gets the string and fret that lie under his hand. */
class PerformanceReader
{
public:
    PerformanceReader (RiffContext& contextToUse, const MidiImportSettings& settingsToUse);

    struct Key
    {
        int number, velocity, offVelocity, begin, end;
    };

    static bool understandsKey (int number);

    /** In the order of time. */
    void press (const Key& key);
    void release (int tick);

    const NoteList& getNotes() const { return notes; }

private:
    //==== the hand
    int getLastPosition() const { return getHighestPosition (settings.extendedCapoRange); }
    int lowestFret (int string) const;
    int highestFret (int string) const;
    void moveHandTo (int fret) { position = std::clamp (fret, 0, getLastPosition()); }
    void followWithHand (const QvRiffToneNote& note, int slide);
    int chooseString (int pitch);

    //==== the keys
    void switchArticulation (const Key& key);
    void playPitch (const Key& key);
    void playOnString (const Key& key, int string);
    bool continueLegatoGroup (const Key& key);
    void endLegato();
    ToneNotePtr makeNote (const Key& key, NotePlace place, bool muteByVelocity);

    RiffContext& context;
    const MidiImportSettings settings;
    NoteList notes;

    int position = 0, forcedString = -1;
    bool handFollows = false, nextKeySetsCapo = false;

    Key articulationKey { KeySwitch::sustain, 30, 0, 0, 0 };
    int articulation = RiffArticulation::sustain;
    bool mutesByVelocity = false, playedSinceSwitch = false;

    int legato = RiffLegato::none;
    std::vector<ToneNotePtr> legatoGroup; // the notes that the next legato starts from
    std::array<ToneNotePtr, numRiffStrings> lastOnString;
    int latestBegin = -1, latestEnd = -1; // of the pitches
};

}
