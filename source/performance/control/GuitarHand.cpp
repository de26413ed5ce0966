#include "performance/control/GuitarHand.h"

#include <algorithm>

namespace norx
{

void LegatoGroup::resetRange()
{
    minFret = highestFret;
    maxFret = -1;
    minPitch = 127;
    maxPitch = -1;
}

void LegatoGroup::widen (int pitch, int fret)
{
    minPitch = std::min (minPitch, pitch);
    maxPitch = std::max (maxPitch, pitch);
    minFret = std::min (minFret, fret);
    maxFret = std::max (maxFret, fret);
}

void LegatoGroup::add (const NoteRecord& record)
{
    notes.push (record);
    widen (record.getPitch(), record.playedFret);
}

void LegatoGroup::recomputeRange()
{
    resetRange();
    for (const auto& record : notes)
        widen (record.getPitch(), record.playedFret);
}

//==============================================================================
void GuitarHand::setHandPosition (int fret)
{
    context.state.capoPosition = std::max (capo(), std::min (fret, highestPosition()));
    context.notify (EditorUpdate::HandPositionChanged);
}

void GuitarHand::moveToReach (int fret)
{
    if (fret > windowTopFret())
        setHandPosition (fret + position() - windowTopFret());
    else if (fret < position())
        setHandPosition (fret);
}

void GuitarHand::forceString (int string)
{
    if (mode() == ArticulationMode::NaturalHarmonic)
        return freeString();

    context.state.forcedString = string;
    context.state.capoSetMode = false;
    context.notify (EditorUpdate::KeyboardColoursChanged);
    context.notify (EditorUpdate::ForcedStringChanged);
}

void GuitarHand::freeString()
{
    context.state.forcedString = -1;
    context.notify (EditorUpdate::ForcedStringChanged);
}

void GuitarHand::setCapoSetMode (bool on)
{
    context.state.capoSetMode = on;
    if (on)
        freeString();
    context.notify (EditorUpdate::KeyboardColoursChanged);
}

//==============================================================================
static bool isLatch (ArticulationMode mode)
{
    return mode == ArticulationMode::LegatoSlideKey || mode == ArticulationMode::HammerPullKey;
}

/** Which lasts for one note only. */
static ArticulationMode withoutSlideIn (ArticulationMode mode)
{
    return mode == ArticulationMode::SlideInOut ? ArticulationMode::Sustain : mode;
}

bool GuitarHand::isLatched() const { return isLatch (mode()); }

void GuitarHand::setArticulationMode (ArticulationMode newMode, std::optional<Borrower> player)
{
    if (newMode < ArticulationMode::PinchHarmonic)
        return;

    isUsersLatch = isLatch (newMode) && ! player;
    if (isUsersLatch)
    {
        // It joins notes, whoever has chosen their articulation, and ends only natural harmonics.
        const auto own = loans.getLatestBorrower() ? usersMode : mode();
        if (own != ArticulationMode::NaturalHarmonic && ! isLatch (own))
            joinedMode = own;
        if (! isLatched())
            savedMode = joinedMode;
        usersMode = withoutSlideIn (joinedMode);
    }

    enter (newMode);
    if (player)
    {
        loans.add (*player, getLastingMode());
    }
    else if (! isUsersLatch)
    {
        loans.clear();
        usersMode = getLastingMode();
    }
}

void GuitarHand::giveBackArticulation (Borrower player)
{
    const bool isInForce = loans.getLatestBorrower() == player;
    loans.remove (player);
    if (! isInForce)
        return;

    const auto next = loans.getLatest().value_or (usersMode);
    if (isUsersLatch && isLatched())
        savedMode = next == ArticulationMode::NaturalHarmonic ? usersMode : next;
    else
        enter (next);
}

/** What is left when nothing sounds any more. */
ArticulationMode GuitarHand::getLastingMode() const { return withoutSlideIn (isLatched() ? savedMode : mode()); }

void GuitarHand::enter (ArticulationMode newMode)
{
    const bool slides = newMode == ArticulationMode::SlideInOut || newMode == ArticulationMode::SlideGuitar;
    if (slides && position() < 2)
        setHandPosition (2);

    if (newMode == ArticulationMode::NaturalHarmonic)
        freeString();

    if (isLatch (newMode) && ! isLatched())
    {
        if (mode() != ArticulationMode::NaturalHarmonic)
            savedMode = mode();
        group.notes.clear();
        group.resetRange();
        group.open = true;
    }

    context.state.articulationMode = newMode;
    context.notify (EditorUpdate::ArticulationChanged);
}

void GuitarHand::endLatchIfIdle()
{
    const bool isWaiting = isLatched() && group.open && ! context.isOn (Param::strumToggle);
    if (mode() != getLastingMode() && ! isWaiting)
        enter (getLastingMode());
}

//==============================================================================
void GuitarHand::chooseArticulation (NoteRecord& record) const
{
    const auto s = record.string;
    if (s < 0)
        return;

    if (record.articulationId < 0)
    {
        const bool isSoft = record.velocity <= context.engine.softVelocityLimit();
        const auto base = [&] {
            switch (isLatched() ? savedMode : mode())
            {
                case ArticulationMode::PinchHarmonic: return Group::pinchHarmonic;
                case ArticulationMode::NaturalHarmonic: return Group::naturalHarmonic;
                case ArticulationMode::PalmMute: return Group::palmMute;
                case ArticulationMode::SustainPalmMuteSplit: return isSoft ? Group::palmMute : Group::sustain;
                case ArticulationMode::SlideInOut: return s >= 2 ? Group::slideIn : Group::sustain;
                case ArticulationMode::SlideGuitar: return s >= 2 ? Group::slideGuitar : Group::sustain;
                case ArticulationMode::Sustain:
                case ArticulationMode::LegatoSlideKey:
                case ArticulationMode::HammerPullKey: break;
            }
            return Group::sustain;
        }();
        record.articulationId = base - s;

        if (const MuteMode muteMode = context.state.ccMuteMode; muteMode != MuteMode::off)
        {
            record.mutedNote = record.stopsOthersOnString = true;
            record.noReleaseNoise = muteMode == MuteMode::mute;
        }
    }

    // A thumb pinches one string, never the six that a strum strikes.
    const bool pinches = context.value (Param::accentMode) == 1;
    if (Group::isIn (record.articulationId, Group::sustain) && record.velocity == 127
        && ! (pinches && record.mutedNote))
        record.articulationId = (pinches ? Group::pinchHarmonic : Group::pop) - s;

    if (record.mutedNote)
        record.followPitchBend = record.liveParameterUpdates = ! isSpecialArticulationId (record.articulationId);
}

void GuitarHand::applyStringTuning (NoteRecord& record) const
{
    record.playedString = record.string;
    record.playedFret = record.fret;

    const auto t = tuner (record.string);
    if (t >= 0)
        return;

    const auto id = record.articulationId;
    const bool isSlidTo =
        id <= Group::slideGuitar || Group::isIn (id, Group::slideIn) || Group::isIn (id, Group::slideUp);
    const auto lowest = isSlidTo ? 4 : Group::isIn (id, Group::hammerOn) || Group::isIn (id, Group::slideDown) ? 3 : 2;

    // Near the nut the recording is pitched down; above, a lower fret has the right pitch.
    if (record.fret < lowest)
    {
        record.pitchOffset = t;
    }
    else if (record.fret > lowest)
    {
        record.fret += t;
    }
    else
    {
        record.pitchOffset = t == -2 ? -1 : 0;
        record.fret -= 1;
    }
    record.note -= record.pitchOffset;
}

void GuitarHand::chooseRecordingAnew (NoteRecord& record) const
{
    record.fret = record.playedFret;
    record.setPitchOffset (0);
    applyStringTuning (record);
}

void GuitarHand::applyCyclePlus (NoteRecord& record)
{
    const auto f = record.fret;
    if (f <= 0 || f > highestFret)
        return;

    // From which fret to which each group was recorded; the last row is for all others.
    struct Recorded
    {
        int group, lowest = 1, highest = highestFret;
    };
    // clang-format off
    static constexpr Recorded recorded[]
    {
        { Group::palmMute }, { Group::pinchHarmonic }, { Group::pop }, { Group::hammerOn }, { Group::slideIn, 2 },
        { Group::slideUp, 2 }, { Group::slideGuitar, 2 }, { Group::pullOff, 1, 21 }, { Group::slideDown, 1, 21 }, {}
    };
    // clang-format on
    const auto* const others = std::end (recorded) - 1;
    const auto isOfGroup = [id = record.articulationId] (const Recorded& r) { return Group::isIn (id, r.group); };
    const auto* row = std::find_if (recorded, others, isOfGroup);
    const auto takes = row->lowest < f && f < row->highest ? 3 : 2;

    auto& counter = cycleCounters[(size_t) (row - recorded)][(size_t) record.string][(size_t) f];
    const int take = counter;
    counter = (std::uint8_t) ((take + 1) % takes);
    if (take == 0)
        return;

    const auto shift = f >= row->highest || (takes == 3 && take == 1) ? -1 : 1;
    record.fret += shift;
    record.setPitchOffset (record.pitchOffset - shift);
}

}
