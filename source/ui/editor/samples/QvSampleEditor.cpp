#include "ui/editor/samples/QvSampleEditor.h"

#include "base/NoteNames.h"
#include "base/files/ConfigStore.h"
#include "base/files/QvAppInfo.h"
#include "ui/kit/looks/QvLookAndFeelWhite.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

namespace
{

using namespace BinaryData;

constexpr ControlSpec titleIcon { WhiteTitleEdit_png, { 22, 21, 27, 27 } },
    selectAll { WhiteIconSelectAll1_png, { 77, 22, 26, 26 }, "SelAll" },
    deselectAll { WhiteIconSelectAll2_png, { 107, 22, 26, 26 }, "DeselAll" };

constexpr int lowestPitch = 40, highestPitch = 86;
constexpr int idOfAll = 1, idOfZero = 2;        // in the filters' boxes

QvSimpleComboBox createFilterBox (const char* tooltip)
{
    return QvSimpleComboBox ({ .picture = WhiteIconSelection_png, .tooltip = tooltip });
}

SampleMap collectSampleMap (const QvSampleDatabase& samples, const juce::String& library)
{
    constexpr int mostCompanions = 99;
    const auto numCompanions = library == "Vodmel" ? 0 : getPreference ("NumComs").getIntValue();
    juce::StringArray companions;

    for (int number = 1; number <= std::min (numCompanions, mostCompanions); ++number)
        companions.add (library + "Com" + juce::String (number));

    return { samples.collectSamples ({ library, getAppInfo().getCustomLibraryName() }),
             samples.collectSamples (companions) };
}

}

std::optional<int> QvSampleEditor::FilterBox::getChoice() const
{
    return box.getSelectedId() >= idOfZero ? std::optional (box.getSelectedId() - idOfZero) : std::nullopt;
}

void QvSampleEditor::FilterBox::addChoice (const juce::String& text, int value)
{
    box.addItem (text, value + idOfZero);
}

//==============================================================================
QvSampleEditor::QvSampleEditor (const PresetContext& context, const QvSampleDatabase& samples, juce::Component& window)
    : WhiteComponent (&window, true), map (collectSampleMap (samples, context.sampleLibrary.getLibraryName())),
      bar (context), stringFilter { "String", createFilterBox ("TableStrFilter") },
      articulationFilter { "Articulation", createFilterBox ("TableArtFilter") },
      pitchFilter { "Pitch", createFilterBox ("TablePitchFilter") }
{
    setWantsKeyboardFocus (true);       // rather than its first button

    controls.add<FXImageButton> (titleIcon).setInterceptsMouseClicks (false, false);
    controls.add<QvDStateButton> (selectAll).onClick = [this] {
        juce::SparseSet<int> rows;
        rows.addRange ({ 0, table.getNumRows() });
        table.setSelectedRows (rows);
    };
    controls.add<QvDStateButton> (deselectAll).onClick = [this] { table.deselectAllRows(); };

    addAndMakeVisible (bar);
    bar.onLoaded = [this] {
        articulationFilter.box.setSelectedId (idOfAll, juce::dontSendNotification);
        rebuildRows();
    };

    addAndMakeVisible (table);
    table.onEdit = [this, &saved = context.editorState.tuningSaved] {
        if (saved.exchange (false))
            bar.refreshLabel();
    };

    for (auto* filter : { &stringFilter, &articulationFilter, &pitchFilter })
    {
        filter->box.setLookAndFeel (&getLookAndFeelWhite());
        filter->box.addItem ("All", idOfAll);
        filter->box.setSelectedId (idOfAll, juce::dontSendNotification);
        filter->box.onChange = [this] { rebuildRows(); };
        addAndMakeVisible (filter->box);
    }

    for (int string = 1; string <= (int) std::size (openStringNotes); ++string)
        stringFilter.addChoice (juce::String (string), string);

    for (const auto articulation : map.collectArticulationClasses())
        articulationFilter.addChoice (articulationFilterNames[articulation], articulation);

    for (int note = lowestPitch; note <= highestPitch; ++note)
        pitchFilter.addChoice (getNoteNameWithNumber (note), note);

    setSize (916, 792);
}

void QvSampleEditor::rebuildRows()
{
    table.showRows ({ stringFilter.getChoice(), articulationFilter.getChoice(), pitchFilter.getChoice() });
}

void QvSampleEditor::resized()
{
    bar.setBounds ((getWidth() - 310) / 2 + 10, 22, 290, 27);
    table.setBounds (11, 60, getWidth() - 22, getHeight() - 120);

    constexpr int boxWidth = 100, height = 26, afterCaption = 10, afterBox = 20;
    const auto filters = { &stringFilter, &articulationFilter, &pitchFilter };
    auto spare = getWidth() + afterBox;

    for (auto* filter : filters)
    {
        const auto width = (int) std::ceil (getBodyFont().getStringWidthFloat (juce::translate (filter->caption)));
        filter->captionArea.setSize (width, height);
        spare -= width + afterCaption + boxWidth + afterBox;
    }

    auto x = spare / 2;

    for (auto* filter : filters)
    {
        filter->captionArea.setPosition (x, getHeight() - 49);
        filter->box.setBounds (filter->captionArea.getRight() + afterCaption, getHeight() - 49, boxWidth, height);
        x = filter->box.getRight() + afterBox;
    }
}

void QvSampleEditor::paint (juce::Graphics& g)
{
    WhiteComponent::paint (g);
    g.setColour (juce::Colours::black);
    g.setFont (getBodyFont());

    for (const auto* filter : { &stringFilter, &articulationFilter, &pitchFilter })
        g.drawText (juce::translate (filter->caption), filter->captionArea, juce::Justification::centred);
}

}
