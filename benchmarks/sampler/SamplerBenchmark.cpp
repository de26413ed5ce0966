#include "sampler/rate/SRCRenderer.h"
#include "support/CodedLibrary.h"

#include <chrono>
#include <cstdio>
#include <ctime>
#include <thread>

/** What the sampler costs: the processor time of all threads for a second of sound, beside a bare loop that
    interpolates as many samples from memory and does nothing else. */
namespace norx
{

namespace
{
constexpr int blockSize = 480, chunkFrames = 4096;
constexpr double rate = 48000.0;                    // recordings have 44100: every sample is interpolated
constexpr double seconds = 1.5;                     // of sound, in one measurement

double processorSeconds() { return (double) std::clock() / CLOCKS_PER_SEC; }     // of all threads

/** Every voice plays a recording of its own, two seconds with a loop, so that it is streamed for ever. */
CodedLibrary makeLibrary()
{
    CodedLibrary library;
    library.bytesPerSample = 2;
    library.frames = 88200;
    library.loops = true;
    library.loopStart = 22050;
    library.loopEnd = 88000;
    library.groups.clear();
    for (int string = 0; string < 6; ++string)
        library.groups.push_back ({ 86 + string, "Sus" + juce::String (string + 1), {} });
    for (int i = 0; i < 256; ++i)
        library.groups[(size_t) i % 6].notes.push_back (20 + i / 6);
    return library;
}

/** Seconds of processor time for a second of sound; blocks come at the pace of real time, or as fast as they go. */
double measureEngine (const std::shared_ptr<QvSampleDatabase>& database, const std::shared_ptr<SampleSet>& set,
                      int numVoices, bool paced)
{
    QvSamplerEngine engine (database, chunkFrames);
    SRCRenderer renderer (engine, rate);
    engine.setSampleSets (set, nullptr);
    engine.setPolyphony (256);
    engine.setDeadline (paced ? 0.0 : HostPace::forever);

    juce::AudioBuffer<float> buffer (2, blockSize);
    renderer.render (buffer);
    for (int i = 0; i < numVoices; ++i)
    {
        QvVoiceCommand command;
        command.type = VoiceCommandType::StartNote;
        command.articulationId = 86 + i % 6;
        command.note = 20 + i / 6;
        command.velocity = 100;
        engine.executeVoiceCommand (command);
    }

    constexpr double warmUp = 0.3;
    double start = 0.0;
    auto next = std::chrono::steady_clock::now();
    for (int block = 0; block < (int) ((warmUp + seconds) * rate / blockSize); ++block)
    {
        if (block == (int) (warmUp * rate / blockSize))
            start = processorSeconds();
        renderer.render (buffer);
        if (paced)
            std::this_thread::sleep_until (next += std::chrono::microseconds ((int) (blockSize * 1.0e6 / rate)));
    }
    const auto used = processorSeconds() - start;
    if (engine.getActiveVoiceCount() != numVoices)
        std::printf ("only %d voices sounded\n", engine.getActiveVoiceCount());
    return used / seconds;
}

/** What the pauses alone cost, which a host makes anyway. */
double measurePauses()
{
    const auto start = processorSeconds();
    auto next = std::chrono::steady_clock::now();
    for (int block = 0; block < (int) (seconds * rate / blockSize); ++block)
        std::this_thread::sleep_until (next += std::chrono::microseconds ((int) (blockSize * 1.0e6 / rate)));
    return (processorSeconds() - start) / seconds;
}

/** Every voice reads a recording of its own here too, block by block. */
double measureBareLoop (int numVoices)
{
    constexpr int frames = 88200;
    std::vector<std::vector<float>> recordings ((size_t) numVoices, std::vector<float> (frames, 0.25f));
    std::vector<float> output ((size_t) blockSize);
    const auto speed = toPlayPosition (44100.0 / rate);
    auto position = toPlayPosition (1.0);

    const auto start = processorSeconds();
    for (int block = 0; block < (int) (seconds * rate / blockSize); ++block)
    {
        for (const auto& recording : recordings)
            interpolator::process (recording.data(), position, speed, output.data(), blockSize);
        position += speed * blockSize;
        if (wholeFrames (position) > frames - blockSize)
            position = toPlayPosition (1.0);
    }
    return (processorSeconds() - start) / seconds;
}
}

/** The least of some measurements, in ms: whatever else the machine does only adds to them. */
template <typename Measure>
static double best (Measure&& measure)
{
    auto least = measure();
    for (int i = 0; i < 4; ++i)
        least = std::min (least, measure());
    return least * 1000.0;
}

static void compareVoices (const juce::File& libraryFile)
{
    const auto database = QvSampleDatabase::getInstance();
    const auto set = database->loadSampleSet (libraryFile, chunkFrames).set;
    const auto pauses = best (measurePauses);

    std::printf ("Processor time of all threads, in ms for a second of sound at 48 kHz\n\n"
                 "voices   bare loop   real time   times   offline   times\n");
    for (const auto numVoices : { 0, 1, 64, 256 })
    {
        const auto bare = best ([&] { return measureBareLoop (numVoices); });
        const auto paced = best ([&] { return measureEngine (database, set, numVoices, true); }) - pauses;
        const auto offline = best ([&] { return measureEngine (database, set, numVoices, false); });
        if (numVoices == 0)
            std::printf ("%6d %11s %11.2f %7s %9.2f %7s\n", numVoices, "-", paced, "-", offline, "-");
        else
            std::printf ("%6d %11.2f %11.2f %7.1f %9.2f %7.1f\n", numVoices, bare, paced, paced / bare, offline,
                         offline / bare);
    }
}

static void measureLoading (const juce::File& libraryFile)
{
    const auto database = QvSampleDatabase::getInstance();
    int numSamples = 0;
    float megabytes = 0.0f;
    const auto time = best ([&] {
        const auto start = std::chrono::steady_clock::now();
        const auto set = database->loadSampleSet (libraryFile, chunkFrames).set;
        const std::chrono::duration<double> passed = std::chrono::steady_clock::now() - start;

        numSamples = 0;
        set->forEachZone ([&] (const SampleZone&) { ++numSamples; });
        megabytes = QvSampleDatabase::getSampleCacheMegabytes();
        return passed.count();
    });
    std::printf ("\nA library of %d samples is ready after %.0f ms and takes %.1f MB\n", numSamples, time, megabytes);
}

}

int main()
{
    using namespace norx;
    const auto folder = juce::File::createTempFile ("benchmark");
    auto large = CodedLibrary::completeGuitar ("Large");
    for (auto& group : large.groups)
        group.takes = 2;

    const auto isWritten = makeLibrary().write (folder).wasOk() && large.write (folder).wasOk();
    if (isWritten)
    {
        compareVoices (SampleLibraryWriter::getLibraryFile (folder, "NORXNk"));
        measureLoading (SampleLibraryWriter::getLibraryFile (folder, "Large"));
    }
    folder.deleteRecursively();
    return isWritten ? 0 : 1;
}
