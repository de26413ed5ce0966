#include "sampler/SamplerRig.h"
#include "support/AudioThreadGuard.h"

namespace norx
{

TEST (Engine, NeitherAllocatesNorFreesWhileItPlays)
{
    CodedLibrary library;
    library.groups = { { 91, "Sus6", { 40, 41, 42, 43, 44, 45 }, 3, 4 } };
    library.frames = 60000;
    SamplerRig rig (library, 96000.0);
    rig.engine.setDeadline (0.0);
    const auto other =
        rig.database->loadSampleSet (SampleLibraryWriter::getLibraryFile (rig.folder, library.name), 2400).set;
    rig.guitarist.eventPositions.reserve (100000);

    juce::Random random (3);
    juce::AudioBuffer<float> buffer (2, 1024);
    for (int block = 0; block < 1500; ++block)
    {
        if (block % 100 == 50)
            rig.engine.setSampleSets (other, nullptr);

        const AudioThreadGuard guard;
        for (int i = 0; i < 4; ++i)
            rig.send (i % 2 == 0 ? QvMidiEvent::noteOn (40 + random.nextInt (6), 1 + random.nextInt (127))
                                 : QvMidiEvent::noteOff (40 + random.nextInt (6), 0),
                      random.nextInt (1024));
        rig.renderer->render (buffer);
        rig.engine.midiOut.clear();
        ASSERT_EQ (guard.getNumAllocations() + guard.getNumReleases(), 0) << guard.describe();
    }
}

}
