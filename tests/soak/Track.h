#pragma once

#include "Dice.h"
#include "Tally.h"
#include "core/Norx3AudioProcessor.h"
#include "ui/editor/Norx3AudioProcessorEditor.h"

namespace norx
{

/** One instance in a host's track. A thread of its own renders blocks of changing length with random notes, automation
    and moves of the transport, and watches what comes back. */
class Track : private juce::Thread, private juce::AudioPlayHead
{
public:
    Track (std::uint32_t seed, Tally&);
    ~Track() override;

    /** At another rate and block size, now and then as an export. */
    void start();
    void start (double rate, int blockSize);
    void stop();

    /** In a real window, as a host shows it. */
    void showEditor (bool shown);
    juce::Component* getEditor() const { return editor.get(); }

    Norx3AudioProcessor processor { Norx3AudioProcessorEditor::create };

private:
    void run() override;
    juce::Optional<PositionInfo> getPosition() const override { return position; }

    void moveTransport (int numSamples);
    juce::MidiMessage makeMessage();
    void render (juce::AudioBuffer<float>& audio, juce::MidiBuffer& midi);
    void listen (const juce::AudioBuffer<float>& audio);
    std::string describeSettings();

    std::unique_ptr<juce::AudioProcessorEditor> editor;
    Dice dice;
    Tally& tally;
    PositionInfo position;
    bool isBypassed = false;
};

}
