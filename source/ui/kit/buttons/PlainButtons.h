#pragma once

#include "ui/kit/buttons/PictureButton.h"

namespace norx
{

/** A push button without text, which knows the white windows' hover frame. Frames: at rest, pressed. */
class FXClickButton : public PictureButton
{
public:
    explicit FXClickButton (const ControlSpec& = {});

    void setHoverHighlight (bool);      // false: the picture fades under the mouse instead
    void setOverlayAboveImage();

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;

private:
    bool hoverHighlight = true, overlayUnderImage = true;
};

/** A text button of the white windows. Frames: one; at rest, pressed; or at rest, hovered, pressed. Without a picture
    it draws its own ground. */
class FXClickTextButton : public juce::TextButton
{
public:
    explicit FXClickTextButton (const ControlSpec& = {}, const juce::String& buttonText = {});

    void setTextColour (juce::Colour);
    void setFlatStyle();
    void setKeepStar();                 // a closing "*" stays in sight when the text is cut short

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;

private:
    void drawGround (juce::Graphics&, bool highlighted, bool down) const;
    void drawCaption (juce::Graphics&) const;

    const juce::Image image;
    std::optional<juce::Colour> customColour;
    bool flat = false, keepStar = false;
};

/** One picture that can be clicked and never changes with the mouse. */
class FXImageButton : public PictureButton
{
public:
    explicit FXImageButton (const ControlSpec& = {});

    void setImage (const juce::Image&);

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
};

/** Clicks once, as it is pressed. Frames: at rest, pressed. */
class QvDStateButton : public PictureButton
{
public:
    explicit QvDStateButton (const ControlSpec&);

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
};

/** The corner by which a window is resized. */
class CornerResizer : public juce::ResizableCornerComponent
{
public:
    CornerResizer (juce::Component* toResize, juce::ComponentBoundsConstrainer*);

protected:
    void paint (juce::Graphics&) override;

private:
    const juce::Image image = getCachedImage (BinaryData::RiffButtonResize_png);
};

}
