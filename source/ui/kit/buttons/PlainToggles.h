#pragma once

#include "ui/kit/ParameterBinding.h"
#include "ui/kit/buttons/PictureButton.h"

namespace norx
{

/** Shows the state that the page sets; a click doesn't change it. Frames: off, on. */
class FXRadioButton : public PictureButton
{
public:
    explicit FXRadioButton (const ControlSpec&);

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
};

/** A switch without a parameter. Frames: off, on; or at rest, hovered, pressed, which don't show the state. */
class QvSimpleStateButton : public PictureButton
{
public:
    explicit QvSimpleStateButton (const ControlSpec&, bool withHoverOverlay = true);

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;

private:
    const bool hoverOverlay;
};

/** The same for a parameter. */
class FXStateButton : public Bound<QvSimpleStateButton>
{
public:
    FXStateButton (ControlContext, const ControlSpec&);

protected:
    void showValue (float) override;
    void resetTo (float defaultValue) override;
    void clicked() override;
};

/** A switch with a picture for each state; the row's is the one for off. Frames of both: at rest, hovered. */
class QvDualStateButton : public PictureButton
{
public:
    QvDualStateButton (const ControlSpec&, ImageData pictureWhenOn);

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;

private:
    const juce::Image imageWhenOn;
};

}
