/*
 * Gathers steps that preset bars and windows share: asking before unsaved changes are lost,
 * warning of a failed save, moving to a neighbouring file and drawing a title. The functions keep
 * no state; what is to follow a question or a warning is handed in as a function.
 */
#include "ui/presets/PresetActions.h"

#include "ui/kit/Questions.h"
#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

// With nothing unsaved, proceed has already run when this returns; otherwise it runs from the
// answer's callback. Code that depends on the load therefore belongs inside proceed, not after the
// call.
void showPresetUnsavedWarning (juce::Component& owner, const PresetLibraries& libraries, PresetKind kind,
                               std::function<void()> proceed, const Answers& answers)
{
    if (! libraries.getContents().hasUnsavedChanges (kind))
    {
        proceed();
        return;
    }

    // These are translation keys. A kind that isn't named here, such as Global or FxEcho, gets the
    // last one.
    const auto* message = kind == PresetKind::Riff         ? "RiffUnsavedWarning"
                        : kind == PresetKind::ChordBank    ? "ChordUnsavedWarning"
                        : kind == PresetKind::StrumPattern ? "PatternUnsavedWarning"
                        : kind == PresetKind::SampleTuning ? "EditUnsavedWarning"
                                                           : "PresetUnsavedWarning";

    Questions::ask (owner,
                    juce::MessageBoxOptions()
                        .withIconType (juce::MessageBoxIconType::WarningIcon)
                        .withTitle (TRANS ("Warning"))
                        .withMessage (juce::translate (message))
                        .withButton (juce::translate (answers.yes))
                        .withButton (juce::translate (answers.no)),
                    [proceed] (int answer) {
                        // 1 stands for the yes button; after any other answer proceed is dropped.
                        if (answer == 1)
                            proceed();
                    });
}

void showFailedToSaveWarning (juce::Component& owner, std::function<void()> whenRead)
{
    Questions::warn (owner, TRANS ("Failed2SavePreset"), std::move (whenRead));
}

bool loadNeighbouringPreset (QvPresetManager& library, int direction)
{
    // Zero counts as backwards too.
    return direction > 0 ? library.loadNextPreset() : library.loadPreviousPreset();
}

void drawPresetTitle (juce::Graphics& g, const juce::Image& icon, const juce::String& title, int titleX)
{
    g.setColour (Palette::darkPanel);
    g.drawImage (icon, { 22.0f, 21.0f, 27.0f, 27.0f });
    g.setFont (getTitleFont());
    g.drawText (title, titleX, 25, 300, 18, juce::Justification::centredLeft);
}

}
