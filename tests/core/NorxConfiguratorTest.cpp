#include "core/SoundPath.h"

#include "base/engine/SampleGroups.h"
#include "sampler/SamplerRig.h"
#include "support/TestParameters.h"

#include <cmath>
#include <utility>

namespace norx
{

namespace
{
class Configurator : public testing::Test
{
protected:
    void load (CodedLibrary library)
    {
        rig = std::make_unique<SamplerRig> (library);
        configurator = std::make_unique<NorxConfigurator> (rig->engine, parameters, performance);
        rig->engine.setConfigurator (*configurator);
        soundPath = std::make_unique<SoundPath> (parameters, *configurator, ampSection, effectsRack);
        soundPath->setSampleRate (rig->engine.engineSampleRate());
        soundPath->reset();
        rig->engine.setOutput (*soundPath);
        rig->render (4096);       // lets the output's level settle
    }

    ~Configurator() override { rig = nullptr; }

    VoiceStart prepare (int groupId, const QvVoiceCommand& command = {})
    {
        VoiceStart start;
        const auto zones = rig->database->collectSamples ({ "NORXBt", "NORXFg" });
        const auto zone =
            std::find_if (zones.begin(), zones.end(), [&] (const auto& z) { return z->config.groupId == groupId; });
        EXPECT_NE (zone, zones.end()) << groupId;
        configurator->prepareVoiceStart (start, **zone, command);
        return start;
    }

