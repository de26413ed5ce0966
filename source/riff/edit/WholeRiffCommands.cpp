// RiffEditCommands: the riff's settings, and one riff in place of another.

#include "base/NoteNames.h"
#include "riff/edit/ElementActions.h"
#include "riff/files/MidiImport.h"

namespace norx
{

namespace
{

/** Fewer or shorter bars cut the loop. It comes back with them, unless the user has set another since. */
class LoopMemory
{
public:
    explicit LoopMemory (QvRiff& riffToEdit) : riff (riffToEdit), before (getLoop()) {}

    void absorb (const LoopMemory& earlier) { before = earlier.before; }

    /** After the setter. */
    void follow (bool undoing)
    {
        after = after.value_or (getLoop());
        if (after == before || getLoop() != (undoing ? *after : before))
            return;

        {
            const QvRiff::ScopedEdit edit (riff);
            std::tie (riff.loopStart, riff.loopEnd) = undoing ? before : *after;
        }
        riff.getContext().requestRegeneration (RiffRegenerationFlag::syncState);
    }

private:
    std::pair<int, int> getLoop() const { return { riff.loopStart, riff.loopEnd }; }

    QvRiff& riff;
    std::pair<int, int> before;
    std::optional<std::pair<int, int>> after;            // as the setter first left it
};

/** A setting goes through its owner's setter; what must follow it in the riff is a change of elements. */
class SettingAction final : public QvUndoableAction
{
public:
    enum Kind { unmerged, measures, key, tempo };

    template <typename Value, typename Setter>
    SettingAction (QvRiff& riff, Kind kindOfSetting, Value before, Value after, Setter setter,
                   std::unique_ptr<QvUndoableAction> whatFollows = {})
        : kind (kindOfSetting), setOld ([=] { setter (before); }), setNew ([=] { setter (after); }), loop (riff),
          consequence (std::move (whatFollows))
    {
        size = consequence != nullptr ? consequence->size : 0;
    }

    bool absorb (QvUndoableAction& other) override
    {
        auto* earlier = dynamic_cast<SettingAction*> (&other);
        if (earlier == nullptr || kind == unmerged || earlier->kind != kind
            || (consequence != nullptr && ! consequence->absorb (*earlier->consequence)))
            return false;

        setOld = std::move (earlier->setOld);
        loop.absorb (earlier->loop);
        return true;
    }

private:
    void apply (bool undoing) override
    {
        undoing ? setOld() : setNew();
        loop.follow (undoing);
        if (consequence != nullptr)
            undoing ? consequence->undo() : consequence->perform();
    }

    const Kind kind;
    std::function<void()> setOld, setNew;
    LoopMemory loop;
    std::unique_ptr<QvUndoableAction> consequence;
};

std::size_t sizeOf (const QvRiff& riff)
{
    std::size_t numNotes = 0, numPoints = 0;
    for (int lane = 0; lane < RiffLane::firstString; ++lane)
        numNotes += riff.getLane (lane).getNotes().size();
    for (int lane = 0; lane < ControllerLane::count; ++lane)
        numPoints += riff.getController (lane)->getPoints().size();

    return sizeof (QvRiff) + numNotes * sizeof (QvRiffToneNote) + numPoints * sizeof (ControlPoint)
         + riff.getStrumBlocks().size() * (sizeof (QvRiffStrumBlock) + numRiffStrings * sizeof (QvRiffToneNote));
}

/** Holds the riff that is not in use, and swaps the two. So each comes back as it was left, with the name that it has
    been saved under in the meantime. */
class ReplaceRiffAction final : public QvUndoableAction
{
public:
    enum Scope { everything, contentOnly };

    ReplaceRiffAction (RiffEditContext& contextToUse, QvRiff& riffToEdit, const QvRiff& replacement, Scope scopeToUse,
                       std::function<void()> notifyAfterwards = {})
        : context (contextToUse), riff (riffToEdit), other (std::make_unique<QvRiff> (replacement)), scope (scopeToUse),
          notify (std::move (notifyAfterwards))
    {
        size = std::max (sizeOf (riff), sizeOf (*other));
    }

private:
    void apply (bool) override
    {
        if (scope == contentOnly)
            static_cast<RiffProperties&> (*other) = riff;

        riff = *std::exchange (other, std::make_unique<QvRiff> (riff));

        if (scope == everything)
            context.riffWasReplaced();
        riff.refreshStrumBlocks();                       // to the tempo that is in force now

        if (notify)
            notify();
        context.requestRegeneration (RiffRegenerationFlag::everything);
    }

