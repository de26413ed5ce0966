#pragma once

#include "base/engine/QvClock.h"

namespace norx
{

/** Plays the guitar track of a tab file. It holds no song yet: every request ends here. */
class QvTabPlayer : public QvClock
{
public:
    bool hasSong() const noexcept                          { return false; }
    double getSongTempo() const noexcept                   { return 120.0; }     // without a song

    //==== audio thread
    void seek (int measure, int beat)                      { (void) measure; (void) beat; }
    void seekToMarker (int direction)                      { (void) direction; }
    void seekByMeasures (int count)                        { (void) count; }
    void seekToEnd()                                       {}
    bool seekToPosition (double measures)                  { (void) measures; return false; }
    bool onTick() override                                 { return true; }

    //==== any thread
    bool isPlaying() const noexcept                        { return false; }
    int selectTrack (int index)                            { (void) index; return 0; }     // returns the track in force
};

}
