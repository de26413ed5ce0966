#pragma once

#include "Installer.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "core/Norx3AudioProcessor.h"
#include "support/CodedLibrary.h"

#include <gtest/gtest.h>

namespace norx
{

/** A host's play head that stands or runs where a test wants it. */
struct TestPlayHead : juce::AudioPlayHead
{
    juce::Optional<PositionInfo> getPosition() const override { return position; }
    PositionInfo position;
};

/** The data folder as after a first start, with coded libraries, and the plug-in in it. */
struct InstalledInstrument
{
    explicit InstalledInstrument (const CodedLibrary& library = CodedLibrary::completeGuitar(),
                                  Norx3AudioProcessor::EditorFactory createEditor = nullptr)
    {
        EXPECT_TRUE (Installer().run().wasOk());
        const auto folder = getAppInfo().getProductFolder().getChildFile ("Library");
        folder.createDirectory();
        if (numInstances++ == 0)   // Windows doesn't replace files that another instance plays
        {
            EXPECT_TRUE (library.write (folder).wasOk());
            EXPECT_TRUE (CodedLibrary::completeCommonSet().write (folder).wasOk());
        }
        setConfigValue ("inst", "NORX", "InstDir", folder.getFullPathName());
        setConfigValue ("info", "NORX", "HasCmInst", "1");
        processor = std::make_unique<Norx3AudioProcessor> (createEditor);
        processor->setNonRealtime (true);
        processor->setPlayHead (&playHead);
        prepare (44100.0, 512);
    }

    ~InstalledInstrument() { --numInstances; }

    /** Notes that last until they are released. */
    static CodedLibrary endlessGuitar()
    {
        auto library = CodedLibrary::completeGuitar();
        library.loops = true;
        library.loopStart = 882;
        library.loopEnd = 4400;
        return library;
    }

    void prepare (double rate, int blockSize)
    {
        processor->setRateAndBufferSizeDetails (rate, blockSize);
        processor->prepareToPlay (rate, blockSize);
    }

    /** Renders a block and returns its left side. */
    std::vector<float> render (int numSamples, juce::MidiBuffer midi = {})
    {
        juce::AudioBuffer<float> audio (2, numSamples);
        processor->processBlock (audio, midi);
        midiOut = midi;
        return { audio.getReadPointer (0), audio.getReadPointer (0) + numSamples };
    }

    static juce::MidiBuffer noteOn (int note, int velocity = 100, int position = 0)
    {
        juce::MidiBuffer midi;
        midi.addEvent (juce::MidiMessage::noteOn (1, note, (juce::uint8) velocity), position);
        return midi;
    }

    MoxParameterList& parameters() { return processor->getInstrument().parameters; }

    TestPlayHead playHead;
    std::unique_ptr<Norx3AudioProcessor> processor;
    juce::MidiBuffer midiOut;

private:
    static inline int numInstances = 0;
};

}