    TestParameters parameters;
    PerformanceState performance;
    QvGuitarAmpModule ampSection;                            // both are off
    QvFxModuleV1 effectsRack;
    std::unique_ptr<NorxConfigurator> configurator;
    std::unique_ptr<SoundPath> soundPath;
    std::unique_ptr<SamplerRig> rig;
};

float levelOf (const std::vector<float>& audio)
{
    double sum = 0;
    for (const auto x : audio)
        sum += (double) x * x;
    return (float) std::sqrt (sum / (double) audio.size());
}
}

TEST_F (Configurator, ChoosesWhereAndHowASampleStarts)
{
    const auto library = CodedLibrary::completeGuitar ("NORXBt", 3000);
    load (library);

    struct Case
    {
        int group;
        float startTime;
        double position;
        float delay, attack, release;
    };
    // clang-format off
    for (const auto& c : { Case { 86, 35, 1544, 0, 0.001f, 0.25f }, { 86, 0, 0, 0, 0.001f, 0.25f },
                           { 68, 35, 1544, 0, 0.005f, 10 },
                           { 45, 35, 0, 0, 0.005f, 10 }, { 6, 35, 0, 0, 0.005f, 10 }, { 80, 35, 0, 0, 0.005f, 0.25f },
                           { 7, 35, 1764, 0, 0.001f, 0.25f }, { 31, 20, 1764 - 0.015 * 44100, 0.015f, 0.001f, 0.25f } })
    // clang-format on
    {
        parameters["M-Start Time"_param] = c.startTime;
        parameters["M-Release Time"_param] = 250;
        const auto start = prepare (c.group);
        EXPECT_NEAR (start.startPosition, c.position, 0.01) << "group " << c.group;
        EXPECT_NEAR (start.envelope.delay, c.delay, 1e-6f) << "group " << c.group;
        EXPECT_NEAR (start.envelope.attack, c.attack, 1e-6f) << "group " << c.group;
        EXPECT_NEAR (start.envelope.release, c.release, 1e-6f) << "group " << c.group;
    }

    parameters["Hold Pedal Tog"_param] = 1;
    EXPECT_TRUE (prepare (86).envelope.longRelease);
    EXPECT_FALSE (prepare (45).envelope.longRelease);
    EXPECT_FALSE (prepare (68).envelope.longRelease);

    QvVoiceCommand muted;
    muted.mutedNote = true;
    parameters["S-ADSR Switch"_param] = 1;
    EXPECT_EQ (prepare (86, muted).envelope.sustainDb, -40.0f);
    EXPECT_FALSE (prepare (86, muted).envelope.longRelease);
    performance.ccMuteMode = MuteMode::muteWithReleaseNoise;
    EXPECT_TRUE (prepare (86, muted).envelope.longRelease);
}

TEST_F (Configurator, FingerPickedTransitionsStartAtTheirCue)
{
    auto library = CodedLibrary::completeGuitar ("NORXFg", 6000);
    library.cueStart = 4000;
    library.relPos = 2000;
    load (library);
    QvVoiceCommand command;
    command.transitionLevel = 0.5f;

    EXPECT_EQ (prepare (7, command).startPosition, 4000.0);
    EXPECT_EQ (prepare (7, command).transitionLevel, 0.5f);
    EXPECT_EQ (prepare (86, command).transitionLevel, 1.0f);
    EXPECT_EQ (prepare (80, command).startPosition, 4000.0);
    command.slidesFromAfar = true;
    EXPECT_EQ (prepare (80, command).startPosition, 2000.0);
    EXPECT_EQ (prepare (69, command).startPosition, 4000.0) << "a slide out knows one cue";
    parameters["M-Start Time"_param] = 15;
    EXPECT_NEAR (prepare (7, command).startPosition, 4000 - 0.02 * 44100, 0.01);
}

TEST_F (Configurator, SetsTheLevelOfEveryKindOfSample)
{
    CodedLibrary library;
    library.signal = CodedLibrary::Signal::constant;
    library.frames = 44100;
    // clang-format off
    library.groups = { { 91, "Sus6", { 40 } }, { 80, "SU1", { 40 } }, { 50, "Rel6", { 40 } }, { 6, "Fret", { 40 } },
                       { 43, "Press", { 40 } },
                       { 51, "Scratch", { 40 } }, { 75, "Stroke", { 40 } }, { 92, "Wheel", { 40 } } };
    // clang-format on
    load (library);
    const auto output = 0.6f * 0.9f * 0.5f;          // microphone, master volume, recording

    struct Case
    {
        int group;
        float gain, transitionLevel = 1.0f;
    };
    for (const auto& c : { Case { 91, 1.0f },
                           { 80, 1.0f },
                           { 50, 0.3f },
                           { 6, 0.3f },
                           { 43, 0.5f },
                           { 51, 2.0f },
                           { 51, 0.5f, 0.25f },
                           { 75, 0.9f },
                           { 92, 1.0f } })
    {
        rig->guitarist.articulationId = c.group;
        rig->guitarist.transitionLevel = c.transitionLevel;
        rig->noteOn (40);
        EXPECT_NEAR (rig->render (8000).back(), output * c.gain, 1e-4f) << "group " << c.group;
        rig->engine.resetVoices();
        rig->render (512);
    }

    // To the right: the left side falls.
    parameters["M-Pan"_param] = 40;
    rig->guitarist.articulationId = 91;
    rig->noteOn (40);
    juce::AudioBuffer<float> buffer (2, 8000);
    rig->renderer->render (buffer);
    EXPECT_NEAR (buffer.getSample (0, 7999), output * 0.6f, 1e-4f);
    EXPECT_NEAR (buffer.getSample (1, 7999), output, 1e-4f);
}

TEST_F (Configurator, AMovingHandIsSofterBeforeAnAmplifierThatLiftsIt)
{
    load (CodedLibrary::completeGuitar ("NORXBt", 3000));
    const auto levelOfScratch = [this] (float level) {
        QvVoiceCommand command;
        command.transitionLevel = level;
        return prepare (Group::scratch2, command).transitionLevel;
    };
    struct Case
    {
        const char* amplifier;
        bool isOn, lifts;
    };
    for (const auto& [amplifier, isOn, lifts] :
         { Case { "65 Twang", true, false }, Case { "Jazz 120", true, false }, Case { "Lead 800", true, true },
           Case { "Metal Treble", true, true }, Case { "Mesa Double", true, true },
           Case { "Mesa Double", false, false } })
    {
        const auto index = std::ranges::find (amplifierNames, std::string_view (amplifier)) - amplifierNames;
        parameters["AMP-Type-Index"_param] = (float) index;
        parameters["AMP-Enabled"_param] = isOn ? 1.0f : -1.0f;
        EXPECT_EQ (levelOfScratch (1.0f), 1.0f) << amplifier << ": the scratch key's own";
        if (lifts)
            EXPECT_LT (levelOfScratch (0.025f), 0.007f) << amplifier;
        else
            EXPECT_EQ (levelOfScratch (0.025f), 0.025f) << amplifier << isOn;
    }
}

TEST_F (Configurator, NoteGlidesFromItsPicksLevelToItsOwn)
{
    CodedLibrary library;
    library.signal = CodedLibrary::Signal::constant;
    library.frames = 44100;
    library.attackFrames = 6000;
    load (library);
    parameters["M-Start Time"_param] = 0;
    parameters["M-Pick A Ratio"_param] = 2;
    const auto output = 0.6f * 0.9f * 0.5f;

    rig->noteOn (40);
    const auto audio = rig->render (8000);
    EXPECT_NEAR (audio[5999], output, 1e-4f);
    EXPECT_NEAR (audio[6000 + 131], output / (2.0f - std::exp (-2.2f)), 1e-3f) << "3 ms later";
    EXPECT_NEAR (audio.back(), output / 2, 1e-5f);

    parameters["M-Pick A Ratio"_param] = 3;
    const auto turned = rig->render (2000);
    EXPECT_NEAR (turned.front(), output / 2, 2e-3f) << "the knob makes no step in a note that has settled";
    EXPECT_NEAR (turned.back(), output / 3, 1e-5f);
}

TEST_F (Configurator, ANoteEndsSoonWhenTheNextIsSlidOrHammeredFromIt)
{
    CodedLibrary library;
    library.signal = CodedLibrary::Signal::constant;
    library.frames = 44100;
    load (library);
    parameters["M-Release Time"_param] = 500;

    struct Case
    {
        Legato next;
        int note;
        bool isOver;
    };
    for (const auto& [next, note, isOver] : { Case { Legato::slide, 40, true }, Case { Legato::hammerOrPull, 40, true },
                                              Case { Legato::slide, 41, false } })
    {
        rig->noteOn (40);
        rig->render (4096);
        rig->engine.fadeInto (next, note);
        rig->noteOff (40);
        EXPECT_EQ (rig->render (2400).back() == 0.0f, isOver) << (int) next << " " << note;
        rig->engine.resetVoices();
        rig->render (512);
    }
}

TEST_F (Configurator, StereoModeWidensWithoutChangingTheMiddle)
{
    parameters["Sound Mode"_param] = 0;
    load (CodedLibrary {});
    rig->noteOn (40);
    juce::AudioBuffer<float> buffer (2, 2000);
    rig->renderer->render (buffer);

    std::vector<float> middle, side;
    for (int i = 0; i < 2000; ++i)
    {
        middle.push_back ((buffer.getSample (0, i) + buffer.getSample (1, i)) / 2);
        side.push_back ((buffer.getSample (1, i) - buffer.getSample (0, i)) / 2);
    }
    EXPECT_EQ (readSampleCode (std::span (middle).subspan (500))->note, 40);
    EXPECT_EQ (levelOf ({ side.begin(), side.begin() + 88 }), 0.0f) << "the width signal comes 2 ms later";
    EXPECT_GT (levelOf (side), 0.02f * levelOf (middle));
}

TEST_F (Configurator, DoublingIsSwitchedAndTurnedWithoutClicks)
{
    CodedLibrary library;
    library.signal = CodedLibrary::Signal::constant;
    library.loops = true;
    library.loopStart = 1000;
    library.loopEnd = 4000;
    load (library);
    rig->noteOn (40);
    rig->render (4096);

    const auto turnTo = [&] (bool on, float width) {
        rig->engine.setDoubling (on);
        parameters["M-Doubling Tog"_param] = on;
        parameters["M-Doubling Wid"_param] = width;
        juce::AudioBuffer<float> buffer (2, 4096);
        rig->renderer->render (buffer);
        for (int channel = 0; channel < 2; ++channel)
        {
            const auto range = buffer.findMinMax (channel, 0, 4096);
            EXPECT_GT (range.getStart(), 0.1f) << on << " " << width << " " << channel;
            EXPECT_LT (range.getLength(), 1.0e-4f) << on << " " << width << " " << channel;
        }
    };
    turnTo (true, 15);
    turnTo (true, 50);
    turnTo (true, 10);
    turnTo (false, 10);
}

TEST_F (Configurator, SoundModeIsSwitchedWithoutClicks)
{
    StereoImage image (parameters);
    image.setSampleRate (44100.0);
    std::array<float, 2> last { 0.0f, 0.0f };
    auto largestStep = 0.0f;
    for (int block = 0; block < 80; ++block)
    {
        parameters["Sound Mode"_param] = block / 20 % 2 == 0 ? 1.0f : 0.0f;
        std::array<std::array<float, 128>, 2> sides;         // of a doubled note that is still heard
        for (int i = 0; i < 128; ++i)
        {
            const auto time = 0.0142f * (float) (block * 128 + i);          // 100 Hz
            sides[0][(size_t) i] = std::sin (time);
            sides[1][(size_t) i] = -std::sin (time);
        }
        float* const mix[] { sides[0].data(), sides[1].data() };
        image.process (mix, 128);
        for (size_t side = 0; side < 2; ++side)
            for (const auto sample : sides[side])
                largestStep = std::max (largestStep, std::abs (sample - std::exchange (last[side], sample)));
    }
    EXPECT_LT (largestStep, 0.02f);
}

/** A gain that sets off at full speed is heard as a click, too. */
TEST_F (Configurator, LevelsMoveWithoutClicks)
{
    struct Case
    {
        int index;
        float from, to, limit;
    };
    for (const auto& [index, from, to, limit] : { Case { "M-Mic 1 Vol"_param, 0.1f, 1.0f, 1.0e-4f },
                                                  { "M-Master Vol"_param, 0.1f, 1.0f, 1.0e-4f },
                                                  { "M-Pan"_param, 0.0f, 90.0f, 1.0e-4f },
                                                  { "M-Pick A Ratio"_param, 1.0f, 1.5f, 3.0e-3f } })
    {
        CodedLibrary library;
        library.signal = CodedLibrary::Signal::constant;
        library.frames = 100000;
        load (library);
        auto& parameter = parameters[index];
        rig->noteOn (40);
        rig->render (8000);

        std::vector<float> audio;
        for (int step = 0; step < 12; ++step)
        {
            parameter = step % 2 == 0 ? to : from;
            append (audio, rig->render (step % 4 < 2 ? 3000 : 500));
        }
        parameter = parameterTable[index].defaultValue;

        auto largestKink = 0.0f;
        for (size_t i = 2; i < audio.size(); ++i)
            largestKink = std::max (largestKink, std::abs (audio[i] - 2 * audio[i - 1] + audio[i - 2]));
        EXPECT_LT (largestKink, limit) << parameterTable[index].name;
    }
}

TEST_F (Configurator, TheWidthKeepsItsBodyDownTo300Hz)
{
    parameters["Sound Mode"_param] = 0;
    parameters["M-Mic 2 Vol"_param] = 1;
    StereoImage image (parameters);
    image.setSampleRate (44100.0);

    const auto radians = juce::MathConstants<double>::twoPi * 300.0 / 44100.0;
    std::vector<float> left (44100);
    for (size_t i = 0; i < left.size(); ++i)
        left[i] = (float) std::sin (radians * (double) i);
    auto right = left;
    for (size_t i = 0; i < left.size(); i += 441)
    {
        float* const mix[] { left.data() + i, right.data() + i };
        image.process (mix, 441);
    }

    auto middle = 0.0f, side = 0.0f;
    for (auto i = left.size() / 2; i < left.size(); ++i)
    {
        middle = std::max (middle, right[i] + left[i]);
        side = std::max (side, right[i] - left[i]);
    }
    EXPECT_NEAR (20.0f * std::log10 (side / middle), -6.02f - 0.97f, 0.1f) << "half the level, at the filter's corner";
}

TEST_F (Configurator, ModulationWheelReachesSoundingAndNewVoices)
{
    struct VibratoGuitarist : PlainGuitarist
    {
        QvVoiceCommand processMidiEvent (QvMidiEvent& event) override
        {
            auto command = PlainGuitarist::processMidiEvent (event);
            command.liveParameterUpdates = true;
            return command;
        }
    } guitarist;

    CodedLibrary library;
    library.signal = CodedLibrary::Signal::constant;
    library.frames = 200000;
    load (library);
    rig->engine.setControlModule (&guitarist);
    parameters["S-Auto Mod Toggle"_param] = 0;
    parameters["S-Mod Volume Range"_param] = 6;

    rig->noteOn (40);
    const auto plain = rig->render (8000).back();
    parameters["M-Vibrato"_param] = 1;
    const auto peakOf = [] (const std::vector<float>& audio) { return *std::max_element (audio.begin(), audio.end()); };
    EXPECT_NEAR (peakOf (rig->render (22050)) / plain, 2.0f, 0.02f) << "6 dB of tremolo";

    rig->noteOn (40);
    rig->render (4096);
    EXPECT_NEAR (peakOf (rig->render (22050)) / plain, 4.0f, 0.2f) << "the new voice, too";

    parameters["M-Vibrato"_param] = 0;
    rig->render (8000);
    EXPECT_NEAR (rig->render (64).back() / plain, 2.0f, 0.01f);
}

}
