#pragma once

#include "performance/QvMidiKeyboardState.h"

#include <juce_audio_utils/juce_audio_utils.h>

namespace norx
{

/** The on-screen keyboard, its keys coloured by what they do in the present playing mode. It reads the state and the
    skin setting, an index into keyboardSkinNames, as they are at the moment: both outlive it. */
class QvMidiKeyboardV1 : public juce::MidiKeyboardComponent, public juce::TooltipClient
{
public:
    QvMidiKeyboardV1 (QvMidiKeyboardState&, const int& skinSetting);
    ~QvMidiKeyboardV1() override;       // lets go of the keys that it holds

    /** Takes the pictures and the size of the skin that is set. */
    void applySkin();

    juce::Range<float> getKeyPosition (int note, float widthOfKey) const override;
    juce::String getTooltip() override;

    void mouseMove (const juce::MouseEvent&) override;
    void drawWhiteNote (int note, juce::Graphics&, juce::Rectangle<float>, bool isDown, bool, juce::Colour,
                        juce::Colour) override;
    void drawBlackNote (int note, juce::Graphics&, juce::Rectangle<float>, bool isDown, bool, juce::Colour) override;

private:
    void drawKey (int note, juce::Graphics&, juce::Rectangle<float>, bool isDown) const;

    QvMidiKeyboardState& keys;
    const int& skin;
    std::array<std::array<juce::Image, 12>, QvMidiKeyboardState::noType + 1> keyImages;     // by type and pitch class
    int hoveredNote = -1;
};

/** Scrolls the keyboard and numbers its octaves. */
class QvMidiKeyboardComponentV1 : public juce::Viewport
{
public:
    QvMidiKeyboardComponentV1 (QvMidiKeyboardState&, const int& skinSetting);

    /** After the skin setting has changed; also scrolls back to the first C. */
    void refreshSkin();

    void paintOverChildren (juce::Graphics&) override;
    void visibleAreaChanged (const juce::Rectangle<int>&) override { repaint(); }

private:
    QvMidiKeyboardV1 keyboard;
};

}
