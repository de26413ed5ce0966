#pragma once

#include "base/engine/SampleGroups.h"
#include "tab/player/TabPlayerContext.h"
#include "tab/player/TabTechniques.h"
#include "tab/player/TabTuning.h"

namespace norx
{

/** The single moves that a tab is played with. Frets are those of the tab: openFret() is added here. Audio thread. */
class TabHands
{
public:
    static constexpr int picked = -1;        // the guitarist chooses the recording

    explicit TabHands (const TabPlayerContext& c) noexcept : context (c) {}

    //==== strings; 1 is the highest
    bool canPlay (const QvTabNote&) const noexcept;

    /** With all that the note and its beat say about the touch. */
    void playNote (const QvTabNote&, const QvTabBeat&, int velocity);
    void startNote (int string, int fret, int velocity, int group = picked);
    void releaseNote (int string, int fret);
    void stopNote (int string, int fret);
    void sendToAll (VoiceCommandType);

    //==== keys and wheels
    void pressKey (int key, int velocity = 80);
    void tapKey (int key);
    void bend (double quarterTones);
    void setVibrato (bool on);

    int humanize (int velocity) const { return humanizeVelocity (context.parameters, velocity); }

    TabTuning tuning;

    /** Where a string's open note lies on this guitar's neck. */
    int openFret (int string) const noexcept { return tuning.openFrets[(size_t) (numStrings - string)]; }

private:
    QvVoiceCommand makeCommand (VoiceCommandType, int string, int fret) const;
    void execute (QvVoiceCommand command) { context.engine.executeVoiceCommand (command); }
    void sendKey (QvMidiEvent);
    void moveWheel (int parameter, float value);

    const TabPlayerContext& context;
};

}
