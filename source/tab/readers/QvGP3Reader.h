#pragma once

#include "tab/readers/TabStream.h"

namespace norx
{

/** Reads what follows the version header of a Guitar Pro 3 file. Every section is a step of its own: the readers of
    later versions replace those that changed. One object reads one file. */
class QvGP3Reader
{
public:
    QvGP3Reader (TabBytes body, QvTabSong& songToFill) : in (body), song (songToFill) {}
    virtual ~QvGP3Reader() = default;

    /** Throws TabReadFailure. */
    void read();

protected:
    //==== the song
    virtual void readPreamble();                 // all before the number of bars
    void readInfo (bool namesComposer);
    void readMidiChannels();
    virtual void readMeasureHeader (QvTabMeasureHeader&);
    void readTimeSignature (int flags, QvTabMeasureHeader&);
    void readMarker (QvTabMeasureHeader&);
    void readKey (QvTabMeasureHeader&);
    virtual void readTracks (int count);
    void readTrack();

    //==== beats
    virtual void readMeasure (QvTabTrack&);      // the track's last
    void readVoice (QvTabTrack&, size_t voice);
    virtual void readEndOfBeat() {}
    virtual void readChord (size_t stringCount, QvTabBeat&);
    void readOldChord (size_t stringCount, QvTabBeat&);
    void readChordFrets (int firstFret, size_t stored, size_t stringCount, QvTabBeat&);
    virtual void readBeatEffects (QvTabBeat&, QvTabNoteEffect& forEveryNote);
    static void setTouch (int kind, QvTabBeat&);
    static void setStroke (int upSpeed, int downSpeed, QvTabBeat&);
    virtual void readMixTableChange (QvTabMeasure&, QvTabMixTableChange&);
    void readMixValues (QvTabMixTableChange&);
    void readMixTempoAndDurations (QvTabMeasure&, QvTabMixTableChange&);
    static std::array<QvTabMixTableItem*, 6> getMixItems (QvTabMixTableChange&);

    //==== notes
    virtual void readNote (QvTabNote&, QvTabTrack&);
    void readNoteType (int flags, QvTabNote&);
    void readDynamicFretAndFingers (int flags, QvTabNote&, QvTabTrack&);
    virtual void readNoteEffects (QvTabNoteEffect&);
    QvTabBend readBend();
    virtual void readGrace (QvTabGrace&);
    static int toVelocity (int dynamic) { return 16 * dynamic - 1; }

    TabStream in;
    QvTabSong& song;

private:
    void readMeasureHeaders (int count);
    int alternateEndingMask (int count) const;
    std::uint32_t readColor();
    bool readBeat (QvTabBeat&, QvTabTrack&, size_t voice);       // false: it is marked as holding nothing
    void readDuration (int flags, QvTabDuration&);

    std::array<QvTabMidiChannel, 64> channels;
    int endingsTaken = 0;                        // since the last repeat sign that opens
    TabBudget budget;
};

}
