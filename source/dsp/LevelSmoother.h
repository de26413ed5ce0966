#pragma once

namespace norx
{

/** Glides from level to level within some 30 ms at 44.1 kHz. Its first target is where it starts.

    Two poles: a glide that sets off at full speed is heard as a click on a low note. */
class LevelSmoother
{
public:
    void setTarget (float newTarget) noexcept
    {
        target = newTarget;
        if (! hasStarted)
            follower = value = target;
        hasStarted = true;
    }

    float next() noexcept
    {
        follower = target * 0.005f + follower * 0.995f;
        return value = follower * 0.005f + value * 0.995f;
    }

    /** Whether next() gives the same value from now on. */
    bool isSettled() const noexcept
    {
        auto later = *this;
        later.next();
        return later.value == value && later.follower == follower;
    }

private:
    float target = 0.0f, follower = 0.0f, value = 0.0f;
    bool hasStarted = false;
};

}
