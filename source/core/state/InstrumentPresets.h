#pragma once

#include "base/SharedValues.h"
#include "core/state/AmpPresetFile.h"
#include "core/state/FxPresetFile.h"
#include "core/state/StateDocument.h"
#include "presets/PresetLibraries.h"

namespace norx
{

/** The preset libraries of an instance, and where in the instrument each kind of preset goes and comes from.
    Message thread. */
class InstrumentPresets : private PresetContents
{
public:
    /** A whole sound is applied by the processor, which keeps the audio thread out. Neither that nor the state
        document is used yet. */
    using ApplyState = std::function<void (const juce::XmlElement&)>;
    InstrumentPresets (Instrument&, StateDocument&, ApplyState);

    /** The default sound, chords and patterns become those of the instrument and the libraries' current files. */
    void loadDefaults();

    PresetLibraries libraries;

private:
    bool load (PresetKind, const juce::File&) override;
    bool save (PresetKind, const PresetRecord&) override;
    PresetRecord describe (PresetKind) const override;
    bool hasUnsavedChanges (PresetKind) const override;
    juce::String getUnsavedWork (PresetKind) const override;

    bool putIntoInstrument (PresetKind, const juce::File&);
    bool writeFromInstrument (PresetKind, const PresetRecord&);

    bool loadSound (const juce::File&);
    bool loadTuning (const juce::File&);
    bool loadRiff (const juce::File&);

    bool saveGlobalPreset (const PresetRecord&);
    bool saveTuning (const PresetRecord&);
    bool saveChordBankFile (const PresetRecord&);
    bool saveStrumPatternFile (const PresetRecord&);
    bool saveRiffFile (const PresetRecord&);

    void tuningIsIn (const juce::File&);

    /** By their text. Every new instance begins with the same sound. */
    using Sounds = SharedValues<juce::String, juce::XmlElement>;
    juce::SharedResourcePointer<Sounds> sounds;
    std::shared_ptr<const juce::XmlElement> firstSound;

    Instrument& instrument;
    StateDocument& state;
    const ApplyState applyState;
    FxPresetFile effects;
    AmpPresetFile amps;
};

}
