/*
 * Checks that effect parameters reach the rack without clicks, that displays get the settings the
 * units play, and that presets survive saving, loading and malformed text. A small router connects
 * a parameter list to a rack: whatever is set in the list, by a test or by a loaded preset, is
 * stored and applied before the call returns. The click tests play a continuous tone through that
 * rack while one control after another moves. The preset tests write real temporary files and
 * compare the parameter values afterwards.
 */
#include "amp/fx/FxSound.h"
#include "core/routing/FxRouting.h"
#include "core/state/FxPresetFile.h"
#include "support/AudioThreadGuard.h"
#include "support/TestParameters.h"

#include <gtest/gtest.h>

#include <map>

namespace norx
{

namespace
{
/** Parameters that reach a rack as they do in the instrument, but at once. */
struct RoutedRack : ParameterRouter
{
    RoutedRack()
    {
        parameters.setRouter (this);
        rack.prepare (44100.0);
        // Sends each default once, so that the rack and the list agree before the first test step.
        // The rack has been prepared by then and knows its sample rate.
        for (int index = 47; index <= 201; ++index)
            routeParameterChange (index, parameters[index].defaultValue);
    }

    // The list holds a pointer to this object, so it is taken back before the members are
    // destroyed.
    ~RoutedRack() override { parameters.setRouter (nullptr); }

    void routeParameterChange (int index, float value) override
    {
        parameters[index].setValue (value);
        routing.apply (index);
    }

    void sampleRateChanged() override {}
    // The tempo isn't a parameter with an index, so applying the delay's sync switch again is what
    // passes a new tempo on.
    void tempoChanged() override { routing.apply ("FX-Delay-BPMSync"_param); }

    /** Plays low tones; returns the loudest click. */
    double play (int numSamples)
    {
        ClickMeter clicks;
        FxSound sound (numSamples);
        // position lives in the fixture, so the tones go on seamlessly from one call to the next,
        // and a click can't come from the test signal. It fades in over 88200 samples, two
        // seconds, along a smooth curve: halfway, level 0.5 gives 0.25 * (3 - 1) = 0.5.
        for (std::size_t i = 0; i < sound.left.size(); ++i, ++position)
        {
            const auto level = std::min (1.0, position / 88200.0);
            const auto tones = 0.25 * std::sin (0.016 * position) + 0.1 * std::sin (0.031 * position);
            sound.left[i] = (float) (level * level * (3.0 - 2.0 * level) * tones);
            sound.right[i] = 0.8f * sound.left[i];
        }

        // What the change needs built comes now, not when the worker's thread happens to get a turn.
        float* const none[] { sound.left.data(), sound.right.data() };
        // A block of no samples in offline mode lets the rack do this work without moving the
        // sound on.
        rack.setOffline (true);
        rack.process ({ 0, none });
        rack.setOffline (false);

        // Created after the buffers, so that their allocation isn't counted against process().
        const AudioThreadGuard guard;
        sound.through ([this] (int count, float* const* channels) { rack.process ({ count, channels }); }, 128);
        EXPECT_EQ (guard.getCount(), 0) << guard.describe();

        for (const auto x : sound.left)
            EXPECT_LT (std::abs (x), 100.0f);       // false for what isn't a number
        clicks.listen (numSamples, sound.left.data());
        return clicks.takeLoudest();
    }

