#pragma once

#include "performance/generators/QvMidiPlayerV1.h"

namespace norx
{

/** Plays the riff of the riff page. It holds no riff yet: a run ends where it begins, and nothing sounds. */
class PyrRiffer : public QvMidiPlayerV1
{
public:
    using QvMidiPlayerV1::QvMidiPlayerV1;
    ~PyrRiffer() override                                  { stopGenerator(); }

    //==== any thread
    void setMetronome (bool on)                            { metronomeOn = on; }
    void setInsertVelocity (int velocity)                  { insertVelocity = velocity; }

    int getLengthInTicks() const override                  { return 0; }

private:
    void onPositionJump (int) override                     {}
    void render (int, int) override                        {}

    std::atomic<bool> metronomeOn { false };
    std::atomic<int> insertVelocity { 100 };
};

}
