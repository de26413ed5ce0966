/*
 * Shows the player's song as a header of labels above a sheet that scrolls sideways. The header
 * changes with the song, refreshTrack centres the cursor, and followPlayPosition moves it from
 * beat to beat, turning to refreshTrack when the player has gone to another track. Clicks and
 * dropped files leave through callbacks, which may be unset.
 */
#include "ui/performance/tab/QvTabViewer.h"

#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/performance/tab/SheetGeometry.h"
#include "ui/performance/tab/TabPen.h"

namespace norx
{

// An empty text drops the prefix as well, so "Tempo = " never stands without a number.
static void showText (juce::Label& label, const char* prefix, const juce::String& text)
{
    label.setText (text.isEmpty() ? text : prefix + text, juce::dontSendNotification);
}

QvTabViewer::QvTabViewer (const QvTabPlayer& playerToShow) : player (playerToShow)
{
    titleLabel.setFont (juce::Font (20.0f));
    capoLabel.setJustificationType (juce::Justification::left);

    for (auto* label : { &authorLabel, &tempoLabel })
    {
        label->setFont (juce::Font (12.0f));
        label->setJustificationType (juce::Justification::right);
    }

    for (auto* label : { &titleLabel, &authorLabel, &tempoLabel, &capoLabel })
    {
        label->setColour (juce::Label::textColourId, juce::Colours::black);
        addAndMakeVisible (label);
    }

    sheet.onBeatClicked = [this] (TabPosition beat) { juce::NullCheckedInvocation::invoke (onBeatClicked, beat); };

    viewport.setLookAndFeel (&getLookAndFeelV1());
    viewport.setScrollBarsShown (false, true);
    viewport.getHorizontalScrollBar().setName ("TabHScrollBar");
    viewport.getHorizontalScrollBar().setColour (juce::ScrollBar::backgroundColourId, juce::Colours::transparentBlack);
    // False keeps the viewport from deleting the sheet, which is a member here.
    viewport.setViewedComponent (&sheet, false);
    addAndMakeVisible (viewport);

    // Comes last because it triggers resized, which lays out everything added above.
    setSize (1188, 192);
}

void QvTabViewer::resized()
{
    const auto width = getWidth();

    titleLabel.setBounds ((width - 400) / 2, 5, 400, 20);
    authorLabel.setBounds (width - 225, 11, 150, 12);
    tempoLabel.setBounds (width - 75, 11, 80, 12);
    capoLabel.setBounds (3, 0, 100, 20);
    viewport.setBounds (getLocalBounds().withTrimmedTop (30));        // headings clear of the credits
    // The height leaves room for the scroll bar, so nothing has to scroll vertically. The width is
    // left alone: it belongs to the track and is set by QvTab::show.
    sheet.setSize (sheet.getWidth(), viewport.getHeight() - viewport.getScrollBarThickness());
}

void QvTabViewer::refreshHeader (const juce::String& fileName)
{
    const auto song = player.getPlace().song;
    showText (titleLabel, "", song != nullptr ? getShownText (song->title) : fileName);
    showText (tempoLabel, "Tempo = ", song != nullptr ? juce::String (song->tempo) : juce::String());

    // Without a song the author's label carries the failure notice, but only if there is a file
    // that could have failed.
    if (song != nullptr)
        showText (authorLabel, "Tab by ", getShownText (song->tab));
    else
        showText (authorLabel, "", fileName.isNotEmpty() ? TRANS ("Failed2OpenTab") : juce::String());
}

void QvTabViewer::refreshTrack()
{
    const auto place = player.getPlace();
    const auto capo = place ? place.getTrack().capo : 0;

    showText (capoLabel, "Capo = ", capo != 0 ? juce::String (capo) : juce::String());
    // Comes before the scrolling, since it sets the sheet's width, which limits how far the
    // viewport can go. With the cursor at 1000 and a viewport 1188 wide, the view starts at 406.
    sheet.show (place);
    viewport.setViewPosition (sheet.getCursorX() - viewport.getWidth() / 2, 0);
}

void QvTabViewer::followPlayPosition()
{
    // The player's position can arrive before the news of its new song or track.
    const auto place = player.getPlace();
    if (! sheet.showsTrackOf (place))
        return refreshTrack();

    // The range now in view decides, together with the cursor's new place, whether and where to
    // scroll.
    const auto view = juce::Range<int>::withStartAndLength (viewport.getViewPositionX(), viewport.getWidth());
    sheet.show (place);
    viewport.setViewPosition (getViewXFollowing (sheet.getCursorX(), view, sheet.getWidth()), 0);
}

bool QvTabViewer::isInterestedInFileDrag (const juce::StringArray& files)
{
    static constexpr const char* extensions[] { ".gpx", ".gp5", ".gp4", ".gp3" };
    // Only the first file counts, and none is accepted during playback, just as the page disables
    // its load button.
    return ! player.isPlaying() && std::ranges::any_of (extensions, [&] (auto* e) { return files[0].contains (e); });
}

void QvTabViewer::filesDropped (const juce::StringArray& files, int, int)
{
    // Asked again at the drop, as the player may have started since the drag began.
    if (isInterestedInFileDrag (files))
        juce::NullCheckedInvocation::invoke (onFileDropped, juce::File (files[0]));
}

}
