/*
 * Connects the bar's buttons to the tuning library that belongs to the sample library in use.
 * Stepping and opening first pass through the question about unsaved edits, while saving goes
 * straight to its file chooser. A successful load ends in loaded(), which renews the label and
 * then tells the owner. The tuning library is looked up anew for each action, since another sample
 * library may have come into use since the last one.
 */
#include "ui/presets/SamplesComponent.h"

#include "base/files/QvAppInfo.h"
#include "ui/kit/Questions.h"
#include "ui/presets/PresetActions.h"

namespace norx
{

static std::unique_ptr<juce::TextButton> createWhiteNameButton()
{
    auto button = std::make_unique<FXClickTextButton>();
    button->setFlatStyle();
    button->setKeepStar();
    button->setTextColour (juce::Colours::black);
    return button;
}

SamplesComponent::SamplesComponent (const PresetContext& contextToUse)
    : PresetComponentBase (Look::white, createWhiteNameButton()), context (contextToUse)
{
    setLoadTooltip ("TuneLoad");

    previousButton.onClick = [this] { confirmDiscard ([this] { stepTuningFile (-1); }); };
    nextButton.onClick = [this] { confirmDiscard ([this] { stepTuningFile (1); }); };
    nameButton->onClick = [this] { confirmDiscard ([this] { openLoadChooser(); }); };
    saveButton.onClick = [this] { openSaveChooser(); };

    refreshLabel();
}

QvPresetManager& SamplesComponent::getLibrary() const
{
    return context.libraries.getTunings (context.sampleLibrary.getLibraryName());
}

void SamplesComponent::refreshLabel()
{
    const auto file = context.sampleLibrary.getTuningFile();
    // With unsaved edits to a file named Soft the button reads "*Soft"; a file that isn't on disk
    // shows as "Default".
    nameButton->setButtonText ((context.editorState.tuningSaved ? "" : "*")
                               + (file.existsAsFile() ? file.getFileNameWithoutExtension() : "Default"));
}

void SamplesComponent::confirmDiscard (std::function<void()> proceed)
{
    showPresetUnsavedWarning (*this, context.libraries, PresetKind::SampleTuning, std::move (proceed));
}

void SamplesComponent::stepTuningFile (int direction)
{
    // Tunings have no browser that would read the folder again, and a song brings its file past the library.
    auto& library = getLibrary();
    library.rescanKeepingSelection();
    // The neighbour is counted from the library's selection, so the file that the sample library
    // holds has to be selected before the step.
    library.selectPresetFile (context.sampleLibrary.getTuningFile(), false);

    if (loadNeighbouringPreset (library, direction))
        loaded();
}

void SamplesComponent::openLoadChooser()
{
    const Questions::Chooser chooser { "Load Preset", getLibrary().getLibraryFolder(), getLibrary().getFilePatterns() };

    Questions::chooseFileToOpen (*this, chooser, [this] (const juce::File& file) {
        // Fetched again when the chooser answers, so the file goes to the library that is in use
        // by then.
        if (getLibrary().loadPresetFile (file))
            loaded();
    });
}

void SamplesComponent::openSaveChooser()
{
    auto& library = getLibrary();
    const auto held = context.sampleLibrary.getTuningFile();
    const Questions::Chooser chooser { "Save to", held.existsAsFile() ? held : library.getLibraryFolder(),
                                       library.getFilePatterns() };

    // The captured library is the one whose folder and patterns the chooser showed. If another is
    // in use by the time of the answer, save() isn't tried and the warning appears.
    Questions::chooseFileToSave (*this, chooser, [this, &library] (const juce::File& file) {
        PresetRecord record;
        record.file = file;
        record.author = getAppInfo().getMakerName();

        // The name ends in that of the sample library, which the host may have changed meanwhile.
        if (&library != &getLibrary() || ! library.save (record))
            showFailedToSaveWarning (*this);

        refreshLabel();
    });
}

void SamplesComponent::loaded()
{
    refreshLabel();

    if (onLoaded != nullptr)
        onLoaded();
}

}
