#include "sampler/SamplerRig.h"

namespace norx
{

namespace
{
/** Which takes follow each other when one note is played again and again. */
std::vector<int> playTakes (ZonePicker& picker, ZonePicker::Choice choice, int count)
{
    std::vector<int> takes;
    for (int i = 0; i < count; ++i)
        takes.push_back (picker.pick (choice, { 95, 63, 31 })->config.cycleIndex);
    return takes;
}

std::shared_ptr<SampleSet> load (const CodedLibrary& library)
{
    const juce::TemporaryFile folder;
    EXPECT_TRUE (library.write (folder.getFile()).wasOk());
    const auto file = SampleLibraryWriter::getLibraryFile (folder.getFile(), library.name);
    const auto set = QvSampleDatabase::getInstance()->loadSampleSet (file, 2400).set;
    folder.getFile().deleteRecursively();
    return set;
}
}

TEST (ZonePicker, ChoosesTheVelocityLayer)
{
    CodedLibrary library;
    library.groups = {
        { 86, "One", { 60 }, 1 }, { 87, "Two", { 60 }, 2 }, { 88, "Three", { 60 }, 3 }, { 89, "Four", { 60 }, 4 }
    };
    ZonePicker picker (load (library));

    struct Case
    {
        int group, velocity, layer;
    };
    // clang-format off
    for (const auto& c : { Case { 86, 1, 0 }, { 86, 127, 0 }, { 87, 64, 0 }, { 87, 63, 1 }, { 88, 96, 0 },
                           { 88, 95, 1 },
                           { 88, 64, 1 }, { 88, 63, 2 }, { 88, 1, 2 }, { 89, 32, 2 }, { 89, 31, 3 } })
    // clang-format on
        EXPECT_EQ (picker.pick ({ c.group, 60, c.velocity }, { 95, 63, 31 })->config.velocityLayer, c.layer)
            << "group " << c.group << ", velocity " << c.velocity;

    EXPECT_EQ (picker.pick ({ 86, 61, 100 }, { 95, 63, 31 }), nullptr) << "a note without a recording";
    EXPECT_EQ (picker.pick ({ 90, 60, 100 }, { 95, 63, 31 }), nullptr) << "an unknown articulation";
}

TEST (ZonePicker, TakesFollowTheCycleMode)
{
    CodedLibrary library;
    library.groups = { { 86, "Four", { 60, 61 }, 1, 4 }, { 87, "Two", { 60 }, 1, 2 }, { 43, "Noise", { 0 }, 1, 2 } };
    const auto set = load (library);
    using Takes = std::vector<int>;

    ZonePicker picker (set);
    EXPECT_EQ (playTakes (picker, { 86, 60, 100 }, 12), (Takes { 0, 1, 2, 3, 1, 2, 3, 0, 2, 3, 0, 1 }));
    EXPECT_EQ (playTakes (picker, { 87, 60, 100 }, 4), (Takes { 0, 1, 0, 1 }));

    // The second guitar of a doubled note plays another take, and leaves the round robin alone.
    const auto* first = picker.pick ({ 86, 61, 100 }, { 95, 63, 31 });
    EXPECT_EQ (playTakes (picker, { 86, 61, 100, CycleMode::RoundRobin, first }, 2), (Takes { 2, 2 }));
    EXPECT_EQ (playTakes (picker, { 86, 61, 100 }, 1), (Takes { 1 }));

    picker.restart();
    EXPECT_EQ (playTakes (picker, { 86, 60, 100 }, 2), (Takes { 0, 1 }));

    // One counter for all notes, but noises keep their own.
    picker.restart();
    EXPECT_EQ (playTakes (picker, { 86, 60, 100, CycleMode::Shared }, 2), (Takes { 0, 1 }));
    EXPECT_EQ (playTakes (picker, { 43, 0, 100, CycleMode::Shared }, 2), (Takes { 0, 1 }));
    EXPECT_EQ (playTakes (picker, { 86, 61, 100, CycleMode::Shared }, 2), (Takes { 2, 3 }));

    auto last = -1;
    for (const auto take : playTakes (picker, { 86, 60, 100, CycleMode::Random }, 200))
        EXPECT_NE (std::exchange (last, take), take);
}

}
