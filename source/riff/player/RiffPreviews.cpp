#include "riff/player/RiffPreviews.h"

namespace norx
{

void RiffPreviews::auditionStrumBlock (const QvRiffStrumBlock& block, bool muteAtEnd)
{
    if (block.getNotes().empty())
        return;

    auto preview = std::make_unique<StrumPreview>();
    for (const auto& note : block.getNotes())
        preview->notes.push_back (
            { note->begin - block.begin, std::clamp (note->velocity, 0, 127), note->string, note->getNoteNumber() });
    if (block.getStrumType() != StrumType::down)
        std::ranges::reverse (preview->notes);

    const auto key = block.getNotes().front()->getMessageSet().articulation.on;
    preview->keyNote = key.getNoteNumber();
    preview->keyVelocity = key.getVelocity();
    preview->length = block.end - block.begin;
    preview->hasOwnRelease = block.getReleaseType() != 0;
    preview->muteAtEnd = muteAtEnd;

    strumClock.setPreview (std::move (preview));
    start (strumClock);
}

void RiffPreviews::auditionChord (const ChordShape& chord)
{
    const auto ticksPerNote = (int) (context.getTempo() / 60.0f * (float) context.getTicksPerBeat() * 0.25f);
    chordClock.setPreview (std::make_unique<ChordPreview> (chord, ticksPerNote, context.getOpenStringPitches().data()));
    start (chordClock);
}

void RiffPreviews::stopStrumAudition() { stopAndMute (strumClock); }

void RiffPreviews::stopChordAudition()
{
    if (isChordAuditionPlaying())
        stopAndMute (chordClock);
}

void RiffPreviews::start (QvClock& clock) { engine.queueStartClock (clock, 1.0, 1.0 / ticksPerQuarterNote, step, 0.0); }

void RiffPreviews::stopAndMute (QvClock& clock)
{
    engine.queueStopClock (clock);
    host.postVoiceCommand ({ VoiceCommandType::MuteAll, {} });
}

}
