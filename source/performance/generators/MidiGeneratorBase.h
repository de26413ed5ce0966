#pragma once

#include "performance/generators/QvMidiMessageSequence.h"

#include <atomic>

namespace norx
{

/** Renders changed parts of a document into the event lists, on a thread of its own.

    Whoever changes the document calls notifyChange(), on any thread: it neither locks nor allocates. Requests of one
    kind are joined until the thread takes them. */
class MidiGeneratorBase : public juce::Thread, public QvMidiMessageSequence
{
public:
    enum Change { everything = 0, track = 7 };       // kinds 1 to 6 are the owner's

    MidiGeneratorBase();

    /** Asks for a part to be rendered again. Everything includes all other requests.
        Returns whether the same kind, or everything, was already asked for. */
    bool notifyChange (int kind, int trackId = 0);

    /** Returns when all that was asked for is rendered, and lends the caller's thread for it. With nothing to do it
        takes no lock. */
    void finishRendering();

    /** The owner's destructor calls this first: render() belongs to it. */
    void stopGenerator() { stopThread (-1); }

protected:
    /** Generator thread: renders one kind of change, or one track. Long work looks at threadShouldExit(). */
    virtual void render (int kind, int trackId) = 0;

private:
    void run() override;
    bool renderNext();
    bool hasRequests() const;

    static constexpr int firstTrack = -1, numTracks = 130;

    std::array<std::atomic<bool>, 7> changes {};
    std::array<std::atomic<bool>, numTracks> trackChanges {};
    std::mutex rendering;
    std::atomic<bool> busy { false }; // set before a request is taken
    int nextTrack = 0; // where the search goes on, so that no track waits for ever
};

}
