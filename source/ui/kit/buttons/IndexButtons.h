#pragma once

#include "ui/kit/ParameterBinding.h"
#include "ui/kit/buttons/PictureButton.h"

namespace norx
{

/** Steps to the next value at each click. One frame, and perhaps a name, for each value from 0 on. */
class QvIndexButton : public Bound<PictureButton>
{
public:
    QvIndexButton (ControlContext, const ControlSpec&, juce::StringArray names = {});

    int getIndex() const noexcept { return currentIndex; }
    void setIndex (int);                // tells nobody
    void enableHoverOverlay();

protected:
    void clicked() override;
    void paintButton (juce::Graphics&, bool highlighted, bool down) override;
    void showValue (float) override;
    void resetTo (float defaultValue) override;

    juce::StringArray itemNames;

private:
    int currentIndex = 0;
    bool hoverOverlay = false;
};

/** Shows the name of its parameter's value and offers the others in a menu. */
class QvPopUpIndexButton : public QvIndexButton
{
public:
    using QvIndexButton::QvIndexButton;

    bool isMenuShowing() const noexcept { return menuShowing; }

protected:
    void clicked() override;

private:
    void menuItemChosen (int id);           // the value + 1; 0: dismissed

    bool menuShowing = false;
};

}
