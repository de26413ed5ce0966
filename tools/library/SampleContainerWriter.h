#pragma once
#include <juce_core/juce_core.h>

#include <span>

namespace norx
{

/** Writes recordings, one after the other, into a container file. Several libraries may name the same container.
    The file appears under its name only when finish() succeeds. */
class SampleContainerWriter
{
public:
    explicit SampleContainerWriter (const juce::File& containerFile);
    ~SampleContainerWriter();

    /** Appends a mono recording with 2 or 3 bytes a sample; returns the byte offset that finds it again. */
    juce::int64 add (std::span<const float> recording, int bytesPerSample = 2);

    juce::Result finish();

    juce::String getFileName() const { return file.getFileName(); }
    bool hasFailed() const { return failed; }

private:
    juce::File file, unfinished;
    std::unique_ptr<juce::FileOutputStream> stream;
    juce::int64 size = 0;
    bool failed = false;

    JUCE_DECLARE_NON_COPYABLE (SampleContainerWriter)
};

}
