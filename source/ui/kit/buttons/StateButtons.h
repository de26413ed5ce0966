#pragma once

#include "ui/kit/ParameterBinding.h"
#include "ui/kit/buttons/PictureButton.h"

namespace norx
{

/** A lamp. Frames: off, on. */
class QvStateIndicator : public juce::Component, public QvImageControl
{
public:
    explicit QvStateIndicator (const ControlSpec&);

    void setOn (bool);
    bool isOn() const noexcept { return on; }

    void paint (juce::Graphics&) override;

private:
    bool on = false;
};

/** A switch, on from a value of 0.5. Frames: off, on; or off, hovered, on. The lamp follows it and must outlive it. */
class QvStateButton : public Bound<PictureButton>
{
public:
    QvStateButton (ControlContext, const ControlSpec&, QvStateIndicator* lamp = nullptr);

    bool hoverOverlay = false;          // false: the picture fades under the mouse instead

protected:
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
    void showValue (float) override;
    void resetTo (float defaultValue) override;
    void clicked() override;
    void buttonStateChanged() override;

private:
    const SafePointer<QvStateIndicator> indicator;
};

class QvRadioButton;

/** The buttons of one choice. The page owns it, and it outlives them. */
class QvRadioGroup
{
public:
    /** Turns the button of this value on and the others off, and tells nobody. Negative: all off. */
    void setSelectedValue (int);
    int getSelectedValue() const noexcept { return selectedValue; }

private:
    friend class QvRadioButton;
    std::vector<QvRadioButton*> buttons;
    int selectedValue = 0;
};

/** On while the parameter has this button's value, which a click writes. Only the button that was clicked calls
    its onClick. */
class QvRadioButton : public QvStateButton
{
public:
    QvRadioButton (ControlContext, const ControlSpec&, QvRadioGroup*, int value, QvStateIndicator* lamp = nullptr);
    ~QvRadioButton() override;

    const int ownValue;

protected:
    void showValue (float) override;
    void resetTo (float defaultValue) override;
    void clicked() override;

private:
    QvRadioGroup* const group;
};

}
