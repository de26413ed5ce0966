/*
 * A label with a hover overlay that opens its editor on a single click and leaves the typed text
 * uninterpreted.
 */
#include "ui/riff/page/TimeSignatureLabel.h"

#include "ui/kit/Painting.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"
#include "ui/kit/values/NumberEntry.h"

namespace norx
{

TimeSignatureLabel::TimeSignatureLabel (const ControlSpec& spec)
{
    applySpec (*this, spec);
    // One click opens the editor; leaving it by a click elsewhere keeps what was typed instead of
    // discarding it.
    setEditable (true, false, false);
    setFont (baseFontSpec.createFont());
    setJustificationType (juce::Justification::centred);
    setLookAndFeel (&getLookAndFeelV1());
    setMinimumHorizontalScale (1.0f);
    setRepaintsOnMouseActivity (true);
}

void TimeSignatureLabel::paint (juce::Graphics& g)
{
    if (isEnabled() && isMouseOver (true))
        drawHoverOverlay (g, getLocalBounds());

    Label::paint (g);
}

// The label takes ownership of the returned editor and deletes it when editing ends.
juce::TextEditor* TimeSignatureLabel::createEditorComponent() { return new NumberEditor ("0123456789/", 7); }

void TimeSignatureLabel::editorShown (juce::TextEditor* entry)
{
    styleEntry (*entry, getFont(), juce::Colours::white, getJustificationType());
    entry->setIndents (0, entry->getTopIndent());
}

}
