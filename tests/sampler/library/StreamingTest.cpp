#include "sampler/SamplerRig.h"

namespace norx
{

namespace
{
struct Loop
{
    juce::int64 start, end;
};

/** What a ramp recording plays: its own frames, but for the 441 that fade into what precedes the loop. */
void expectRamp (const std::vector<float>& audio, int numFrames, Loop loop, const std::string& what)
{
    const auto fade = std::min ({ (juce::int64) 441, loop.start, loop.end - loop.start });
    for (size_t i = 0; i < audio.size(); ++i)
    {
        auto frame = (juce::int64) i;
        if (loop.end > 0 && frame >= loop.end)
            frame = loop.start + (frame - loop.end) % (loop.end - loop.start);

        const auto value = [] (juce::int64 f) { return (float) f / 1048576.0f; };
        if (loop.end == 0 || frame < loop.end - fade)
        {
            ASSERT_EQ (audio[i], frame < numFrames ? value (frame) : 0.0f) << what << ", sample " << i;
        }
        else
        {
            const auto k = (float) (frame - (loop.end - fade)) / (float) fade;
            ASSERT_NEAR (audio[i], value (frame) * (1 - k) + value (frame - (loop.end - loop.start)) * k, 1e-5f)
                << what << ", sample " << i;
        }
    }
}
}

TEST (Streaming, PlaysEveryFrameAsStored)
{
    constexpr int numFrames = 30000;
    for (const auto loop :
         { Loop { 0, 0 }, Loop { 9000, 25000 }, Loop { 2000, 2300 }, Loop { 600, 601 }, Loop { 2100, 12000 } })
    {
        CodedLibrary library;
        library.signal = CodedLibrary::Signal::ramp;
        library.frames = numFrames;
        library.loops = loop.end > 0;
        library.loopStart = loop.start;
        library.loopEnd = loop.end;

        for (const auto chunkFrames : { 2400, 4096 })
        {
            SamplerRig rig (library, 44100.0, chunkFrames);
            for (const auto blockSize : { 1, 64, 441, 512, 4096 })
            {
                rig.noteOn (40);
                std::vector<float> audio;
                while (audio.size() < 60000)
                    append (audio, rig.render (blockSize));
                expectRamp (audio, numFrames, loop,
                            "loop " + std::to_string (loop.start) + ".." + std::to_string (loop.end) + ", block "
                                + std::to_string (blockSize));
                rig.engine.resetVoices();
                rig.render (512);
            }
        }
    }
}

}
