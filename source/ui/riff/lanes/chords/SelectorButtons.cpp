/*
 * Draws and runs the small buttons of the chord selector. The word button just shows the state it
 * is given, while the play button starts or stops an audition and then polls the previews to learn
 * when it has ended.
 */
#include "ui/riff/lanes/chords/SelectorButtons.h"

#include "ui/kit/looks/Palette.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

SelectorButton::SelectorButton (const juce::String& caption) : Button (caption)
{
    setTriggeredOnMouseDown (true);
    setWantsKeyboardFocus (false);      // Return is the selector's
}

void SelectorButton::paintButton (juce::Graphics& g, bool, bool)
{
    const auto area = getLocalBounds().toFloat();
    const bool lit = getToggleState();

    g.setColour (lit ? juce::Colour (0xffa4e8ff) : Palette::darkGround);
    g.fillRoundedRectangle (area, Palette::cornerSize);
    g.setColour (Palette::strongOutline);
    g.drawRoundedRectangle (area.reduced (0.5f), Palette::cornerSize, 1.0f);

    // A disabled button keeps the outline's colour for its text, which dims it.
    if (isEnabled())
        g.setColour (lit ? juce::Colours::black : juce::Colours::white);

    g.setFont (baseFontSpec.createFont().withHeight (14.0f));
    g.drawText (getButtonText(), area, juce::Justification::centred);
}

//==============================================================================
static constexpr int auditionPollMs = 100;

PlayButton::PlayButton (RiffPreviews& previewsToUse, const ChordShape& chordToPlay)
    : QvSimpleStateButton ({ BinaryData::ChordPlay_png }), previews (previewsToUse), chord (chordToPlay)
{
    setWantsKeyboardFocus (false);

    // An audition may be running already; the button then starts lit and waits for its end.
    if (previews.isChordAuditionPlaying())
    {
        setToggleState (true, juce::dontSendNotification);
        startTimer (auditionPollMs);
    }
}

void PlayButton::clicked()
{
    if (getToggleState())
    {
        // Plays the chord as it is at this moment, through the reference, so the chord must
        // outlive the button.
        previews.auditionChord (chord);
        startTimer (auditionPollMs);
    }
    else if (previews.isChordAuditionPlaying())
    {
        // The timer is left running: its next tick finds silence, puts the button up and stops
        // itself.
        previews.stopChordAudition();
    }
}

void PlayButton::timerCallback()
{
    if (previews.isChordAuditionPlaying())
        return;

    // Without a notification, so that popping back isn't taken for a click.
    setToggleState (false, juce::dontSendNotification);
    stopTimer();
}

}
