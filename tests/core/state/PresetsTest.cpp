/*
 * Saves, loads and restores presets and songs with real files below the maker folder, and checks
 * that value, name, folder and unsaved mark agree afterwards. A test edits something, often
 * through a Subject, then either writes it to a library file with save() or turns the whole
 * processor into XML with songOf(), changes it again and brings it back. Libraries know the files
 * and which of them is selected, while contents describes what the instrument holds at the moment.
 * Order matters throughout: a song or a mark used for comparison must be taken after the edit it
 * should show and before the step under test.
 */
#include "support/InstalledInstrument.h"
#include "support/ScoreWriter.h"

#include <thread>

#if JUCE_LINUX
#include <csignal>
#include <sys/resource.h>
#endif

namespace norx
{

namespace
{
// Owns one instrument and the folder its presets live in. The helpers take a PresetKind, so that a
// test can run the same steps over several kinds.
class Presets : public testing::Test
{
protected:
    ~Presets() override
    {
        // The processor goes before its files do, so that nothing is left to use them while they
        // are deleted. After this the references below, from processor to contents, must not be
        // used.
        guitar.processor = nullptr;
        getAppInfo().getMakerFolder().deleteRecursively();
    }

    // Tunings belong to a sample library and are asked for by its name; the other kinds have one
    // library each.
    QvPresetManager& library (PresetKind kind)
    {
        const auto& all = processor.getPresetLibraries();
        return kind == PresetKind::SampleTuning ? all.getTunings ("NORXBt") : all.get (kind);
    }

    // The name may hold folders, as in "Mine/Evening". The extension is the library's first, added
    // as plain text, so a name such as "Blues in C#" stays as it is.
    juce::File fileFor (PresetKind kind, const juce::String& name)
    {
        return library (kind).getLibraryFolder().getChildFile (name + "." + library (kind).getExtensions()[0]);
    }

    // Starts from the description of what is held now and replaces file, author and category.
    // "Ann" and "Jazz" are what tests look for later. Returns false if the library couldn't save,
    // which some tests want.
    bool save (PresetKind kind, const juce::File& file)
    {
        auto record = contents.describe (kind);
        record.file = file;
        record.author = "Ann";
        record.category = "Jazz";
        return library (kind).save (record);
    }

    // Goes through the same call that a host uses to save, then unpacks JUCE's binary form into
    // XML that tests can compare or change.
    static std::unique_ptr<juce::XmlElement> songOf (Norx3AudioProcessor& source)
    {
        juce::MemoryBlock song;
        source.getStateInformation (song);
        return juce::AudioProcessor::getXmlFromBinary (song.getData(), (int) song.getSize());
    }

    // The way back: packs the XML as a host would have kept it and hands it to the target, which
    // needn't be the processor it came from.
    static void restore (Norx3AudioProcessor& target, const juce::XmlElement& document)
    {
        juce::MemoryBlock song;
        juce::AudioProcessor::copyXmlToBinary (document, song);
        target.setStateInformation (song.getData(), (int) song.getSize());
    }

    /** Something that a user edits and that presets of this kind hold. */
    struct Subject
    {
        PresetKind kind;
        std::function<void (int)> set;
        // Has to give back what set was last given, so that one number can be followed through a
        // file or a song.
        std::function<int()> get;
    };

    // The tuning has to stay last, since a test takes it with back(). The functions refer to this
    // fixture and mustn't outlive it.
    std::vector<Subject> getSubjects()
    {
        // Set as if by hand, so that the edit counts as the user's. The value is read back as an
        // int, so tests use whole numbers.
        const auto parameter = [this] (PresetKind kind, int index) {
            return Subject { kind,
                             [this, index] (int to) { list.setParameterFromControl (index, (float) to, nullptr); },
                             [this, index] { return (int) list.parameterValue (index); } };
        };
        // The number travels as the velocity of a single step. The slot is looked up at each call,
        // so the pattern goes to whichever is chosen then.
        const auto setPattern = [this] (int velocity) {
            QvSEQPattern pattern;
            pattern.steps = { { 72, velocity, 0, 1 } };
            instrument.strumming.takePattern (list.parameterInt (Param::patternIndex), pattern);
        };
        // Here the number of bars carries the value. The riff's saved mark is set to false by
        // hand, so that the new length counts as an edit.
        const auto setBars = [this] (int bars) {
            instrument.riffer.setNumberOfMeasures (bars);
            instrument.riffer.getRiff().setSavedState (false, true);
        };
        // Looked up at each call and not kept, so that it is the present zone even after a tuning
        // has been loaded. at() throws if there are no samples.
        const auto zone = [this] { return instrument.engine.getDatabase().collectSamples ({ "NORXBt" }).at (0); };

        return { parameter (PresetKind::Global, "M-Fade In"_param),
                 parameter (PresetKind::FxCompressor, "FX-Comp-Ratio"_param),
                 parameter (PresetKind::FxEcho, "FX-Delay-Time1"_param),
                 parameter (PresetKind::FxEq, "FX-EQ-Gain1"_param),
                 parameter (PresetKind::FxReverb, "FX-Reverb-PreDelay"_param),
                 parameter (PresetKind::AmpPreset, "AMP-Type-Index"_param),
                 parameter (PresetKind::ChordBank, "S-Chord Root 3"_param),
                 { PresetKind::StrumPattern, setPattern,
                   [this] { return instrument.strumming.currentPattern().steps.at (0).velocity; } },
                 { PresetKind::Riff, setBars, [this] { return instrument.riffer.getRiff().getMeasures(); } },
                 { PresetKind::SampleTuning,
                   [this, zone] (int cents) {
                       // This writes straight into the zone, which tells nobody, so the next line
                       // has to mark the tuning as unsaved.
                       zone()->tune = cents;
                       instrument.editorState.tuningSaved = false;
                   },
                   [zone] { return (int) zone()->tune; } } };
    }

