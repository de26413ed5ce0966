/*
 * Ties the carousel of amplifier heads to the model parameter. Arrows and dots both end in the
 * carousel's onChoice, which writes the model and its default cabinet; a change from elsewhere
 * arrives in parameterChanged(), which only shows the model. Both ways meet in modelIsShown(),
 * which clears the value label when the model is a new one.
 */
#include "ui/editor/amp/QvAmpHeadPanel.h"

#include "ui/editor/amp/AmpHead.h"
#include "ui/editor/amp/AmpHeadBounds.h"

namespace norx
{

namespace
{

constexpr int modelParameter = "AMP-Type-Index"_param;

constexpr Bounds faceplate { 106, 111, AmpHeadBounds::width, AmpHeadBounds::height }, leftArrow { 55, 300, 22, 38 },
    rightArrow { 1203, 300, 22, 38 }, firstDot { 1119, 75, 6, 6 };
constexpr int dotDistance = 20;

PicturePreloader::Pictures getFaceplates()
{
    PicturePreloader::Pictures faceplates;

    for (const auto& table : getAmpHeadTables())
        faceplates.push_back (table.faceplate);

    return faceplates;
}

/** Frames: off, on. */
juce::Image createDotPicture()
{
    // Two frames of 12 x 12 above each other, twice the 6 x 6 of a dot's bounds. The image starts
    // out cleared, so the corners around the circles stay transparent.
    juce::Image picture (juce::Image::ARGB, 12, 24, true);
    juce::Graphics g (picture);

    g.setColour (juce::Colour (0x80ffffff));
    g.fillEllipse (0.0f, 0.0f, 12.0f, 12.0f);
    g.setColour (juce::Colours::white);
    g.fillEllipse (0.0f, 12.0f, 12.0f, 12.0f);
    return picture;
}

}

QvAmpHeadPanel::QvAmpHeadPanel (const AmpPageContext& context, ValueLabel& label)
    : QvAutomationControl (&context.parameters, modelParameter), valueLabel (label),
      heads ({ faceplate, leftArrow, rightArrow }, getFaceplates(), context.parameters.settings,
             [this, bindings = context.controls] (int model) {
                 // Heads are made long after the constructor has returned, so the lambda holds its
                 // own copy of the bindings instead of referring to the context.
                 return std::make_unique<AmpHead> (getAmpHeadTables()[(size_t) model], bindings, valueLabel);
             }),
      controls (*this, context.controls)
{
    addAndMakeVisible (heads);
    addDots();
    heads.addArrows (controls);
    heads.onChoice = [this] (int model) { selectModel (model); };
    // Called by hand to show the present model from the start.
    parameterChanged();
}

void QvAmpHeadPanel::addDots()
{
    const auto picture = createDotPicture();
    int model = 0;

    for (const auto& table : getAmpHeadTables())
    {
        const ControlSpec row { .bounds = firstDot.moved (dotDistance * model, 0), .parameter = modelParameter };
        auto& dot = controls.add<QvRadioButton> (row, &dots, model++);

        dot.setImage (picture);
        describeControl (dot, table.name);
        // The dot passes its click to the carousel rather than writing the parameter itself;
        // otherwise the head wouldn't slide in and its cabinet wouldn't follow.
        dot.writeInstead = [this] (float chosen) { heads.choose ((int) chosen); };
    }
}

void QvAmpHeadPanel::selectModel (int model)
{
    const auto cabinet = getAmpHeadTables()[(size_t) model].defaultCabinet;

    parameterList->setParameterFromControl (modelParameter, (float) model, this);
    parameterList->setParameterFromControl ("AMP-Cabinet Type Index"_param, (float) cabinet, this);
    modelIsShown (model);
}

void QvAmpHeadPanel::parameterChanged()
{
    const auto model = getParameter()->getInt();
    heads.show (model);
    modelIsShown (model);
}

void QvAmpHeadPanel::modelIsShown (int model)
{
    // Begins at -1, so the first model counts as new. When one change is reported twice, the
    // second report leaves the label alone.
    if (std::exchange (shownModel, model) != model)
        valueLabel.clear();
}

}
