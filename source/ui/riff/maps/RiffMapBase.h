#pragma once

#include "ui/kit/windows/QvViewport.h"
#include "ui/riff/common/DragToSelectFeature.h"
#include "ui/riff/common/RiffHorizontalComponent.h"
#include "ui/riff/maps/MapRows.h"

namespace norx
{

class MapCommands;
class MapMouse;
class NoteAudition;
class NoteLabels;

/** What the string view and the piano roll share: all but where their rows lie. It lives in a viewport, shows the
    riff's notes and strum blocks and turns gestures into edits. The wheel is left to the viewer. */
class RiffMapBase : public QvViewPortContentComponent, public RiffHorizontalComponent, public DragToSelectFeature
{
public:
    ~RiffMapBase() override;                    // ends every note that it has sounded

    //==== size, zoom and scrolling
    /** Takes the width that the zoom gives and its left pane's height, fits the horizontal scroll bar's limits to it
        and tells the host. Every zoom below ends with this. */
    void updateContentSize();

    /** What lies so far from the viewport's left edge stays there. */
    void zoomAround (float newZoom, int xInViewport);

    /** A stretch, as fractions of the map's width, fills the viewport. */
    void zoomToFit (juce::Range<double> stretch, bool alignEnd);

    void ensureTickVisible (int tick);

    //==== edits of the selection, in the transaction that the caller has opened
    /** With absolute all take the value; otherwise the first does, and where that makes sense the others keep their
        distance from it. */
    void setSelectionProperty (RiffPropertyId, int value, bool absolute = false);

    //==== sound that ends by itself, while the feedback is on
    void auditionNote (const NotePtr&);
    void auditionStrumBlock (const QvRiffStrumBlock&);

    //==== news from the viewer
    /** Repaints only what began or ceased to play since the position was the old one. */
    void playPositionMoved (int oldTick);

    /** The split tool's line comes and goes with it, also while the mouse rests. */
    void toolWasChanged();

    /** Another riff, or the other map, takes over: forgets the gesture under way and what is hovered. */
    void cancelGesture();

    /** The viewer offers it the keys that it has no use for. */
    bool keyPressed (const juce::KeyPress&) override;

    //==== for its gestures, commands and painters
    RiffEditorContext& getContext() const { return context; }
    virtual MapRows getRows() const = 0;

    /** Within the riff. */
    int nearestTick (int x) const;

    juce::Rectangle<int> getVisibleArea() const;
    void scrollToX (int x);

    void repaintElement (const QvRiffNote&, int reachInPixels);
    void repaintElement (const QvRiffStrumBlock&, int reachInPixels);

    void paint (juce::Graphics&) override;
    void mouseEnter (const juce::MouseEvent&) override;
    void mouseMove (const juce::MouseEvent&) override;
    void mouseExit (const juce::MouseEvent&) override;
    void mouseDown (const juce::MouseEvent&) override;
    void mouseDrag (const juce::MouseEvent&) override;
    void mouseUp (const juce::MouseEvent&) override;
    void modifierKeysChanged (const juce::ModifierKeys&) override;
    juce::MouseCursor getMouseCursor() override;

protected:
    explicit RiffMapBase (RiffEditorContext&);

    /** Across the riff, as far as the clip region reaches. */
    void paintBand (juce::Graphics&, RowSpan, juce::Colour) const;

private:
    virtual int getPaneHeight() const = 0;

    /** What lies between the ground and the notes, the grid included. */
    virtual void paintRows (juce::Graphics&) const = 0;

    const std::unique_ptr<NoteAudition> audition;
    const std::unique_ptr<NoteLabels> labels;
    const std::unique_ptr<MapMouse> mouse;
    const std::unique_ptr<MapCommands> mapCommands;
};

}
