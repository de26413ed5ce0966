#pragma once

#include "ui/kit/values/ValueLabels.h"
#include "ui/performance/tab/QvTab.h"

namespace norx
{

/** The upper part of the tab page: the song's title, and the sheet, which scrolls with the music. It only reads the
    player; clicks and dropped files go to the page. Message thread. */
class QvTabViewer : public juce::Component, public juce::FileDragAndDropTarget
{
public:
    explicit QvTabViewer (const QvTabPlayer&);

    /** Title, author and tempo; the name of the file while that is away. */
    void refreshHeader (const juce::String& fileName);

    /** Shows the player's track, with the cursor in the middle. */
    void refreshTrack();

    /** Moves the cursor to the player's beat and keeps it in sight. */
    void followPlayPosition();

    std::function<void (TabPosition)> onBeatClicked;
    std::function<void (const juce::File&)> onFileDropped;

    void resized() override;
    bool isInterestedInFileDrag (const juce::StringArray& files) override;
    void filesDropped (const juce::StringArray& files, int x, int y) override;

private:
    const QvTabPlayer& player;

    QvLabel titleLabel, authorLabel, tempoLabel, capoLabel;
    QvTab sheet;
    juce::Viewport viewport;
};

}
