#pragma once

#include <juce_core/juce_core.h>

#include <memory>

namespace norx
{

struct Instrument;

/** Everything that a user has set up, as one XML document: the host keeps it with its song, and presets hold it. */
class StateDocument
{
public:
    explicit StateDocument (Instrument& i) : instrument (i) {}

    /** Any thread but the audio thread. */
    std::unique_ptr<juce::XmlElement> createStateXml() const;

    /** Takes over whatever the document names; the rest stays as it is. The caller keeps the audio thread out.
        Any thread but the audio thread. */
    void loadStateXml (const juce::XmlElement&);

    /** Unless the start-up state has brought a tab. */
    void loadStartUpTab();

private:
    void addPlayers (juce::XmlElement& root) const;
    void addAssignments (juce::XmlElement& root) const;
    void addParameters (juce::XmlElement& root) const;

    void applyLibrary (const juce::XmlElement& root);
    void applyChild (const juce::XmlElement&);
    void applyTabPath (const juce::String&);
    void applyRiff (const juce::XmlElement& root);
    void applyChords (const juce::XmlElement&);
    void applyPattern (const juce::XmlElement&);
    void applyControl (const juce::XmlElement&);
    void applyParameter (const juce::XmlElement&);

    Instrument& instrument;

    // Guarded by the instrument's document lock.
    juce::String presetName { "Preset" }, presetFolder;
    juce::String chordFolder, patternFolder, riffFolder, tabFilePath;
    int metronomeVelocity = 100;
};

}
