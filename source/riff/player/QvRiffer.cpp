/*
 * Takes riffs from files and songs into play, and passes changed settings on to playback and the
 * host. A riff may be loaded on another thread, so it first waits in loaded, where
 * withPlayedRiff() already finds it; handleAsyncUpdate() then copies it into riff, which the edit
 * commands work on. While one waits, hasLoaded keeps the old riff's settings from replacing the
 * new one's. The setters go through changeSettings(), and those that can shorten the riff then
 * call keepInside(). Code that needs both locks takes loadLock before the riff's own.
 */
#include "riff/player/QvRiffer.h"

#include "base/engine/ParameterIndex.h"
#include "base/files/PresetDocument.h"
#include "riff/files/MidiImport.h"
#include "riff/files/RiffXmlReader.h"
#include "riff/files/RiffXmlWriter.h"

namespace norx
{

QvRiffer::QvRiffer (EngineAccess& engineToUse, ParameterAccess& parametersToUse, RiffHost& hostToUse)
    : RiffPlayer (engineToUse, parametersToUse, hostToUse),
      previews (engineToUse, parametersToUse, hostToUse, *this, getStep())
{
}

// An update still pending would otherwise call handleAsyncUpdate() on an object whose members are
// gone.
QvRiffer::~QvRiffer() { cancelPendingUpdate(); }

//==== files and songs
void QvRiffer::loadRiff (const juce::XmlElement* element, const juce::String& extension)
{
    // Built and filled before loadLock is taken, so that other threads wait only for the handover.
    auto fresh = std::make_unique<QvRiff> (*this);
    fresh->name = juce::translate ("__riffUntitledName", "Untitled");
    fresh->fileType = extension;

    if (element != nullptr)
    {
        readRiffXml (*fresh, *element, extension);
        fresh->name = element->getStringAttribute ("Name").removeCharacters ("*");
        fresh->fileType = element->getStringAttribute ("Ext", extension);
        fresh->folder = element->getStringAttribute ("Path");
        // Comes after the reading, because the default asks whether the riff now holds anything.
        fresh->setSavedState (element->getBoolAttribute ("Saved", fresh->isEmpty()), true);
    }

    // Worked out before play is stopped and successor is overwritten below.
    const bool goesOnWithHost = isFollowingHost() || successor != Successor::none;
    parameters.setParameterValue (Param::riffPlay, 0.0f, true);
    locate (0);
    {
        const juce::ScopedLock guard (loadLock);
        loaded = std::move (fresh);
        // Set before the lock is released, so that from then on takeOwnSettings() leaves the new
        // riff's tempo and grid alone.
        hasLoaded = true;
        takeSettings (*loaded);
        successor = goesOnWithHost && ! loaded->isEmpty() ? Successor::toRender : Successor::none;
    }
    // The generator is told and woken after the lock is released, and by then the new riff is in
    // place.
    notifyChange (everything);
    notify();

    // On the message thread, or where there is no message manager, the riff is adopted before this
    // returns; otherwise it has to wait for the message thread.
    if (const auto* messages = juce::MessageManager::getInstanceWithoutCreating();
        messages == nullptr || messages->isThisTheMessageThread())
        handleAsyncUpdate();
    else
        triggerAsyncUpdate();
}

bool QvRiffer::adoptLoadedRiff()
{
    const juce::ScopedLock guard (loadLock);
    if (loaded == nullptr)
        return false;

    // Copied into the existing object, since getRiff() and the edit commands refer to that one.
    riff = *loaded;
    loaded = nullptr;
    hasLoaded = false;
    return true;
}

// Runs after a load and also whenever changes were taken up, so there may be no riff to adopt.
// Adoption comes first: settings, strum blocks and tuning below then apply to the new riff.
void QvRiffer::handleAsyncUpdate()
{
    const bool isAnotherRiff = adoptLoadedRiff();
    takeOwnSettings();
    riff.refreshStrumBlocks();                           // to the tempo in force
    // The exchange takes all marked strings at once, and one marked after it stays for the next
    // update. A value of 33 has bits 0 and 5 set, so strings 0 and 5 are tuned.
    for (const auto strings = retunedStrings.exchange (0); const int string : { 0, 1, 2, 3, 4, 5 })
        if ((strings >> string & 1) != 0)
            riff.applyTuning (string);

    if (isAnotherRiff)
    {
        // The history belongs to the riff that was just replaced, so it goes before the new saved
        // state is marked.
        commands.clearUndoHistory();
        commands.markSaved (riff.isSaved());
    }
    host.postEditorUpdate (isAnotherRiff ? EditorUpdate::RiffChanged : EditorUpdate::RiffPageRefresh);
}

void QvRiffer::withPlayedRiff (const std::function<void (const QvRiff&)>& use) const
{
    // Held for the whole call, so that the message thread can't adopt and delete the riff while it
    // is in use. The callbacks take the riff's own lock inside it.
    const juce::ScopedLock guard (loadLock);
    use (loaded != nullptr ? *loaded : riff);
}

bool QvRiffer::loadRiffFile (const juce::File& file)
{
    const auto element = parseRiffFile (file);
    if (element == nullptr)
        return false;

    // What the file system says replaces what the element holds, so a file that was renamed or
    // moved shows under its present name.
    element->setAttribute ("Path", file.getParentDirectory().getFullPathName());
    element->setAttribute ("Name", file.getFileNameWithoutExtension());
    element->setAttribute ("Ext", file.getFileExtension());
    element->setAttribute ("Saved", true);
    loadRiff (element.get(), file.getFileExtension());
    return true;
}

bool QvRiffer::saveRiffFile (const juce::File& file)
{
    // A riff that still waits is adopted first; otherwise the previous one would be written.
    handleUpdateNowIfNeeded();
    if (! writePresetDocument (*writeRiffXml (riff), file))
        return false;

    commands.markSaved();
    return true;
}

bool QvRiffer::isRiffSaved() const
{
    bool isSaved = false;
    withPlayedRiff ([&isSaved] (const QvRiff& played) {
        const QvRiff::ScopedRead read (played);
        isSaved = played.isSaved();
    });
    return isSaved;
}

std::unique_ptr<juce::XmlElement> QvRiffer::createStateXml() const
{
    std::unique_ptr<juce::XmlElement> element;
    withPlayedRiff ([&element] (const QvRiff& played) {
        const QvRiff::ScopedRead read (played);
        const auto name = played.name.trimCharactersAtEnd ("*");
        element = writeRiffXml (played);
        element->setAttribute ("Path", played.folder);
        element->setAttribute ("Name", name.isEmpty() ? "Untitled" : name);
        element->setAttribute ("Ext", played.fileType);
    });
    return element;
}

void QvRiffer::syncRiffPlayerSettings()
{
    timingChanged();
    parameters.setParameterValue (Param::pitchBend, 0.0f, false);
    host.postMidiEvent (QvMidiEvent::controller (StrumMark::controller, StrumMark::end));
    host.postEditorUpdate (EditorUpdate::RiffChanged);
}

juce::String QvRiffer::exportToFile (int kind)
{
    juce::String name;
    // Only the name is read under the locks; they are free again before the export starts.
    withPlayedRiff ([&name] (const QvRiff& played) {
        const QvRiff::ScopedRead read (played);
        name = played.name.removeCharacters ("/\\:*?\"<>|").substring (0, 240);      // "Blues in C#" keeps its #
    });

    // Also true of an empty name, as when every character was removed.
    if (name.containsOnly (". "))
        name = "Untitled";

    // A failed export and an unknown kind both give an empty path.
    return (kind == midiFile    ? exports.writeMidi (name, exportMode)
            : kind == soundFile ? exports.writeSound (name)
                                : juce::File())
        .getFullPathName();
}

//==== settings
void QvRiffer::takeSettings (const QvRiff& source)
{
    grid = parseQuantize (source.quantize);
    takePlaybackSettings (source);
}

void QvRiffer::takeOwnSettings()
{
    if (! hasLoaded)
        takeSettings (riff);
}

void QvRiffer::changeSettings (const std::function<void()>& change)
{
    {
        // The edit ends with this block, before playback takes the settings and the host is told.
        const QvRiff::ScopedEdit edit (riff);
        change();
    }
    takeOwnSettings();
    host.riffWasChanged();
}

/** Position and loop, after the riff has become shorter. */
void QvRiffer::keepInside()
{
    const int length = riff.getLengthInTicks();
    if (currentTick() >= length)
        locate (length - 1);
    // With a length of 3840, a loop from 1920 to 7680 ends at 3840, and one that starts at 3840 or
    // later becomes 0 to 0. A loop that fits isn't reported as a change.
    if (riff.loopEnd > length)
        changeSettings ([&] { riff.cutLoop (length); });
}

void QvRiffer::setTempo (float bpm)
{
    // Written as a negation so that NaN, which fails every comparison, is turned away too.
    if (! (bpm > 0.0f && std::isfinite (bpm)))
        return;

    changeSettings ([&] { riff.tempo = bpm; });
    riff.refreshStrumBlocks();
    notify();
}

void QvRiffer::setTimeSignature (int numerator, int denominator)
{
    if (! isValidTimeSignature (numerator, denominator))
        return;

    changeSettings ([&] { riff.timeSignature = { numerator, denominator }; });
    keepInside();
}

void QvRiffer::setQuantize (int gridIndex)
{
    changeSettings ([&] { riff.quantize = gridIndex; });
    riff.refreshStrumBlocks();                           // a noise is as long as a grid step
}

void QvRiffer::setLoopRange (TickRange range)
{
    changeSettings ([&] { std::tie (riff.loopStart, riff.loopEnd) = std::pair (range.first, range.last); });
}

void QvRiffer::setLoopEnabled (bool enabled)
{
    changeSettings ([&] { riff.loopMode = enabled; });
}

void QvRiffer::setNumberOfMeasures (int bars)
{
    if (bars == riff.getMeasures())
        return;

    changeSettings ([&] { riff.setMeasures (bars); });
    keepInside();
}

/** Hosts round their place: what begins there isn't over yet. */
int QvRiffer::clampTickToLength (double tick) const
{
    // With a length of 1920, 1919.7 rounds to 1920 and is brought back to 1919, the last tick.
    return (int) std::clamp (std::round (tick), 0.0, getLengthInTicks() - 1.0);
}

//==== what the edit commands need
void QvRiffer::requestRegeneration (RiffRegenerationFlag what, int controllerLane)
{
    // Tempo and grid are brought up to date before the generator hears of the change.
    takeOwnSettings();
    notifyChange ((int) what, controllerLane);

    // While a riff plays, a note that is being dragged mustn't be heard where it was: the step that follows wakes the
    // generator. If none does, it looks by itself.
    if (! commands.isRestarting())
        notify();
}

void QvRiffer::riffWasReplaced()
{
    requestRegeneration (RiffRegenerationFlag::everything);
    // While the host is followed, the position is left to it.
    if (! isFollowingHost())
        locate (0);
    host.postEditorUpdate (EditorUpdate::RiffChanged);
}

int QvRiffer::getDefaultVelocity() const { return parameters.parameterInt ("R-Insert Vel"_param); }

MidiImportSettings QvRiffer::getMidiImportSettings() const
{
    return { .capo = host.getHandPosition(),
             .extendedCapoRange = parameters.parameterInt ("M-Capo Logic Switch"_param) != 0,
             .autoLegato = parameters.parameterInt (Param::autoLegato),
             .followsHostTempo = parameters.parameterOn ("R-Sync Toggle"_param),
             .openStringsFirst = parameters.parameterOn ("Open Str First"_param),
             .softVelocityLimit = host.getVelocityLayers()[1] };
}

}
