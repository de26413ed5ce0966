/*
 * Decodes embedded recordings, resamples them to the requested rate, normalises them and keeps
 * them by rate. The lock is held meanwhile, so a second caller with the same rate waits and then
 * finds them ready.
 */
#include "amp/section/CabinetResponses.h"

#include "amp/fx/ImpulseResponse.h"
#include "amp/section/CabinetTable.h"
#include "embedded/cabinets.h"

#include <juce_audio_formats/juce_audio_formats.h>

namespace norx
{

static ImpulseResponse read (const EmbeddedFile& file, float sampleRate)
{
    auto stream = std::make_unique<juce::MemoryInputStream> (file.data, file.size, false);
    juce::WavAudioFormat format;
    // The reader takes over the stream, which refers to the embedded data without copying it.
    const std::unique_ptr<juce::AudioFormatReader> reader (format.createReaderFor (stream.release(), true));

    ImpulseResponse recorded;
    recorded.sampleRate = reader->sampleRate;
    recorded.samples.setSize (2, (int) reader->lengthInSamples);
    reader->read (&recorded.samples, 0, recorded.samples.getNumSamples(), 0, true, true);

    auto response = recorded.resampled ((double) sampleRate);
    response.normalise();
    return response;
}

const CabinetResponseSet& CabinetResponses::getCabinets (float sampleRate)
{
    const std::scoped_lock guard (lock);
    // A reference into a std::map stays valid when other rates are added, so the set can be
    // returned by reference.
    auto& set = sets[sampleRate];
    // The position in the set is the index, so the files have to run through one cabinet's
    // microphones before the next cabinet.
    if (set.empty())
        for (const auto& file : embedded::cabinets().first (numCabinets * numMicrophones))
        {
            const auto samples = read (file, sampleRate).samples;
            const auto length = (std::size_t) samples.getNumSamples();
            set.emplace_back (std::span (samples.getReadPointer (0), length));
        }
    return set;
}

std::shared_ptr<const ConvolverResponse> CabinetResponses::getRoom (float sampleRate)
{
    const std::scoped_lock guard (lock);
    auto& room = rooms[sampleRate];
    if (room == nullptr)
        room = std::make_shared<const ConvolverResponse> (read (embedded::cabinets().back(), sampleRate).samples);
    return room;
}

}
