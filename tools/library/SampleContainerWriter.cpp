/*
 * Collects recordings as integer samples in a ".part" file, which takes its final name once all of
 * it has been written. add() only notes a failure and finish() reports it; without finish() the
 * destructor throws the partial file away.
 */
#include "SampleContainerWriter.h"

#include <cmath>

namespace norx
{

SampleContainerWriter::SampleContainerWriter (const juce::File& containerFile)
    : file (containerFile), unfinished (containerFile.getSiblingFile (containerFile.getFileName() + ".part"))
{
    // An output stream appends to a file that exists, which would shift the offsets that add()
    // returns.
    unfinished.deleteFile();
    stream = unfinished.createOutputStream (1 << 20);
}

SampleContainerWriter::~SampleContainerWriter()
{
    if (stream != nullptr)
    {
        stream.reset();
        unfinished.deleteFile();
    }
}

juce::int64 SampleContainerWriter::add (std::span<const float> recording, int bytesPerSample)
{
    // The header takes 18 + 1 + 1 + 8 + 4 = 32 bytes; with 100 samples of 2 bytes the next offset
    // is 232 higher.
    juce::MemoryOutputStream data (recording.size() * (size_t) bytesPerSample + 32);
    data.write ("qvwvPleaseDontHack", 18);
    data.writeByte (1);
    data.writeByte ((char) bytesPerSample);
    data.writeInt64 ((juce::int64) recording.size());
    data.write ("boom", 4);

    const auto scale = bytesPerSample == 2 ? 32768.0 : 8388608.0;
    for (const auto sample : recording)
    {
        const auto value = (int) std::lrint (juce::jlimit (-scale, scale - 1.0, sample * scale));
        // 24 bits go out low byte first: 0x123456 becomes 56 34 12.
        if (bytesPerSample == 3)
            data.writeByte ((char) (value & 0xff));
        data.writeShort ((short) (bytesPerSample == 2 ? value : value >> 8));
    }

    const auto offset = size;
    size += (juce::int64) data.getDataSize();
    failed = failed || stream == nullptr || ! stream->write (data.getData(), data.getDataSize());
    return offset;
}

juce::Result SampleContainerWriter::finish()
{
    if (stream != nullptr)
    {
        stream->flush();
        failed = failed || stream->getStatus().failed();
        stream.reset();
        // The stream must be closed before the file is measured and moved.
        failed = failed || unfinished.getSize() != size || ! unfinished.moveFileTo (file);
    }
    if (! failed)
        return juce::Result::ok();

    unfinished.deleteFile();
    return juce::Result::fail ("Can't write " + file.getFullPathName()
                               + ". Is the disk full, or the setup still running?");
}

}
