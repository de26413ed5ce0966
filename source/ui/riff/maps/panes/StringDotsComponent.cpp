#include "ui/riff/maps/panes/StringDotsComponent.h"

#include "base/NoteNames.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

StringDotsComponent::StringDotsComponent (RiffEditorContext& contextToUse) : context (contextToUse)
{
    setInterceptsMouseClicks (false, true);

    for (int string = 0; string < numRiffStrings; ++string)
        addAndMakeVisible (dots.add (std::make_unique<Dot> (context, string)));

    setRowScale (1.0f);
}

void StringDotsComponent::setRowScale (float scale)
{
    layout = layoutStringRows (scale);
    setSize (40, layout.height);

    for (auto* dot : dots)
        dot->setBounds (getWidth() - 15, layout.getCentre (dot->string) - 2, 5, 5);
}

void StringDotsComponent::paint (juce::Graphics& g)
{
    g.setColour (juce::Colours::white);
    g.setFont (mediumFontSpec.createFont());

    // A name with a sharp is narrowed so as not to run into its dot.
    for (const auto* dot : dots)
        g.drawFittedText (getNoteNameWithOctave (context.riffer.openStringPitch (dot->string)),
                          { 0, layout.getCentre (dot->string) - 8, dot->getX() - 1, 16 },
                          juce::Justification::centredLeft, 1);
}

StringDotsComponent::Dot::Dot (RiffEditorContext& contextToUse, int stringToShow)
    : context (contextToUse), string (stringToShow)
{
    setMouseCursor (juce::MouseCursor::PointingHandCursor);
    setRepaintsOnMouseActivity (true);
}

void StringDotsComponent::Dot::paint (juce::Graphics& g)
{
    g.setColour (isMouseOver() ? juce::Colours::white : juce::Colour (riffStringColours[string]));
    g.fillEllipse (getLocalBounds().toFloat());
}

void StringDotsComponent::Dot::mouseDown (const juce::MouseEvent&)
{
    context.selectNotesOfLane (RiffLane::ofString (string));
}

}