    double position = 0.0;
    MoxParameterList parameters;
    QvFxModuleV1 rack;
    FxRouting routing { rack, parameters };
};
}

namespace
{
struct Setting
{
    int index;
    float value;
};
// clang-format off
const std::vector<Setting> racks[]
{
    { { "FX-EQ-Gain1"_param, 6 } },
    { { "FX-EQ-FilterType1"_param, 4 },    { "FX-EQ-Freq1"_param, 8000 },      { "FX-EQ-Q1"_param, 10 } },
    { { "FX-Comp-AutoGain"_param, 1 },     { "FX-Comp-AutoRelease"_param, 1 }, { "FX-Comp-Ratio"_param, 6 },
      { "FX-EQ-FilterType2"_param, 0 },    { "FX-EQ-Activated2"_param, 1 },    { "FX-EQ-Enabled2"_param, 1 },
      { "FX-EQ-FilterType3"_param, 4 },    { "FX-EQ-Activated3"_param, 1 },    { "FX-EQ-Enabled3"_param, 1 },
      { "FX-EQ-Freq3"_param, 8000 },
      { "FX-EQ-FilterType4"_param, 5 },    { "FX-EQ-Activated4"_param, 1 },    { "FX-EQ-Enabled4"_param, 1 },
      { "FX-Delay-Activated3"_param, 1 },  { "FX-Delay-Enabled3"_param, 1 },
      { "FX-Reverb-BassGainEnabled"_param, 1 } }
};
// clang-format on

struct FxRacks : testing::TestWithParam<std::size_t>
{
};
}

TEST_P (FxRacks, EveryControlMovesWithoutAClick)
{
    RoutedRack unit;
    for (const auto index : { "FX-Comp-Toggle"_param, "FX-EQ-Toggle"_param, "FX-Delay-Toggle"_param })
        unit.parameters.setParameterValue (index, 1.0f, false);
    for (const auto& [index, value] : racks[GetParam()])
        unit.parameters.setParameterValue (index, value, false);
    unit.rack.finishChanges();
    // Five seconds, which takes the signal well past its fade-in before anything is measured.
    unit.play (220500);

    for (int index = 47; index <= 201; ++index)
    {
        const auto& parameter = unit.parameters[index];
        const auto before = unit.parameters.parameterValue (index);
        constexpr int steps = 6;
        for (int step = 0; step <= steps; ++step)
        {
            // Steps 0 to 5 go from 0 to 5/6 of the range, and the seventh puts the old value back.
            // That last jump is checked for clicks too, and it leaves the rack unchanged for the
            // next parameter.
            const auto value = step < steps ? parameter.fromNormalised ((float) step / steps) : before;
            unit.parameters.setParameterValue (index, value, false);
            EXPECT_LT (unit.play (4410), 5.0e-3) << parameter.name << ", step " << step;
        }
    }

    for (const auto tempo : { 121.0, 60.0, 240.0, 120.0 })
    {
        unit.parameters.setTempo (tempo, 4, 4);
        // The limit is five times stricter than the one for the controls above.
        EXPECT_LT (unit.play (22050), 1.0e-3) << tempo;
    }
}

// The end of the range isn't included, so the indices are exactly those of racks, and a new entry
// there is tested without a change here.
INSTANTIATE_TEST_SUITE_P (, FxRacks, testing::Range<std::size_t> (0, std::size (racks)));

TEST (FxRouting, DisplaysSeeWhatTheUnitsPlay)
{
    TestParameters parameters;
    parameters["FX-EQ-FilterType3"_param] = 5.0f;
    parameters["FX-EQ-Freq3"_param] = 900.0f;
    parameters["FX-EQ-Freq-Ex3"_param] = 1000.0f;
    // Bands count from 0 here and from 1 in the parameter names, so 2 reads "FX-EQ-FilterType3".
    // Giving a band a type and frequencies doesn't switch it on, which is why it isn't heard
    // below.
    const auto band = FxRouting::getEqBand (parameters, 2);
    EXPECT_EQ (band.type, FilterType::bandPass);
    EXPECT_NEAR (band.getRange().low, 833.26f, 0.01f);
    EXPECT_TRUE (FxRouting::getEqBand (parameters, 0).isHeard());
    EXPECT_FALSE (band.isHeard());

    parameters["FX-Reverb-Size"_param] = 50.0f;
    parameters["FX-Reverb-IRType"_param] = 9.0f;
    // An IRType of 9 is expected as impulse index 4. Fields not named here must have their default
    // values, as the whole struct is compared.
    EXPECT_EQ (FxRouting::getReverbSettings (parameters), (ReverbSettings { .impulseIndex = 4, .sizePercent = 50 }));
}

//==============================================================================
namespace
{
struct PresetTest : testing::Test
{
    using Kind = FxPresetFile::Kind;

    PresetTest() { file.deleteFile(); }
    ~PresetTest() override { file.deleteFile(); }

    juce::String path() const { return file.getFullPathName(); }
    float value (int index) const { return unit.parameters.parameterValue (index); }

