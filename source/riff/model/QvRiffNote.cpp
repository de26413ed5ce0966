/*
 * Turns the fields of tone, legato and FX notes into pairs of MIDI messages, copies notes, and
 * reaches their fields by property id. For the messages, each kind names its key in
 * getNoteNumber(), and makePair() brings key and velocities into MIDI range. Reading and writing a
 * property both go through the virtual findProperty(), where a kind looks among its own fields
 * first and leaves the rest to the base class. A clone comes from the context's pool for its kind,
 * and the assignment of QvRiffNote decides which common fields it takes along.
 */
#include "riff/model/QvRiffNote.h"

#include "base/ArticulationTables.h"
#include "riff/model/RiffContext.h"

namespace norx
{

static constexpr int noArticulationKey = 127, keySwitchVelocity = 30;

// The index may be any number, as the fields are open to writing; outside the table the caller's
// own key stands in.
template <typename Name>
static int keySwitchOf (std::span<const Name> names, int index, int otherwise)
{
    return index >= 0 && index < (int) names.size() ? names[index].keySwitch : otherwise;
}

static MessagePair makePair (int key, int onVelocity, int offVelocity, int begin = 0, int end = 0)
{
    // A velocity out of range stops at its limit, 130 at 127, while a key wraps round: 130 becomes
    // 2.
    const auto toByte = [] (int velocity) { return std::clamp (velocity, 0, 127); };
    return { { 0x90, key & 127, toByte (onVelocity), (double) begin },
             { 0x80, key & 127, toByte (offVelocity), (double) end } };
}

static MessagePair makeKeySwitch (int key) { return makePair (key, keySwitchVelocity, keySwitchVelocity); }

//==== QvRiffNote
QvRiffNote::QvRiffNote (RiffElementKind kindToUse, int lane, int velocityToUse, int beginTick, int endTick)
    : QvRiffElementBase { .begin = beginTick, .end = endTick, .velocity = velocityToUse, .kind = kindToUse },
      pitchLane (lane)
{
}

QvRiffNote::QvRiffNote (const QvRiffNote& other) : QvRiffElementBase(), enable_shared_from_this() { *this = other; }

// Copies field by field, so a new common field has to be added here by hand, or clones lose it.
QvRiffNote& QvRiffNote::operator= (const QvRiffNote& other)
{
    begin = other.begin;
    end = other.end;
    velocity = other.velocity;
    muted = other.muted;
    kind = other.kind;
    pitchLane = other.pitchLane;
    string = other.string;
    cc118Value = other.cc118Value;
    endsStrum = other.endsStrum;
    return *this;
}

int QvRiffNote::laneIndex (bool byPitch) const
{
    return isToneNote() && ! byPitch ? RiffLane::ofString (string) : pitchLane;
}

bool QvRiffNote::isNaturalHarmonic() const
{
    return isToneNote() && asToneNote()->articulation == RiffArticulation::naturalHarmonic;
}

// The cast rests on kind alone, so toneNote may stand only in a real QvRiffToneNote.
QvRiffToneNote* QvRiffNote::asToneNote() { return isToneNote() ? static_cast<QvRiffToneNote*> (this) : nullptr; }

const QvRiffToneNote* QvRiffNote::asToneNote() const
{
    return isToneNote() ? static_cast<const QvRiffToneNote*> (this) : nullptr;
}

int* QvRiffNote::propertyPointer (RiffPropertyId id)
{
    // The notes share this one sink, and it keeps what was last written to it: to read a property,
    // use propertyValue().
    static int scratch = 0;
    auto* field = findProperty (id);
    return field != nullptr ? field : &scratch;
}

int QvRiffNote::propertyValue (RiffPropertyId id) const
{
    // The cast lets one lookup serve reading and writing; nothing is written here.
    const auto* field = const_cast<QvRiffNote*> (this)->findProperty (id);
    return field != nullptr ? *field : -1;
}

int* QvRiffNote::findProperty (RiffPropertyId id)
{
    switch (id)
    {
        case RiffPropertyId::begin: return &begin;
        case RiffPropertyId::end: return &end;
        case RiffPropertyId::velocity: return &velocity;
        default: return nullptr;
    }
}

MessagePair QvRiffNote::getNoteMessages() const { return makePair (getNoteNumber(), velocity, velocity, begin, end); }

//==== QvRiffToneNote
QvRiffToneNote::QvRiffToneNote (int velocityToUse, int offVelocityToUse, int articulationToUse, int beginTick,
                                int endTick)
    : QvRiffNote (RiffElementKind::toneNote, 0, velocityToUse, beginTick, endTick), articulation (articulationToUse),
      offVelocity (offVelocityToUse)
{
}

MessagePair QvRiffToneNote::getNoteMessages() const
{
    return makePair (getNoteNumber(), velocity, offVelocity, begin, end);
}

QvRiffNoteMessageSet QvRiffToneNote::getMessageSet() const
{
    const int stringKey = KeySwitch::ofString (string);
    const bool choosesString = ! isNaturalHarmonic() && stringKey >= 0;

    // The four pairs have one type, so their order must be that of the struct's members: a swap
    // would still compile.
    return { getNoteMessages(),
             makeKeySwitch (keySwitchOf<ArticulationName> (articulationNames, articulation, noArticulationKey)),
             choosesString ? makeKeySwitch (stringKey) : makePair (0, 0, 0),
             makeKeySwitch (keySwitchOf<LegatoName> (legatoNames, legato, 0)) };
}

NotePtr QvRiffToneNote::clone (RiffContext& context) const { return context.pools.toneNotes.make (*this); }

int* QvRiffToneNote::findProperty (RiffPropertyId id)
{
    switch (id)
    {
        case RiffPropertyId::fret: return &fret;
        case RiffPropertyId::offVelocity: return &offVelocity;
        case RiffPropertyId::legato: return &legato;
        case RiffPropertyId::articulation: return &articulation;
        // An id such as velocity goes on to the base; one that neither knows, such as
        // fxArticulation, ends as null.
        default: return QvRiffNote::findProperty (id);
    }
}

//==== QvRiffLegatoNote
QvRiffLegatoNote::QvRiffLegatoNote (int velocityToUse, int legatoTypeToUse, int beginTick, int endTick)
    : QvRiffNote (RiffElementKind::legatoNote, RiffLane::legato, velocityToUse, beginTick, endTick),
      legatoType (legatoTypeToUse)
{
}

NotePtr QvRiffLegatoNote::clone (RiffContext& context) const { return context.pools.legatoNotes.make (*this); }

int* QvRiffLegatoNote::findProperty (RiffPropertyId id)
{
    return id == RiffPropertyId::legatoType ? &legatoType : QvRiffNote::findProperty (id);
}

//==== QvRiffFXNote
QvRiffFXNote::QvRiffFXNote (int velocityToUse, int fxArticulationToUse, int beginTick, int endTick)
    : QvRiffNote (RiffElementKind::fxNote, RiffLane::fx, velocityToUse, beginTick, endTick),
      fxArticulation (fxArticulationToUse)
{
}

// The key comes from the noise, not from pitchLane, which for this kind is only the FX lane.
int QvRiffFXNote::getNoteNumber() const { return noiseKindToKey (fxArticulation) & 127; }

NotePtr QvRiffFXNote::clone (RiffContext& context) const { return context.pools.fxNotes.make (*this); }

int* QvRiffFXNote::findProperty (RiffPropertyId id)
{
    return id == RiffPropertyId::fxArticulation ? &fxArticulation : QvRiffNote::findProperty (id);
}

NoteList collectNaturalHarmonicNotes (const NoteList& notes)
{
    NoteList harmonics;
    // The result shares its notes with the list passed in and keeps their order. Legato and FX
    // notes drop out, and a null entry isn't allowed, as each is dereferenced.
    std::ranges::copy_if (notes, std::back_inserter (harmonics), &QvRiffNote::isNaturalHarmonic);
    return harmonics;
}

}
