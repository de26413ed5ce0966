#pragma once

#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/common/RiffEditorContext.h"
#include "ui/riff/maps/MapRows.h"
#include "ui/riff/maps/panes/AuxComponent.h"
#include "ui/riff/maps/panes/PianoKeyboard.h"

namespace norx
{

/** The keyboard beside the piano roll, which takes its rows from here. Its keys sound, or with Ctrl select the notes
    of their pitch. It holds the vertical scale, and lives in a viewport that shares the map's vertical scroll bar.

    Each of these may change its height: the caller then has the map update its size. */
class PianoRollViewLeftPane final : public QvViewPortContentComponent
{
public:
    explicit PianoRollViewLeftPane (RiffEditorContext&);
    ~PianoRollViewLeftPane() override;

    /** At least as high as its viewport; the scroll bar's limits follow. */
    void updateSize();

    /** A stretch, as fractions of its height, fills the viewport. */
    void zoomToVerticalSpan (juce::Range<double> stretch, bool alignTop);
    void resetVerticalScale();

    /** Scrolls to the middle of the riff's notes, unless most of them are in view. */
    void bringIntoView (const QvRiff&);

    MapRows getRows() const;

    void paint (juce::Graphics&) override;
    void resized() override;

private:
    bool setScale (float);
    int getViewHeight() const;

    float scale = 1.0f;
    AuxComponent rowStrip;
    PianoKeyboard keyboard;
};

}