    InstalledInstrument guitar;
    // The order of these lines counts: each reference is taken from a member above it.
    Norx3AudioProcessor& processor = *guitar.processor;
    Instrument& instrument = processor.getInstrument();
    MoxParameterList& list = instrument.parameters;
    const PresetContents& contents = processor.getPresetLibraries().getContents();
};
}

TEST_F (Presets, StartUpSelectsWhatItLoaded)
{
    EXPECT_EQ (library (PresetKind::Global).getCurrentPresetRecord().name, "Default");
    EXPECT_EQ (library (PresetKind::ChordBank).getCurrentPresetRecord().name, "Default");
    EXPECT_EQ (library (PresetKind::StrumPattern).getCurrentPresetRecord().name, "Default1");
    EXPECT_EQ (contents.describe (PresetKind::Global).library, "Neck+Bridge");
    EXPECT_EQ (songOf (processor)->getChildByName ("Riff-Path")->getStringAttribute ("Value"),
               getAppInfo().getRiffFolder().getFullPathName());
    for (const auto& subject : getSubjects())
        EXPECT_FALSE (contents.hasUnsavedChanges (subject.kind)) << (int) subject.kind;
    EXPECT_FALSE (instrument.riffer.getRiff().collectNotes (true, true).empty()) << "there is something to play";

    // The step back starts from the file of the chosen slot. With slot 4 chosen it reaches
    // Default4 and puts it into slot 4, while slot 0 keeps its own pattern.
    list.setParameterFromControl (Param::patternIndex, 4.0f, nullptr);
    library (PresetKind::StrumPattern).loadPreviousPreset();
    EXPECT_EQ (instrument.strumming.patterns[4].name, "Default4");
    EXPECT_EQ (instrument.strumming.patterns[0].name, "Default1");
}

TEST_F (Presets, WhatASoundBringsIsFoundInTheLibrariesButNotSavedThere)
{
    const auto sounds = getAppInfo().getPresetFolder();
    // Loads a sound and joins the names of the riff, chord bank and pattern held afterwards, in
    // this order.
    const auto heldAfter = [&] (const char* sound) {
        EXPECT_TRUE (library (PresetKind::Global).loadPresetFile (sounds.getChildFile (sound)));
        juce::StringArray names;
        for (const auto kind : { PresetKind::Riff, PresetKind::ChordBank, PresetKind::StrumPattern })
            names.add (library (kind).getHeldPresetRecord().name);
        return names.joinIntoString (", ");
    };

    // The last file mustn't stay marked.
    ASSERT_TRUE (save (PresetKind::Riff, fileFor (PresetKind::Riff, "Mine")));
    EXPECT_EQ (heldAfter ("Blues/Edge of Breakup.norxstate"), "Low Embers, Sevenths and Ninths, Backbeat Stabs");
    // -1 means that no file is selected, although a riff with a known name is held.
    EXPECT_EQ (library (PresetKind::Riff).getCurrentIndex(), -1);

    auto& riffs = library (PresetKind::Riff);
    // Even without a selection the library goes on from the held name. The expected riff is the
    // one after it in the records, or the first if it is the last.
    const auto place = std::ranges::find (riffs.getRecords(), juce::String ("Low Embers"), &PresetRecord::name);
    const auto next = (place + 1 == riffs.getRecords().end() ? riffs.getRecords().begin() : place + 1)->name;
    EXPECT_TRUE (riffs.loadNextPreset());
    EXPECT_EQ (instrument.riffer.getRiff().name, next);

    // As after a sound: a save doesn't go there unasked.
    const auto song = songOf (processor);
    // Moves on to another sound, so that the restore below has something to bring back.
    EXPECT_TRUE (library (PresetKind::Global).loadNextPreset());
    restore (processor, *song);
    EXPECT_EQ (library (PresetKind::Global).getHeldPresetRecord().name, "Edge of Breakup");
    EXPECT_EQ (library (PresetKind::Global).getCurrentIndex(), -1);
}

TEST_F (Presets, ASongKnowsFolderAndDescriptionOfItsPresets)
{
    using enum PresetKind;
    constexpr PresetKind kinds[] { Riff, ChordBank, StrumPattern, AmpPreset, FxCompressor,
                                   FxEq, FxEcho,    FxReverb,     Global };
    // A slot other than the first, so that a song which always spoke of slot 0 would be found out.
    list.setParameterFromControl (Param::patternIndex, 3.0f, nullptr);
    for (const auto kind : kinds)
        ASSERT_TRUE (save (kind, fileFor (kind, "Mine/Evening")));
    const auto song = songOf (processor);

    const auto expectEvening = [&] {
        restore (processor, *song);
        for (const auto kind : kinds)
        {
            const auto held = library (kind).describeHeld();
            EXPECT_EQ (held.file, fileFor (kind, "Mine/Evening"));
            EXPECT_EQ (held.name + held.author + held.category, "EveningAnnJazz") << (int) kind;
        }
    };

    // Puts a file of the same name straight into each library folder, with another author and
    // category. A song that looked for its presets by name alone could now end up with Bob's.
    for (const auto kind : kinds)
    {
        auto namesake = contents.describe (kind);
        namesake.file = fileFor (kind, "Evening");
        namesake.author = "Bob";
        namesake.category = "Metal";
        ASSERT_TRUE (library (kind).save (namesake));
    }
    expectEvening();

    // Older songs tell no more of their sound than the name.
    song->removeAttribute ("Path");
    // With only the name to go by, the namesakes have to go, or "Evening" would mean two files.
    for (const auto kind : kinds)
        fileFor (kind, "Evening").deleteFile();
    // The library has to look at the disk again before it forgets the deleted file. Loading the
    // default then makes sure that the restore has to find "Evening" itself.
    library (PresetKind::Global).rescanKeepingSelection();
    EXPECT_TRUE (library (PresetKind::Global).loadPresetFile (fileFor (PresetKind::Global, "Default")));
    expectEvening();
}

TEST_F (Presets, EveryKindComesBackAsItWasSaved)
{
    for (const auto& [kind, set, get] : getSubjects())
    {
        SCOPED_TRACE (library (kind).getTitle());
        const auto file = fileFor (kind, "Mine/Blues in C#");
        // 3 goes into the file and 5 is set afterwards. A load that fails must leave the 5, a load
        // that works must bring the 3.
        set (3);
        ASSERT_TRUE (save (kind, file));
        EXPECT_FALSE (contents.hasUnsavedChanges (kind));
        EXPECT_EQ (library (kind).getCurrentPresetRecord().file, file);
        EXPECT_EQ (contents.describe (kind).file, file);

        set (5);
        const auto damaged = fileFor (kind, "Damaged");
        // Cuts the text right after its last equals sign, so the file breaks off in the middle of
        // an entry.
        damaged.replaceWithText (file.loadFileAsString().upToLastOccurrenceOf ("=", true, false));
        EXPECT_FALSE (library (kind).loadPresetFile (damaged));
        EXPECT_EQ (get(), 5);

        const auto before = songOf (processor);
        // Unlike the cut file this is well formed, so it has to be turned down for what it
        // contains. The whole song is compared, since a partial load could change something other
        // than the subject.
        damaged.replaceWithText ("<html><body>Please log in</body></html>");
        EXPECT_FALSE (library (kind).loadPresetFile (damaged)) << "what a download sometimes brings instead";
        EXPECT_TRUE (songOf (processor)->isEquivalentTo (before.get(), false));

        ASSERT_TRUE (library (kind).loadPresetFile (file));
        EXPECT_EQ (get(), 3);
        EXPECT_FALSE (contents.hasUnsavedChanges (kind));

        const auto loud = fileFor (kind, "Loud").withFileExtension (file.getFileExtension().toUpperCase());
        file.copyFileTo (loud);
        set (5);
        EXPECT_TRUE (library (kind).loadPresetFile (loud));
        // Sends the state through a song as well, so that the reference to a file with a capital
        // extension has to survive that too.
        restore (processor, *songOf (processor));
        EXPECT_EQ (get(), 3) << "with its extension in capitals";

        if (kind == PresetKind::SampleTuning)       // they have no header
            continue;

        // The rating is written into the file behind the library's back. save() sets none itself,
        // so the 4 at the end shows that saving over a file keeps its rating.
        const auto document = juce::parseXML (file);
        document->setAttribute ("Rating", 4);
        document->writeTo (file);
        ASSERT_TRUE (save (kind, file));
        const auto record = library (kind).getCurrentPresetRecord();
        EXPECT_EQ (record.author + record.category + juce::String (record.rating), "AnnJazz4");
    }
}

TEST_F (Presets, ASaveThatFailsChangesNothing)
{
    for (const auto& [kind, set, get] : getSubjects())
    {
        SCOPED_TRACE (library (kind).getTitle());
        set (3);
        // Song and mark are taken after the edit, so the comparison covers the edited state that
        // the failed save must leave alone.
        const auto song = songOf (processor);
        const auto wasUnsaved = contents.hasUnsavedChanges (kind);
        const auto blocked = fileFor (kind, "Blocked");
        // A folder now stands where the file should go, so it can't be written.
        blocked.createDirectory();

        EXPECT_FALSE (save (kind, blocked));
        EXPECT_EQ (contents.hasUnsavedChanges (kind), wasUnsaved);
        EXPECT_TRUE (songOf (processor)->isEquivalentTo (song.get(), false));
    }
}

#if JUCE_LINUX
TEST_F (Presets, AFullDiskKeepsEveryFile)
{
    // Imitates a full disk by letting no file of this process grow beyond 64 bytes. The limit
    // holds for everything the process writes, so it is lifted again right after the call.
    const auto withFullDisk = [] (const std::function<void()>& write) {
        rlimit usual;
        getrlimit (RLIMIT_FSIZE, &usual);
        // The hard limit is kept, because a process without special rights can't raise it again
        // once it is lowered.
        const rlimit full { 64, usual.rlim_max };
        // By default this signal ends the process when a write goes over the limit. Ignored, it
        // lets the write fail with an error that the code under test can handle.
        const auto handler = std::signal (SIGXFSZ, SIG_IGN);
        setrlimit (RLIMIT_FSIZE, &full);
        write();
        setrlimit (RLIMIT_FSIZE, &usual);
        std::signal (SIGXFSZ, handler);
    };

    for (const auto& subject : getSubjects())
    {
        const auto kind = subject.kind;
        SCOPED_TRACE (library (kind).getTitle());
        // Both files are called "Mine" and both lie in a folder "Here", so moving or importing the
        // second one runs into the first, as a file and as a folder.
        const auto kept = fileFor (kind, "Here/Mine"), other = fileFor (kind, "There/Here/Mine");
        const auto root = library (kind).getLibraryFolder(), here = kept.getParentDirectory();
        // Maps each path to its text. Folders are listed too, so that a leftover folder or
        // temporary file would show up as a difference.
        const auto allFiles = [&root] {
            std::map<std::string, std::string> files;
            for (const auto& file : root.findChildFiles (juce::File::findFilesAndDirectories, true))
                files[file.getFullPathName().toStdString()] = file.loadFileAsString().toStdString();
            return files;
        };

        // Three different values: 2 in the one file, 3 in the other and 5 in the instrument.
        // Whichever took the place of another would be noticed.
        subject.set (2);
        ASSERT_TRUE (save (kind, other));
        subject.set (3);
        ASSERT_TRUE (save (kind, kept));
        subject.set (5);
        const auto wasUnsaved = contents.hasUnsavedChanges (kind);
        const auto before = allFiles();

        auto saved = true;
        int numWarnings = 0;
        // Agrees to whatever is asked, replacing files included. A question with a single button
        // leaves no choice and is counted as a warning.
        const QvPresetManager::Ask agree = [&numWarnings] (auto& question, auto answer) {
            numWarnings += question.buttons.size() == 1 ? 1 : 0;
            answer (1);
        };
        // The save reports its failure by returning false; the move and the two imports have to
        // warn instead, which makes the 3 expected below.
        withFullDisk ([&] {
            saved = save (kind, kept);
            library (kind).moveFilesToFolder (other.getFullPathName(), here, agree);
            library (kind).importFiles (other.getFullPathName(), here, agree);
            library (kind).importFiles (other.getParentDirectory().getFullPathName(), root, agree);
        });

        EXPECT_FALSE (saved);
        EXPECT_EQ (numWarnings, 3);
        EXPECT_TRUE (allFiles() == before);
        EXPECT_EQ (contents.hasUnsavedChanges (kind), wasUnsaved);
    }
}
#endif

TEST_F (Presets, ADocumentWithoutABottomHarmsNothing)
{
    // Half a million elements, each inside the last and none closed. A reader that calls itself
    // for every level would run out of stack.
    const auto abyss = "<PYR_STATE Name='Abyss'>" + juce::String::repeatedString ("<a>", 500000);

    juce::MemoryBlock ours;
    processor.getStateInformation (ours);
    juce::MemoryOutputStream song;
    // Builds the binary form of a song by hand: the first 4 bytes of a real one, the length, then
    // the text, which writeString ends with a null. The text is plain ASCII, so its length in
    // characters is also that in bytes.
    song.write (ours.getData(), 4);
    song.writeInt (abyss.length());
    song.writeString (abyss);
    processor.setStateInformation (song.getData(), (int) song.getDataSize());
    EXPECT_EQ (songOf (processor)->getStringAttribute ("Name"), "Default");

    for (const auto& subject : getSubjects())
    {
        SCOPED_TRACE (library (subject.kind).getTitle());
        const auto file = fileFor (subject.kind, "Abyss");
        ASSERT_TRUE (file.create().wasOk() && file.replaceWithText (abyss));
        EXPECT_FALSE (library (subject.kind).loadPresetFile (file));
        EXPECT_TRUE (save (subject.kind, file)) << "which looks for its rating";
    }
}

TEST_F (Presets, ASavedSoundHasItsHeaderAndItsControllers)
{
    // The map is written directly, so the list has to be asked to compare it before the change
    // counts.
    list.ccMap[24] = "M-Pan"_param;
    list.updateCcMapModified();
    ASSERT_TRUE (list.isModified());

    const auto file = fileFor (PresetKind::Global, "Lead");
    // Header fields that are set here have to win over those that describe() found.
    auto wanted = contents.describe (PresetKind::Global);
    wanted.file = file;
    wanted.author = "Ann";
    wanted.library = "Bridge";
    wanted.distortion = "Metal";
    wanted.type = "Rhythm";
    wanted.category = "Rock";
    ASSERT_TRUE (library (PresetKind::Global).save (wanted));
    EXPECT_FALSE (list.isModified());

    const auto record = library (PresetKind::Global).getCurrentPresetRecord();
    EXPECT_EQ (record.library + record.distortion + record.type + record.category, "BridgeMetalRhythmRock");
    // No rating was given, yet the header has one, written as a decimal number.
    EXPECT_EQ (juce::parseXML (file)->getStringAttribute ("Rating"), "0.0");
    EXPECT_EQ (songOf (processor)->getStringAttribute ("Name"), "Lead");
}

TEST_F (Presets, AnAmpPresetIsTheWholeAmpSectionAndNothingElse)
{
    auto& amps = library (PresetKind::AmpPreset);
    const auto belongsToAmps = [] (const juce::String& name) {
        return name.startsWith ("AMP-") || name.startsWith ("Pedal-");
    };
    // Takes the generator by value, so a seed always gives the same knobs. The random number from
    // 0 to 1 is stretched to each parameter's own range.
    const auto turnEveryKnob = [&, this] (juce::Random random) {
        for (const auto& row : parameterTable)
            if (belongsToAmps (row.name.data()))
                list.setParameterFromControl (row.index, list.fromNormalised (row.index, random.nextFloat()), nullptr);
        instrument.ampRouting.applyAmpPreOverdrive();       // the knobs of its pedal follow the amplifier's
    };
    // Loads the file, prepares the host anew and sends a sine of amplitude 0.2 through the amp
    // section alone, in place and on one channel. Returns the highest sample, so 0 is expected
    // from a muted amp.
    const auto sound = [this] (const juce::File& file) {
        EXPECT_TRUE (library (PresetKind::AmpPreset).loadPresetFile (file));
        guitar.prepare (44100.0, 512);
        std::vector<float> signal (4096);
        for (size_t i = 0; i < signal.size(); ++i)
            signal[i] = 0.2f * std::sin (0.05f * (float) i);
        float* const channel[] { signal.data() };
        instrument.ampSection.process ({ (int) signal.size(), channel, 1 });
        return juce::FloatVectorOperations::findMaximum (signal.data(), (int) signal.size());
    };

    const auto plain = fileFor (PresetKind::AmpPreset, "Plain"), copy = fileFor (PresetKind::AmpPreset, "Copy");
    ASSERT_TRUE (save (PresetKind::AmpPreset, plain));
    const auto document = juce::parseXML (plain);
    for (const auto* element : document->getChildIterator())
        EXPECT_TRUE (belongsToAmps (element->getStringAttribute ("Name"))) << element->getStringAttribute ("Name");
    EXPECT_TRUE (plain.loadFileAsString().contains ("Value=\"Jazz 120\""));

    for (int seed = 1; seed <= 4; ++seed)
    {
        const auto file = fileFor (PresetKind::AmpPreset, juce::String (seed));
        // Saves one random setting, turns the knobs to another, with seed 101 for seed 1, then
        // loads and saves again. A parameter missing from the file would keep the second setting
        // and show up as a line that the first file doesn't have.
        turnEveryKnob (juce::Random (seed));
        ASSERT_TRUE (save (PresetKind::AmpPreset, file));
        turnEveryKnob (juce::Random (seed + 100));
        ASSERT_TRUE (amps.loadPresetFile (file));
        ASSERT_TRUE (save (PresetKind::AmpPreset, copy));

        const auto saved = juce::StringArray::fromLines (file.loadFileAsString());
        for (const auto& line : juce::StringArray::fromLines (copy.loadFileAsString()))
            EXPECT_TRUE (saved.contains (line) || line.contains ("Pedal-HM2")) << line;     // which nobody can set
    }

    EXPECT_GT (sound (plain), 0.01f);
    // Cleared after the last load, so that the mark checked at the end can only come from the next
    // one.
    list.clearModifiedFlags();
    // A file with things that don't belong: a parameter outside the amp section and a name that
    // doesn't exist. Both have to be skipped without keeping the four mutes from being applied.
    copy.replaceWithText ("<PYR_STATE><Parameter Name='M-Pan' Value='50'/><Parameter Name='Nothing' Value='1'/>"
                          "<Parameter Name='AMP-Cabinet Mic1 Mute' Value='1'/>"
                          "<Parameter Name='AMP-Cabinet Mic2 Mute' Value='1'/>"
                          "<Parameter Name='AMP-Cabinet Room Mute' Value='1'/>"
                          "<Parameter Name='AMP-Cabinet DI Mute' Value='1'/></PYR_STATE>");
    EXPECT_EQ (sound (copy), 0.0f) << "its mutes are heard";
    EXPECT_EQ (list.parameterValue ("M-Pan"_param), 0.0f);
    // The file doesn't mention the type, which is still 3 as after the load before.
    EXPECT_EQ (list.parameterInt ("AMP-Type-Index"_param), 3);
    EXPECT_TRUE (list.isModified());
}

TEST_F (Presets, AnotherChordBankIsAChangeOfTheSound)
{
    const auto file = fileFor (PresetKind::ChordBank, "Mine");
    ASSERT_TRUE (save (PresetKind::ChordBank, file));
    // Makes the bank differ from its file, so that the load has a root to change.
    list.setParameterFromControl (ChordBank::rootParameter (2), 7.0f, nullptr);
    list.clearModifiedFlags();

    ASSERT_TRUE (library (PresetKind::ChordBank).loadPresetFile (file));
    EXPECT_TRUE (list.isModified());

    auto chord = instrument.strumming.getChord (0);
    chord.position = ChordShape::customPosition;
    // The first round may change the position too. The second changes nothing but the frets, from
    // 3 to 5, and has to count just the same.
    for (const int fret : { 3, 5 })
    {
        list.clearModifiedFlags();
        chord.frets.fill (fret);
        instrument.strumming.setChord (0, chord);
        EXPECT_TRUE (list.isModified()) << fret;
    }
}

TEST_F (Presets, TheSoundIsChangedAsLongAsItsRiffIs)
{
    auto& commands = instrument.riffer.getEditCommands();
    // Each edit begins a transaction of its own, so that one undo takes back exactly one note.
    const auto edit = [&] {
        commands.beginTransaction ("Edit", true);
        commands.addNote (instrument.riffer.makeToneNoteOnString (700, 80, 2, 5));
    };
    ASSERT_TRUE (save (PresetKind::Global, fileFor (PresetKind::Global, "Mine")));

    edit();
    EXPECT_TRUE (list.isModified());
    // Undo returns to the riff that the sound's file holds, so the sound is unchanged again; redo
    // leaves that point once more.
    commands.undo();
    EXPECT_FALSE (list.isModified());
    commands.redo();
    EXPECT_TRUE (list.isModified());

    // By now the riff has the redone note, which the sound's file lacks. Saving the riff makes it
    // the clean state of its own file, but undoing back to it still leaves the sound different
    // from what was saved.
    ASSERT_TRUE (save (PresetKind::Riff, fileFor (PresetKind::Riff, "Mine")));
    edit();
    commands.undo();
    EXPECT_TRUE (list.isModified()) << "its own file holds the riff as it was";
}

TEST_F (Presets, ASoundWithoutATabLeavesTheOpenOneOnItsTrack)
{
    constexpr int track = "T-Track Index"_param;
    const juce::TemporaryFile tab (".gp");
    // Four tracks, so that index 3 used below exists.
    ASSERT_TRUE (instrument.tabPlayer.loadTabFile (
        ScoreWriter { .bars = { ScoreWriter::quarters (0) }, .numTracks = 4 }.write (tab)));
    list.setParameterFromControl (track, 3.0f, nullptr);
    // Both sounds are saved with track 3 and differ only in whether they name a tab. The index
    // means something only together with its tab, so the sound without one has to leave it alone.
    processor.getDocumentValues().setTabFile ({});
    const auto plain = fileFor (PresetKind::Global, "Plain"), withTab = fileFor (PresetKind::Global, "With a tab");
    ASSERT_TRUE (save (PresetKind::Global, plain));
    processor.getDocumentValues().setTabFile (tab.getFile());
    ASSERT_TRUE (save (PresetKind::Global, withTab));

    // Track 1 differs from the 3 in both files, which shows whose value is in force after each
    // load.
    list.setParameterFromControl (track, 1.0f, nullptr);
    EXPECT_TRUE (library (PresetKind::Global).loadPresetFile (plain));
    EXPECT_EQ (list.parameterInt (track), 1);
    EXPECT_TRUE (library (PresetKind::Global).loadPresetFile (withTab));
    EXPECT_EQ (list.parameterInt (track), 3);
}

TEST_F (Presets, ASongReopensWithEverything)
{
    for (const auto& [kind, set, get] : getSubjects())
    {
        set (3);
        ASSERT_TRUE (save (kind, fileFor (kind, "Mine/Blues in C#")));
    }
    list.ccMap[24] = "M-Pan"_param;
    processor.getDocumentValues().setMetronome ({ 0, 77 });
    // A path with backslashes has to come back letter by letter, on systems too where it isn't a
    // valid path.
    processor.getInstrument().effectsRack.reverb.setUserImpulsePath ("C:\\Responses\\Church.wav");
    const auto song = songOf (processor);

    Norx3AudioProcessor reopened;
    restore (reopened, *song);
    // The text of the whole song is compared, which covers whatever has no check of its own below.
    EXPECT_EQ (songOf (reopened)->toString().toStdString(), song->toString().toStdString());
    EXPECT_EQ (reopened.getDocumentValues().getMetronome().velocity, 77);
    EXPECT_EQ (reopened.getInstrument().effectsRack.reverb.getUserImpulsePath(), "C:\\Responses\\Church.wav");
    EXPECT_EQ (reopened.getInstrument().riffer.getRiff().getMeasures(), 3);

    const auto& sounds = reopened.getPresetLibraries().get (PresetKind::Global);
    EXPECT_EQ (sounds.getCurrent().name, "Blues in C#");
    EXPECT_EQ (sounds.getCurrentIndex(), -1) << "a quick save would replace the default sound";
}

TEST_F (Presets, ASongKeepsTheNamesOfFilesThatAreAway)
{
    // Paths that begin with this are the ones to be moved to another place further down.
    const auto home = getAppInfo().getMakerFolder().getFullPathName();
    for (const auto& [kind, set, get] : getSubjects())
    {
        set (3);
        ASSERT_TRUE (save (kind, fileFor (kind, "Mine/Evening")));
    }
    processor.getDocumentValues().setTabFile (juce::File (home).getChildFile ("Mine/Evening.gp"));
    instrument.effectsRack.reverb.setUserImpulsePath (home + "/Mine/Church.wav");
    const auto song = songOf (processor);

    // One place in the style of Unix and one in that of Windows, so at least one is foreign to the
    // system the test runs on.
    for (const juce::String elsewhere : { "/media/stick/Vantrel", "C:\\Users\\Ann\\Documents\\Vantrel" })
    {
        juce::XmlElement moved (*song);
        int numMoved = 0;
        const auto move = [&] (juce::XmlElement& element) {
            for (const auto* attribute : { "Path", "Value", "path" })
                if (const auto path = element.getStringAttribute (attribute); path.startsWith (home))
                {
                    // Characters are replaced one for one: slash and backslash both turn into the
                    // separator of the new place, which is why it is given twice.
                    const auto separator = elsewhere[0] == '/' ? "//" : "\\\\";
                    element.setAttribute (
                        attribute, elsewhere + path.substring (home.length()).replaceCharacters ("/\\", separator));
                    ++numMoved;
                }
        };
        // The iterator covers only the children, so the root, which has the sound's own path, is
        // moved separately.
        move (moved);
        for (auto* element : moved.getChildIterator())
            move (*element);
        // Question marks and colons can't be in a file name on Windows, so a name made from the
        // file or fit for one would differ from this.
        moved.getChildByName ("Riff")->setAttribute ("Name", "Who's next? One: two");     // as tabs are called
        // 6 + 2 + 9 + 2 + 1 + 1 + 1 = 22. The count makes sure that the comparison below is about
        // moved paths; it changes when songs come to hold more of them.
        EXPECT_EQ (numMoved, 22) << "sound and parts 6, chords 2, patterns 9, riff 2, tab, tuning, response";

        Norx3AudioProcessor reopened;
        restore (reopened, moved);
        // None of the moved files exists, and still the song must be written as it was read, so
        // that it works again where the files are.
        EXPECT_EQ (songOf (reopened)->toString().toStdString(), moved.toString().toStdString());

        const auto tabOf = [] (const juce::XmlElement& document) {
            return document.getChildByName ("Tab-Path")->getStringAttribute ("Value");
        };
        ASSERT_TRUE (reopened.getPresetLibraries().get (PresetKind::Global).loadNextPreset());
        EXPECT_EQ (tabOf (*songOf (reopened)), tabOf (moved)) << "the sound has no tab of its own";
    }
}

TEST_F (Presets, AnOwnTuningThatWasAwayPlaysAgain)
{
    const auto subjects = getSubjects();
    // Relies on getSubjects() putting the tuning last.
    const auto& tuning = subjects.back();
    const auto file = fileFor (tuning.kind, "Mine"), away = fileFor (tuning.kind, "Away");
    tuning.set (3);
    ASSERT_TRUE (save (tuning.kind, file));
    const auto song = songOf (processor);

    // With its file gone, the reopened song has to fall back to the default tuning. It must
    // remember the missing one all the same, since the song saved in that state is what finds it
    // again below.
    file.moveFileTo (away);
    Norx3AudioProcessor reopened;
    restore (reopened, *song);
    EXPECT_EQ (reopened.getInstrument().libraries.getTuningFile().getFileName(), "Tune_Default.NORXBt");
    const auto saved = songOf (reopened);

    away.moveFileTo (file);
    // Set and read through the first instrument although the reopened one loads the file, so the 3
    // at the end also shows that both work on the same zones.
    tuning.set (0);
    restore (reopened, *saved);
    // The tuning isn't in place as soon as the restore returns, so this has to come before the
    // checks.
    reopened.getInstrument().libraries.waitUntilLoaded();
    EXPECT_EQ (reopened.getInstrument().libraries.getTuningFile(), file);
    EXPECT_EQ (tuning.get(), 3);
}

/** Perhaps the user's own, from before a move to another computer. */
TEST_F (Presets, ASoundFromElsewhereLeavesTheFoldersThatAreHere)
{
    // Changes the default sound on disk before the next processor is made, since that one loads it
    // as it starts.
    const auto sound = getAppInfo().getPresetFolder().getChildFile ("Default.norxstate");
    auto document = juce::parseXML (sound);
    for (auto* element : document->getChildIterator())
        if (element->hasAttribute ("Path"))
            element->setAttribute ("Path", "C:\\Users\\Ann\\Documents\\Vantrel");
    ASSERT_TRUE (document->writeTo (sound));

    Norx3AudioProcessor next;
    const auto& libraries = next.getPresetLibraries();
    EXPECT_EQ (libraries.get (PresetKind::ChordBank).getCurrentPresetRecord().name, "Default");
    EXPECT_EQ (libraries.get (PresetKind::StrumPattern).getCurrentPresetRecord().name, "Default1");
    EXPECT_FALSE (songOf (next)->toString().contains ("Ann"));
}

TEST_F (Presets, TheNextSoundsPartsAreSavedWhereTheLastOnesLieButOnlyInTheLibrary)
{
    using enum PresetKind;
    for (const auto kind : { Riff, FxCompressor, FxEcho, FxEq, FxReverb, AmpPreset })
    {
        auto& parts = library (kind);
        SCOPED_TRACE (parts.getTitle());
        const auto inside = fileFor (kind, "Mine/One"), outside = getAppInfo().getMakerFolder();
        // Saves a part, goes on to the next sound and returns the folder that the part's next save
        // would be offered.
        const auto saveAndGoOn = [&] (const juce::File& file) {
            EXPECT_TRUE (save (kind, file) && library (Global).loadNextPreset());
            return parts.describeHeld().file.getParentDirectory();
        };
        EXPECT_EQ (saveAndGoOn (inside), inside.getParentDirectory());
        // A file saved outside the library mustn't draw later saves after it: the offer goes back
        // to the library's own folder.
        EXPECT_EQ (saveAndGoOn (outside.getChildFile (inside.getFileName())), parts.getLibraryFolder());
    }
}

TEST_F (Presets, ANewSoundTakesTheNamesOfItsPartsAway)
{
    using enum PresetKind;
    for (const auto kind : { FxCompressor, FxEcho, FxEq, FxReverb, AmpPreset })
    {
        SCOPED_TRACE (library (kind).getTitle());
        ASSERT_TRUE (save (kind, fileFor (kind, "Mine")));
        ASSERT_EQ (library (kind).getCurrent().name, "Mine");
        // The next sound brings settings of its own, so "Mine" no longer describes them. With the
        // old name left in place, a quick save could replace a file that has nothing to do with
        // them.
        ASSERT_TRUE (library (Global).loadNextPreset());
        EXPECT_EQ (library (kind).getCurrent().name, "Preset");
        EXPECT_EQ (contents.describe (kind).name, "Preset");
        EXPECT_EQ (library (kind).getCurrentIndex(), -1);
    }
}

TEST_F (Presets, ASoloThatIsSavedGivesTheOtherChannelsBack)
{
    constexpr int firstMute = "AMP-Cabinet Mic1 Mute"_param, roomSolo = "AMP-Cabinet Room Solo"_param;
    // Writes one letter per channel, m for a muted one. The four mutes have neighbouring indices,
    // and the room is the third channel, so "mm-m" is the room alone.
    const auto mutes = [firstMute] (Norx3AudioProcessor& source) {
        std::string text;
        for (int channel = 0; channel < 4; ++channel)
            text += source.getInstrument().parameters.parameterOn (firstMute + channel) ? 'm' : '-';
        return text;
    };
    // -1 switches off and 1 switches on, here as in the loop below.
    const auto endSolo = [roomSolo] (Norx3AudioProcessor& target) {
        target.getInstrument().parameters.setParameterFromControl (roomSolo, -1.0f, nullptr);
    };
    // Mutes just the second channel, so "-m--" is what has to come back when the solo ends.
    for (int channel = 0; channel < 4; ++channel)
        list.setParameterFromControl (firstMute + channel, channel == 1 ? 1.0f : -1.0f, nullptr);
    list.setParameterFromControl (roomSolo, 1.0f, nullptr);
    const auto song = songOf (processor);
    const auto amp = fileFor (PresetKind::AmpPreset, "Room");
    ASSERT_TRUE (save (PresetKind::AmpPreset, amp));

    // Another instance has never seen the mutes from before the solo, so they can only come from
    // the song.
    InstalledInstrument other;
    restore (*other.processor, *song);
    EXPECT_EQ (mutes (*other.processor), "mm-m");
    endSolo (*other.processor);
    EXPECT_EQ (mutes (*other.processor), "-m--");

    endSolo (processor);
    // Leaves "mm--" behind, which differs from what the preset remembers. Ending the solo after
    // the load must give the preset's "-m--" and not this.
    list.setParameterFromControl (firstMute, 1.0f, nullptr);
    ASSERT_TRUE (library (PresetKind::AmpPreset).loadPresetFile (amp));
    endSolo (processor);
    EXPECT_EQ (mutes (processor), "-m--");

    const auto old = std::make_unique<juce::XmlElement> (*song);
    // Without this element nothing is known of the mutes before the solo, so they stay as the solo
    // had set them.
    old->deleteAllChildElementsWithTagName ("Muted-Channels");
    restore (processor, *old);
    endSolo (processor);
    EXPECT_EQ (mutes (processor), "mm-m") << "an old song doesn't tell";
}

TEST_F (Presets, ALockedSendStaysAsItIsHeard)
{
    auto& rack = instrument.effectsRack;
    const struct
    {
        int send;
        // A reference to the lock itself. The first two rows share one, so each round has to
        // release it at its end.
        std::atomic<bool>& lock;
        PresetKind kind;
    } sends[] { { "FX-Delay-Send"_param, rack.echo.sendLock, PresetKind::FxEcho },
                { "FX-Delay-Send-Reverb"_param, rack.echo.sendLock, PresetKind::FxEcho },
                { "FX-Reverb-Send"_param, rack.reverb.sendLock, PresetKind::FxReverb } };
    for (const auto& [send, lock, kind] : sends)
    {
        SCOPED_TRACE (list[send].name);
        const auto turn = [&, index = send] (float decibels) {
            list.setParameterFromControl (index, decibels, nullptr);
        };
        const auto file = fileFor (kind, "Loud"), sound = fileFor (PresetKind::Global, "Loud");
        // 6 dB goes into the part's file, the sound and the song, all while the send is still
        // unlocked.
        turn (6.0f);
        ASSERT_TRUE (save (kind, file) && save (PresetKind::Global, sound));
        const auto song = songOf (processor);

        turn (-30.0f);
        // Once locked, the send stays at -30 whether it is turned, its preset is loaded or a sound
        // comes in.
        lock = true;
        turn (6.0f);
        ASSERT_TRUE (library (kind).loadPresetFile (file));
        ASSERT_TRUE (library (PresetKind::Global).loadPresetFile (sound));
        EXPECT_EQ (list.parameterValue (send), -30.0f);

        // A song restores the state of a session, so it moves the send in spite of the lock. The
        // lock itself stays on.
        restore (processor, *song);
        EXPECT_EQ (list.parameterValue (send), 6.0f);
        EXPECT_TRUE (lock);
        lock = false;
    }
}

TEST_F (Presets, ASongRemembersWhatNoFileHolds)
{
    using enum PresetKind;
    const auto newNote = [this] { return instrument.riffer.makeToneNoteOnString (700, 80, 2, 5); };
    // clang-format off
    const std::pair<PresetKind, std::function<void()>> edits[]
    {
        { Global,       [&] { list.setParameterFromControl ("M-Fade In"_param, 3.0f, nullptr); } },
        { Riff,         [&] { instrument.riffer.getEditCommands().addNote (newNote()); } },
        { ChordBank,    [&] { list.setParameterFromControl (ChordBank::rootParameter (2), 7.0f, nullptr); } },
        { StrumPattern, [&]
        {
            auto pattern = instrument.strumming.currentPattern();
            pattern.steps = { { 72, 90, 0, 1 } };
            pattern.clean = false;
            instrument.strumming.editPattern (list.parameterInt (Param::patternIndex), pattern);
        } }
    };
    // clang-format on
    const auto unsaved = [this] {
        std::set<PresetKind> kinds;
        for (const auto kind : { Global, Riff, ChordBank, StrumPattern })
            if (contents.hasUnsavedChanges (kind))
                kinds.insert (kind);
        return kinds;
    };
    const auto sound = fileFor (Global, "Mine");

    for (const auto& [kind, edit] : edits)
    {
        SCOPED_TRACE (library (kind).getTitle());
        edit();
        // An edit of a part marks the sound as well. For the sound itself the set has just one
        // member, as both entries are the same.
        EXPECT_EQ (unsaved(), (std::set { Global, kind }));
        // Taken while the marks are on, so that restoring it further down has to bring them back
        // after they were cleared.
        const auto song = songOf (processor);

        ASSERT_TRUE (save (Global, sound));
        EXPECT_TRUE (unsaved().empty()) << "its file holds all of it";
        // A song written after the save has to carry the cleared marks too, and not count a part
        // as edited because it has no file of its own.
        restore (processor, *songOf (processor));
        EXPECT_TRUE (unsaved().empty());

        restore (processor, *song);
        EXPECT_EQ (unsaved(), (std::set { Global, kind }));
        ASSERT_TRUE (library (Global).loadPresetFile (sound));
        EXPECT_TRUE (unsaved().empty()) << "it came with the sound";
    }

    // Of songs from before there were such marks, the riff is asked about if there is one.
    for (const bool hasNotes : { true, false })
    {
        if (! hasNotes)
            instrument.riffer.loadRiff (nullptr, ".lumo");
        // Takes the marks off the root and its children, as in songs that had none. Without notes
        // there is nothing to lose, so nothing is reported.
        const auto old = songOf (processor);
        for (auto* element : old->getChildIterator())
            element->removeAttribute ("Saved");
        old->removeAttribute ("Saved");
        restore (processor, *old);
        EXPECT_EQ (unsaved(), hasNotes ? std::set ({ Global, Riff }) : std::set<PresetKind>());
    }
}

TEST_F (Presets, WhatIsPlayedIsNoUnsavedChange)
{
    const juce::TemporaryFile tab (".gp");
    const auto set = [this] (int index, float value) { list.setParameterFromControl (index, value, nullptr); };
    const auto press = [this] (int key) { guitar.render (512, guitar.noteOn (key)); };
    // clang-format off
    const std::pair<const char*, std::function<void()>> cases[]
    {
        { "the strum sequencer",    [&] { set (Param::sequencerPlay, 1.0f); } },
        { "its key",                [&] { set (Param::strumToggle, 1.0f); list.clearModifiedFlags();
                                          press (StrumKey::patterns[3]); } },
        { "a riff in strum mode",   [&] { set (Param::strumToggle, 1.0f); list.clearModifiedFlags();
                                          set (Param::riffPlay, 1.0f); } },
        { "a chord's key",          [&] { set (Param::strumToggle, 1.0f); list.clearModifiedFlags();
                                          press (StrumKey::firstChord + 14); } },
        { "another tab's track",    [&] { instrument.tabPlayer.loadTabFile (ScoreWriter { .bars = { ScoreWriter::quarters (0) },
                                                                                        .numTracks = 3 }.write (tab));
                                          set ("T-Track Index"_param, 2.0f); } },
        { "a tab",                  [&] { set (Param::tabPlay, 1.0f); } },
        { "a tab beside the song",  [&] { set ("T-Playback Toggle"_param, 1.0f); } },
        { "a riff beside the song", [&] { set ("R-Sync Host Playback Toggle"_param, 1.0f); } }
    };
    // clang-format on
    list.setEditorOpen (true);
    // The cases run one after another on the same instrument. Those that need strum mode clear the
    // flags after switching it on, because that switch is itself a change by hand.
    for (const auto& [what, play] : cases)
    {
        SCOPED_TRACE (what);
        play();
        guitar.render (4096);
        EXPECT_FALSE (contents.hasUnsavedChanges (PresetKind::Global));
        // Stopping the players must count as little as starting them, so the mark is looked at
        // again afterwards.
        for (const auto player : { Param::sequencerPlay, Param::riffPlay, Param::tabPlay })
            set (player, 0.0f);
        guitar.render (512);
        EXPECT_FALSE (contents.hasUnsavedChanges (PresetKind::Global));
    }

    // The cases may leave strum mode on or off, so the opposite is chosen to be sure of a real
    // change.
    set (Param::strumToggle, list.parameterOn (Param::strumToggle) ? 0.0f : 1.0f);
    EXPECT_TRUE (contents.hasUnsavedChanges (PresetKind::Global)) << "by hand it is one";
}

TEST_F (Presets, EditsOfTheSampleMapGoWithTheSound)
{
    ASSERT_TRUE (save (PresetKind::Global, fileFor (PresetKind::Global, "Mine")));
    // Stands for an edit of the sample map, which has this flag and no parameter.
    instrument.editorState.tuningSaved = false;
    EXPECT_TRUE (contents.hasUnsavedChanges (PresetKind::Global));
    ASSERT_TRUE (save (PresetKind::Global, fileFor (PresetKind::Global, "Mine")));
    EXPECT_TRUE (contents.hasUnsavedChanges (PresetKind::Global)) << "a sound's file doesn't hold them";

    // Loading a sound takes the edits back, so both marks go, that of the sound and that of the
    // tuning.
    ASSERT_TRUE (library (PresetKind::Global).loadPresetFile (fileFor (PresetKind::Global, "Mine")));
    EXPECT_FALSE (contents.hasUnsavedChanges (PresetKind::Global));
    EXPECT_FALSE (contents.hasUnsavedChanges (PresetKind::SampleTuning));
}

TEST_F (Presets, TheHostLearnsOfWhatTheUserChangesButNotOfItsOwnSong)
{
    // Plays the host and notes whether it was told of a change outside the parameters, which is
    // what makes it ask to save the song.
    struct Workstation : juce::AudioProcessorListener
    {
        void audioProcessorParameterChanged (juce::AudioProcessor*, int, float) override {}
        void audioProcessorChanged (juce::AudioProcessor*, const ChangeDetails& details) override
        {
            songIsUnsaved |= details.nonParameterStateChanged;
        }

        bool songIsUnsaved = false;
    } workstation;
    processor.addListener (&workstation);

    // Acts, then lets queued messages and pending changes through, because the notice may come
    // later than the act. The exchange resets the flag, so each call reports only its own act.
    const auto learnsOf = [&] (const std::function<void()>& act) {
        act();
        juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        list.deliverPendingChanges();
        return std::exchange (workstation.songIsUnsaved, false);
    };
    const auto turn = [this] (int index, float value) { list.setParameterFromControl (index, value, nullptr); };
    auto& riff = instrument.riffer;
    auto& edits = riff.getEditCommands();
    auto chord = instrument.strumming.getChord (0);
    chord.position = ChordShape::customPosition;

    EXPECT_FALSE (learnsOf ([] {})) << "of a new instance";
    EXPECT_TRUE (learnsOf ([&] { edits.addNotes ({ riff.makeFXNote (80, 9, 100, 200) }); }));
    EXPECT_TRUE (learnsOf ([&] { edits.undo(); })) << "the song may hold the note";
    EXPECT_TRUE (learnsOf ([&] { riff.setLoopEnabled (true); }));
    EXPECT_TRUE (learnsOf ([&] { turn ("FX-Reverb-Size"_param, 40.0f); }));
    for (const int fret : { 3, 5 })
    {
        chord.frets.fill (fret);
        EXPECT_TRUE (learnsOf ([&] { instrument.strumming.setChord (0, chord); })) << fret;
    }
    EXPECT_TRUE (learnsOf ([&] { instrument.strumming.editPattern (0, {}); }));
    EXPECT_TRUE (learnsOf ([&] { processor.getDocumentValues().setMetronome ({ 0, 33 }); }));
    EXPECT_TRUE (learnsOf ([&] { processor.getDocumentValues().setTabFile (fileFor (PresetKind::Riff, "Tab")); }));
    // While a target is being learned, moving a controller assigns it, and the song has to keep
    // that. Moved again further down, the same controller only plays its parameter and is no
    // change to the song.
    EXPECT_TRUE (learnsOf ([&] {
        list.learnTarget = "Master Tune"_param;
        list.controllerMoved (MidiSource::ofController (20), 0.5f, true);
    }));
    for (const auto& subject : getSubjects())
    {
        const auto file = fileFor (subject.kind, "Mine/Blues in C#");
        EXPECT_TRUE (learnsOf ([&] { EXPECT_TRUE (save (subject.kind, file)); })) << file.getFileName();
        EXPECT_TRUE (learnsOf ([&] { EXPECT_TRUE (library (subject.kind).loadPresetFile (file)); }));
    }

    // Sets the value that is already there, which isn't a change.
    EXPECT_FALSE (learnsOf ([&] { turn ("FX-Reverb-Size"_param, list.parameterValue ("FX-Reverb-Size"_param)); }));
    // Comes from the host's side, which knows of it already.
    EXPECT_FALSE (learnsOf ([&] { list["M-Pan"_param].getHostParameter()->setValue (0.2f); }));
    EXPECT_FALSE (learnsOf ([&] { list.controllerMoved (MidiSource::ofController (20), 1.0f, true); }))
        << "the song plays it";
    for (const auto player : { Param::sequencerPlay, Param::riffPlay, Param::tabPlay })
        EXPECT_FALSE (learnsOf ([&] {
            turn (player, 1.0f);
            guitar.render (512);
        })) << player;
    // Restoring a song mustn't make it count as unsaved straight away.
    EXPECT_FALSE (learnsOf ([&] {
        turn (Param::riffPlay, 0.0f);
        restore (processor, *songOf (processor));
    }));
    // The listener is a local object and goes before the processor does, so it has to be taken off
    // first.
    processor.removeListener (&workstation);
}

TEST_F (Presets, ASongOfAnEarlierVersionLoadsAsItDid)
{
    const auto earlier = juce::parseXML(
#include "EarlierSong.inc"
    );
    restore (processor, *earlier);
    const auto now = songOf (processor);
    EXPECT_EQ (list.parameterInt ("AMP-Type-Index"_param), 5);
    EXPECT_EQ (now->getStringAttribute ("Name"), "Default");

    for (const auto* tag : { "Chords", "Pattern", "Layer", "Control", "Parameter", "DBName" })
    {
        // Joins the elements with this tag as text. It takes their paths off in the document it is
        // given, so neither song is fit to be restored afterwards.
        const auto textOf = [tag] (const juce::XmlElement& song) {
            juce::String text;
            for (auto* element : song.getChildWithTagNameIterator (tag))
            {
                element->removeAttribute ("Path");      // of another computer
                text << element->toString (juce::XmlElement::TextFormat().withoutHeader());
            }
            return text.toStdString();
        };
        // Only the beginning is compared, as long as the old text. Elements added later may
        // follow, but the old ones have to come first, unchanged and in their order.
        const auto before = textOf (*earlier);
        EXPECT_EQ (textOf (*now).substr (0, before.size()), before) << tag;      // what has come since follows it
    }
}

TEST_F (Presets, AStrangersSongCantSteerASave)
{
    const auto elsewhere = getAppInfo().getProductFolder();
    // The sound describes itself on the root element, hence no tag; the parts have elements of
    // their own.
    const std::pair<PresetKind, const char*> elements[] { { PresetKind::Global, nullptr },
                                                          { PresetKind::ChordBank, "Chords" },
                                                          { PresetKind::StrumPattern, "Pattern" },
                                                          { PresetKind::Riff, "Riff" } };
    for (const auto& [kind, tag] : elements)
    {
        const auto folder = library (kind).getLibraryFolder();
        // The folder has to exist for the second place below, which climbs from it to above the
        // library. The others name a folder elsewhere, climb by the name, or begin with a tilde,
        // which JUCE takes for an absolute path on Unix systems.
        folder.getChildFile ("Sub").createDirectory();
        // clang-format off
        const std::pair<juce::String, const char*> places[]
        {
            { elsewhere.getFullPathName(), "x" }, { folder.getFullPathName() + "/Sub/../..", "x" },
            { folder.getFullPathName(), "..\\../x" }, { folder.getFullPathName(), "~x" }
        };
        // clang-format on
        for (const auto& [path, name] : places)
        {
            // Taken anew for each place, so that one changed attribute doesn't carry over to the
            // next round.
            const auto song = songOf (processor);
            auto& element = tag != nullptr ? *song->getChildByName (tag) : *song;
            element.setAttribute ("Path", path);
            element.setAttribute ("Name", name);
            restore (processor, *song);
            EXPECT_EQ (contents.describe (kind).file.getParentDirectory(), folder) << (int) kind << path << name;
        }
    }
}

TEST_F (Presets, HostsSaveAndRestoreWhileTheUserWorks)
{
    const auto song = songOf (processor);
    std::atomic<bool> working { true };
    // Counts finished restores, so that the loop below can wait until some have really run beside
    // it.
    std::atomic<int> numRestored { 0 };
    std::thread saves ([&] {
        while (working)
            EXPECT_NE (songOf (processor)->getChildByName ("Riff"), nullptr);
    });
    std::thread restores ([&] {
        for (; working; ++numRestored)
        {
            restore (processor, *song);
            juce::Thread::sleep (2);        // locks aren't fair
        }
    });

    // Goes on for at least three rounds and until three restores are done, however slow the other
    // thread is.
    for (int round = 0; round < 3 || numRestored < 3; ++round)
        for (const auto& [kind, set, get] : getSubjects())
        {
            // Runs through 1 to 4 and begins again, so round 4 sets 1. The value isn't checked,
            // since a restore may replace it at any moment.
            set (round % 4 + 1);
            const auto file = fileFor (kind, "Busy");
            // An expectation and not an assertion: leaving the test here would destroy threads
            // that are still running, which ends the program.
            EXPECT_TRUE (save (kind, file));
            EXPECT_TRUE (library (kind).loadPresetFile (file));
            library (kind).loadNextPreset();
            contents.hasUnsavedChanges (kind);
            processor.getDocumentValues().setMetronome ({ 0, round % 128 });
            // Gives messages that the other threads have posted a chance to be handled on this
            // one.
            juce::MessageManager::getInstance()->runDispatchLoopUntil (1);
        }

    // Has to come before the joins, since both threads run until they see it.
    working = false;
    saves.join();
    restores.join();
}

}
