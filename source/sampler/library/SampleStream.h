#pragma once

#include "sampler/library/SampleFileHandle.h"

namespace norx
{

/** Where a recording loops, in frames. `end` is the first frame that is no longer played; 0 = no loop. */
struct SampleLoop
{
    juce::int64 start = 0, end = 0;

    bool isActive() const noexcept { return end > start; }
    juce::int64 length() const noexcept { return end - start; }

    /** The loop's end fades into what precedes its start, over 10 ms where the recording has so much. */
    static constexpr juce::int64 longestFade = 441;
    juce::int64 fadeFrames() const noexcept { return juce::jmin (longestFade, start, length()); }

    bool operator== (const SampleLoop&) const = default;
};

/** One recording inside a container file, read in the order in which it is played: the caller counts play frames
    and never sees the loop. Any thread but the audio thread; reading changes nothing. */
class SampleStream
{
public:
    /** Checks the recording's header. False: it can't be played. */
    bool openHeader (std::shared_ptr<const SampleFileHandle> container, juce::int64 headerOffset);

    /** A loop that doesn't fit the recording is cut to it, or left out. */
    void setLoop (SampleLoop newLoop) noexcept;

    juce::int64 getNumFrames() const noexcept { return frames; }
    bool has16Bits() const noexcept { return bytesPerFrame == 2; }
    const SampleLoop& getLoop() const noexcept { return loop; }
    const SampleFileHandle* getFile() const noexcept { return file.get(); }
    juce::int64 getHeaderOffset() const noexcept { return dataOffset - headerSize; }

    /** Fills the buffer from a play frame on, with silence after the end or where the file can't be read. */
    void read (juce::int64 playFrame, int count, float* destination) const;

    static constexpr float sampleRate = 44100.0f;

private:
    static constexpr int headerSize = 32;

    void readFrames (juce::int64 fileFrame, int count, float* destination) const;
    void readWithFade (juce::int64 fileFrame, int count, float* destination) const;

    std::shared_ptr<const SampleFileHandle> file;
    juce::int64 dataOffset = 0, frames = 0;
    int bytesPerFrame = 2;
    SampleLoop loop;
};

}
