#pragma once

#include <algorithm>

namespace norx
{

/** The horizontal scale that all panes of the riff editor share. Whoever changes it has the active map update its
    size, from which the other panes take theirs. */
class RiffZoom
{
public:
    static constexpr int margin = 10;                               // pixels before tick 0 and after the last one
    static constexpr float pixelsPerTickAtUnity = 7.0f / 60.0f;     // a quarter note is 56 pixels wide

    float get() const { return zoom; }
    float getPixelsPerTick() const { return zoom * pixelsPerTickAtUnity; }
    float getMinimum() const { return minimum; }
    float getMaximum() const { return std::max (20.0f, minimum); }   // a very short riff needs more
    float limit (float wanted) const { return std::clamp (wanted, minimum, getMaximum()); }

    /** What one step would lead to. */
    float steppedIn() const { return limit (zoom * 1.2f); }
    float steppedOut() const { return limit (zoom / 1.2f); }

    void set (float wanted) { zoom = limit (wanted); }

    /** At the minimum the whole riff just fills the view. */
    void updateMinimum (int riffLength, int visibleWidth)
    {
        minimum = zoomForWidth (riffLength, visibleWidth);
        set (zoom);
    }

    static float zoomForWidth (int riffLength, int contentWidth)
    {
        return (float) std::max (1, contentWidth - 2 * margin) / (float) std::max (1, riffLength)
             / pixelsPerTickAtUnity;
    }

private:
    float zoom = 1.0f, minimum = 0.17857143f;
};

}
