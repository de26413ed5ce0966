#pragma once

#include "performance/control/SoundingNotes.h"
#include "performance/generators/QvSlideSmoother.h"
#include "performance/generators/QvStateToggle.h"

namespace norx
{

/** Finds string and fret for every note: live notes from where the hand sits, a player's notes as it wrote them,
    and notes under a legato latch by moving what is held. Audio thread only. */
class NotePlacer
{
public:
    NotePlacer (GuitarContext&, GuitarHand&, SoundingNotes&);

    /** A key in the playing range. The command becomes the StartNote, or stays NoAction. */
    void playLive (QvMidiEvent&, QvVoiceCommand&);

    /** Completes a StartNote that gives string and fret above the capo; NoAction when it can't be played. */
    void prepareStart (QvVoiceCommand&);

    /** The release of a note that prepareStart placed. */
    void release (QvVoiceCommand&);

    /** Before a latch key acts: what was to close an earlier latch's group would close the new one's. */
    void prepareLatch();

    void stopSlides();
    void stopSlidesOf (int sourceNote);            // its key went up on the way

private:
    bool playHarmonic (QvVoiceCommand&);
    bool prepareHarmonic (QvVoiceCommand&);
    bool placeLive (QvVoiceCommand&);
    bool chooseStringAndFret (QvVoiceCommand&);
    bool placeForPlayer (QvVoiceCommand&);

    void placeLatchedLive (QvVoiceCommand&);
    void moveGroupNote (NoteRecord&, int interval, const QvVoiceCommand& incoming, bool isFirst);
    bool placeLatchedForPlayer (QvVoiceCommand&);
    void followLegato (int fromFret, int toFret);
    int legatoGroupFor (int string, int fromFret, int toFret, int unchanged) const;
    void startSlide (int string, int fromFret, int toFret, int velocity, int speedVelocity, int sourceNote);

    GuitarContext& context;
    GuitarHand& hand;
    SoundingNotes& notes;
    std::array<QvSlideSmoother, numStrings> stringSlides;
    QvStateToggle groupOpenToggle;
};

}
