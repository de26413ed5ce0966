/*
 * Assembles the riff editor's panes and keeps them in step. One of two maps is active at a time,
 * and its width sets that of the ruler, the chord lane and the controller lane, which all scroll
 * by the thumbnail bar. An edit, a new window size or a changed setting leads to fitTimeLine(),
 * which renews the smallest zoom and then the active map's size; mapSizeChanged() carries that on
 * to the other panes. Edits reported while the mouse is held on the map or the controller lane
 * wait for pressEnded(). The play cursor is drawn by the frame above the panes, so scrolling has
 * to update it separately.
 */
#include "ui/riff/views/RiffViewer.h"

#include "ui/kit/looks/QvLookAndFeelV1.h"

namespace norx
{

namespace
{

constexpr ControlSpec connectNotesSpec { BinaryData::RiffSwitchStrings_png, {}, "__RiffConnectNoteInStr" };
constexpr ControlSpec noteColourSpec { BinaryData::RiffSwitchColor_png, {}, "__RiffNoteInStrColour" };

}

RiffViewer::RiffViewer (const RiffEditorServices& services, juce::Component& instrumentView)
    : context (services, *this), instrumentContainer (instrumentView), connectNotesButton (connectNotesSpec),
      noteColourButton (noteColourSpec)
{
    setLookAndFeel (&getLookAndFeelV1());
    setOpaque (true);
    setWantsKeyboardFocus (true);

    // The order is the stacking order: the frame comes last and so lies on top. showPanes() hides
    // again what the settings don't ask for.
    for (auto* pane : std::initializer_list<Component*> {
             &instrumentContainer, &rulerViewport, &connectNotesButton, &noteColourButton, &chordViewport,
             &stringViewLeftPane, &stringViewport, &keyboardViewport, &pianoRollViewport, &verticalScrollBar, &resizer,
             &controllerLeftPane, &controllerViewport, &curvePresets, &thumbnailScrollBar, &frame })
        addAndMakeVisible (pane);

    context.noteTools.onToolChanged = [this] {
        // A key can change the tool while the mouse stands still, so the cursor's shape has to be
        // asked for explicitly.
        juce::Desktop::getInstance().getMainMouseSource().forceMouseCursorUpdate();
        activeMap().toolWasChanged();
        juce::NullCheckedInvocation::invoke (onToolChanged);
    };

    playPosition.scrollToShowTick = [this] (int tick) { activeMap().ensureTickVisible (tick); };
    playPosition.onMoved = [this] (int oldTick) {
        updatePlayCursor();
        activeMap().playPositionMoved (oldTick);
        chordLane.playPositionMoved (oldTick);
    };

    context.commands.addChangeListener (this);
    connectScrollBars();
    connectDisplayButton (connectNotesButton, context.settings.riffConnectNotes);
    connectDisplayButton (noteColourButton, context.settings.riffNoteInStringColour);
    showPanes();
}

RiffViewer::~RiffViewer()
{
    context.commands.removeChangeListener (this);
    // The callback uses the maps, which are destroyed before the context because they are declared
    // after it.
    context.noteTools.onToolChanged = nullptr;
    thumbnailScrollBar.removeListener (this);
}

void RiffViewer::connectScrollBars()
{
    thumbnailScrollBar.addListener (this);
    thumbnailScrollBar.keyStep = [this] { return ruler.barWidth(); };
    thumbnailScrollBar.onUserScroll = [this] { context.stopFollowingPlayback(); };
    // Positions given to zoomAround() count from the map's left edge, so half its width is the
    // middle of the view.
    thumbnailScrollBar.onDoubleClick = [this] { activeMap().zoomAround (1.0f, layout.map.getWidth() / 2); };
    thumbnailScrollBar.onEdgeDrag = [this] (auto stretch, bool start) { activeMap().zoomToFit (stretch, start); };

    verticalScrollBar.onDoubleClick = [this] {
        pianoRollLeftPane.resetVerticalScale();
        pianoRoll.updateContentSize();
    };

    // The left pane holds the vertical scale, so it changes first and the piano roll's size is
    // renewed after it. This goes to the piano roll and not to activeMap(), as the vertical bar is
    // shown only with it.
    verticalScrollBar.onEdgeDrag = [this] (auto stretch, bool start) {
        pianoRollLeftPane.zoomToVerticalSpan (stretch, start);
        pianoRoll.updateContentSize();
    };
}

// The click handler keeps references to both arguments, so the button and the setting must outlive
// it. The first state is set without a notification, as it comes from the setting itself.
void RiffViewer::connectDisplayButton (juce::Button& button, bool& setting)
{
    button.setToggleState (setting, juce::dontSendNotification);
    button.onClick = [this, &button, &setting] {
        setting = button.getToggleState();
        pianoRoll.repaint();
    };
}

RiffEditorContext& RiffViewer::getContext() { return context; }
// Follows stringViewShown and not the setting, which may already have changed while the old map is
// still the active one. The cast gives both branches a common type.
RiffMapBase& RiffViewer::activeMap() { return stringViewShown ? (RiffMapBase&) stringMap : pianoRoll; }

//==== layout
void RiffViewer::setRightPane (juce::Component* pane)
{
    removeChildComponent (std::exchange (rightPane, pane));

    // Goes in just behind the frame, so that the frame's drawing stays on top of the pane.
    if (pane != nullptr)
        addChildComponent (pane, getIndexOfChildComponent (&frame));

    showPanes();
    resized();
}

void RiffViewer::settingsChanged()
{
    if (stringViewShown != context.settings.riffStringView)
    {
        // Has to come before stringViewShown changes: afterwards activeMap() is the other map, and
        // the gesture on the old one would stay open.
        activeMap().cancelGesture();
        stringViewShown = context.settings.riffStringView;
        context.selection.sendChangeMessage();
    }

    // Points in a hidden lane don't stay selected, or a command on the selection would change what
    // can't be seen. The message goes out only if something was deselected.
    if (! context.settings.riffControllerLaneVisible && context.selection.clearControllerPoints())
        context.selection.sendChangeMessage();

    showPanes();
    resized();
    repaint();
}

// Only switches visibility; callers that change which panes are shown call resized() as well. The
// null test is for the right pane, which the page may not have set.
void RiffViewer::showPanes()
{
    const auto show = [] (bool shown, std::initializer_list<Component*> panes) {
        for (auto* pane : panes)
            if (pane != nullptr)
                pane->setVisible (shown);
    };

    const auto& settings = context.settings;
    show (stringViewShown, { &stringViewLeftPane, &stringViewport });
    show (! stringViewShown,
          { &keyboardViewport, &pianoRollViewport, &verticalScrollBar, &connectNotesButton, &noteColourButton });
    show (settings.riffTopPanelVisible, { &instrumentContainer });
    show (settings.riffRightPanelVisible, { rightPane });
    show (settings.riffControllerLaneVisible, { &resizer, &controllerLeftPane, &controllerViewport });
    // The presets need both a visible lane area and a current lane; a negative index means that
    // there is none.
    show (settings.riffControllerLaneVisible && context.getCurrentLane() >= 0, { &curvePresets });
}

void RiffViewer::resized()
{
    using Layout = RiffViewerLayout;

    // In a window that is too small the last layout stays, and the heights kept in the settings
    // aren't overwritten.
    if (getWidth() < Layout::leastWidth || getHeight() < Layout::leastHeight)
        return;

    auto& settings = context.settings;
    // Must be read before the layout is replaced. The map's area is empty until the first layout
    // that gets past the size test, so the whole riff is shown once and later resizing keeps the
    // user's zoom.
    const bool firstTime = layout.map.isEmpty();
    // The layout reads the settings, and the height that the map really got is then written back.
    // Each of the two maps has its own setting, so switching between them brings back the height
    // of each.
    layout = layoutRiffViewer (getWidth(), getHeight(), settings);
    (stringViewShown ? settings.riffTabHeight : settings.riffPianoRollHeight) = layout.map.getHeight();

    // A lane that is shown before the window has grown for it is squeezed for a moment: that must not be remembered.
    if (settings.riffControllerLaneVisible)
        settings.riffControllerLaneHeight = std::max (Layout::leastLaneHeight, layout.controllerLane.getHeight());

    frame.setBounds (getLocalBounds());
    instrumentContainer.setBounds (layout.instrument);
    rulerViewport.setBounds (layout.ruler);
    connectNotesButton.setBounds (layout.firstButton);
    noteColourButton.setBounds (layout.firstButton.withX (layout.firstButton.getRight() + 10));
    chordViewport.setBounds (layout.chordLane);
    stringViewLeftPane.setBounds (Layout::leftOf (layout.map));
    keyboardViewport.setBounds (Layout::leftOf (layout.map));
    stringViewport.setBounds (layout.map);
    pianoRollViewport.setBounds (layout.map);
    verticalScrollBar.setBounds (layout.verticalBar);
    resizer.setBounds (layout.splitter);
    controllerLeftPane.setBounds (Layout::leftOf (layout.controllerLane));
    controllerViewport.setBounds (layout.controllerLane);
    curvePresets.setTopRightPosition (layout.controllerLane.getRight() - 10, layout.controllerLane.getY() + 10);
    thumbnailScrollBar.setBounds (layout.thumbnail);

    if (rightPane != nullptr)
        rightPane->setBounds (layout.rightPane);

    // At twice the least height the strings are scaled by 2. Both left panes are brought up to
    // date before fitTimeLine() sizes the active map.
    stringViewLeftPane.setVerticalScale ((float) layout.map.getHeight() / Layout::leastMapHeight);
    pianoRollLeftPane.updateSize();
    fitTimeLine();

    if (firstTime)
        showWholeRiff();
}

void RiffViewer::showWholeRiff()
{
    // Relies on fitTimeLine() having set the minimum for the present riff and width.
    activeMap().zoomAround (context.zoom.getMinimum(), RiffZoom::margin);
    pianoRollLeftPane.setViewPositionY (pianoRollLeftPane.getHeight());
    pianoRollLeftPane.bringIntoView (context.riff);
}

void RiffViewer::fitTimeLine()
{
    constexpr int widthBeforeLayout = 1000;
    // The map has no width before the first layout, so the minimum zoom is then worked out for
    // 1000 pixels. A map narrower than that is also counted as 1000.
    context.zoom.updateMinimum (context.riff.getLengthInTicks(), std::max (widthBeforeLayout, layout.map.getWidth()));
    activeMap().updateContentSize();
}

void RiffViewer::mapSizeChanged()
{
    // Takes only the height from the layout. The width is the active map's, so that one scroll
    // position means the same tick in each of these panes.
    const auto stretch = [width = activeMap().getWidth()] (Component& pane, juce::Rectangle<int> area) {
        pane.setSize (width, area.getHeight());
        pane.repaint(); // another scale may give the same width
    };

    stretch (ruler, layout.ruler);
    stretch (chordLane, layout.chordLane);
    stretch (controllerLane, layout.controllerLane);
    controllerLane.recheckHover();
    // Called directly because the bar's own bounds stay the same when only the content's width
    // changes.
    thumbnailScrollBar.resized();
    updatePlayCursor();
}

void RiffViewer::dragSplitter (int y)
{
    // With the lane's bottom at 700 and the splitter at 560, the lane gets 140 less the border.
    // resized() then replaces this wish with the height that the layout grants.
    const int below = layout.controllerLane.getBottom() - y - RiffViewerLayout::border;
    context.settings.riffControllerLaneHeight = std::max (RiffViewerLayout::leastLaneHeight, below);
    resized();
    repaint();
}

void RiffViewer::paint (juce::Graphics& g)
{
    g.fillAll (Palette::darkGround);
    g.setColour (juce::Colour (0xff1e1e1e));
    g.fillRect (getLocalBounds().removeFromBottom (RiffViewerLayout::footHeight));
}

void RiffViewer::paintOverChildren (juce::Graphics& g)
{
    // Around the page's count of bars.
    g.setColour (Palette::deepAccent);
    g.drawRoundedRectangle (19.5f, (float) getHeight() - 30.5f, 59.0f, 25.0f, Palette::cornerSize, 1.0f);
}

//==== scrolling and zoom
void RiffViewer::mouseWheelMove (const juce::MouseEvent& e, const juce::MouseWheelDetails& wheel)
{
    // Wheel events that a child passes up arrive in this view's coordinates, which are also the
    // layout's.
    const bool overLane = layout.controllerLane.contains (e.getPosition());
    const bool zooms = e.mods.isCtrlDown() && (overLane || layout.map.contains (e.getPosition()));

    // Shift comes first and scrolls sideways even during a gesture. Zooming and stepping a value
    // are held back then, since they would change what is being dragged; plain vertical scrolling
    // isn't.
    if (e.mods.isShiftDown())
        thumbnailScrollBar.mouseWheelMove (e, wheel);
    else if (wheel.deltaY == 0.0f || ((zooms || overLane) && context.isGestureRunning()))
        return;
    else if (zooms)
        zoomByWheel (wheel.deltaY, e.x - layout.map.getX());
    else if (overLane)
        controllerLane.stepSelectedValue (wheel.deltaY);
    else if (! stringViewShown)
        verticalScrollBar.mouseWheelMove (e, wheel);
}

void RiffViewer::zoomByWheel (float delta, int x)
{
    // At either end of the zoom range the step gives the present zoom. Nothing happens then, and
    // the view goes on following playback.
    if (const auto zoom = delta > 0.0f ? context.zoom.steppedIn() : context.zoom.steppedOut();
        zoom != context.zoom.get())
    {
        context.stopFollowingPlayback();
        activeMap().zoomAround (zoom, x);
    }
}

void RiffViewer::scrollToBar (int bar)
{
    // Bars count from 0: with 3840 ticks to a bar, bar 2 starts at tick 7680. Moving the ruler
    // moves the other panes through the shared scroll bar.
    ruler.setViewPositionX ((int) ruler.tickToX ((double) bar * context.riffer.getTicksPerBar()));
}

void RiffViewer::scrollBarMoved (juce::ScrollBar*, double)
{
    // The points move under a mouse that may be standing still, so no mouse event would renew the
    // hover.
    controllerLane.recheckHover();
    updatePlayCursor();
}

void RiffViewer::updatePlayCursor()
{
    // With the ruler at 100, scrolled by 250, and the tick at 400 in the ruler, the cursor stands
    // at 250 in this view.
    frame.setPlayCursorX (layout.ruler.getX() - (int) thumbnailScrollBar.getCurrentRangeStart()
                          + juce::roundToInt (ruler.tickToX (context.playPosition)));
}

void RiffViewer::changeListenerCallback (juce::ChangeBroadcaster*)
{
    // These two repaint by themselves, and at each step of a drag only what it changes.
    editsWait = activeMap().isMouseButtonDown() || controllerLane.isMouseButtonDown();

    // Fitting the time line or following the player now could shift the content under the pointer
    // in mid-drag.
    if (editsWait)
        return;

    fitTimeLine();
    playPosition.follow();
}

/** A press may have taken over a number that was being typed, and a key may have ended the drag. */
void RiffViewer::pressEnded()
{
    // The argument is unused, so null will do. The buttons are checked again there, and if one is
    // still down the edits go on waiting.
    if (editsWait)
        changeListenerCallback (nullptr);
}

//==== news from the page
void RiffViewer::riffLoaded()
{
    // Gestures end before the selection is cleared and the panes are fitted, as they began on the
    // riff that has just been replaced.
    ruler.cancelGesture();
    activeMap().cancelGesture();
    chordLane.cancelGesture();
    controllerLane.cancelGesture();
    context.selection.clear();
    context.selection.sendChangeMessage();

    // Fits the time line, so that the zoom below uses the new riff's minimum and not the last
    // one's.
    riffSettingsChanged();
    activeMap().zoomAround (context.zoom.getMinimum(), 0);
    pianoRollLeftPane.bringIntoView (context.riff);
    controllerSlotChanged();
}

void RiffViewer::riffSettingsChanged()
{
    fitTimeLine();
    playPosition.follow();
    thumbnailScrollBar.requestFullRender();
    stringViewLeftPane.repaint();
    pianoRollLeftPane.repaint();
    context.selection.sendChangeMessage(); // the info bar shows positions in bars and grid steps
}

void RiffViewer::reselectAfterUndoRedo()
{
    context.selection.reselectFromRiff();
    chordLane.refreshChordSelector();
    // Also sends the selection's change message, which is why none is sent here.
    controllerSlotChanged();
}

void RiffViewer::setPlaying (bool on)
{
    playPosition.setPlaying (on);
    repaintActiveMap();
    repaintChordLane();
}

void RiffViewer::setHostPlayback (bool on) { playPosition.setHostPlayback (on); }

//==== news from the panes
void RiffViewer::repaintActiveMap() { activeMap().repaint(); }
void RiffViewer::repaintRuler() { ruler.repaint(); }
void RiffViewer::repaintChordLane() { chordLane.repaint(); }
void RiffViewer::repaintControllerLane() { controllerLane.repaint(); }
void RiffViewer::followPlaybackChanged() { juce::NullCheckedInvocation::invoke (onFollowPlaybackChanged); }

void RiffViewer::repaintTicks (TickRange ticks)
{
    constexpr int reach = 30; // of glows, icons and labels

    // The ruler can work out the area for all three, because they share its width and scale.
    for (auto* pane : std::initializer_list<Component*> { &activeMap(), &ruler, &controllerLane })
        pane->repaint (ruler.getAreaOf (ticks, { 0, pane->getHeight() }, reach));
}

void RiffViewer::controllerSlotChanged()
{
    // Whether the curve presets are shown depends on the current lane.
    showPanes();
    controllerLeftPane.refreshEyeToggles();
    controllerLane.recheckHover();
    context.selection.sendChangeMessage(); // the info bar shows the current lane's points
}

void RiffViewer::moveSelectedChordBlocks (int tickDelta, bool copy)
{
    chordLane.moveSelectedChordBlocks (tickDelta, copy);
}

}
