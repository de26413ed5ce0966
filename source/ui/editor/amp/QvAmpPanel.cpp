/*
 * Holds the two views of the amp page over a shared bottom bar and decides what is measured.
 * showView() is the one place where the view changes: it builds the cabinet view if need be,
 * stores the choice in the editor state and ends in updateMetering(). That method also runs when
 * the page appears or disappears and when the section's switch changes. It turns the level
 * histories on or off and starts or stops the timer that copies their levels to the meters.
 */
#include "ui/editor/amp/QvAmpPanel.h"

#include "ui/kit/displays/Indicators.h"

namespace norx
{

namespace
{

using namespace BinaryData;
using View = EditorState::AmpView;

constexpr ControlSpec viewRows[] = { { AMPNavigationAMP01_png, { 1188, 11, 26, 26 }, "AmpHeadC" },
                                     { AMPNavigationCab01_png, { 1234, 11, 26, 26 }, "AmpCabC" } };

constexpr ControlSpec switchRow { FXSwitch01_png, { 395, 602, 26, 26 }, "AMPSwitchC", "AMP-Enabled"_param };
constexpr Bounds presetBarPlace { 451, 602, 284, 26 }, valueLabelPlace { 765, 602, 120, 26 };
constexpr int meterIntervalMs = 50;

void showLevels (FXMeter& meter, const AmpHistory& history, AmpHistory::Set set = AmpHistory::Set::output)
{
    meter.setValues (history.getLevel (set, 0), history.getLevel (set, 1));
}

}

// The cabinet view's pictures are requested now, although that view may be built much later, so
// that its first showing needn't wait for all of them.
QvAmpPanel::QvAmpPanel (const AmpPageContext& pageContext, std::unique_ptr<juce::Component> ampPresetBar)
    : context (pageContext), background (getCachedImage (GlobalBGEG01_png)), valueLabel (valueLabelPlace),
      picturesOfCabinetView (juce::SharedResourcePointer<PicturePreloader>()->decodeAhead (
          QvAmpCabPanel::getPictures (context.parameters))),
      headView (context, valueLabel), controls (*this, context.controls), presetBar (std::move (ampPresetBar))
{
    setOpaque (true);
    // The background is drawn at half its size, so half its pixels are the size of the page. This
    // has to be set before the views take their bounds from it.
    setSize (background.getWidth() / 2, background.getHeight() / 2);

    headView.setBounds (getLocalBounds());
    addChildComponent (headView);

    for (const auto view : { View::head, View::cabinet })
        controls.add<QvRadioButton> (viewRows[(int) view], &viewButtons, (int) view).onClick = [this, view] {
            showView (view);
        };

    addBottomBar();
    // Comes after addBottomBar(), because it ends in timerCallback(), which uses the two meters
    // made there.
    showView (context.editorState.ampView);
}

// The histories belong to the context and not to the page, so they would go on measuring without
// it.
QvAmpPanel::~QvAmpPanel() { setMetering (false, false); }

void QvAmpPanel::addBottomBar()
{
    namespace at = CabinetBounds;

    controls.add<QvSimpleImageComponent> ({ AMPNavigationBG01_png, at::bottomBar });

    const auto addMeter = [this] (Bounds place) {
        // The meter is given the piece of the bar that lies behind it. The input meter at (10,
        // 600) is at (10, 10) within the bar, which begins at y = 590; doubled for the picture,
        // that makes 306 x 60 pixels from (20, 20).
        const juce::Rectangle<int> inBar = place.moved (-at::bottomBar.x, -at::bottomBar.y);
        return &controls.add<FXMeterHOpaque> ({ AmpMeter01_png, place },
                                              getCachedImage (AMPNavigationBG01_png).getClippedImage (inBar * 2));
    };

    inputMeter = addMeter (at::inputMeter);
    outputMeter = addMeter (at::outputMeter);
    controls.add<FXStateButton> (switchRow).onParameterChange = [this] { updateMetering(); };

    addAndMakeVisible (valueLabel);
    addAndMakeVisible (*presetBar);
    presetBar->setBounds (presetBarPlace);
}

void QvAmpPanel::showView (View view)
{
    if (view == View::cabinet && ! cabinetView)
    {
        cabinetView.emplace (context, valueLabel);
        cabinetView->setBounds (getLocalBounds());
        // Index 0 puts it at the very back: it is added later than the bottom bar and the view
        // buttons and would cover them otherwise.
        addChildComponent (*cabinetView, 0);
        // The view has fetched its own pictures by now, so those kept for it can go.
        picturesOfCabinetView.reset();
    }

    // At construction the stored view is the one asked for, so the label is cleared only by a real
    // change.
    if (std::exchange (context.editorState.ampView, view) != view)
        valueLabel.clear();
    viewButtons.setSelectedValue ((int) view);
    headView.setVisible (view == View::head);

    if (cabinetView)
        cabinetView->setVisible (view == View::cabinet);

    updateMetering();
}

void QvAmpPanel::paint (juce::Graphics& g) { drawImageAtHalfSize (g, 0, 0, background); }

//==============================================================================
std::array<AmpHistory*, 4> QvAmpPanel::getChannelMeters() const
{
    // In the order of CabinetMixer::Channel, since timerCallback() counts through them to find
    // each one's meter.
    return { &context.meters.mic1, &context.meters.mic2, &context.meters.room, &context.meters.direct };
}

void QvAmpPanel::setMetering (bool ofSection, bool ofChannels)
{
    // Switching a meter on empties it, so one that runs is left alone.
    const auto set = [] (AmpHistory& history, bool on) {
        if (history.isMetering() != on)
            history.setMetering (on);
    };

    set (context.meters.section, ofSection);

    for (auto* channel : getChannelMeters())
        set (*channel, ofChannels);
}

void QvAmpPanel::updateMetering()
{
    // In the head view with the section on, only the section's own history runs; with the page
    // hidden or the section off, none does.
    const auto running = watcher.isShowing() && context.parameters[switchRow.parameter].isOn();
    setMetering (running, running && context.editorState.ampView == View::cabinet);

    if (! running)
        stopTimer();
    else if (! isTimerRunning())
        startTimer (meterIntervalMs);

    timerCallback();        // what isn't measured shows nothing
}

void QvAmpPanel::timerCallback()
{
    showLevels (*inputMeter, context.meters.section, AmpHistory::Set::input);
    showLevels (*outputMeter, context.meters.section);

    if (! cabinetView)
        return;

    // The master strip shows the section's output, the same levels as the output meter in the bar.
    showLevels (cabinetView->getMeter (CabinetMixer::master), context.meters.section);
    int channel = 0;

    for (const auto* history : getChannelMeters())
        showLevels (cabinetView->getMeter (channel++), *history);
}

}
