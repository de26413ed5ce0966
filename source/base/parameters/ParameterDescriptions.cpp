#include "base/parameters/ParameterDescriptions.h"

#include "base/parameters/ParameterTable.h"

namespace norx
{

namespace
{
struct Description
{
    int index;
    const char* text;
};

// clang-format off
constexpr Description descriptions[] =
{
    { 0, "Mic 1 Volume" },
    { 1, "Mic 2 Volume" },
    { 2, "Master Volume" },
    { 3, "Pan" },
    { 4, "Accentuate Mode Switch\n"
         "*When articulation is Sustain and mode is AH, notes of velocity 127 will be Artificial Harmonic. "
         "When mode is POP, notes of velocity 127 will be Pop." },
    { 5, "Grainy" },
    { 6, "Random Grainy" },
    { 7, "Pick Touch Noise Gain" },
    { 8, "Doubling Width" },
    { 9, "Doubling Toggle" },
    { 10, "Release Sound Gain" },
    { 11, "Fx Sound Gain" },
    { 12, "Fret Sound(Release) Gain" },
    { 13, "Fret Sound Toggle" },
    { 14, "Extra Fade In/Attack Time" },
    { 15, "Capo\n*Shifts all incoming notes without need to change original." },
    { 16, "Pitch Bender\n"
         "*If you want to bend open string or multiple notes, open Settings Panel to toggle on Poly Bender." },
    { 17, "Manual Vibrato Wheel\n"
         "*If you want to vibrate automatically, open Settings Panel to toggle on Auto Mod." },
    { 18, "Strum Mode Toggle(Note C#6 Vel 64-127:On; Vel 1-63:Off)" },
    { 19, "Strum Time Mode Switch\n"
         "*When Strum Time is 1000ms, in Each Mode every interval between chord notes is 1000ms while in "
         "All Mode intervals are altogether 1000ms." },
    { 20, "Strum Time(Strum Mode Note C#5)\n"
         "*Controls how fast pick crosses strings. C#5 can control Strum Time. Higher the velocity, shorter "
         "the time." },
    { 21, "Switch Strum ADSR between Body Resonance and Mute Depth" },
    { 22, "Body Resonance\n*Simulates open strum, higher the value longer the ringing time." },
    { 23, "Mute Depth\n*Simulates mute strum, lower the value greater the depth" },
    { 24, "Stroke Noise Volume" },
    { 25, "Strum Time Humanization(All)\n*Applies random change to total strum time." },
    { 26, "Strum Time Humanization(Each)\n*Alters the timing of chord notes without affecting total strum time." },
    { 27, "Strum Velocity Humanization" },
    { 28, "Switch Chord Mode between Select Mode and Detect Mode(Strum Mode Note D5 Vel 64-127:Detect Mode; "
         "Vel 1-63:Select Mode)\n"
         "*Select Mode: Provides 24 chord slots. Every chord slot can be customized by setting root note, "
         "type and position, altogether 540 variations available. You can also customize by clicking on the "
         "fretboard above. Press C1-B2 to switch to chord slot 1-24 respectively.\n"
         "*Detect Mode: Detects chord pressed by users within C1-B2 and switch to corresponding preset. "
         "Root note must be within C1-B1. Chord Inversion is supported. Different inversions will be mapped "
         "to different positions. Pressing C1-B1 or C2-B2 solely can make a slash chord based on current.\n"
         "*Chord switch with high velocity will mute the ringing of previous chord." },
    { 29, "Transpose Whole Chord Bank" },
    { 30, "SEQ Sync Toggle" },
    { 31, "SEQ Swing" },
    { 32, "SEQ Quantize" },
    { 33, "SEQ Time Signature" },
    { 34, "Riff Acoustic Feedback Toggle" },
    { 35, "Riff Metronome Toggle" },
    { 36, "Default Insert Note Velocity" },
    { 37, "Riff Sync Toggle" },
    { 38, "Global Riff Time Signature" },
    { 39, "Global Riff Quantize" },
    { 40, "Tab Sync Toggle" },
    { 41, "Tab Loop Toggle\n"
         "*When toggled on, tab will start over again when it reaches end. When toggled off, tab will stop." },
    { 42, "Tab Velocity Proportion\n*Controls the percentage of original velocity with which to play." },
    { 43, "Tab Velocity Humanization" },
    { 44, "Tab Swing" },
    { 45, "Tab Strum Time Proportion\n"
         "*When not set to Fixed by Strumm, Controls the percentage of original strum time with which to "
         "play." },
    { 46, "Tab Fixed by Strum Toggle\n"
         "*When toggled on, strum time will be fixed by Strum Time knob on Strummer Panel." },
    { 47, "Click To Bypass" },
    { 48, "ON/OFF" },
    { 49, "Attack Time" },
    { 50, "Release Time" },
    { 51, "Soft/Hard Knee" },
    { 52, "Threshold" },
    { 53, "Ratio" },
    { 54, "Peak/RMS Detection" },
    { 55, "Auto Gain" },
    { 56, "Auto Release" },
    { 57, "Gain Makeup" },
    { 58, "Attack Time for Level Detection" },
    { 59, "Release Time for Level Detection" },
    { 60, "ON/OFF" },
    { 61, "Gain Makeup" },
    { 126, "ON/OFF" },
    { 127, "Grid" },
    { 128, "BPM" },
    { 129, "BPMSync" },
    { 130, "Send Level" },
    { 131, "Reverb Send Level" },
    { 192, "ON/OFF" },
    { 193, "Bass Gain Enable/Disable" },
    { 194, "Treble Gain Enable/Disable" },
    { 195, "IR Type" },
    { 196, "Size" },
    { 197, "Pre-Delay" },
    { 198, "Bass Gain" },
    { 199, "Treble Gain" },
    { 200, "Volume Gain" },
    { 201, "Send" },
    { 304, "Bend Mode Toggle\n*When toggled on, use advanced bend method." },
    { 305, "Sound Mode Switch" },
    { 312, "Open String First Toggle(Note G#6 Vel 64-127:On; Vel 1-63:Off)\n"
         "*Used for high position arpeggio with open strings. When toggled on, note will be played priorly "
         "on open strings regardless of Capo Logic." },
    { 313, "Hold Pedal Toggle\n*If you don't want pedal noise, open Settings Panel to toggle noise off." },
    { 314, "Play Mode Switch\n"
         "*When Keyboard Mode is on, multiple notes can be played on same string simultaneously. When Solo "
         "Mode is on, only single note can be played. Both Keyboard Mode and Solo Mode will mute Auto "
         "Legato." },
    { 315, "Auto Legato Mode Switch(Note D#6 Vel 64-127:LS; Vel 1-63:HP)\n"
         "*When two notes on same string overlap and Keyboard/Solo Mode is off, a legato will be "
         "automatically made, LS for Legato Slide and HP for Hammer-On & Pull-Off." },
    { 316, "Stroke Noise Toggle\n*When toggled on, a noise will be added for poly notes." },
    { 317, "Bend Range" },
    { 318, "Poly Bender Toggle\n*When toggled on, open string and multiple notes can be bended." },
    { 319, "Mod Wheel Range" },
    { 320, "Mod Wheel Range" },
    { 321, "Mod Wheel Time" },
    { 323, "Cycle Mode Switch" },
    { 324, "Cycle Plus Toggle\nWhen toggled on, more cycles will be available for each note." },
    { 325, "Capo Logic Switch" },
    { 326, "Global Sample Start Time\n"
         "*After pick strokes string, it takes around 50ms to get string indeed vibrating. Norx Guitar "
         "preserves the moment of stroke, otherwise it will sound like piano.\n"
         "*Set Start Time to 50ms and Track Delay of DAWs to 0ms for real-time playing.\n"
         "*Set Start Time to 0ms and Track Delay of DAWs to -50ms for playback or export." },
    { 327, "Global Sample Attack Time\n" },
    { 328, "Global Sample Decay Time\n" },
    { 329, "Global Sample Sustan DB\n" },
    { 330, "Global Sample Release Time\n" },
    { 331, "Mod Wheel Start Time" },
    { 332, "Mod Wheel Attack Time" },
    { 333, "Mod Wheel Hold Time" },
    { 334, "Mod Wheel Decay Time" },
    { 335, "Mod Wheel Sustain" },
    { 361, "Detected Chord Root" },
    { 386, "Detected Chord Type" },
    { 411, "Detected Chord Pos" },
    { 412, "Detected Chord Bass" },
    { 413, "Detected Chord Treble" },
    { 414, "Select Chord" },
    { 415, "Chord Page Index" },
    { 416, "Select Pattern" },
    { 417, "Change SEQ play tempo" },
    { 418, "SEQ Play Toggle" },
    { 419, "Riff Play Toggle(Note A#6 Vel 64-127:On; Vel 1-63:Off)" },
    { 420, "Sync Host Playback Toggle\n*When toggled on, Riffer follows Host playback." },
    { 421, "Tab Play Toggle(Note A6 Vel 64-127:On; Vel 1-63:Off)\n*Use A6 to control tab play when exporting." },
    { 422, "Host Playback Toggle\n*When toggled on, tab can respond to host playback." },
    { 423, "Select Track" },
    { 424, "Master Tune" },
    { 425, "Max Voices\n"
         "*Defines the maximum number of voices which can be played simultaneously. Voices will be forced "
         "stop if the number goes beyond maximum." },
    { 426, "Velocity Sensitivity" },
    { 427, "Off Velocity\n*Note Off Velocity." },
    { 428, "Auto Off Velocity Toggle\n"
         "*When toggled on, all note off velocity is set to a fixed value (Off Velocity)." },
    { 435, "Feedback Time" },
    { 436, "Octave Time" },
};
// clang-format on

/** Numbered families: one text for all, with the number of the string or chord slot in place of #. */
struct FamilyDescription
{
    int first, last;
    const char* text;
    int firstNumber = 0, step = 0;
};

// clang-format off
constexpr FamilyDescription familyDescriptions[] =
{
    { 62,  69,  "Filter Type" },
    { 70,  77,  "Cutoff Frequency" },
    { 78,  85,  "Q" },
    { 86,  93,  "Gain" },
    { 94,  101, "Order" },
    { 102, 109, "EQ Activation Flag" },
    { 110, 117, "EQ Enabled Flag" },
    { 118, 125, "Cutoff Frequency" },
    { 132, 137, "Delay Activation Flag" },
    { 138, 143, "Delay Switch" },
    { 144, 149, "Number of Slap" },
    { 150, 155, "Feedback" },
    { 156, 161, "PAN" },
    { 162, 167, "Volume Gain" },
    { 168, 173, "Highcut Enable/Disable" },
    { 174, 179, "Lowcut Enable/Disable" },
    { 180, 185, "Highcut Frequency" },
    { 186, 191, "Lowcut Frequency" },
    { 306, 311, "String # Tuner", 6, -1 },
    { 337, 360, "Chord # Root", 1, 1 },
    { 362, 385, "Chord # Type", 1, 1 },
    { 387, 410, "Chord # Pos", 1, 1 },
    { 429, 434, "Open String First - String #\n"
                "*Determines if the string will be examined when Open String First is toggled on.", 6, -1 }
};
// clang-format on
}

juce::String getParameterDescription (int index)
{
    for (auto& description : descriptions)
        if (description.index == index)
            return description.text;

    for (auto& family : familyDescriptions)
        if (index >= family.first && index <= family.last)
        {
            const juce::String number (family.firstNumber + (index - family.first) * family.step);
            return juce::String (family.text).replace ("#", number);
        }

    return {};
}

}