    RiffEditContext& context;
    QvRiff& riff;
    std::unique_ptr<QvRiff> other;
    const Scope scope;
    const std::function<void()> notify;
};

/** A strum needs its room at the riff's own tempo. The host's is none of the riff's business: see getPlayedEnd(). */
auto fitStrums (QvRiff& riff, float tempo)
{
    auto fitted = planChanges (riff.getStrumBlocks(), [=] (auto&, StrumState& state) { state.fitStrum (tempo); });
    return std::make_unique<ChangeAction<QvRiffStrumBlock>> (riff, std::move (fitted), Merge::time);
}

/** The setter, and news for the player. */
template <typename Setter>
auto withRegeneration (QvRiff& riff, RiffRegenerationFlag what, Setter setter)
{
    return [=, &context = riff.getContext()] (auto value) {
        setter (value);
        context.requestRegeneration (what);
    };
}

}

//==== settings
void RiffEditCommands::changeMeasures (int bars, std::function<void (int)> setter)
{
    if (bars != riff.getMeasures())
        perform (std::make_unique<SettingAction> (riff, SettingAction::measures, riff.getMeasures(), bars, setter));
}

void RiffEditCommands::changeKey (int key, std::function<void (int)> setter)
{
    if (key != riff.getKey())
        perform (std::make_unique<SettingAction> (riff, SettingAction::key, riff.getKey(), key, setter));
}

void RiffEditCommands::changeTempo (double tempo, std::function<void (float)> setter)
{
    perform (std::make_unique<SettingAction> (riff, SettingAction::tempo, riff.tempo, (float) tempo,
                                              withRegeneration (riff, RiffRegenerationFlag::tempo, setter),
                                              fitStrums (riff, (float) tempo)));
}

void RiffEditCommands::changeTimeSignature (int numerator, int denominator, std::function<void (int, int)> setter)
{
    const auto set = [setter] (TimeSignature signature) { setter (signature.numerator, signature.denominator); };
    perform (std::make_unique<SettingAction> (
        riff, SettingAction::unmerged, riff.timeSignature, TimeSignature { numerator, denominator },
        withRegeneration (riff, RiffRegenerationFlag::timeSignature, set), fitStrums (riff, riff.tempo)));
}

void RiffEditCommands::changeSyncState (bool on, std::function<void (bool)> setter)
{
    auto action = std::make_unique<SettingAction> (riff, SettingAction::unmerged, ! on, on,
                                                   withRegeneration (riff, RiffRegenerationFlag::syncState, setter));
    action->savedState = QvUndoableAction::SavedState::kept;
    perform (std::move (action));
}

void RiffEditCommands::changeTuning (int string, int oldValue, int newValue, std::function<void (int)> setter)
{
    if (oldValue == newValue || ! juce::isPositiveAndBelow (string, numRiffStrings))
        return;

    // The notes keep their frets, unless that takes them out of the lanes. All are recorded, for an exact undo.
    const int openLane = openStringNotes[string] + newValue - lowestRiffNote;
    auto retuned = planChanges (riff.getStringLane (string).getNotes(), [=] (const QvRiffNote& note, NoteState& state) {
        const int lane = std::clamp (openLane + state.place.fret, 0, RiffLane::numPitches - 1);
        if (! note.isNaturalHarmonic())
            state.place = { lane, string, lane - openLane };
    });

    const auto set = [this, string, setter] (int value) {
        setter (value);
        riff.applyTuning (string);
    };

    const bool keepsFrets = std::ranges::all_of (
        retuned, [] (const auto& note) { return note.before.place.fret == note.after.place.fret; });

    auto action = std::make_unique<SettingAction> (
        riff, SettingAction::unmerged, oldValue, newValue, set,
        std::make_unique<ChangeAction<QvRiffNote>> (riff, std::move (retuned), Merge::never));
    if (keepsFrets)
        action->savedState = QvUndoableAction::SavedState::kept;
    perform (std::move (action));
}

//==== replacing
void RiffEditCommands::newRiff (std::function<void()> notify)
{
    auto action = std::make_unique<ReplaceRiffAction> (context, riff, QvRiff (context), ReplaceRiffAction::everything,
                                                       std::move (notify));
    action->savedState = QvUndoableAction::SavedState::fresh;
    perform (std::move (action));
}

void RiffEditCommands::clearRiff()
{
    QvRiff cleared (riff);
    cleared.clear();
    perform (std::make_unique<ReplaceRiffAction> (context, riff, cleared, ReplaceRiffAction::contentOnly));
}

void RiffEditCommands::loadRiff (const QvRiff& loaded)
{
    perform (std::make_unique<ReplaceRiffAction> (context, riff, loaded, ReplaceRiffAction::everything));
}

bool RiffEditCommands::loadRiffFromMidiFile (const juce::File& file)
{
    constexpr juce::int64 longest = 2 << 20;             // a second's work, and more than 256 bars hold
    juce::FileInputStream stream (file);
    juce::MidiFile midi;
    return stream.openedOk() && stream.getTotalLength() <= longest && midi.readFrom (stream, false)
        && loadRiffFromMidiFile (file.getFileNameWithoutExtension(), midi);
}

bool RiffEditCommands::loadRiffFromMidiFile (const juce::String& name, const juce::MidiFile& midi)
{
    QvRiff imported (context);
    if (! importMidi (midi, context.getMidiImportSettings(), imported))
        return false;

    imported.name = name;
    imported.folder = riff.folder;
    loadRiff (imported);
    return true;
}

void RiffEditCommands::clearTickRange (int bar)
{
    constexpr int panLane = 11;
    const TickRange range { bar * context.getTicksPerBar(), (bar + 1) * context.getTicksPerBar() };

    NoteList notes;
    for (int lane = 0; lane < RiffLane::firstString; ++lane)
        riff.getLane (lane).forEachNoteFrom ([&] (const NotePtr& note) { notes.push_back (note); }, range, false);
    deleteNotes (notes);

    // A point on the next bar line is the next bar's.
    for (const int lane : { ControllerLane::bend, ControllerLane::modulation, ControllerLane::sustain, panLane })
        deleteCCPointsInRange (lane, { range.first, range.last - 1 });

    deleteStrumBlocks (riff.strumBlocksInRange (range));
}

}
