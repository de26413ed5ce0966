/*
 * Writes sample libraries whose recordings tell by a staircase of levels which sample they are,
 * and reads that code back from rendered audio. Writing and reading share the step constants and
 * levelPerUnit, so the order of the steps and the scale must stay the same on both sides. Levels
 * are read as ratios to the reference step and places as fractions of a measured period, so gain
 * and pitch cancel out.
 */
#include "CodedLibrary.h"

#include <array>
#include <cmath>

namespace norx
{

namespace
{
// One period: the reference level for two steps, then one step each for group, note, layer and take.
constexpr int stepFrames = 32, stepsPerPeriod = 6, periodFrames = stepFrames * stepsPerPeriod;
// One unit is 96 / 32768. Numbers up to 127 reach 0.372, about 74 % of the reference, and so stay
// below the 85 % threshold by which readSampleCode() finds where the reference ends.
constexpr float reference = 0.5f, levelPerUnit = reference * 0.75f / 128.0f;   // exact in 16 bits

std::vector<float> makeRecording (const CodedLibrary& library, int group, int note, int layer, int take)
{
    // This fill is the whole result for Signal::constant, which has no branch below.
    std::vector<float> recording ((size_t) library.frames, reference);
    if (library.signal == CodedLibrary::Signal::code)
    {
        const auto level = [] (int units) { return (float) units * levelPerUnit; };
        const std::array<float, stepsPerPeriod> steps { reference,    reference,     level (group),
                                                        level (note), level (layer), level (take) };
        // Frame 292 lies 100 frames into its period, 100 / 32 = 3, and takes the note's level.
        for (size_t i = 0; i < recording.size(); ++i)
            recording[i] = steps[i % periodFrames / stepFrames];
    }
    else if (library.signal == CodedLibrary::Signal::ramp)
    {
        for (size_t i = 0; i < recording.size(); ++i)
            recording[i] = (float) i / (library.bytesPerSample == 2 ? 32768.0f : 1048576.0f);
    }
    return recording;
}

CodedLibrary completeLibrary (const juce::String& name, const std::vector<LibraryGroup>& groups, int frames)
{
    CodedLibrary library;
    library.name = name;
    library.frames = frames;
    library.bytesPerSample = 2;
    // Drops the default group, which would otherwise be written beside the given ones.
    library.groups.clear();
    for (const auto& group : groups)
        library.groups.push_back ({ group.id, group.name, group.rootNotes });
    return library;
}
}

CodedLibrary CodedLibrary::completeGuitar (const juce::String& name, int frames)
{
    return completeLibrary (name, guitar::libraryGroups(), frames);
}

CodedLibrary CodedLibrary::completeCommonSet (int frames)
{
    return completeLibrary ("NORXCm", guitar::commonGroups(), frames);
}

juce::Result CodedLibrary::write (const juce::File& folder) const
{
    if (const auto created = folder.createDirectory(); created.failed())
        return created;

    SampleContainerWriter container (folder.getChildFile (name + ".dat"));
    SampleLibraryWriter library (folder, name);
    for (const auto& group : groups)
    {
        library.addGroup (group.id, group.name);
        for (const auto note : group.notes)
            for (int layer = 0; layer < group.layers; ++layer)
                for (int take = 0; take < group.takes; ++take)
                {
                    LibrarySample sample;
                    sample.groupId = group.id;
                    sample.rootNote = note;
                    sample.velocityLayer = layer;
                    sample.take = take;
                    sample.container = container.getFileName();
                    sample.offset = container.add (makeRecording (*this, group.id, note, layer, take), bytesPerSample);
                    sample.loops = loops;
                    sample.loopStart = loopStart;
                    sample.loopEnd = loopEnd;
                    sample.cueStart = cueStart;
                    sample.relPos = relPos;
                    sample.attackFrames = attackFrames;
                    library.addSample (sample);
                }
    }
    if (const auto written = container.finish(); written.failed())
        return written;
    return library.finish();
}

std::optional<SampleCode> readSampleCode (std::span<const float> audio)
{
    float peak = 0;
    for (const auto sample : audio)
        peak = std::max (peak, std::abs (sample));
    if (peak < 1.0e-6f)
        return {};

    // The two moments at which the reference level ends: what lies between them is one period.
    std::vector<double> ends;
    const auto threshold = peak * 0.85f;
    for (size_t i = 1; i < audio.size() && ends.size() < 2; ++i)
    {
        const auto before = std::abs (audio[i - 1]), after = std::abs (audio[i]);
        // The crossing is placed between two samples: a fall from 0.5 to 0.25 past 0.425 lies 0.3
        // after the first. A second one within 8 samples doesn't count, as ripple at one edge
        // would pass for a period.
        if (before > threshold && after <= threshold && (ends.empty() || (double) i - ends[0] > 8.0))
            ends.push_back ((double) i - 1 + (before - threshold) / (before - after));
    }
    if (ends.size() < 2)
        return {};

    const auto step = (ends[1] - ends[0]) / stepsPerPeriod;
    // Only the start needs a clamp: half a step before the first end may lie ahead of the audio,
    // while the largest position, 5.5, lies before the second end, at 6.
    const auto levelAt = [&] (double stepsFromStart) {
        return audio[(size_t) std::lrint (juce::jmax (0.0, ends[0] + stepsFromStart * step))];
    };
    // The second reference lies 6 steps after the first: a slow fade in between is taken out.
    const auto firstReference = levelAt (-0.5), secondReference = levelAt (5.5);
    // At half gain, note 64 is read as 0.09375 against a reference of 0.25: 0.375 * 0.5 /
    // levelPerUnit = 64. A turned polarity cancels in the same way.
    const auto unitsAt = [&] (double position) {
        const auto local = firstReference + (secondReference - firstReference) * (float) ((position + 0.5) / 6.0);
        return (int) std::lrint (levelAt (position) / local * reference / levelPerUnit);
    };

    SampleCode code;
    code.group = unitsAt (0.5);
    code.note = unitsAt (1.5);
    code.layer = unitsAt (2.5);
    code.take = unitsAt (3.5);
    code.gain = secondReference / reference;
    // A period of 96 samples instead of 192 means double speed.
    code.speed = (float) (periodFrames / (ends[1] - ends[0]));
    return code;
}

}
