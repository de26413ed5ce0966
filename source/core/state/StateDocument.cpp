#include "core/state/StateDocument.h"

#include "base/Platform.h"
#include "base/SharedTables.h"
#include "base/files/QvAppInfo.h"
#include "core/Instrument.h"
#include "core/state/AmpPresetFile.h"
#include "core/state/FxPresetFile.h"
#include "performance/chords/ChordBankFile.h"
#include "presets/ParameterTexts.h"

namespace norx
{

namespace
{
constexpr auto metronomeSound = "Slap";      // the only one there is
constexpr auto savedMark = "Saved";          // of the whole, the riff, the chords and each pattern

/** Every document holds their settings; a song also says which presets they came from. */
constexpr std::pair<PresetKind, const char*> partPresets[] { { PresetKind::AmpPreset, "Amp-Preset" },
                                                             { PresetKind::FxCompressor, "Compressor-Preset" },
                                                             { PresetKind::FxEq, "EQ-Preset" },
                                                             { PresetKind::FxEcho, "Echo-Preset" },
                                                             { PresetKind::FxReverb, "Reverb-Preset" } };

void addValue (juce::XmlElement& parent, const char* tag, const juce::String& value)
{
    parent.createNewChildElement (tag)->setAttribute ("Value", value);
}

/** A name from a document later names a file that is written: it can't lead out of its folder. */
juce::String fileNameOf (const juce::String& text) { return platform::nameFromStoredPath (text); }

void addPlace (juce::XmlElement& element, const PresetRecord& preset)
{
    const auto folder = preset.file.getParentDirectory().getFullPathName();
    element.setAttribute ("Path", preset.foreignFolder.isNotEmpty() ? preset.foreignFolder : folder);
    element.setAttribute ("Name", preset.name);
}

/** The folder that a save of this element goes to. A document may be a stranger's: of those that are here, it names one
    only within the library. A song's may be away: no save goes there, and it may come back. */
juce::String folderOf (const juce::XmlElement& element, PresetKind kind, const juce::String& otherwise, bool isSong)
{
    const auto stored = element.getStringAttribute ("Path");
    const auto folder = platform::fileFromStoredPath (stored);
    const bool isKept =
        folder.exists() ? folder.isDirectory() && isInPresetLibrary (kind, folder) : isSong && stored.isNotEmpty();
    return isKept ? stored : otherwise;
}

juce::File getStartUpTab() { return getAppInfo().getTabFolder().getChildFile ("Welcome to Guitar Tab Player.gp"); }

/** On any computer: most songs name it, as nobody has chosen another. */
bool isStartUpTab (const juce::String& path)
{
    const auto place = getStartUpTab().getRelativePathFrom (getAppInfo().getMakerFolder().getParentDirectory());
    return path.replaceCharacter ('\\', '/').endsWith ("/" + place.replaceCharacter ('\\', '/'));
}

juce::File findTab (const juce::String& path)
{
    return isStartUpTab (path) ? getStartUpTab() : platform::fileFromStoredPath (path);
}
}

//==============================================================================
std::unique_ptr<juce::XmlElement> StateDocument::createStateXml (Keeper keeper) const
{
    const juce::ScopedLock sl (instrument.documentLock);
    const auto& sounds = presets.get (PresetKind::Global);
    auto root = std::make_unique<juce::XmlElement> ("PYR_STATE");
    root->setAttribute ("Name", sounds.getCurrent().name);
    root->setAttribute ("Ver", documentVersion);
    root->setAttribute ("riffMetronomeSound", metronomeSound);
    root->setAttribute ("riffMetronomeVel", metronomeVelocity);

    addPlayers (*root);
    addAssignments (*root);
    addParameters (*root);
    addHiddenMutes (*root, instrument.ampRouting);
    addUserResponse (*root, instrument.effectsRack.reverb);
    addValue (*root, "DBName", instrument.libraries.getLibraryName());
    addValue (*root, "Tune-Path", instrument.libraries.getTuningPath());
    root->createNewChildElement ("PresetDirectory")
        ->setAttribute ("PresetDir", sounds.getLibraryFolder().getFullPathName());

    if (keeper == Keeper::song)
    {
        addPlace (*root, sounds.getCurrent());
        for (const auto& [kind, tag] : partPresets)
            addPlace (*root->createNewChildElement (tag), presets.get (kind).getCurrent());
        addSavedMarks (*root);
    }
    return root;
}

/** Without a mark all counts as saved but a riff: songs from before there were marks may hold the only copy of one. */
void StateDocument::addSavedMarks (juce::XmlElement& root) const
{
    const auto markUnless = [] (bool isSaved, juce::XmlElement& element) {
        if (! isSaved)
            element.setAttribute (savedMark, false);
    };

    root.getChildByName ("Riff")->setAttribute (savedMark, instrument.riffer.isRiffSaved());
    markUnless (! instrument.parameters.isModified(), root);
    const auto& strumming = instrument.strumming;
    markUnless (strumming.chords.chordBankUnchanged, *root.getChildByName ("Chords"));
    for (auto* pattern : root.getChildWithTagNameIterator ("Pattern"))
        markUnless (strumming.patterns[(size_t) pattern->getIntAttribute ("ID") - 1].clean, *pattern);
}

void StateDocument::addPlayers (juce::XmlElement& root) const
{
    addValue (root, "Chord-Path", chordFolder);
    const auto& strumming = instrument.strumming;
    auto* chords = createChordBankXml (strumming.chordBankRef, strumming.chords.getChords()).release();
    chords->setAttribute ("Path", strumming.chordBankRef.folder);
    chords->setAttribute ("Name", strumming.chordBankRef.name);
    root.addChildElement (chords);

    addValue (root, "Pattern-Path", patternFolder);
    for (size_t slot = 0; slot < strumming.patterns.size(); ++slot)
    {
        const auto& pattern = strumming.patterns[slot];
        auto* element = pattern.createXml().release();
        element->setAttribute ("ID", (int) slot + 1);
        element->setAttribute ("Path", pattern.folder);
        element->setAttribute ("Name", pattern.name);
        root.addChildElement (element);
    }

    addValue (root, "Riff-Path", riffFolder);
    root.addChildElement (instrument.riffer.createStateXml().release());
    addValue (root, "Tab-Path", tabFilePath);
}

void StateDocument::addAssignments (juce::XmlElement& root) const
{
    int id = 0;
    for (auto& threshold : instrument.engine.getVelocityLayerThresholds())
    {
        auto* layer = root.createNewChildElement ("Layer");
        layer->setAttribute ("ID", ++id);
        layer->setAttribute ("Value", threshold.load());
    }

    for (size_t slot = 0; slot < instrument.parameters.ccMap.size(); ++slot)
        if (const auto* parameter = instrument.parameters.getParameter (instrument.parameters.ccMap[slot]))
        {
            auto* control = root.createNewChildElement ("Control");
            control->setAttribute ("ID", (int) slot + 1);
            control->setAttribute ("Parameter", parameter->name);
        }
}

void StateDocument::addParameters (juce::XmlElement& root) const
{
    const auto& list = instrument.parameters;
    for (int index = 0; index < list.getNumParameters(); ++index)
        if (list[index].savedInState)
            addParameterElement (root, list[index].name, index, list.getValue (index));
}

//==============================================================================
void StateDocument::loadStateXml (const juce::XmlElement& root, Keeper keeper)
{
    constexpr int mostChildren = 4096;       // a song has some 700; a million would keep the host waiting for minutes
    if (root.getNumChildElements() > mostChildren)
        return;

    const juce::ScopedLock sl (instrument.documentLock);
    auto& parameters = instrument.parameters;

    // What plays would go on with settings that aren't its own.
    instrument.tabWaitsForHost = parameters.parameterOn (Param::tabPlay);
    for (const auto player : { Param::riffPlay, Param::sequencerPlay, Param::tabPlay })
        parameters.setParameterValue (player, 0.0f, false);
    instrument.engine.removeClock (instrument.tabPlayer);    // now: later it would put the old settings back
    instrument.applyingState = true;
    instrument.openingSong = keeper == Keeper::song;

    applyLibrary (root);
    applyNames (root);
    metronomeVelocity = root.getIntAttribute ("riffMetronomeVel", 100);
    parameters.routeParameterChange ("FX-Delay-BPMSync"_param, 1.0f);
    parameters["FX-Delay-BPMSync"_param].notifyControls();

    for (auto* map : { &parameters.ccMap, &parameters.savedCcMap })
        for (auto& entry : *map)
            entry = -1;

    instrument.controlModule.setArticulationMode (ArticulationMode::Sustain);
    instrument.controlModule.setCapoPosition (0);
    instrument.effectsRack.equaliser.soloBand (-1);          // a sound is heard as a whole

    const auto* tab = root.getChildByName ("Tab-Path");      // reading one takes a while
    bool hasTab = keeper == Keeper::song;                    // a sound without one leaves the open tab on its track
    for (const auto* child : root.getChildIterator())
    {
        if (child == tab)
            hasTab |= applyTabPath (tab->getStringAttribute ("Value"));
        else if (! child->hasTagName ("Tab-Path") && (hasTab || child->getStringAttribute ("Name") != "T-Track Index"))
            applyChild (*child);
    }
    applyHiddenMutes (root, instrument.ampRouting);
    applyUserResponse (root, instrument.effectsRack.reverb);
    applyStrumGrid (root);
    applyRiff (root, keeper);                    // after the tuners: its notes keep their frets

    instrument.ampRouting.applyAmpPreOverdrive();
    instrument.ampRouting.updateCabinetChannelActivity();
    instrument.strumming.refreshChords();
    parameters.clearModifiedFlags();
    parameters.updateCcMapModified();
    if (keeper == Keeper::song)
        applySavedMarks (root);

    instrument.applyingState = instrument.openingSong = false;
    for (const auto update : { EditorUpdate::ArticulationChanged, EditorUpdate::LibraryChanged })
        instrument.controller.postEditorUpdate (update);

    using enum PresetKind;
    for (const auto kind : { Global, Riff, ChordBank, StrumPattern, FxCompressor, FxEcho, FxEq, FxReverb, AmpPreset })
        presets.get (kind).sendActionMessage (QvPresetManager::currentChangedMessage); // bars and browsers show it
}

void StateDocument::applyLibrary (const juce::XmlElement& root)
{
    const auto valueOf = [&root] (const char* tag) {
        const auto* child = root.getChildByName (tag);
        return child != nullptr ? child->getStringAttribute ("Value") : juce::String();
    };

    auto tuning = instrument.libraries.getTuningPath();
    takePath (tuning, valueOf ("Tune-Path"));
    instrument.libraries.setTuningPath (tuning);

    // A document that names no library keeps the one that plays.
    if (const auto library = valueOf ("DBName"); library.isNotEmpty())
        instrument.selectLibrary (library);
}

void StateDocument::applyNames (const juce::XmlElement& root)
{
    using enum PresetKind;
    const auto takePlace = [this] (PresetKind kind, const juce::XmlElement& element) {
        presets.get (kind).setCurrentName (fileNameOf (element.getStringAttribute ("Name")),
                                           folderOf (element, kind, {}, instrument.openingSong));
    };

    takePlace (Global, root);
    presets.get (Riff).setCurrentName ({});      // whatever the document calls its riff, it isn't the last file's
    presets.get (Riff).setCurrentAuthor (root.getStringAttribute ("Author", presets.get (Riff).getUserName()));
    for (const auto& [kind, tag] : partPresets)
        if (const auto* element = root.getChildByName (tag))
            takePlace (kind, *element);
        else
            presets.get (kind).setCurrentName ("Preset"); // the settings are no longer those of its file
    for (const auto kind : { FxCompressor, FxEcho, FxEq, FxReverb, AmpPreset, ChordBank, StrumPattern })
        presets.get (kind).resetCurrentAuthor();
}

void StateDocument::applyChild (const juce::XmlElement& child)
{
    const auto value = child.getStringAttribute ("Value");

    // clang-format off
    if (child.hasTagName ("Parameter"))             applyParameter (child);
    else if (child.hasTagName ("Control"))          applyControl (child);
    else if (child.hasTagName ("Chords"))           applyChords (child);
    else if (child.hasTagName ("Pattern"))          applyPattern (child);
    else if (child.hasTagName ("Chord-Path"))       takePath (chordFolder, value);
    else if (child.hasTagName ("Pattern-Path"))     takePath (patternFolder, value);
    else if (child.hasTagName ("Riff-Path"))        takePath (riffFolder, value);
    // clang-format on
    else if (child.hasTagName ("Layer"))
    {
        auto& thresholds = instrument.engine.getVelocityLayerThresholds();
        const auto layer = child.getIntAttribute ("ID") - 1;
        if (juce::isPositiveAndBelow (layer, (int) thresholds.size()))
            thresholds[(size_t) layer] = value.getIntValue();
    }
}

/** A song keeps its names while what they name is away: it may come back. A sound brings only what is here. */
void StateDocument::takePath (juce::String& path, const juce::String& stored) const
{
    if (stored.isNotEmpty() && (instrument.openingSong || platform::fileFromStoredPath (stored).exists()))
        path = stored;
}

/** True if there is another tab now. */
bool StateDocument::applyTabPath (const juce::String& path)
{
    const bool isSong = instrument.openingSong;
    if (! instrument.tabPlayer.loadTabFile (isSong ? findTab (path) : platform::fileFromStoredPath (path)))
    {
        if (! isSong || path.isEmpty())
            return false;
        instrument.tabPlayer.forgetSong();       // or another would play in its place
    }
    tabFilePath = path;
    instrument.controller.postEditorUpdate (EditorUpdate::TabChanged);
    return true;
}

void StateDocument::chooseStartUpTab()
{
    const juce::ScopedLock sl (instrument.documentLock);
    if (! instrument.tabPlayer.hasSong() && getStartUpTab().existsAsFile())
        tabFilePath = getStartUpTab().getFullPathName();
}

void StateDocument::loadStartUpTab()
{
    const juce::ScopedLock sl (instrument.documentLock);
    if (! instrument.tabPlayer.hasSong() && instrument.tabPlayer.loadTabFile (findTab (tabFilePath)))
        instrument.controller.postEditorUpdate (EditorUpdate::TabChanged);
}

void StateDocument::applyRiff (const juce::XmlElement& root, Keeper keeper)
{
    const juce::XmlElement* found = nullptr;
    for (const auto* element : root.getChildWithTagNameIterator ("Riff"))
        found = element;

    std::optional<juce::XmlElement> last;
    if (found != nullptr)
    {
        last = *found;
        last->setAttribute ("Path", folderOf (*last, PresetKind::Riff, {}, keeper == Keeper::song));
        last->setAttribute ("Name", fileNameOf (last->getStringAttribute ("Name")));
        if (keeper == Keeper::preset)
            last->setAttribute (savedMark, true);
    }

    instrument.riffer.loadRiff (last ? &*last : nullptr, riffFileExtension);
    instrument.riffer.setMetronomeVelocity (metronomeVelocity);
    instrument.riffer.syncRiffPlayerSettings();
}

void StateDocument::applyChords (const juce::XmlElement& element)
{
    auto& strumming = instrument.strumming;
    auto& reference = strumming.chordBankRef;
    reference.folder = folderOf (element, PresetKind::ChordBank, reference.folder, instrument.openingSong);
    reference.name = fileNameOf (element.getStringAttribute ("Name"));

    auto slots = strumming.chords.getChords();
    applyChordBankXml (element, reference, slots);
    strumming.takeChords (slots);
}

void StateDocument::applyPattern (const juce::XmlElement& element)
{
    auto& strumming = instrument.strumming;
    const auto slot = element.getIntAttribute ("ID", 1) - 1;
    if (! juce::isPositiveAndBelow (slot, (int) strumming.patterns.size()))
        return;

    auto& pattern = strumming.patterns[(size_t) slot];
    pattern.folder = folderOf (element, PresetKind::StrumPattern, pattern.folder, instrument.openingSong);
    pattern.name = fileNameOf (element.getStringAttribute ("Name"));
    pattern.applyXml (element);
    strumming.patternChanged (slot);
}

/** Choosing the pattern has brought its own grid, but the user may have set another since. */
void StateDocument::applyStrumGrid (const juce::XmlElement& root)
{
    for (const auto* element : root.getChildWithTagNameIterator ("Parameter"))
        if (const auto index = instrument.parameters.findParameter (element->getStringAttribute ("Name"));
            index == "S-SEQ Quantize"_param || index == "S-SEQ Time Sig"_param)
            applyParameter (*element);
}

void StateDocument::applySavedMarks (const juce::XmlElement& root)
{
    auto& strumming = instrument.strumming;
    for (const auto* chords : root.getChildWithTagNameIterator ("Chords"))
        strumming.chords.chordBankUnchanged = chords->getBoolAttribute (savedMark, true);

    for (const auto* pattern : root.getChildWithTagNameIterator ("Pattern"))
        if (const auto slot = pattern->getIntAttribute ("ID", 1) - 1;
            juce::isPositiveAndBelow (slot, (int) strumming.patterns.size()))
            strumming.patterns[(size_t) slot].clean = pattern->getBoolAttribute (savedMark, true);

    if (! root.getBoolAttribute (savedMark, true) || ! instrument.riffer.isRiffSaved())
        instrument.parameters.markContentModified();
}

void StateDocument::applyControl (const juce::XmlElement& element)
{
    auto& parameters = instrument.parameters;
    const auto slot = element.getIntAttribute ("ID") - 1;
    const auto index = parameters.findParameter (element.getStringAttribute ("Parameter"));
    if (juce::isPositiveAndBelow (slot, (int) parameters.ccMap.size()) && index >= 0)
        parameters.ccMap[(size_t) slot] = parameters.savedCcMap[(size_t) slot] = index;
}

void StateDocument::applyParameter (const juce::XmlElement& element)
{
    auto& parameters = instrument.parameters;
    const auto name = element.getStringAttribute ("Name");
    if (name == "R-Metronome Vel")
        metronomeVelocity = element.getIntAttribute ("Value");

    const auto index = parameters.findParameter (name);
    if (index < 0 || ! parameters[index].savedInState)
        return;

    const auto value = parameters[index].opensAtZero ? 0.0f : parseParameterValue (element, index);
    parameters.routeParameterChange (index, value);
    parameters[index].notifyControls();
}

//==============================================================================
void StateDocument::setLastFolder (PresetKind kind, const juce::File& folder)
{
    const juce::ScopedLock sl (instrument.documentLock);
    auto& path = kind == PresetKind::ChordBank ? chordFolder : kind == PresetKind::Riff ? riffFolder : patternFolder;
    path = folder.getFullPathName();
}

juce::File StateDocument::getTabFile() const
{
    const juce::ScopedLock sl (instrument.documentLock);
    return findTab (tabFilePath);
}

juce::String StateDocument::getTabFileName() const
{
    const juce::ScopedLock sl (instrument.documentLock);
    return platform::nameFromStoredPath (tabFilePath);
}

void StateDocument::setTabFile (const juce::File& file)
{
    const juce::ScopedLock sl (instrument.documentLock);
    tabFilePath = file.getFullPathName();
    instrument.parameters.songChanged();
}

DocumentValues::Metronome StateDocument::getMetronome() const
{
    const juce::ScopedLock sl (instrument.documentLock);
    return { 0, metronomeVelocity };
}

void StateDocument::setMetronome (Metronome metronome)
{
    const juce::ScopedLock sl (instrument.documentLock);
    metronomeVelocity = metronome.velocity;
    instrument.riffer.setMetronomeSound (metronome.sound);
    instrument.riffer.setMetronomeVelocity (metronomeVelocity);
    instrument.parameters.songChanged();
}

}
