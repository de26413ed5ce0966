#pragma once

#include "riff/player/RiffPreviews.h"
#include "ui/kit/buttons/PlainToggles.h"

namespace norx
{

/** One word of a chord. It clicks as it is pressed, and is lit as the selector says. */
class SelectorButton final : public juce::Button
{
public:
    explicit SelectorButton (const juce::String& caption);

private:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
};

/** Sounds a chord, and pops back when that has ended. */
class PlayButton final : public QvSimpleStateButton, private juce::Timer
{
public:
    PlayButton (RiffPreviews&, const ChordShape& chordToPlay);

private:
    void clicked() override;
    void timerCallback() override;

    RiffPreviews& previews;
    const ChordShape& chord;
};

}
