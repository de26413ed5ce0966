#pragma once

namespace norx
{

/** Glides to its target within a few hundred samples. */
class OnePoleSmoother
{
public:
    void setTarget (float newTarget) noexcept   { target = newTarget; }
    float next() noexcept                       { return value = target * 0.005f + value * 0.995f; }
    /** Whether next() gives the same value from now on. */
    bool isSettled() const noexcept             { return OnePoleSmoother (*this).next() == value; }
    void reset() noexcept                       { value = target = 0.0f; }

private:
    float value = 0.0f, target = 0.0f;
};

}
