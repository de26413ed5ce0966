#pragma once

#include "sampler/rate/SRCRenderer.h"
#include "support/CodedLibrary.h"

#include <gtest/gtest.h>

namespace norx
{

/** A guitarist who plays every key as it comes, from one sample group. */
class PlainGuitarist : public QvControlModule
{
public:
    int articulationId = 91;
    int pitchOffset = 0;
    float transitionLevel = 1.0f;
    std::vector<int> eventPositions;

    void beginBlock (int) override {}
    void endBlock (int) override {}
    void prepareVoiceCommand (QvVoiceCommand&) override {}
    QvMidiEvent deriveSecondEvent (const QvMidiEvent&, const QvVoiceCommand&) override
    {
        QvMidiEvent none;
        none.valid = false;
        return none;
    }

    QvVoiceCommand processMidiEvent (QvMidiEvent& event) override
    {
        eventPositions.push_back (event.samplePosition);
        QvVoiceCommand command;
        if (event.isNoteOn())
            command.type = VoiceCommandType::StartNote;
        else if (event.isNoteOff())
            command.type = VoiceCommandType::ReleaseNote;
        command.articulationId = articulationId;
        command.note = event.data1;
        command.velocity = event.data2;
        command.pitchOffset = pitchOffset;
        command.transitionLevel = transitionLevel;
        command.echoNoteOn = event.isNoteOn();
        command.echoNoteOff = event.isNoteOff();
        return command;
    }
};

/** An engine with a coded library, played offline unless told otherwise. */
class SamplerRig
{
public:
    explicit SamplerRig (const CodedLibrary& library, double hostRate = 44100.0, int chunkFrames = 2400)
        : folder (juce::File::createTempFile ("library")), database (QvSampleDatabase::getInstance()),
          engine (database, chunkFrames)
    {
        EXPECT_TRUE (library.write (folder).wasOk());
        engine.setControlModule (&guitarist);
        engine.setDeadline (HostPace::forever);
        setHostRate (hostRate);

        const auto loaded =
            database->loadSampleSet (SampleLibraryWriter::getLibraryFile (folder, library.name), chunkFrames);
        EXPECT_EQ (loaded.result, SampleSetLoadResult::Loaded);
        engine.setSampleSets (loaded.set, nullptr);
    }

    ~SamplerRig() { folder.deleteRecursively(); }

    void setHostRate (double hostRate) { renderer = std::make_unique<SRCRenderer> (engine, hostRate); }

    void noteOn (int note, int at = 0, int velocity = 127) { send (QvMidiEvent::noteOn (note, velocity), at); }
    void noteOff (int note, int at = 0) { send (QvMidiEvent::noteOff (note, 0), at); }

    void send (QvMidiEvent event, int position)
    {
        event.samplePosition = position;
        engine.addEvent (event);
    }

    /** Renders one host block and returns its left channel. */
    std::vector<float> render (int numFrames, int channel = 0)
    {
        juce::AudioBuffer<float> buffer (2, numFrames);
        renderer->render (buffer);
        return { buffer.getReadPointer (channel), buffer.getReadPointer (channel) + numFrames };
    }

    juce::File folder;
    PlainGuitarist guitarist;
    std::shared_ptr<QvSampleDatabase> database;
    QvSamplerEngine engine;
    std::unique_ptr<SRCRenderer> renderer;
};

inline void append (std::vector<float>& all, const std::vector<float>& more)
{
    all.insert (all.end(), more.begin(), more.end());
}

}
