/*
 * Fills a combo box with the numbers of a song's tracks and draws its own label over the box,
 * whose own text is hidden by the transparent colour. Item ids are track indices plus one, since
 * JUCE reads id 0 as no selection.
 */
#include "ui/performance/tab/TrackSelector.h"

#include "tab/player/QvTabPlayer.h"
#include "ui/kit/buttons/ClickButtons.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

TrackSelector::TrackSelector (ControlContext context, const ControlSpec& spec) : FXComboBox (context, spec)
{
    // The box would forget its selection if it were given a text that isn't an item's.
    setColour (textColourId, juce::Colours::transparentBlack);
}

void TrackSelector::fillTrackList (const QvTabSong& song)
{
    setItems (QvPopUpClickButtonV1::numberedItems ((int) song.tracks.size()));

    for (size_t track = 0; track < song.tracks.size(); ++track)
        setItemEnabled ((int) track + 1, QvTabPlayer::isTrackPlayable (song.tracks[track]));
}

void TrackSelector::paint (juce::Graphics& g)
{
    FXComboBox::paint (g);

    // With nothing chosen, the box stays without a label.
    if (getSelectedId() > 0)
    {
        g.setColour (Palette::text.withAlpha (isEnabled() ? 1.0f : Palette::disabledOpacity));
        g.setFont (getBodyFont());
        g.drawText ("Track " + getText(), getLocalBounds().withTrimmedLeft (5), juce::Justification::centredLeft);
    }
}

}
