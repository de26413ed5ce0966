#pragma once

#include "core/state/DocumentValues.h"
#include "presets/PresetLibraries.h"

#include <memory>

namespace norx
{

struct Instrument;

/** Everything that a user has set up, as one XML document: the host keeps it with its song, and presets hold it. */
class StateDocument : public DocumentValues
{
public:
    StateDocument (Instrument& i, PresetLibraries& libraries) : instrument (i), presets (libraries) {}

    /** Who keeps a document. A preset's file holds all that is in it. A song also says what of it no file holds: that
        is still asked about before it is replaced. */
    enum class Keeper { preset, song };

    /** No document of ours is nested deeper. */
    static constexpr int deepest = 16;

    /** Any thread but the audio thread. */
    std::unique_ptr<juce::XmlElement> createStateXml (Keeper) const;

    /** Takes over whatever the document names; the rest stays as it is. The caller keeps the audio thread out.
        Any thread but the audio thread. */
    void loadStateXml (const juce::XmlElement&, Keeper);

    /** The welcome tab belongs to a new instance, unless its state has brought another. It is only named at first, and
        read before somebody can play or see it. */
    void chooseStartUpTab();
    void loadStartUpTab();

    /** Where a chord bank, pattern or riff was last saved. Any thread but the audio thread. */
    void setLastFolder (PresetKind, const juce::File&);

    juce::File getTabFile() const override;
    juce::String getTabFileName() const override;
    void setTabFile (const juce::File&) override;
    Metronome getMetronome() const override;
    void setMetronome (Metronome) override;

private:
    void addPlayers (juce::XmlElement& root) const;
    void addAssignments (juce::XmlElement& root) const;
    void addParameters (juce::XmlElement& root) const;
    void addSavedMarks (juce::XmlElement& root) const;

    void applyLibrary (const juce::XmlElement& root);
    void applyNames (const juce::XmlElement& root);
    void applyChild (const juce::XmlElement&);
    void takePath (juce::String& path, const juce::String& stored) const;
    bool applyTabPath (const juce::String&);
    void applyRiff (const juce::XmlElement& root, Keeper);
    void applyChords (const juce::XmlElement&);
    void applyPattern (const juce::XmlElement&);
    void applyStrumGrid (const juce::XmlElement& root);
    void applySavedMarks (const juce::XmlElement& root);
    void applyControl (const juce::XmlElement&);
    void applyParameter (const juce::XmlElement&);

    Instrument& instrument;
    PresetLibraries& presets;

    // Guarded by the instrument's document lock.
    juce::String chordFolder, patternFolder, riffFolder, tabFilePath;
    int metronomeVelocity = 100;
};

}
