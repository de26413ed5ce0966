#pragma once

#include "ui/riff/common/RiffEditorContext.h"

#include <bitset>

namespace norx
{

/** Lets the instrument sound what is being edited, while the feedback is on. Every key that it presses it also lets
    go, whatever becomes of the feedback switch or of itself. Message thread. */
class NoteAudition : private juce::MultiTimer
{
public:
    explicit NoteAudition (RiffEditorContext& contextToUse) : context (contextToUse) {}
    ~NoteAudition() override;

    /** A note for a quarter of a second, a strum block as long as it is. */
    void play (const NotePtr&);
    void play (const QvRiffStrumBlock& block) { strum (block, true); }

    /** Until release(). */
    void hold (const NotePtr&);
    void hold (const QvRiffStrumBlock&);
    void release();

private:
    static constexpr int usualOffVelocity = 80;

    void strum (const QvRiffStrumBlock&, bool muteAtEnd);
    bool strike (const NotePtr&);
    void strikeTone (const QvRiffToneNote&);
    void tap (int key, int velocity, int offVelocity);
    void end (int key, int offVelocity = usualOffVelocity);
    void timerCallback (int key) override { end (key); }

    RiffEditorContext& context;
    std::bitset<128> sounding;
    int lastAuditionNote = -1, heldKey = -1, heldOffVelocity = usualOffVelocity;
    int strokesAuditioned = 0;
    bool holdsPreview = false;
};

}
