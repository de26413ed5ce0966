#pragma once

#include "ui/editor/samples/SampleTable.h"
#include "ui/kit/ControlSet.h"
#include "ui/kit/values/ComboBoxes.h"
#include "ui/kit/windows/ClickFocusKeeper.h"
#include "ui/kit/windows/WhiteComponent.h"
#include "ui/presets/SamplesComponent.h"

namespace norx
{

/** The sample map of the library that is in use when it is made: the table, the tuning files above it and three
    filters below. */
class QvSampleEditor : public WhiteComponent
{
public:
    QvSampleEditor (const PresetContext&, const QvSampleDatabase&, juce::Component& window);

    void selectTake (const SampleZone* zone) { table.selectTake (zone); }

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    struct FilterBox
    {
        const char* caption;            // a translation key
        QvSimpleComboBox box;
        juce::Rectangle<int> captionArea {};

        std::optional<int> getChoice() const;
        void addChoice (const juce::String& text, int value);
    };

    void rebuildRows();

    SampleMap map;
    ControlSet controls { *this };
    SamplesComponent bar;
    SampleTable table { map };
    FilterBox stringFilter, articulationFilter, pitchFilter;
    ClickFocusKeeper focusKeeper { *this };
};

}
