#pragma once

#include "riff/model/QvRiff.h"

namespace norx::content
{

/** How a riff is played: nobody strikes twice alike, or exactly on the beat. */
struct Feel
{
    const char* accents;            // of one bar, in even steps: 5 is as written, 9 the strongest
    int backbeat, between;          // milliseconds by which beats 2 and 4, and what lies between the beats, come late
};

/** Gives the elements accents, phrases that rise to their highest note, weaker notes where no pick strikes, and a
    rhythm that breathes. The same text always gives the same riff. Before the elements come into the riff. */
class RiffHands
{
public:
    RiffHands (const Feel& feelToPlay, const RiffContext& riffContext, int lengthOfRiff)
        : feel (feelToPlay), context (riffContext), length (lengthOfRiff)
    {
    }

    void play (const NoteList& notes, const StrumBlockList& strums) const;

private:
    int getAccent (int tick) const;
    int getPlace (int tick) const;                               // where a written tick is played
    void playPhrases (const std::vector<QvRiffToneNote*>& tones) const;
    void moveInTime (QvRiffElementBase& element) const;

    const Feel& feel;
    const RiffContext& context;
    const int length;
};

}
