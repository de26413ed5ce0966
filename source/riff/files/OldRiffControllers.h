#pragma once

#include "riff/model/QvRiff.h"

namespace norx
{

/** Riff files before version 2.1 carry bends, vibrato and the pedal in their notes. Collects these while such a file
    is read, and makes controller lanes of them. */
class OldRiffControllers
{
public:
    explicit OldRiffControllers (QvRiff& riffToFill) : riff (riffToFill) {}

    void readOldBendAndVibrato (const juce::XmlElement& note, TickRange span);
    void addSustain (TickRange span);

    /** Once, after the last note. */
    void addToRiff();

private:
    struct Vibrato
    {
        int percentage;
        TickRange span;
    };

    void readBend (const juce::XmlElement& note, TickRange span);
    ControlPointPtr makePoint (int lane, int tick, float value) const;
    ControlPointList makeModulation();

    QvRiff& riff;
    ControlPointList bends, sustains;
    std::vector<Vibrato> vibratos;
};

}
