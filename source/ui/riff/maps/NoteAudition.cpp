#include "ui/riff/maps/NoteAudition.h"

#include "base/engine/KeySwitches.h"

namespace norx
{

NoteAudition::~NoteAudition()
{
    release();

    for (int key = 0; key < (int) sounding.size(); ++key)
        end (key);
}

void NoteAudition::play (const NotePtr& note)
{
    if (strike (note))
        startTimer (note->getNoteNumber(), 250);
}

void NoteAudition::hold (const NotePtr& note)
{
    release();

    if (strike (note))
    {
        heldKey = note->getNoteNumber();
        heldOffVelocity = note->isToneNote() ? note->asToneNote()->offVelocity : usualOffVelocity;
    }
}

void NoteAudition::strum (const QvRiffStrumBlock& block, bool muteAtEnd)
{
    if (! context.isAuditionOn())
        return;

    if (! block.isStroke())
        return context.riffer.getPreviews().auditionStrumBlock (block, muteAtEnd);

    const int noise = block.getStrumType() == StrumType::silentStroke ? KeySwitch::silentStroke
                                                                      : KeySwitch::ofStrokeNoise (strokesAuditioned++);
    for (const int key : { KeySwitch::silentPress, noise })
        tap (key, block.velocity, usualOffVelocity);
}

void NoteAudition::hold (const QvRiffStrumBlock& block)
{
    release();
    strum (block, false);
    holdsPreview = context.isAuditionOn() && ! block.isStroke();
}

void NoteAudition::release()
{
    end (std::exchange (heldKey, -1), heldOffVelocity);

    // This mutes every voice, so it is for a preview of our own only.
    if (std::exchange (holdsPreview, false))
        context.riffer.getPreviews().stopStrumAudition();
}

/** True if its key stays down. */
bool NoteAudition::strike (const NotePtr& note)
{
    if (note == nullptr || note->muted || ! context.isAuditionOn())
        return false;

    const int key = note->getNoteNumber();

    if (note->kind == RiffElementKind::legatoNote)
    {
        tap (key, note->velocity, note->velocity);
        return false;
    }

    stopTimer (key);

    if (const auto* tone = note->asToneNote())
    {
        strikeTone (*tone);
    }
    else
    {
        context.postMidiEvent (QvMidiEvent::noteOff (key, note->velocity));
        context.postMidiEvent (QvMidiEvent::noteOn (key, note->velocity));
    }

    sounding[(size_t) key] = true;
    return true;
}

void NoteAudition::strikeTone (const QvRiffToneNote& note)
{
    if (! context.playing)
        end (lastAuditionNote);

    lastAuditionNote = note.getNoteNumber();
    end (lastAuditionNote);

    const auto messages = note.getMessageSet();
    const auto &articulation = messages.articulation.on, &string = messages.string.on;
    context.postMidiEvent (QvMidiEvent::noteOn (articulation.getNoteNumber(), articulation.getVelocity()));

    if (string.getVelocity() > 0)
        tap (string.getNoteNumber(), string.getVelocity(), string.getVelocity());

    context.postMidiEvent (QvMidiEvent::noteOn (lastAuditionNote, note.velocity));
    context.postMidiEvent (QvMidiEvent::noteOff (articulation.getNoteNumber(), articulation.getVelocity()));
}

void NoteAudition::tap (int key, int velocity, int offVelocity)
{
    context.postMidiEvent (QvMidiEvent::noteOn (key, velocity));
    context.postMidiEvent (QvMidiEvent::noteOff (key, offVelocity));
}

void NoteAudition::end (int key, int offVelocity)
{
    if (key < 0 || ! sounding[(size_t) key])
        return;

    sounding[(size_t) key] = false;
    stopTimer (key);
    context.postMidiEvent (QvMidiEvent::noteOff (key, offVelocity));
}

}
