#include "base/SharedTables.h"

namespace norx
{

namespace
{
struct ControllerName
{
    int number;
    const char* name;
};

// clang-format off
constexpr ControllerName namedControllers[] =
{
    { 0, "BankSel MSB" }, { 1, "Mod" }, { 2, "Breath" }, { 4, "Foot" }, { 5, "Portamento" }, { 6, "DataEnt MSB" },
    { 7, "Volume" }, { 8, "Balance" }, { 10, "Pan" }, { 11, "Exp" },
    { 16, "Gen Purp 1" }, { 17, "Gen Purp 2" }, { 18, "Gen Purp 3" }, { 19, "Gen Purp 4" },
    { 32, "BankSel LSB" }, { 33, "Modulation LSB" }, { 34, "Breath LSB" }, { 36, "Foot LSB" }, { 37, "Porta LSB" },
    { 38, "DataEnt LSB" }, { 39, "Volume LSB" }, { 40, "Balance LSB" }, { 42, "Pan LSB" }, { 43, "Expr LSB" },
    { 64, "Hold" }, { 65, "Porta On/Off" }, { 66, "Sostenuto" }, { 67, "Soft Pedal" }, { 68, "Legato FS" },
    { 69, "Hold 2" }, { 70, "Sound Var" }, { 71, "Harmonic" }, { 72, "Release Time" }, { 73, "Attack Time" },
    { 74, "Brightness" },
    { 80, "Gen Purp 5" }, { 81, "Gen Purp 6" }, { 82, "Gen Purp 7" }, { 83, "Gen Purp 8" }, { 84, "Porta Ctrl" },
    { 91, "ExtEff 1 Depth" }, { 92, "ExtEff 2 Depth" }, { 93, "ExtEff 3 Depth" }, { 94, "ExtEff 4 Depth" },
    { 95, "ExtEff 5 Depth" },
    { 96, "DataIncr" }, { 97, "DataDecr" }, { 98, "NRPN LSB" }, { 99, "NRPN MSB" }, { 100, "RPN LSB" },
    { 101, "RPN MSB" },
    { 120, "AllSndOff" }, { 121, "Reset Ctrl" }, { 122, "Local Ctrl" }, { 123, "AllNoteOff" },
    { 124, "Omni Mode Off" }, { 125, "Omni Mode On" }, { 126, "Mono Mode On" }, { 127, "Poly Mode On" }
};
// clang-format on

juce::StringArray makeControllerNames (const char* charactersToLeaveOut)
{
    juce::StringArray names { "Bend" };

    for (int number = 0; number < 128; ++number)
        names.add (juce::String (number) + ".Control");

    for (auto& controller : namedControllers)
    {
        const auto name = juce::String (controller.name).removeCharacters (charactersToLeaveOut);
        names.set (controller.number + 1, juce::String (controller.number) + "." + name);
    }

    return names;
}
}

const juce::StringArray& midiControllerNames()
{
    static const auto names = makeControllerNames ("");
    return names;
}

const juce::StringArray& midiControllerNamesCompact()
{
    static const auto names = makeControllerNames (" /");
    return names;
}

}
