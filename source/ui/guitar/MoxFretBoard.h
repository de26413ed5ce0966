#pragma once

#include "ui/guitar/NeckView.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/displays/QvFretBoardV4.h"

namespace norx
{

/** The guitar's neck. It plays what is clicked, and shows what sounds: swinging strings, a marker for each note, the
    capo, and the frets that the hand reaches. */
class MoxFretBoard : public QvFretBoardV4
{
public:
    explicit MoxFretBoard (std::function<void (const QvVoiceCommand&)> postCommand);

    /** Repaints only what differs from before. */
    void show (NeckView);

    void paint (juce::Graphics&) override;
    void paintOverChildren (juce::Graphics&) override;

private:
    void drawHand (juce::Graphics&) const;
    void repaintMarkers (const NeckView& of, const NeckView& missingIn);

    const juce::Image capoImage, harmonicsImage;
    ControlSet parts { *this };
    std::array<QvString*, numStrings> strings {};
    NeckView view;
};

}
