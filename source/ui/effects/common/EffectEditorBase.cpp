/*
 * Supplies what the effect editors share: a composed background, two switches, a preset bar,
 * helpers for adding controls, and the decision when an editor is live. Parameter changes and
 * visibility changes both end in update, which refreshes the controls of a visible editor and then
 * starts or stops timer and measuring together. The OpenGL methods wrap those of the base class,
 * adding the trace display to each step.
 */
#include "ui/effects/common/EffectEditorBase.h"

#include "ui/kit/buttons/PlainToggles.h"
#include "ui/kit/looks/QvLookAndFeelV1.h"
#include "ui/kit/looks/Typefaces.h"

namespace norx
{

using namespace BinaryData;

namespace
{

constexpr int rackSwitch = "FX-Bypassed"_param;

/** The page is opaque, so it brings the part of the window that it covers, with the guitar's lower edge. */
juce::Image composeBackground (Picture overlay)
{
    // The pictures have two pixels for each pixel of the page, so this is 2560 by 620. Starting at
    // row 660 of the window's picture, it ends at row 1280, twice the window height of 640.
    constexpr int width = 2 * EffectEditorBase::page.w, height = 2 * EffectEditorBase::page.h;
    constexpr int topInWindow = 660, guitarHeight = 180;

    juce::Image background (juce::Image::RGB, width, height, true, juce::SoftwareImageType());
    juce::Graphics g (background);
    g.drawImageAt (getCachedImage (GlobalBGEG01_png), 0, -topInWindow);
    g.drawImageAt (getCachedImage (NORXBody01_png).getClippedImage ({ 0, topInWindow, width, guitarHeight }), 0, 0);
    g.drawImageAt (getCachedImage (overlay), 0, 0);
    return background;
}

std::set<int> withRackSwitch (int first, int last)
{
    std::set<int> indices { rackSwitch };

    for (int index = first; index <= last; ++index)
        indices.insert (index);

    return indices;
}

}

EffectEditorBase::EffectEditorBase (const EffectsContext& effects, juce::OpenGLContext& openGL, const Effect& edited)
    : GLSubComponent (openGL, composeBackground (edited.background)), context (effects),
      values (effects.parameters, withRackSwitch (edited.onSwitch, edited.lastParameter), [this] { update(); }),
      display (openGL, { page.w, page.h }), controls (*this, effects.controls), effect (edited),
      presetBar (effects.presets, edited.presets)
{
    setOpaque (true);
    setBounds (page);
    setLookAndFeel (&getLookAndFeelV1());

    controls.add<FXStateButton> ({ FXSwitch03_png, { 85, 109, 26, 26 }, "Bypass", rackSwitch });
    controls.add<FXStateButton> ({ FXSwitch01_png, { 85, 161, 26, 26 }, "OnOff", effect.onSwitch });

    presetBar.setTopLeftPosition (5, 280);
    addAndMakeVisible (presetBar);
}

void EffectEditorBase::update()
{
    // Comes before the live check, so a visible editor shows current values even when its effect
    // is switched off.
    if (isVisible())
        refresh();

    const auto live = isVisible() && values.isOn (rackSwitch) && values.isOn (effect.onSwitch);

    // Only a change of state goes further. Otherwise each parameter change would restart the timer
    // and call setLive again.
    if (live == isTimerRunning())
        return;

    if (live)
        startTimer (effect.tickMs);
    else
        stopTimer();

    setLive (live);
}

QvTextSlider& EffectEditorBase::addField (const ControlSpec& spec, const char* suffix, QvTextSlider::Scale scale)
{
    auto& field = controls.add<QvTextSlider> (spec, scale);
    field.setTextValueSuffix (suffix);
    return field;
}

FXLabel& EffectEditorBase::addName (Bounds bounds)
{
    auto& label = controls.add<FXLabel> ({ noPicture, bounds });
    label.setFont (baseFontSpec.createFont());
    label.setBorderSize ({});
    label.setJustificationType (juce::Justification::centred);
    return label;
}

void EffectEditorBase::addSendLock (Bounds bounds, const char* tooltip, std::atomic<bool>& lockOfUnit,
                                    std::vector<FXSlider*> faders, std::vector<QvTextSlider*> fields)
{
    // The lists are captured by value because the button's callback keeps this function after
    // addSendLock has returned. The lock is captured by reference, so it must outlive the editor.
    const auto updateSends = [&lockOfUnit, faders, fields] {
        for (auto* fader : faders)
            fader->setEnabled (! lockOfUnit);
        for (auto* field : fields)
            field->setEnabled (! lockOfUnit);
    };
    for (auto* field : fields)
        field->showValueWhenDisabled();
    // The lock may be on already when the editor is built.
    updateSends();

    auto& button = controls.add<FXStateButton> ({ FXSwitchLock_png, bounds, tooltip });
    button.setToggleState (lockOfUnit, juce::dontSendNotification);
    button.onClick = [&button, &lockOfUnit, updateSends] {
        lockOfUnit = button.getToggleState();
        updateSends();
    };
}

void EffectEditorBase::createGLResources()
{
    GLSubComponent::createGLResources();
    display.createShaders();
}

void EffectEditorBase::releaseGLResources()
{
    // Released in the reverse order of creation.
    display.release();
    GLSubComponent::releaseGLResources();
}

void EffectEditorBase::render (juce::Point<int> viewportSize)
{
    GLSubComponent::render (viewportSize);
    // Drawn after the base class, so the traces lie on top. The scale is viewport pixels per page
    // pixel: a viewport 2560 wide gives 2.
    display.render ((float) viewportSize.x / page.w);
}

}
