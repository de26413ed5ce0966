/*
 * Moves presets of each kind between files and the instrument, and describes what is loaded now.
 * Loading and saving each have one entry point, which hands over to a method for the kind and
 * reports a changed song only on success. Amp and effects presets go on to their own classes, and
 * a whole sound goes through the state document. Saving changes the instrument's own descriptions
 * and saved flags once the file is written; the riff is the exception, as it takes its new
 * description first and gets the old one back on failure. Chords, patterns and riff are handled
 * under the document lock.
 */
#include "core/state/InstrumentPresets.h"

#include "base/Platform.h"
#include "base/SharedTables.h"
#include "base/files/PresetDocument.h"
#include "base/files/QvAppInfo.h"
#include "base/files/ReplaceFile.h"
#include "base/files/UntrustedXml.h"
#include "core/Instrument.h"

namespace norx
{

namespace
{
// The last genre stands for texts that aren't in the table: with ten genres this is 9.
constexpr int otherGenre = (int) std::size (genres) - 1;

juce::String folderOf (const juce::File& file) { return file.getParentDirectory().getFullPathName(); }

/** Chord banks, patterns and riffs say the same of themselves. */
template <typename Document>
void takeDescription (Document& document, const PresetRecord& record)
{
    document.folder = folderOf (record.file);
    document.name = record.name;
    document.author = record.author;
    // Files and records give the category as text, documents keep its index.
    document.category = indexOf (genres, record.category, otherGenre);
}

template <typename Document>
void giveDescription (PresetRecord& record, const Document& document, const char* extension)
{
    // The folder is used only if it exists on this computer; otherwise that of the record's
    // current file takes its place.
    const bool isHere = platform::fileFromStoredPath (document.folder).isDirectory();    // a song's may be away
    const auto folder = isHere ? document.folder : folderOf (record.file);
    // The name comes before the file, which is built from it. Asterisks are taken out, so they
    // don't get into the file name either.
    record.name = document.name.removeCharacters ("*");
    record.file = getPresetFile (folder, record.name, extension);
    record.category = nameAt (genres, document.category);
}
}

InstrumentPresets::InstrumentPresets (Instrument& i, StateDocument& stateDocument, ApplyState apply)
    : libraries (*this, PresetLibraries::getStoredUserName()), instrument (i), state (stateDocument),
      applyState (std::move (apply)), effects (i.parameters, i.effectsRack), amps (i)
{
}

void InstrumentPresets::loadDefaults()
{
    const auto& info = getAppInfo();
    auto& strumming = instrument.strumming;
    auto& bank = strumming.chordBankRef;
    auto& patterns = strumming.patterns;
    bank.folder = info.getChordBankFolder().getFullPathName();
    bank.name = "Default";
    bank.author = info.getMakerName();
    for (size_t slot = 0; slot < patterns.size(); ++slot)
    {
        patterns[slot].folder = info.getStrumPatternFolder().getFullPathName();
        // Slots count from 0 and the files from 1: slot 0 plays "Default1".
        patterns[slot].name = "Default" + juce::String (slot + 1);
        patterns[slot].author = info.getMakerName();
        patterns[slot].clean = true;
    }
    state.setLastFolder (PresetKind::ChordBank, info.getChordBankFolder());
    state.setLastFolder (PresetKind::StrumPattern, info.getStrumPatternFolder());
    state.setLastFolder (PresetKind::Riff, info.getRiffFolder());

    // If the default sound can't be loaded, the instrument still gets its default sample library.
    if (! libraries.get (PresetKind::Global).loadPresetFile (info.getPresetFolder().getChildFile ("Default.norxstate")))
        instrument.selectLibrary (info.getDefaultLibraryName());

    // The files may be newer than their copies in the preset.
    strumming.loadChordBank (bank.folder, bank.name);
    // Bank and patterns are references into the strumming, so folders and names here are those
    // that the sound has left there, which needn't be the defaults set above.
    for (int slot = 0; slot < (int) patterns.size(); ++slot)
        strumming.loadPattern (slot, patterns[(size_t) slot].folder, patterns[(size_t) slot].name);
    // Pattern 0 becomes the current one, in keeping with the file that is selected for the
    // patterns below.
    instrument.parameters.setParameterValue (Param::patternIndex, 0.0f, false);

    libraries.get (PresetKind::ChordBank).selectPresetFile (getPresetFile (bank.folder, bank.name, ".chords"), true);
    libraries.get (PresetKind::StrumPattern)
        .selectPresetFile (getPresetFile (patterns[0].folder, patterns[0].name, ".strumseq"), true);
}

//==== loading
bool InstrumentPresets::load (PresetKind kind, const juce::File& file)
{
    // The test for a file comes first, so a missing one or a folder never reaches the loaders.
    const bool isLoaded = file.existsAsFile() && putIntoInstrument (kind, file);
    if (isLoaded)
        instrument.parameters.songChanged();
    return isLoaded;
}

bool InstrumentPresets::putIntoInstrument (PresetKind kind, const juce::File& file)
{
    const auto name = file.getFileNameWithoutExtension(), extension = file.getFileExtension();     // in any case
    switch (kind)
    {
        case PresetKind::Global: return loadSound (file);
        case PresetKind::SampleTuning: return loadTuning (file);
        case PresetKind::Riff: return loadRiff (file);
        case PresetKind::AmpPreset: return amps.loadAmpPresetFile (file);
        case PresetKind::ChordBank: return instrument.strumming.loadChordBank (folderOf (file), name, extension);
        case PresetKind::StrumPattern:
            // A pattern goes into the slot that is current now; the other slots keep theirs.
            return instrument.strumming.loadPattern (instrument.parameters.parameterInt (Param::patternIndex),
                                                     folderOf (file), name, extension);
        case PresetKind::FxCompressor:
        case PresetKind::FxEcho:
        case PresetKind::FxEq:
        case PresetKind::FxReverb: break;
    }
    // The effects kinds leave the switch and meet here. The cast carries the bare number over, so
    // the four must have the same numbers in both enums: compressor 1, echo 2, equaliser 3, reverb
    // 4.
    return effects.loadFxPreset (file.getFullPathName(), (FxPresetFile::Kind) kind);
}

bool InstrumentPresets::loadSound (const juce::File& file)
{
    // Another program's document would empty riff, chords and assignments and bring nothing.
    const auto document = sounds->get (readUntrustedText (file),
                                       [] (auto& text) { return parseUntrustedXml (text, StateDocument::deepest); });
    if (document == nullptr || document->getChildByName ("Parameter") == nullptr)
        return false;

    // Set by the first sound that passes the check; later ones leave it alone.
    if (firstSound == nullptr)
        firstSound = document;

    applyState (*document);
    return true;
}

bool InstrumentPresets::loadTuning (const juce::File& file)
{
    // On failure the tuning file and its saved flag stay as they were.
    if (! instrument.engine.getDatabase().loadSampleInfoFile (file))
        return false;

    tuningIsIn (file);
    return true;
}

// Loading and saving both end here, since after either the tuning and its file agree. The flag is
// what hasUnsavedChanges asks for, for the tuning and for the whole sound.
void InstrumentPresets::tuningIsIn (const juce::File& file)
{
    instrument.libraries.setTuningFile (file);
    instrument.editorState.tuningSaved = true;
}

bool InstrumentPresets::loadRiff (const juce::File& file)
{
    const juce::ScopedLock sl (instrument.documentLock);
    // Asked before loading, which replaces the riff and with it the answer.
    const bool wasChanged = hasUnsavedChanges (PresetKind::Riff);
    if (! instrument.riffer.loadRiffFile (file))
        return false;

    // Undo no longer leads back to the riff that the sound came with.
    auto& parameters = instrument.parameters;
    if (wasChanged)
        parameters.markContentModified();

    // It follows the host's tempo only if it follows its transport.
    const bool followsHost = parameters.parameterOn ("R-Sync Host Playback Toggle"_param);
    parameters.setParameterValue ("R-Sync Toggle"_param, followsHost ? 1.0f : 0.0f, false);
    // Comes after the parameter is set, so that the player takes over the new value.
    instrument.riffer.syncRiffPlayerSettings();
    return true;
}

//==== saving
bool InstrumentPresets::save (PresetKind kind, const PresetRecord& record)
{
    const bool isSaved = writeFromInstrument (kind, record);
    if (isSaved)
        instrument.parameters.songChanged();             // it names its presets
    return isSaved;
}

bool InstrumentPresets::writeFromInstrument (PresetKind kind, const PresetRecord& record)
{
    switch (kind)
    {
        case PresetKind::Global: return saveGlobalPreset (record);
        case PresetKind::SampleTuning: return saveTuning (record);
        case PresetKind::Riff: return saveRiffFile (record);
        case PresetKind::AmpPreset: return amps.saveAmpPreset (record.file, record.author, record.category);
        case PresetKind::ChordBank: return saveChordBankFile (record);
        case PresetKind::StrumPattern: return saveStrumPatternFile (record);
        case PresetKind::FxCompressor:
        case PresetKind::FxEcho:
        case PresetKind::FxEq:
        case PresetKind::FxReverb: break;
    }
    // Needs the same matching numbers as the cast in putIntoInstrument.
    return effects.saveFxPreset (record.file.getFullPathName(), (FxPresetFile::Kind) kind, record.author,
                                 record.category);
}

bool InstrumentPresets::saveGlobalPreset (const PresetRecord& record)
{
    const auto document = state.createStateXml (StateDocument::Keeper::preset);
    document->setAttribute ("Name", record.name);
    document->setAttribute ("Author", record.author);
    document->setAttribute ("Category", record.category);
    document->setAttribute ("Dist", record.distortion);
    document->setAttribute ("Type", record.type);
    document->setAttribute ("Lib", record.library);
    // The rating is read from the file that is about to be replaced, so saving over a preset keeps
    // it. This has to happen before the write.
    document->setAttribute ("Rating", (double) PresetRecord::fromFile (record.file).rating);
    // On failure the modified flags stay, and the sound still counts as unsaved.
    if (! replaceFile (record.file, *document))
        return false;

    auto& parameters = instrument.parameters;
    // The present assignments become the saved ones before their modified state is worked out
    // again.
    for (size_t slot = 0; slot < parameters.ccMap.size(); ++slot)
        parameters.savedCcMap[slot] = parameters.ccMap[slot].load();
    parameters.updateCcMapModified();
    parameters.clearModifiedFlags();

    // Its file holds these too.
    const juce::ScopedLock sl (instrument.documentLock);
    // Loading is brought to its end first, so that the riff marked as saved is the one that stays.
    instrument.riffer.finishLoading();
    instrument.riffer.getEditCommands().markSaved();
    instrument.strumming.chords.chordBankUnchanged = true;
    for (auto& pattern : instrument.strumming.patterns)
        pattern.clean = true;
    instrument.controller.postEditorUpdate (EditorUpdate::StrumPatternChanged);
    return true;
}

bool InstrumentPresets::saveTuning (const PresetRecord& record)
{
    // While a library is being loaded it has no zones: the file would come out empty.
    const auto samples = instrument.engine.getDatabase().collectSamples (
        { instrument.libraries.getLibraryName(), getAppInfo().getCustomLibraryName() });
    // Written only if both tests pass: no library is on its way in and there is at least one
    // sample. A refusal leaves the old file untouched.
    if (instrument.libraries.isLoading() || samples.empty()
        || ! QvSampleDatabase::writeSampleInfoFile (samples, record.file, record.author))
        return false;

    tuningIsIn (record.file);
    return true;
}

bool InstrumentPresets::saveChordBankFile (const PresetRecord& record)
{
    // Built apart from the bank in use, which is replaced once the file is written. A failed save
    // thus leaves name, folder and key as they were.
    ChordBankRef bank;
    takeDescription (bank, record);
    bank.key = indexOf (noteNameTable, record.key, 0);

    // Held from collecting the chords until they are marked unchanged, so that no edit made under
    // this lock can slip in between and pass as saved.
    const juce::ScopedLock sl (instrument.documentLock);
    if (! writePresetDocument (*createChordBankXml (bank, instrument.strumming.chords.getChords()), record.file))
        return false;

    instrument.strumming.chordBankRef = bank;
    instrument.strumming.chords.chordBankUnchanged = true;
    state.setLastFolder (PresetKind::ChordBank, record.file.getParentDirectory());
    return true;
}

bool InstrumentPresets::saveStrumPatternFile (const PresetRecord& record)
{
    const juce::ScopedLock sl (instrument.documentLock);
    const auto slot = instrument.parameters.parameterInt (Param::patternIndex);
    // A copy: a failed write leaves the slot's own pattern with its old description and its
    // unsaved state.
    auto pattern = instrument.strumming.patterns[(size_t) slot];
    takeDescription (pattern, record);
    // A text that the table doesn't know keeps the pattern's own value, here and for the grid.
    pattern.timeSignature = indexOf (timeSignatures, record.timeSignature, pattern.timeSignature);
    pattern.quantize = indexOf (noteValues, record.quantize, pattern.quantize);
    pattern.tempo = record.tempo;
    pattern.clean = true;
    if (! writePresetDocument (*pattern.createXml(), record.file))
        return false;

    instrument.strumming.takePattern (slot, pattern);
    return true;
}

bool InstrumentPresets::saveRiffFile (const PresetRecord& record)
{
    auto& riff = instrument.riffer.getRiff();
    const auto setProperties = [&riff] (const RiffProperties& properties) {
        // Replaces just the properties, by assigning to the base part of the riff; its other
        // contents stay. The edit scope encloses the assignment.
        const QvRiff::ScopedEdit edit (riff);
        static_cast<RiffProperties&> (riff) = properties;
    };

    const juce::ScopedLock sl (instrument.documentLock);
    instrument.riffer.finishLoading();
    // Asked before the new properties go in and the file is saved, as either may change the
    // answer.
    const bool wasChanged = ! riff.isSaved();
    // Copies the base part alone, enough to undo the renaming.
    const RiffProperties before = riff;
    auto wanted = before;
    takeDescription (wanted, record);
    wanted.type = indexOf (riffTypeNames, record.type, 0);
    wanted.fileType = riffFileExtension;

    // The riff itself is what gets saved, so it must carry the new description before the file is
    // written.
    setProperties (wanted);
    if (! instrument.riffer.saveRiffFile (record.file))
    {
        // Nothing was saved, so the riff gets back its old name, folder and type.
        setProperties (before);
        return false;
    }

    if (wasChanged)
        instrument.parameters.markContentModified();     // the sound's own file holds another riff
    state.setLastFolder (PresetKind::Riff, record.file.getParentDirectory());
    return true;
}

//==== what there is
PresetRecord InstrumentPresets::describe (PresetKind kind) const
{
    const auto sampleLibrary = instrument.libraries.getLibraryName();
    // Tunings are listed for each sample library, so their current record depends on the one
    // loaded now. The record starts from the preset list, and the branches below overwrite what
    // the instrument knows better.
    auto record = kind == PresetKind::SampleTuning ? libraries.getTunings (sampleLibrary).getCurrent()
                                                   : libraries.get (kind).getCurrent();
    const juce::ScopedLock sl (instrument.documentLock);

    if (kind == PresetKind::Global)
    {
        record.library = getLibraryDisplayName (sampleLibrary);
    }
    else if (kind == PresetKind::SampleTuning)
    {
        // The file that the instrument really uses counts here, not the one selected in the list.
        record.file = instrument.libraries.getTuningFile();
        record.name = record.file.getFileNameWithoutExtension();
    }
    else if (kind == PresetKind::ChordBank)
    {
        giveDescription (record, instrument.strumming.chordBankRef, ".chords");
        record.key = nameAt (noteNameTable, instrument.strumming.chordBankRef.key);
    }
    else if (kind == PresetKind::StrumPattern)
    {
        // As it plays: on the grid that the user has set, at the host's tempo while it follows that.
        giveDescription (record, instrument.strumming.currentPattern(), ".strumseq");
        record.timeSignature = nameAt (timeSignatures, instrument.parameters.parameterInt ("S-SEQ Time Sig"_param));
        record.quantize = nameAt (noteValues, instrument.parameters.parameterInt ("S-SEQ Quantize"_param));
        record.tempo = (int) instrument.strumming.getTempo();
    }
    else if (kind == PresetKind::Riff)
    {
        const auto& riff = instrument.riffer.getRiff();
        giveDescription (record, riff, riffFileExtension);
        record.type = nameAt (riffTypeNames, riff.type);
        record.key = nameAt (chordRoots, riff.getKey());
        record.timeSignature = riff.getTimeSignatureText();
        record.quantize = nameAt (gridValues, riff.quantize);
        // Rounded to whole beats per minute: 119.6 is shown as 120.
        record.tempo = juce::roundToInt (riff.tempo);
        record.measures = riff.getMeasures();
    }
    return record;
}

bool InstrumentPresets::hasUnsavedChanges (PresetKind kind) const
{
    const juce::ScopedLock sl (instrument.documentLock);
    switch (kind)
    {
        case PresetKind::Global:
            // The tuning counts as part of the sound. The nested call takes the same lock again,
            // which a JUCE critical section allows on one thread.
            return instrument.parameters.isModified() || hasUnsavedChanges (PresetKind::SampleTuning);
        case PresetKind::SampleTuning: return ! instrument.editorState.tuningSaved;
        case PresetKind::Riff: return ! instrument.riffer.isRiffSaved();
        case PresetKind::ChordBank: return ! instrument.strumming.chords.chordBankUnchanged;
        case PresetKind::StrumPattern: return instrument.strumming.currentPattern().hasUnsavedSteps();
        case PresetKind::AmpPreset:
        case PresetKind::FxCompressor:
        case PresetKind::FxEcho:
        case PresetKind::FxEq:
        case PresetKind::FxReverb: break;
    }
    return false;       // their changes count for the whole sound
}

juce::String InstrumentPresets::getUnsavedWork (PresetKind kind) const
{
    // Taken before the question below, so that the answer and the text come from the same state.
    const juce::ScopedLock sl (instrument.documentLock);
    auto& strumming = instrument.strumming;
    if (! hasUnsavedChanges (kind))
        return {};
    if (kind == PresetKind::ChordBank)
        return createChordBankXml (strumming.chordBankRef, strumming.chords.getChords())->toString();
    if (kind == PresetKind::StrumPattern)
        return strumming.currentPattern().createXml()->toString();
    // Other kinds give an empty text even when they have unsaved changes, so an empty result
    // doesn't mean that everything is saved. Ask hasUnsavedChanges for that.
    return {};
}

}
