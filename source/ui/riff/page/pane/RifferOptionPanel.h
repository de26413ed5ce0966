#pragma once

#include "core/state/DocumentValues.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/values/QvTextSlider.h"
#include "ui/riff/common/RiffEditorContext.h"

namespace norx
{

/** The riff editor's six options. The metronome belongs to the song; the others are stored at once. Message thread. */
class RifferOptionPanel final : public juce::Component
{
public:
    RifferOptionPanel (RiffEditorContext&, DocumentValues&);

    void showValues();

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    RiffEditorContext& context;
    DocumentValues& document;

    ControlSet controls { *this };
    juce::ComboBox &exportMode, &noteDisplay, &metronomeSound;
    QvTextSlider& metronomeVelocity;
    juce::ComboBox &cursorMode, &infoBarFeedback;
};

}
