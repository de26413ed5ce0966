#include "base/ArticulationTables.h"
#include "base/SharedTables.h"
#include "base/engine/SampleGroups.h"

#include <gtest/gtest.h>

using namespace norx;

TEST (KeySwitches, HaveTheirCaptions)
{
    // clang-format off
    struct { int note; const char* normal; const char* strum; } const cases[] =
    {
        { 22, "", "" }, { 23, "PHC", "PHC" }, { 30, "SGC", "SGC" }, { 31, "StringForce6C", "" },
        { 36, "StringForce1C", "StrumChord1" }, { 37, "CapoForceC_NORX", "StrumChord2" }, { 38, "", "StrumChord3" },
        { 59, "", "StrumChord24" }, { 60, "", "StrumPlaySEQ1" }, { 71, "", "ArpStr1" }, { 72, "", "StrumDSBassOpen" },
        { 80, "", "" }, { 83, "", "StrumUSMute" }, { 85, "", "StrumTimeC" }, { 88, "", "" },
        { 89, "ScratchC", "ScratchC" },
        { 97, "StrumModeToggleC", "StrumModeToggleC" }, { 104, "OpenStringFirstC", "OpenStringFirstC" },
        { 105, "", "" }, { 107, "CapoLogicModeC", "CapoLogicModeC" }, { 108, "", "" }
    };
    // clang-format on

    for (auto& c : cases)
    {
        EXPECT_STREQ (getKeySwitchCaption (c.note, false), c.normal) << c.note;
        EXPECT_STREQ (getKeySwitchCaption (c.note, true), c.strum) << c.note;
    }
}

TEST (KeySwitches, PlayTheNoisesOfARiff)
{
    EXPECT_EQ (noiseKindToKey (metronomeSounds[0].noiseKind), 90);
    EXPECT_EQ (noiseKindToKey (7), 96);
    EXPECT_EQ (noiseKindToKey (8), 100);

    EXPECT_TRUE (isSpecialArticulationId (52));
    EXPECT_FALSE (isSpecialArticulationId (91));
}

TEST (ControllerNames, ComeWithAndWithoutBlanks)
{
    const auto& names = midiControllerNames();
    const auto& compact = midiControllerNamesCompact();
    ASSERT_EQ (names.size(), 129);
    ASSERT_EQ (compact.size(), 129);

    EXPECT_EQ (names[0], "Bend");
    EXPECT_EQ (names[1], "0.BankSel MSB");
    EXPECT_EQ (names[4], "3.Control");
    EXPECT_EQ (names[66], "65.Porta On/Off");
    EXPECT_EQ (compact[66], "65.PortaOnOff");
    EXPECT_EQ (compact[125], "124.OmniModeOff");
    EXPECT_EQ (compact[17], "16.GenPurp1");
}
