/*
 * Creates, uses and destroys instances while two others play on threads of their own. A further
 * thread saves the first one's state over and over and now and then loads it into the second,
 * while the test's own thread changes parameters, loads a chord bank and runs the message loop.
 * Both players must have got blocks done, with finite output.
 */
#include "support/InstalledInstrument.h"
#include "support/ui/Messages.h"

#include <thread>

namespace norx
{

/** Plays an instance as a host does: on a thread of its own, under the framework's lock. */
class PlayingThread
{
public:
    explicit PlayingThread (juce::AudioProcessor& p) : processor (p), thread ([this] { run(); }) {}
    ~PlayingThread() { stop(); }

    // Can be called twice, by the test and then by the destructor, because joinable() is false
    // after the first join.
    void stop()
    {
        playing = false;
        if (thread.joinable())
            thread.join();
    }

    std::atomic<int> numBlocks { 0 };
    std::atomic<bool> isFinite { true };

private:
    void run()
    {
        juce::AudioBuffer<float> audio (2, 256);
        for (int block = 0; playing; ++block)
        {
            juce::MidiBuffer midi;
            const int note = 40 + block / 16 % 40;
            if (block % 16 == 0)
                midi.addEvent (juce::MidiMessage::noteOn (1, note, 0.8f), 10);
            if (block % 16 == 12)
                midi.addEvent (juce::MidiMessage::noteOff (1, note), 10);

            // Held from the check to the end of the block, so that suspending the processor can't
            // come in between.
            const juce::ScopedLock sl (processor.getCallbackLock());
            if (! processor.isSuspended())
            {
                processor.processBlock (audio, midi);
                isFinite = isFinite && std::isfinite (audio.getMagnitude (0, 256));
                ++numBlocks;
            }
        }
    }

    juce::AudioProcessor& processor;
    std::atomic<bool> playing { true };
    // Declared last, since run() starts at once and uses the members above, which have to be
    // initialised by then.
    std::thread thread;
};

TEST (Instances, ComeAndGoWhileOthersPlay)
{
    InstalledInstrument first;
    Norx3AudioProcessor second;
    second.setRateAndBufferSizeDetails (48000.0, 256);
    second.prepareToPlay (48000.0, 256);
    first.processor->setNonRealtime (false);
    // Declared after the processors they play, so they are stopped and joined before those are
    // destroyed.
    PlayingThread playsFirst (*first.processor), playsSecond (second);

    std::atomic<bool> saving { true };
    std::thread host ([&] {
        juce::MemoryBlock song;
        for (int i = 0; saving; ++i)
        {
            first.processor->getStateInformation (song);
            if (i % 8 == 0)
                second.setStateInformation (song.getData(), (int) song.getSize());
        }
    });

    for (int i = 0; i < 12; ++i)
    {
        auto third = std::make_unique<Norx3AudioProcessor>();
        if (i % 3 != 0)                          // every third is only looked at
        {
            third->setNonRealtime (i % 3 == 1);
            third->prepareToPlay (44100.0, 256);
            juce::AudioBuffer<float> audio (2, 256);
            auto midi = InstalledInstrument::noteOn (50);
            third->processBlock (audio, midi);
        }

        // clang-format off
        const std::pair<int, int> changes[]
        {
            { Param::sequencerPlay, i % 2 }, { "AMP-Type-Index"_param, i % 7 }, { Param::chordIndex, i },
            { Param::patternIndex, i % 8 }, { Param::capo, i % 5 }, { "Max Voices"_param, 64 + i },
            { "M-Doubling Tog"_param, i / 2 % 2 }
        };
        // clang-format on
        for (const auto& [index, value] : changes)
            first.parameters().setParameterValue (index, (float) value, true);
        first.processor->getInstrument().strumming.loadChordBank (getAppInfo().getChordBankFolder().getFullPathName(),
                                                                  "Default");
        // Gives queued messages 20 ms to be handled while third is still alive. It is destroyed at
        // the end of the round.
        juce::MessageManager::getInstance()->runDispatchLoopUntil (20);
    }
    saving = false;
    host.join();

    for (auto* player : { &playsFirst, &playsSecond })
    {
        // A player that was locked out or suspended from the start would never get past 10 blocks.
        EXPECT_TRUE (waitUntil ([player] { return player->numBlocks > 10; }));
        player->stop();
        EXPECT_TRUE (player->isFinite);
    }
    EXPECT_EQ (first.processor->getStatusText(), "Success");
}

}
