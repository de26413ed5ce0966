#pragma once

#include "performance/generators/QvMidiPlayerV1.h"
#include "riff/player/RiffHost.h"
#include "riff/player/RiffMidiRenderer.h"

namespace norx
{

/** The riffer's half that faces the audio thread: keeps the event lists up to date with a riff and plays them. It reads
    the riff only while it renders; what playing needs of it comes over as atomics and finished lists. */
class RiffPlayer : public QvMidiPlayerV1
{
public:
    RiffPlayer (EngineAccess& engineToUse, ParameterAccess& parametersToUse, RiffHost& hostToUse);

    //==== any thread, no lock
    /** The host's while "R-Sync Toggle" is on, else the riff's own. */
    float getPlayedTempo() const;
    TimeSignature getPlayedTimeSignature() const;
    int getLengthInTicks() const override
    {
        return QvRiff::getLengthInTicks (measures, ownSignature, getPlayedTimeSignature(), contentEnd);
    }

    /** The host's tempo may have changed, or whether the riff follows it. */
    void timingChanged();

    /** The string's notes keep their frets. */
    void tuningChanged (int string);

    void setMetronomeSound (int index); // row of metronomeSounds
    void setMetronomeVelocity (int velocity) { metronomeVelocity = std::clamp (velocity, 0, 127); }
    bool isMetronomeTick (int tick) const override;

    //==== audio thread
    /** Before every block, and before the host's position is followed. */
    void beginBlock();

protected:
    /** Hands the riff that is to be heard to a function. Never called on the audio thread in real time. */
    virtual void withPlayedRiff (const std::function<void (const QvRiff&)>& use) const = 0;

    /** After the notes were rendered at another tempo or tuning; on the thread that rendered them. */
    virtual void changesWereTakenUp() = 0;

    /** Tempo, time signature, length and loop. On the thread that owns this riff. */
    void takePlaybackSettings (const QvRiff& riff);

    ParameterAccess& parameters;
    RiffHost& host;
    std::atomic<unsigned> retunedStrings { 0 }; // a bit each; the riff doesn't know of it yet

    /** Another riff takes the place of one that follows the host's song: it joins the song as soon as it is rendered. */
    enum class Successor { none, toRender, ready };
    std::atomic<Successor> successor { Successor::none };

private:
    /** What a run that begins in the middle must be told first. */
    struct ResumeTable
    {
        std::shared_ptr<const std::vector<ResumeKeys>> notes;
        std::array<std::shared_ptr<const MidiController>, ControllerLane::count> lanes;
    };

    void render (int kind, int trackId) override;
    void renderPart (const RiffMidiRenderer& renderer, RiffRegenerationFlag part, int laneId);
    void renderControllerLane (const RiffMidiRenderer& renderer, int laneId);
    void onPositionJump (int tick) override;
    bool followsHostTempo() const;

    std::atomic<float> ownTempo { 120.0f }, notedTempo { 120.0f };
    std::atomic<TimeSignature> ownSignature { TimeSignature() };
    std::atomic<int> measures { 16 }, contentEnd { 0 };
    std::atomic<bool> tempoOrTuningChanged { false };

    ResumeTable rendered; // belongs to whoever renders
    Handover<ResumeTable> resumeTable;
};

}
