#pragma once

#include "riff/model/QvRiff.h"

#include <juce_gui_basics/juce_gui_basics.h>

namespace norx
{

/** All the riff's notes as small bars, over the octaves that it uses. The picture is kept, so that scrolling draws no
    note; after an edit only the whole notes of time that it touched are drawn again. Message thread. */
class RiffThumbnail final : public juce::Component,
                            private juce::AsyncUpdater
{
public:
    explicit RiffThumbnail (const QvRiff&);

    /** Both are cheap: all that is reported in one go is looked at once, afterwards. */
    void invalidateTickRange (TickRange);
    void requestFullRender()                    { invalidateTickRange ({ 0, riff.getLengthInTicks() }); }

    void paint (juce::Graphics&) override;

private:
    void handleAsyncUpdate() override;
    double getPixelsPerTick() const             { return getWidth() / (double) riff.getLengthInTicks(); }

    const QvRiff& riff;
    juce::Range<int> shownPitches;              // empty without notes
    TickRange stale;
};

}
