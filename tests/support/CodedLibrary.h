#pragma once
#include "GuitarLayout.h"
#include "SampleLibraryWriter.h"

#include <optional>
#include <span>

namespace norx
{

/** What a piece of rendered audio tells about the sample it comes from. */
struct SampleCode
{
    int group = 0, note = 0, layer = 0, take = 0;
    float gain = 0;       // output level over recorded level, negative when the polarity is turned
    float speed = 0;      // play speed: 1 = as recorded
};

/** A small sample library in which every sample tells by its waveform what it is.

        CodedLibrary library;                                  // one group, sustain on the low E string
        library.groups = { { 86, "Sus1", { 64, 65 }, 3, 4 } }; // notes, layers, takes
        library.write (folder);
        ...
        EXPECT_EQ (readSampleCode (audio)->note, 65);          // any 1000 samples in which one voice plays
*/
struct CodedLibrary
{
    struct Group
    {
        int id = 0;
        juce::String name;
        std::vector<int> notes;
        int layers = 1, takes = 1;
    };

    // clang-format off
    enum class Signal
    {
        code,       // a staircase that readSampleCode() understands
        constant,   // 0.5 throughout: envelopes, gains and sums can be read off
        ramp        // frame n has the value n / 2^20 (n / 2^15 with 2 bytes a sample): play positions can be read off
    };
    // clang-format on

    juce::String name = "NORXBt";
    std::vector<Group> groups { { 91, "Sus6", { 40 } } };
    Signal signal = Signal::code;
    int frames = 4410;
    int bytesPerSample = 3;
    bool loops = false;
    juce::int64 loopStart = 0, loopEnd = 0;     // loopStart at least 441
    juce::int64 cueStart = 0, relPos = 0;
    int attackFrames = 0;

    /** Every group and note that the guitarist can ask for, in one layer and take; 1,600 samples. */
    static CodedLibrary completeGuitar (const juce::String& name = "NORXBt", int frames = 4410);
    static CodedLibrary completeCommonSet (int frames = 4410);

    /** Writes the library file and one container, "<name>.dat". */
    juce::Result write (const juce::File& folder) const;
};

/** Reads the code from audio in which a single voice plays, away from its attack; nothing when there is none.
    Needs 400 samples at the recorded speed, and copes with any gain, slow fades and changed pitch. */
std::optional<SampleCode> readSampleCode (std::span<const float> audio);

}
