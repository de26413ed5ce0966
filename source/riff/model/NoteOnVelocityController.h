#pragma once

#include "riff/model/MidiController.h"

namespace norx
{

class QvRiff;

/** The lane that shows the velocity of every note and strum block. It has no points and plays nothing.

    QvRiff::getVelocityLane() hands it out up to date; its elements are good until the next edit. */
class NoteOnVelocityController final : public MidiController
{
public:
    using Elements = std::vector<QvRiffElementBase*>;

    NoteOnVelocityController() : MidiController (ControllerLane::velocity) {}

    int valueToMidi (float, bool) const override { return 0; }
    juce::MidiMessage makeMessage (int, int) const override { return {}; }

    void rebuild (const QvRiff& riff);

    /** By begin, the loudest first: the softer ones are drawn over it. */
    const Elements& getElements() const { return elements; }

    Elements elementsNear (float firstTick, float lastTick) const;
    Elements elementsInRect (float firstTick, float lastTick, float lowVelocity, float highVelocity) const;

    /** The element nearest to the middle of the ticks; selected ones come first. */
    QvRiffElementBase* hitTest (float firstTick, float lastTick) const;

private:
    Elements elements;
};

}
