#include "LibraryMaker.h"
#include "LibraryPlan.h"
#include "NoisePlayer.h"
#include "OrderedWork.h"
#include "SampleLibraryWriter.h"

#include <algorithm>

namespace norx
{

namespace
{
constexpr const char* edition = "16";     // raise it when the guitar sounds different

struct Guitar
{
    const char* library;
    const Pickup& pickup;
    GuitarPlayer::Hand hand;
};

// clang-format off
constexpr Guitar guitars[] =
{
    { "NORXNk", neckPickup,   GuitarPlayer::Hand::pick },
    { "NORXBt", bothPickups,  GuitarPlayer::Hand::pick },
    { "NORXBg", bridgePickup, GuitarPlayer::Hand::pick },
    { "NORXFg", neckPickup,   GuitarPlayer::Hand::fingers },
    { "NORXCm", bothPickups,  GuitarPlayer::Hand::pick }      // the common set
};
// clang-format on
}

LibraryMaker::LibraryMaker (const juce::File& f, juce::int64 s) : folder (f), seed (s) {}

juce::StringArray LibraryMaker::getLibraryNames()
{
    juce::StringArray names;
    for (const auto& guitar : guitars)
        names.add (guitar.library);
    return names;
}

bool LibraryMaker::isComplete (const juce::String& libraryName) const
{
    return SampleLibraryWriter::getEdition (folder, libraryName) == getEdition()
        && getContainer (libraryName).existsAsFile();
}

juce::String LibraryMaker::getEdition() const { return edition + juce::String (".") + juce::String (seed); }

/** Every edition has a container of its own: replacing the description changes from one to the next in one step. */
juce::File LibraryMaker::getContainer (const juce::String& libraryName) const
{
    return folder.getChildFile (libraryName + "-" + getEdition() + ".dat");
}

void LibraryMaker::removeEarlierEditions (const juce::String& libraryName) const
{
    if (! isComplete (libraryName))
        return;

    const auto containers = juce::String ("#.dat;#.dat.part;#-*.*.dat;#-*.*.dat.part").replace ("#", libraryName);
    for (const auto& file : folder.findChildFiles (juce::File::findFiles, false, containers))
        if (file != getContainer (libraryName))
            file.deleteFile();
}

juce::Result LibraryMaker::make (const juce::String& libraryName, const std::function<void (double)>& progress) const
{
    const auto& model =
        *std::ranges::find_if (guitars, [&] (const auto& guitar) { return libraryName == guitar.library; });
    const auto groups = libraryName == "NORXCm" ? guitar::commonGroups() : guitar::libraryGroups();

    if (const auto created = folder.createDirectory(); created.failed())
        return created;

    const LibraryPlan plan (groups);
    const GuitarPlayer player (model.pickup, model.hand, seed);
    const NoisePlayer noises (seed);
    SampleContainerWriter container (getContainer (libraryName));
    std::vector<Recording> recordings (plan.takes.size());        // without their audio, once written
    std::vector<juce::int64> offsets (plan.takes.size());
    makeInOrder<Recording> ((int) plan.takes.size(),
                            [&] (int i) {
                                const auto& t = plan.takes[(size_t) i];
                                return t.articulation == Articulation::noise
                                         ? noises.play (t.string, t.note, t.take)
                                         : player.play (t.articulation, t.string, t.note, t.layer, t.take);
                            },
                            [&] (int i, Recording recording) {
                                offsets[(size_t) i] = container.add (recording.audio);
                                recording.audio = {};
                                recordings[(size_t) i] = std::move (recording);
                                progress ((i + 1.0) / (double) plan.takes.size());
                                return ! container.hasFailed();
                            });
    if (const auto written = container.finish(); written.failed())
        return written;

    SampleLibraryWriter library (folder, libraryName, getEdition());
    for (const auto& group : groups)
        library.addGroup (group.id, group.name);
    for (const auto& planned : plan.samples)
    {
        const auto& recording = recordings[planned.recording];
        LibrarySample sample;
        sample.groupId = planned.groupId;
        sample.rootNote = planned.note;
        sample.velocityLayer = planned.layer;
        sample.take = planned.take;
        sample.container = container.getFileName();
        sample.offset = offsets[planned.recording];
        sample.cueStart = planned.skipsTheWay ? recording.arrival : recording.cueStart;
        sample.relPos = recording.relPos;
        sample.attackFrames = recording.attackFrames;
        library.addSample (sample);
    }
    const auto described = library.finish();
    if (! isComplete (libraryName))
        getContainer (libraryName).deleteFile();
    return described;
}

}