    RoutedRack unit;
    // Refers to the list and the rack inside unit, so it has to be declared after it.
    FxPresetFile presets { unit.parameters, unit.rack };
    juce::File file { juce::File::createTempFile ("fxpreset") };
};
}

TEST_F (PresetTest, BringBackWhatWasSaved)
{
    struct Case
    {
        Kind kind;
        const char* tag;
        int first, last;
    };
    // Each case gives the root tag and the parameter range of one kind of preset. The ranges leave
    // out 118 to 125, and the preset of the whole rack doesn't keep those either, although they
    // lie between its first and last index.
    for (const auto& c : { Case { Kind::compressor, "Compressor", 48, 59 }, Case { Kind::echo, "Delay", 126, 191 },
                           Case { Kind::equaliser, "EQ", 60, 117 }, Case { Kind::reverb, "Reverb", 192, 201 },
                           Case { Kind::wholeRack, "FX", 48, 201 } })
    {
        std::map<int, float> saved, cleared;
        for (int index = 48; index <= 201; ++index)
        {
            // Gives each index its own position, from 0.25 at 48 to 0.9385 at 201, so values that
            // end up in the wrong place can be noticed. What is remembered is read back from the
            // list, since a parameter may round what it is given.
            const auto position = 0.25f + 0.0045f * (float) (index - 48);
            unit.parameters.setParameterValue (index, unit.parameters[index].fromNormalised (position), false);
            saved[index] = value (index);
        }
        ASSERT_TRUE (presets.saveFxPreset (path(), c.kind, "Me", "Rock"));
        const auto document = juce::parseXML (file);
        ASSERT_TRUE (document->hasTagName (c.tag));
        // One child for each parameter, so the compressor has 59 - 48 + 1 = 12. The reverb has one
        // more for the path of its response, 11 in all, and the whole rack has one child for each
        // of its four units.
        const auto numParametersAndPath = c.last - c.first + 1 + (c.kind == Kind::reverb ? 1 : 0);
        const auto numChildren = c.kind == Kind::wholeRack ? 4 : numParametersAndPath;
        EXPECT_EQ (document->getNumChildElements(), numChildren);

        for (int index = 48; index <= 201; ++index)
        {
            // Moves everything to its minimum, so that a value can only return by being loaded,
            // and those outside the preset can be seen to stay put.
            unit.parameters.setParameterValue (index, unit.parameters[index].minValue, false);
            cleared[index] = value (index);
        }
        ASSERT_TRUE (presets.loadFxPreset (path(), c.kind));
        for (int index = 48; index <= 201; ++index)
        {
            const auto isInPreset = index >= c.first && index <= c.last && (index < 118 || index > 125);
            EXPECT_EQ (value (index), isInPreset ? saved[index] : cleared[index]) << index;
        }
        const auto other = c.kind == Kind::echo ? Kind::reverb : Kind::echo;
        // A file is refused when its root tag belongs to another kind; a preset of the whole rack
        // doesn't pass as one for the echo either.
        EXPECT_FALSE (presets.loadFxPreset (path(), other));
    }
}

TEST_F (PresetTest, TakeTextFromAnywhere)
{
    file.replaceWithText (R"(<EQ Author="x">
        <Parameter Name="FX-EQ-FilterType1" Value="17"/>
        <Parameter Name="FX-EQ-Freq1" Value="-1e30"/>
        <Parameter Name="FX-EQ-Q1" Value="1e999"/>
        <Parameter Name="FX-EQ-Gain1" Value="nan"/>
        <Parameter Name="FX-EQ-Order1" Value=""/>
        <Parameter Name="FX-EQ-MakeupGain" Value="quiet"/>
        <Parameter Name="FX-EQ-Gain2"/>
        <Parameter Name="M-Master Vol" Value="0"/>
        <Parameter Value="3"/>
        <Anything/></EQ>)");
    // Set beforehand to show what loading leaves alone: the gain, whose text isn't a number, and
    // the master volume, which is no part of an equaliser preset.
    unit.parameters.setParameterValue ("FX-EQ-Gain1"_param, 3.0f, false);
    unit.parameters.setParameterValue ("M-Master Vol"_param, 0.9f, false);
    unit.rack.equaliser.soloBand (0);
    ASSERT_TRUE (presets.loadFxPreset (path(), Kind::equaliser));
    // Numbers beyond the range end at its limits: 17 becomes 5, -1e30 becomes 20, and 1e999, too
    // large for a double, becomes 40. Entries that can't be used are skipped without failing the
    // whole file.
    EXPECT_EQ (value ("FX-EQ-FilterType1"_param), 5.0f);
    EXPECT_EQ (value ("FX-EQ-Freq1"_param), 20.0f);
    EXPECT_EQ (value ("FX-EQ-Q1"_param), 40.0f);
    EXPECT_EQ (value ("FX-EQ-Gain1"_param), 3.0f);
    EXPECT_EQ (value ("FX-EQ-Order1"_param), 2.0f);
    EXPECT_EQ (value ("FX-EQ-MakeupGain"_param), 0.0f);
    EXPECT_EQ (value ("M-Master Vol"_param), 0.9f);
    EXPECT_EQ (unit.rack.equaliser.getSoloBand(), -1) << "a preset is heard as a whole";

    // A text counts only if all of it is one number, so "1-2" isn't read as 1. The rejected ones
    // come first because they must leave the 3 from above in place; "+.5e1" then gives 0.5 * 10 =
    // 5, and spaces around a number are allowed.
    for (const auto& [text, gain] : { std::pair { "e5", 3.0f },
                                      { "1-2", 3.0f },
                                      { "1.2.3", 3.0f },
                                      { "+-1", 3.0f },
                                      { "2e", 3.0f },
                                      { "+.5e1", 5.0f },
                                      { " -2. ", -2.0f } })
    {
        file.replaceWithText (R"(<EQ><Parameter Name="FX-EQ-Gain1" Value=")" + juce::String (text) + R"("/></EQ>)");
        ASSERT_TRUE (presets.loadFxPreset (path(), Kind::equaliser));
        EXPECT_EQ (value ("FX-EQ-Gain1"_param), gain) << text;
    }

    // Broken XML and a root tag of another kind make loading fail as a whole, unlike a single bad
    // value.
    for (const auto* text : { "", "<EQ><Parameter Name=\"FX-EQ-Gain1\" Value=\"9\"/>", "not a document", "<Reverb/>" })
    {
        file.replaceWithText (text);
        EXPECT_FALSE (presets.loadFxPreset (path(), Kind::equaliser)) << text;
    }
    EXPECT_FALSE (presets.loadFxPreset (path() + "nowhere", Kind::equaliser));
    EXPECT_FALSE (presets.loadFxPreset ("", Kind::equaliser));
}

TEST_F (PresetTest, KeepRatingAndResponse)
{
    // Saves over a file with the given text and returns the rating found afterwards. Saving takes
    // no rating, so it has to come from the old file: 3 is kept, -2 is raised to 0, and a file
    // that can't be read counts as 0 and is still replaced.
    const auto saveOver = [this] (const juce::String& text) {
        file.replaceWithText (text);
        EXPECT_TRUE (presets.saveFxPreset (path(), Kind::reverb, "Me", "Rock"));
        return juce::parseXML (file)->getStringAttribute ("Rating");
    };
    EXPECT_EQ (saveOver ("<Reverb Rating=\"3\"/>"), "3");
    EXPECT_EQ (saveOver ("<Reverb Rating=\"-2\"/>"), "0");
    EXPECT_EQ (saveOver ("something else"), "0");

    // A response that is gone on this machine stays named in the preset, and the reverb goes on sounding.
    const auto response = juce::String ("C:\\Responses\\Church.wav");
    file.replaceWithText ("<Reverb><Parameter Name=\"FX-Reverb-IRType\" Value=\"4.0\"/>"
                          "<third_IR path=\""
                          + response + "\"/></Reverb>");
    ASSERT_TRUE (presets.loadFxPreset (path(), Kind::reverb));
    EXPECT_EQ (value ("FX-Reverb-IRType"_param), 4.0f);
    EXPECT_EQ (unit.rack.reverb.getUserImpulsePath(), response);
    // Called before playing, so that the rack is heard with the loaded preset in effect.
    unit.rack.finishChanges();
    auto sound = FxSound::impulse (20000);
    sound.through ([this] (int count, float* const* channels) { unit.rack.process ({ count, channels }); });
    sound.through ([this] (int count, float* const* channels) { unit.rack.process ({ count, channels }); });
    EXPECT_GT (FxSound::peak (sound.left, 100, 20000), 0.0f);

    const auto nowhere = file.getSiblingFile ("no folder").getChildFile ("x");
    EXPECT_FALSE (presets.saveFxPreset (nowhere.getFullPathName(), Kind::reverb, {}, {}));

    const auto folder = file.getSiblingFile (file.getFileName() + " folder");
    // A folder stands where the preset should go. Saving must fail and leave it there, and it is
    // removed by hand because the fixture only deletes its own file.
    folder.createDirectory();
    EXPECT_FALSE (presets.saveFxPreset (folder.getFullPathName(), Kind::reverb, {}, {}));
    EXPECT_TRUE (folder.isDirectory());
    folder.deleteRecursively();
}

}
