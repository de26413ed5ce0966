/*
 * Keeps three level curves and hands them to the display together. A new value moves the heights
 * of its curve one point to the left and enters at the right end, while the x positions stay as
 * reset() laid them.
 */
#include "ui/effects/compressor/WaveUIGL.h"

namespace norx
{

namespace
{

enum { input, output, gainReduction };

constexpr int pixelsPerPoint = 2, numPoints = WaveUIGL::area.w / pixelsPerPoint;
constexpr float silenceDb = -61.0f;         // just out of sight

// With the area's y of 45 and height of 209, 0 dB gives 45, -30 dB gives 149.5 and -60 dB gives
// 254.
float levelToY (float decibels) { return WaveUIGL::area.y - decibels / 60.0f * WaveUIGL::area.h; }

void push (Trace& history, float decibels)
{
    for (size_t i = 1; i < history.curve.size(); ++i)
        history.curve[i - 1].y = history.curve[i].y;

    history.curve.back().y = levelToY (decibels);
}

}

WaveUIGL::WaveUIGL (TraceDisplay& displayToUse)
    : display (displayToUse),
      histories { Trace::forInput(), Trace::forOutput (2.0f), { {}, juce::Colour (0xbfee0039), 2.0f } }
{
    display.setLowestRow (area.bottom());
    reset();
}

void WaveUIGL::pushValues (float inputDb, float outputDb, float gainReductionDb)
{
    push (histories[input], inputDb);
    push (histories[output], outputDb);
    push (histories[gainReduction], gainReductionDb);
    display.show (histories);
}

void WaveUIGL::reset()
{
    // Gain reduction rests at 0 dB, the top edge, and the two levels rest below the bottom one.
    for (const auto which : { input, output, gainReduction })
        histories[which].layFlat (numPoints, area.x + pixelsPerPoint, area.right(),
                                  levelToY (which == gainReduction ? 0.0f : silenceDb));

    display.clear();
}

}
